import type { Row } from '../../domain/basics/wire';
import { abortAfter } from './abort-after';
import { type RestError, request } from './http';
import { addRows, keyOf, type ListAnswer, type ListRequest, type RowKey, type SentRow } from './polled-rows';

/**
 * Reads the teacher's lists off the main thread: a thousand results are some 10 MB of text, asked for every few
 * seconds. The page gets only the rows that have changed.
 */

interface KnownList {
  /** the request that it answered */
  id: number;
  stamp: string;
  /** what the platform may tell as the length of a list that it doesn't stamp: as it is, or as it was sent */
  lengths?: number[];
  rows: Row[];
}

/** By address. */
const lists = new Map<string, KnownList>();
/** All rows of a name by their keys, in whichever list they came. The page keeps the same. */
const knownRows = new Map<string, Map<RowKey, Row>>();

const isSame = (a: unknown, b: unknown) =>
  a === b || (typeof a === 'object' && typeof b === 'object' && JSON.stringify(a) === JSON.stringify(b));

function isSameRow(a: Row, b: Row): boolean {
  const names = Object.keys(b);
  return names.length === Object.keys(a).length && names.every(name => isSame(a[name], b[name]));
}

/** Puts the rows known already in place of the new ones that say the same. */
function withKnownRows({ name, isPart }: ListRequest, rows: Row[]): { rows: Row[]; sent: SentRow[] } {
  const rowsBefore = knownRows.get(name) ?? new Map<RowKey, Row>();
  const sent: SentRow[] = [];
  const list = rows.map(row => {
    const last = rowsBefore.get(keyOf(row));
    const isKnown = last !== undefined && isSameRow(last, row);
    sent.push(isKnown ? keyOf(row) : row);
    return isKnown ? last : row;
  });
  knownRows.set(name, addRows(isPart ? rowsBefore : undefined, list));
  return { rows: list, sent };
}

const LENGTH_LIMIT_MS = 15_000;
const TRIES = 5;

/** Whether the platform tells how long a list is without sending it. The first lists show it. */
let tellsLength = false;
let tries = 0;

/**
 * Whether a list still is as long as when it was sent. To ask costs some 300 bytes. Each address is a new one, or a
 * proxy that keeps replies would go on telling the old length, and a class that begins would stay unseen.
 */
async function isAsLong(url: string, lengths: number[]): Promise<boolean> {
  const { ok, headers } = await abortAfter(LENGTH_LIMIT_MS, signal =>
    fetch(`${url}&at=${Date.now()}`, { method: 'HEAD', signal }),
  );
  return ok && lengths.includes(Number(headers.get('Content-Length')));
}

/** Right after a list was sent, its length is known. Another one may have come of a change meanwhile. */
async function tryLength(url: string, lengths: number[]): Promise<void> {
  if (tellsLength || tries === TRIES) return;
  tries += 1;
  if (!(await isAsLong(url, lengths).catch(() => false))) return;
  tellsLength = true;
  postMessage({ id: 0, isComparable: true } satisfies ListAnswer);
}

async function read(listRequest: ListRequest): Promise<Partial<ListAnswer>> {
  const { id, url, name, isLengthEnough } = listRequest;
  const listBefore = lists.get(url);
  const compared = isLengthEnough && tellsLength ? listBefore?.lengths : undefined;
  const isSame = compared && (await isAsLong(url, compared).catch(() => undefined));
  if (isSame) return { isComparable: true, isLengthOnly: true };

  const { reply, text, tag, date, bytes } = await request(url, {}, lists.get(url)?.stamp);
  const last = lists.get(url);
  // No answer, though the list itself came, or another length, and yet the same list.
  const isMisled = isSame === undefined || (reply === undefined && last === listBefore);
  if (compared && isMisled) tellsLength = false;
  const reading = { date, bytes, isComparable: tag !== null || tellsLength };
  // A reply that has been overtaken by a newer one has nothing to say.
  if (reply === undefined || (last && last.id > id)) return reading;
  // Taken for an empty list, a refusal would let lessons be deleted as having no results.
  if (reply?.success === false || reply?.error)
    throw new Error(reply.error || `The ${name} could not be read`);
  const { rows, sent } = withKnownRows(listRequest, Array.isArray(reply?.[name]) ? reply[name] : []);
  const lengths = tag ? undefined : [new TextEncoder().encode(text).length, bytes];
  lists.set(url, { id, stamp: tag ?? text, lengths, rows });
  if (lengths) void tryLength(url, lengths);
  const isNew = rows.length !== last?.rows.length || rows.some((row, place) => row !== last.rows[place]);
  return { ...reading, rows: isNew ? sent : undefined };
}

addEventListener('message', async ({ data }: MessageEvent<ListRequest>) => {
  const answer = await read(data).catch(({ message, status, responseData, reason }: RestError) => ({
    error: { message, status, responseData, reason },
  }));
  postMessage({ id: data.id, ...answer } satisfies ListAnswer);
});
