import type { Row } from '../../domain/basics/wire';
import { type RestError, request } from './http';

/**
 * Reads the teacher's lists off the main thread: a thousand results are some 10 MB of text, asked for every few
 * seconds. The page gets only the rows that have changed.
 */

export interface ListRequest {
  id: number;
  url: string;
  /** the field of the reply that holds the list */
  name: string;
}

export interface ListAnswer {
  id: number;
  /** each row, or its place in the last list when it is the same; absent when the whole list is */
  rows?: (Row | number)[];
  date?: number;
  error?: Pick<RestError, 'message' | 'status' | 'responseData'>;
}

interface Known {
  url: string;
  stamp: string;
  rows: Row[];
}

const lists = new Map<string, Known>();

const isSame = (a: unknown, b: unknown) =>
  a === b || (typeof a === 'object' && typeof b === 'object' && JSON.stringify(a) === JSON.stringify(b));

function isSameRow(a: Row, b: Row): boolean {
  const names = Object.keys(b);
  return names.length === Object.keys(a).length && names.every(name => isSame(a[name], b[name]));
}

const keyOf = (row: Row) => row.id ?? row.lrn;

function compare(last: Row[], rows: Row[]): (Row | number)[] | undefined {
  const places = new Map(last.map((row, place) => [keyOf(row), place]));
  const compared = rows.map(row => {
    const place = places.get(keyOf(row));
    return place !== undefined && isSameRow(last[place], row) ? place : row;
  });
  const same = compared.length === last.length && compared.every((row, place) => row === place);
  return same ? undefined : compared;
}

async function read({ url, name }: ListRequest): Promise<Partial<ListAnswer>> {
  const known = lists.get(name);
  const answer = await request(url, {}, known?.url === url ? known.stamp : undefined);
  if (!answer) return {};
  const { reply, stamp, date } = answer;
  // Taken for an empty list, a refusal would let lessons be deleted as having no results.
  if (reply?.success === false || reply?.error)
    throw new Error(reply.error || `The ${name} could not be read`);
  const rows: Row[] = Array.isArray(reply?.[name]) ? reply[name] : [];
  const last = lists.get(name);
  lists.set(name, { url, stamp, rows });
  return { rows: last?.url === url ? compare(last.rows, rows) : rows, date };
}

addEventListener('message', async ({ data }: MessageEvent<ListRequest>) => {
  const answer = await read(data).catch(({ message, status, responseData }: RestError) => ({
    error: { message, status, responseData },
  }));
  postMessage({ id: data.id, ...answer } satisfies ListAnswer);
});
