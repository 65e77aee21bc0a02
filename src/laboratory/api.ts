import { abortAfter } from '../core/api/abort-after';
import { getApiBaseUrl } from '../core/api/client';
import { fromJson, isMap } from '../domain/basics/wire';

const TIME_LIMIT_MS = 15_000;

export interface LabReply {
  /** a success status with the platform's own reply (no Wi-Fi sign-in page), which doesn't deny `success` */
  ok: boolean;
  status: number;
  /** empty when the body is no JSON object */
  data: { success?: unknown; error?: string; [field: string]: unknown };
}

let isUnanswered = false;

/** A phone with a signal but no load takes itself for online. */
export const isOffline = (): boolean => !navigator.onLine || isUnanswered;

/** Resolves for every status; rejects only when no whole reply has come within 15 s. */
export async function api(path: string, method = 'GET', body?: object): Promise<LabReply> {
  const reply = abortAfter(TIME_LIMIT_MS, async signal => {
    const response = await fetch(getApiBaseUrl() + path, {
      method,
      signal,
      ...(body && { headers: { 'Content-Type': 'application/json' }, body: JSON.stringify(body) }),
    });
    const text = await response.text();
    const data = fromJson(text);
    // The service worker's 503 stands for no reply at all.
    if (isMap(data) && data.offline === true) throw new TypeError('The device is offline');
    const isDone = isMap(data) ? data.success !== false : !text && method !== 'GET';
    return { ok: response.ok && isDone, status: response.status, data: isMap(data) ? data : {} };
  });
  reply.then(
    () => {
      isUnanswered = false;
    },
    () => {
      isUnanswered = true;
    },
  );
  return reply;
}

/**
 * For the outbox, which never repeats what was refused. A Wi-Fi sign-in page has status 200 too: without a status
 * it is tried again.
 */
export const failureOf = ({ status, data }: LabReply): Error =>
  Object.assign(new Error(data.error || `Status ${status}`), status >= 400 && { status });

/** A path with its query, the values URL-encoded. */
export const withQuery = (path: string, values: Record<string, string | number>): string =>
  `${path}?${new URLSearchParams(Object.entries(values).map(([name, value]) => [name, String(value)]))}`;
