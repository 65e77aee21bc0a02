import { parseReply } from '../../core/api/http';
import { readKey, removeKey, writeKey } from '../../core/device/browser-storage';
import { KEYS } from '../../core/device/storage-keys';
import { Lifetime } from '../../core/lifetime';
import { noteReplyDate } from '../../core/platform-time';
import { API_BASE_URL } from '../../core/settings';
import { withTimeout } from '../../core/with-timeout';
import { messageOf } from '../../domain/basics/errors';
import type { Row } from '../../domain/basics/wire';
import { setShown } from '../../ui/elements';
import { toast } from './feedback';

const API = `${API_BASE_URL}/admin`;
const LIMIT_MS = 60_000;

let token = readKey('sessionStorage', KEYS.adminToken) ?? '';
/** A reply that comes after its session has ended is none of the next one's. */
const adminLife = new Lifetime();
const logoutListeners: (() => void)[] = [];

export const isSignedIn = (): boolean => token !== '';

export function keepToken(received: string): void {
  adminLife.end();
  token = received;
  writeKey('sessionStorage', KEYS.adminToken, token);
}

/** Each section forgets what it holds and stops its timers. */
export const onLogout = (listener: () => void): unknown => logoutListeners.push(listener);

export function logout(): void {
  adminLife.end();
  token = '';
  removeKey('sessionStorage', KEYS.adminToken);
  for (const listener of logoutListeners) listener();
}

/** Empty when the session has ended, which the sign-in already says. */
export const failureText = (error: unknown): string =>
  (error as Error).name === 'AbortError' ? '' : messageOf(error);

export function toastFailure(error: unknown, prefix = ''): void {
  if (failureText(error)) toast(prefix + failureText(error), 'error');
}

async function send(path: string, options: RequestInit) {
  const authorization = token && { Authorization: `Bearer ${token}` };
  const headers = { 'Content-Type': 'application/json', ...authorization, ...options.headers };
  const response = await fetch(API + path, { ...options, headers });
  void noteReplyDate(Date.parse(response.headers.get('Date') ?? ''));
  return { response, text: await response.text() };
}

function errorIn(text: string): string | undefined {
  try {
    return JSON.parse(text).error;
  } catch {}
}

async function request(path: string, options: RequestInit): Promise<Row> {
  const { response, text } = await adminLife.during(withTimeout(LIMIT_MS, send(path, options)));
  const { status } = response;
  if (status === 401) {
    logout();
    toast('Session expired', 'warning');
  }
  const refuse = (message: string): never => {
    throw Object.assign(new Error(message), { status });
  };
  if (!response.ok) refuse(errorIn(text) || `API error ${status}`);
  const reply = parseReply(text, status);
  if (reply?.error || reply?.success === false)
    refuse(reply.error || reply.message || 'The request was refused');
  return reply ?? {};
}

export async function api(path: string, options: RequestInit = {}): Promise<Row> {
  try {
    // Also here, for a 401 ends the session that it answers.
    return await adminLife.during(request(path, options));
  } catch (error) {
    // Several reads fail without a toast, and their sections go on showing "Loading..." or old figures.
    if (!options.method && failureText(error)) setShown('unread-note', true);
    throw error;
  }
}

export const post = (path: string, body?: object): Promise<Row> =>
  api(path, { method: 'POST', body: body && JSON.stringify(body) });

let lastWrite: Promise<unknown> = Promise.resolve();

/** One write after another, so that the platform ends in the state that the page shows. */
export function postInOrder(path: string, body: object): Promise<Row> {
  const writing = adminLife.during(lastWrite).then(() => post(path, body));
  lastWrite = writing.catch(() => {});
  return writing;
}
