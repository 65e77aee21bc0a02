import { API_BASE_URL } from '../settings';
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
  const controller = new AbortController();
  const timer = limitMs ? setTimeout(() => controller.abort(), limitMs) : undefined;
  try {
    const response = await fetch(`${base}/${endpoint}`, {
      method: 'POST',
      headers: { 'Content-Type': 'application/json' },
      body: JSON.stringify(body),
      signal: controller.signal,
    });
    return { ok: response.ok, status: response.status, ...parse(await response.text()) };
  } catch (error) {
    throw controller.signal.aborted ? new DOMException('The request timed out.', 'TimeoutError') : error;
  } finally {
    clearTimeout(timer);
  }
}
