import type { Row } from '../../domain/basics/wire';

const HEAD_LIMIT_MS = 15_000;
const SILENCE_LIMIT_MS = 60_000;
const TIMED_OUT = 'Request timed out. Please check your internet connection and try again.';

export interface RequestOptions extends Omit<RequestInit, 'headers' | 'body'> {
  body?: string;
  headers?: Record<string, string>;
}

/** A reply that refuses. All but the message is absent when no reply came at all. */
export interface RestError extends Error {
  status?: number;
  responseData?: Row;
  /** why, in the platform's words; the message also names the status and the address */
  reason?: string;
}

export const reasonOf = ({ reason, message }: RestError): string => reason ?? message;

export interface HttpResult {
  /** undefined when the answer is the one known already */
  reply?: Row;
  text: string;
  /** the platform's stamp, which changes with the answer; many send none, or hide it from other origins */
  tag: string | null;
  /** the platform's time, in milliseconds; NaN if the reply doesn't tell it */
  date: number;
  /** what came over the line, about, headers aside */
  bytes: number;
}

/** Lists shrink to a tenth or less on their way; few servers that compress them tell the length. */
const COMPRESSED = 0.1;

export function refusal(status: number, method: string, url: string, data?: Row): RestError {
  const { error, message, hint, receivedKeys, received, details, errorCode, bodyKeys } = data ?? {};
  const present = [details, hint, receivedKeys, received].some(value => value && value.length !== 0);
  const facts = { hint, receivedKeys, received, details, errorCode, bodyKeys, url: data?.url };
  const suffix = present ? ` | serverDetails: ${JSON.stringify(facts).slice(0, 500)}` : '';
  const reason = String(error || message || `Request failed with status ${status}`);
  const failure = new Error(`${reason} (HTTP ${status} on ${method} ${url})${suffix}`);
  // The service worker's 503 stands for no reply at all.
  return data?.offline === true ? failure : Object.assign(failure, { status, responseData: data, reason });
}

export function parseReply(text: string, status: number): Row {
  const start = text.trimStart();
  if (start.startsWith('<!DOCTYPE') || start.startsWith('<html')) {
    throw new Error(`Server returned HTML error page (Status: ${status}). Please check server logs.`);
  }
  try {
    return JSON.parse(text);
  } catch {
    throw new Error(`Invalid JSON response: ${text.slice(0, 100)}`);
  }
}

/** The text of a reply, `onPart` told of each part: a big school's results take minutes on a weak line. */
async function textOf(response: Response, onPart: () => void): Promise<string> {
  if (!response.body) return response.text();
  const reader = response.body.getReader();
  const decoder = new TextDecoder();
  let text = '';
  for (let { value } = await reader.read(); value; { value } = await reader.read()) {
    onPart();
    text += decoder.decode(value, { stream: true });
  }
  return text + decoder.decode();
}

/** NaN if the device slept since the request, or its clock was set: the time that the reply names may be long past. */
const dateOf = ({ headers }: Response, sentAt: number): number =>
  Math.abs(Date.now() - sentAt) > HEAD_LIMIT_MS ? Number.NaN : Date.parse(headers.get('Date') ?? '');

/**
 * One request and its answer. Every failure is an error whose message a person can be shown. An answer whose
 * tag or text is the `known` one comes without a reply.
 */
export async function request(
  url: string,
  options: RequestOptions = {},
  known?: string,
): Promise<HttpResult> {
  const method = (options.method ?? 'GET').toUpperCase();
  const headers = { ...options.headers };
  if (options.body !== undefined && !headers['Content-Type'] && !headers['content-type']) {
    headers['Content-Type'] = 'application/json';
  }
  const controller = new AbortController();
  let timer: ReturnType<typeof setTimeout> | undefined;
  const limit = (ms: number) => {
    clearTimeout(timer);
    timer = setTimeout(() => controller.abort(), ms);
  };
  limit(HEAD_LIMIT_MS);
  const started = performance.now();
  const sentAt = Date.now();
  try {
    const response = await fetch(url, { ...options, headers, signal: controller.signal });
    limit(SILENCE_LIMIT_MS);
    const { headers: told } = response;
    const tag = told.get('ETag');
    if (response.ok && tag && tag === known) {
      await response.body?.cancel();
      return { reply: undefined, text: '', tag, date: dateOf(response, sentAt), bytes: 0 };
    }
    const text = await textOf(response, () => limit(SILENCE_LIMIT_MS));
    const date = dateOf(response, sentAt);
    const bytes = Number(told.get('Content-Length')) || text.length * COMPRESSED;
    const isKnown = response.ok && text === known;
    const reply = isKnown ? undefined : parseReply(text, response.status);
    if (!response.ok) throw refusal(response.status, method, url, reply);
    return { reply, text, tag, date, bytes };
  } catch (error) {
    const took = Math.round(performance.now() - started);
    const path = url.split('?')[0];
    console.warn(`❌ ${method} ${path} ${(error as RestError).status ?? 'failed'} after ${took} ms`);
    throw controller.signal.aborted ? new Error(TIMED_OUT) : error;
  } finally {
    clearTimeout(timer);
  }
}
