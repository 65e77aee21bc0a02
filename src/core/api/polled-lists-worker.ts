import type { Row } from '../../domain/basics/wire';
import { type RestError, request } from './http';
import { addRows, keyOf, type ListAnswer, type ListRequest, type RowKey, type SentRow } from './polled-rows';

/**
 * Reads the teacher's lists off the main thread: a thousand results are some 10 MB of text, asked for every few
 * seconds. The page gets only the rows that have changed.
 */

interface Known {
  /** the request that it answered */
  id: number;
  stamp: string;
  rows: Row[];
}

/** By address. */
const lists = new Map<string, Known>();
/** All rows of a name by their keys, in whichever list they came. The page keeps the same. */
const known = new Map<string, Map<RowKey, Row>>();

const isSame = (a: unknown, b: unknown) =>
  a === b || (typeof a === 'object' && typeof b === 'object' && JSON.stringify(a) === JSON.stringify(b));

function isSameRow(a: Row, b: Row): boolean {
  const names = Object.keys(b);
  return names.length === Object.keys(a).length && names.every(name => isSame(a[name], b[name]));
}

/** Puts the rows known already in place of the new ones that say the same. */
function withKnownRows({ name, isPart }: ListRequest, rows: Row[]): { rows: Row[]; sent: SentRow[] } {
  const before = known.get(name) ?? new Map<RowKey, Row>();
  const sent: SentRow[] = [];
  const list = rows.map(row => {
    const last = before.get(keyOf(row));
    const isKnown = last !== undefined && isSameRow(last, row);
    sent.push(isKnown ? keyOf(row) : row);
    return isKnown ? last : row;
  });
  known.set(name, addRows(isPart ? before : undefined, list));
  return { rows: list, sent };
}

async function read(asked: ListRequest): Promise<Partial<ListAnswer>> {
  const { id, url, name } = asked;
  const { reply, text, tag, date, bytes } = await request(url, {}, lists.get(url)?.stamp);
  const reading = { date, bytes, isStamped: tag !== null };
  const last = lists.get(url);
  // A reply that has been overtaken by a newer one has nothing to say.
  if (reply === undefined || (last && last.id > id)) return reading;
  // Taken for an empty list, a refusal would let lessons be deleted as having no results.
  if (reply?.success === false || reply?.error)
    throw new Error(reply.error || `The ${name} could not be read`);
  const { rows, sent } = withKnownRows(asked, Array.isArray(reply?.[name]) ? reply[name] : []);
  lists.set(url, { id, stamp: tag ?? text, rows });
  const isNew = rows.length !== last?.rows.length || rows.some((row, place) => row !== last.rows[place]);
  return { ...reading, rows: isNew ? sent : undefined };
}

addEventListener('message', async ({ data }: MessageEvent<ListRequest>) => {
  const answer = await read(data).catch(({ message, status, responseData }: RestError) => ({
    error: { message, status, responseData },
  }));
  postMessage({ id: data.id, ...answer } satisfies ListAnswer);
});
