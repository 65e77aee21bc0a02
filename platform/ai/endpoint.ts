import { Hono } from 'hono';
import { readBody, text } from '../body';
import type { Records, Row } from '../records';
import { recordUsage } from './usage';

/** Keys are no part of the prompt, so they don't count as input. */
const withoutKeys = (name: string, value: unknown) => (/api_?key$/i.test(name) ? undefined : value);

/**
 * A POST endpoint that answers with what `answer` makes of the request, and records its usage under the name
 * `tool`. `answer` turns a bad request down with `refuse`.
 */
export function aiEndpoint(records: Records, tool: string, answer: (request: Row) => object): Hono {
  return new Hono().post('/', async c => {
    const request = await readBody(c);
    const usage = {
      tool,
      provider: text(request.provider) || 'google-default',
      input: JSON.stringify(request, withoutKeys),
    };
    try {
      const reply = answer(request);
      recordUsage(records, { ...usage, output: JSON.stringify(reply) });
      return c.json(reply);
    } catch (error) {
      recordUsage(records, { ...usage, output: '', error: (error as Error).message });
      throw error;
    }
  });
}
