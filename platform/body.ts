import type { Context } from 'hono';
import { HTTPException } from 'hono/http-exception';
import type { ContentfulStatusCode } from 'hono/utils/http-status';
import type { Row } from './records';
import { columnsOf, type Table } from './schema';

type Kind = 'text' | 'number' | 'flag' | 'list';
type Fields = Record<string, Kind>;

const KINDS: Record<string, Kind> = {
  TEXT: 'text',
  INTEGER: 'number',
  REAL: 'number',
  BOOLEAN: 'flag',
  JSON: 'list',
};

/** What a request may say of a record: all columns of its table but the id. */
export const fieldsOf = (table: Table): Fields =>
  Object.fromEntries(
    columnsOf(table).flatMap(([, name, type]) => (name === 'id' ? [] : [[name, KINDS[type]]])),
  );

/** Ends the request with an error in words. */
export function refuse(status: ContentfulStatusCode, message: string): never {
  throw new HTTPException(status, { message });
}

/** A lesson of seven pages with 200 questions each stays below a third of it. */
const largestBody = 32 * 1024 * 1024;

export async function readBody(c: Context): Promise<Row> {
  const length = c.req.header('Content-Length') ?? refuse(411, 'The request must name its length');
  if (Number(length) > largestBody) refuse(413, 'This is too large to save');
  const body = await c.req.json().catch((error: Error) => {
    if (error instanceof SyntaxError) refuse(400, 'The request is not valid JSON');
    throw error;
  });
  if (!body || typeof body !== 'object' || Array.isArray(body))
    refuse(400, 'The request must be a JSON object');
  return body;
}

function columnValue(name: string, kind: Kind, value: unknown): unknown {
  if (value === null) return null;
  switch (kind) {
    case 'text':
      return typeof value === 'object' ? JSON.stringify(value) : String(value);
    case 'flag':
      return value && value !== '0' && value !== 'false' ? 1 : 0;
    case 'number': {
      if (value === '') return null;
      const number = typeof value === 'object' ? Number.NaN : Number(value);
      return Number.isFinite(number) ? number : refuse(400, `"${name}" must be a number`);
    }
    case 'list':
      return Array.isArray(value) ? JSON.stringify(value) : refuse(400, `"${name}" must be a list`);
  }
}

/** The known fields that a request gives, as the records keep them. Others are ignored. */
export function pick(body: Row, fields: Fields): Row {
  const row: Row = {};
  for (const [name, kind] of Object.entries(fields)) {
    if (body[name] !== undefined) row[name] = columnValue(name, kind, body[name]);
  }
  return row;
}

/** A text of the request without the blanks around it; empty when it is missing. */
export function text(value: unknown): string {
  return typeof value === 'string' || typeof value === 'number' ? String(value).trim() : '';
}

/** A record's id; undefined for anything else. */
export function id(value: unknown): number | undefined {
  const number = text(value) ? Number(text(value)) : Number.NaN;
  return Number.isSafeInteger(number) && number > 0 ? number : undefined;
}
