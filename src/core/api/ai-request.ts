import { API_BASE_URL } from '../settings';
import { abortAfter } from './abort-after';
import type { Reply } from './http';

export interface AiResponse {
  ok: boolean;
  status: number;
  /** null when the body is not JSON */
  reply: Reply;
  /** the parser's message, when the body is not JSON */
  parseError?: string;
}

function parse(text: string): Pick<AiResponse, 'reply' | 'parseError'> {
  try {
    return { reply: JSON.parse(text) };
  } catch (error) {
    return { reply: null, parseError: (error as Error).message };
  }
}

/**
 * One POST to an AI endpoint. Throws only when the network fails or `limitMs` passes (a "TimeoutError"); each
 * tool words its own failures. The body carries the teacher's key, so nothing is logged.
 */
export async function askAi(
  endpoint: string,
  body: unknown,
  limitMs?: number,
  base = API_BASE_URL,
): Promise<AiResponse> {
  return abortAfter(limitMs, async signal => {
    const response = await fetch(`${base}/${endpoint}`, {
      method: 'POST',
      headers: { 'Content-Type': 'application/json' },
      body: JSON.stringify(body),
      signal,
    });
    return { ok: response.ok, status: response.status, ...parse(await response.text()) };
  });
}
