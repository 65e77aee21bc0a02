import { redactKeys } from '../../domain/ai';
import type { Row } from '../../domain/basics/wire';
import { withoutLatex } from '../../domain/formulas';
import { tagRemover } from '../../domain/html-tags';
import { withoutMarkdown } from '../../domain/markdown';
import { API_BASE_URL } from '../settings';
import { abortAfter } from './abort-after';

/** The texts of a reply that the tools show or log as they come. */
const MESSAGES = ['error', 'message', 'warning', 'response'];

const keysIn = (body: object): string[] =>
  Object.entries(body).flatMap(([name, value]) =>
    value && /api(key|token)$/i.test(name) ? String(value).trim() : [],
  );

/** Some models write down how they come to their answer; of a few, only the end of that has a tag. */
const withoutThoughts = (text: string): string => text.replace(/^.*<\/think>\s*/s, '');

/** Null when the text is not JSON. */
function parse(text: string, body: object): Row | null {
  const keys = keysIn(body);
  // Tags in the assistant's earlier answers don't make the next one an answer about tags.
  const withoutTags = tagRemover({ ...body, history: undefined }, text);
  const clean = (name: string, value: unknown) => {
    if (typeof value !== 'string') return value;
    const plain = withoutTags(withoutLatex(withoutThoughts(value)));
    // Only these messages can be the assistant's, which draws their Markdown.
    return MESSAGES.includes(name) ? redactKeys(plain, keys) : withoutMarkdown(plain, /^\d+$/.test(name));
  };
  try {
    return JSON.parse(text, clean);
  } catch {
    return null;
  }
}

/**
 * One POST to an AI endpoint. Throws only when the network fails or `limitMs` passes (a "TimeoutError"); each
 * tool words its own failures. The body carries the teacher's key, so nothing is logged, and a message that
 * quotes the key comes without it.
 */
export async function askAi(endpoint: string, body: object, limitMs?: number, base = API_BASE_URL) {
  return abortAfter(limitMs, async signal => {
    const response = await fetch(`${base}/${endpoint}`, {
      method: 'POST',
      headers: { 'Content-Type': 'application/json' },
      body: JSON.stringify(body),
      signal,
    });
    return { ok: response.ok, status: response.status, reply: parse(await response.text(), body) };
  });
}
