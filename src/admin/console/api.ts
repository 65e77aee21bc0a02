import type { Reply } from '../../core/api/http';
import { readKey, removeKey, writeKey } from '../../core/device/browser-storage';
import { KEYS } from '../../core/device/storage-keys';
import { noteReplyDate } from '../../core/platform-time';
import { API_BASE_URL } from '../../core/settings';
import { withTimeout } from '../../core/with-timeout';
import { messageOf } from '../../domain/basics/errors';
import { setShown } from '../../ui/elements';
import { toast } from './feedback';

const API = `${API_BASE_URL}/admin`;
const LIMIT_MS = 60_000;

/** A new object for each sign-in, so that a reply can tell whether its session is still the one. */
let session = { token: readKey('sessionStorage', KEYS.adminToken) ?? '' };
const logoutListeners: (() => void)[] = [];

export const isSignedIn = (): boolean => session.token !== '';

export function keepToken(token: string): void {
  session = { token };
  writeKey('sessionStorage', KEYS.adminToken, token);
}

/** Each section forgets what it holds and stops its timers. */
export const onLogout = (listener: () => void): unknown => logoutListeners.push(listener);

export function logout(): void {
  session = { token: '' };
  removeKey('sessionStorage', KEYS.adminToken);
  for (const listener of logoutListeners) listener();
}

/** The session of this request has ended; the sign-in already says so, and callers report nothing. */
class SessionEnded extends Error {}

/** Empty when there is nothing to tell. */
export const failureText = (error: unknown): string =>
  error instanceof SessionEnded ? '' : messageOf(error);

export function toastFailure(error: unknown, prefix = ''): void {
  if (failureText(error)) toast(prefix + failureText(error), 'error');
}

async function send(path: string, options: RequestInit, token: string) {
  const headers = { 'Content-Type': 'application/json', ...(token && { Authorization: `Bearer ${token}` }) };
  const response = await fetch(API + path, { ...options, headers: { ...headers, ...options.headers } });
  void noteReplyDate(Date.parse(response.headers.get('Date') ?? ''));
  return { response, text: await response.text() };
}

function errorIn(text: string): string | undefined {
  try {
    return JSON.parse(text).error;
  } catch {}
}

async function request(path: string, options: RequestInit): Promise<Reply> {
  const sentIn = session;
  const { response, text } = await withTimeout(LIMIT_MS, send(path, options, sentIn.token)).finally(() => {
    if (session !== sentIn) throw new SessionEnded();
  });
  if (response.status === 401) {
    logout();
    toast('Session expired', 'warning');
    throw new SessionEnded('Session expired');
  }
  const { status } = response;
  const refuse = (message: string): never => {
    throw Object.assign(new Error(message), { status });
  };
  if (!response.ok) refuse(errorIn(text) || `API error ${status}`);
  const reply = JSON.parse(text);
  if (reply?.error || reply?.success === false)
    refuse(reply.error || reply.message || 'The request was refused');
  return reply ?? {};
}

export async function api(path: string, options: RequestInit = {}): Promise<Reply> {
  try {
    return await request(path, options);
  } catch (error) {
    // Several reads fail without a toast, and their sections go on showing "Loading..." or old figures.
    if (!options.method && failureText(error)) setShown('unread-note', true);
    throw error;
  }
}

export const post = (path: string, body?: object): Promise<Reply> =>
  api(path, { method: 'POST', body: body && JSON.stringify(body) });

let lastWrite: Promise<unknown> = Promise.resolve();

/** One write after another, so that the platform ends in the state that the page shows. */
export function postInOrder(path: string, body: object): Promise<Reply> {
  const queuedIn = session;
  const writing = lastWrite.then(() => {
    if (session !== queuedIn) throw new SessionEnded();
    return post(path, body);
  });
  lastWrite = writing.catch(() => {});
  return writing;
}
