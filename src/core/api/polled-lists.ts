import type { Row } from '../../domain/basics/wire';
import { fetchBeforeImport } from '../fetch-before-import';
import { retryImport } from '../retry-import';
import workerUrl from './polled-lists-worker?worker&url';
import { addRows, type ListAnswer, type ListRequest, type RowKey } from './polled-rows';

/** By its name: students, lessons or results. */
export type List = Record<string, Row[]>;

interface PendingRequest {
  request: ListRequest;
  settle: (answer: ListAnswer) => void;
}

let worker: Worker | null = null;
let lastId = 0;
const pendingRequests = new Map<number, PendingRequest>();
/** By address. */
const lists = new Map<string, List>();
/** All rows of a name by their keys, as the worker has them. */
const knownRows = new Map<string, Map<RowKey, Row>>();

interface Reading {
  /** readings asked for later have a higher one */
  order: number;
  /** what it took from the line, headers aside */
  bytes: number;
  /** whether only its length was looked at: it may have changed since it was sent */
  isLengthOnly: boolean;
}

const readings = new WeakMap<object, Reading>();

/** Whether the platform tells by a stamp (`ETag`) or the length that a list is the same, for next to nothing. */
export let isComparable = false;

/** The last reading that a list was the answer to. One that was not read here counts as just read. */
export const readingOf = (list: object): Reading =>
  readings.get(list) ?? { order: lastId, bytes: 0, isLengthOnly: false };

/** Begins anew: the worker, which knows what we know, goes too. */
function restart(message: string): void {
  worker?.terminate();
  worker = null;
  lists.clear();
  knownRows.clear();
  for (const [id, { settle }] of pendingRequests) settle({ id, error: { message } });
  pendingRequests.clear();
}

/** A teacher's lists don't stay in the memory of the next one's page. */
export const forgetLists = (): void => restart('Another teacher has signed in');

function receive({ data }: MessageEvent<ListAnswer>): void {
  isComparable = data.isComparable ?? isComparable;
  const pending = pendingRequests.get(data.id);
  if (!pending) return;
  pendingRequests.delete(data.id);
  const { request, settle } = pending;
  const { name, url, isPart } = request;
  if (data.rows) {
    const rowsBefore = knownRows.get(name);
    const rows = data.rows.map(row => (typeof row === 'object' ? row : rowsBefore!.get(row)!));
    knownRows.set(name, addRows(isPart ? rowsBefore : undefined, rows));
    lists.set(url, { [name]: rows });
  }
  const list = lists.get(url);
  const { id, bytes = 0, isLengthOnly = false } = data;
  const order = isLengthOnly ? readings.get(list!)!.order : id;
  if (list && !data.error) readings.set(list, { order, bytes, isLengthOnly });
  settle(data);
}

/** A worker doesn't tell why it failed. Fetching its file does, and lets the page say that a release has replaced it. */
const checkWorkerFile = (): unknown =>
  retryImport(() => fetchBeforeImport(async () => {}, [workerUrl], import.meta.url), { silent: true }).catch(
    () => {},
  );

function start(): Worker {
  const newWorker = new Worker(workerUrl, { type: 'module' });
  newWorker.addEventListener('message', receive);
  // One that could not start is made anew for the next request.
  newWorker.addEventListener('error', () => {
    restart('Network error: the list could not be read');
    checkWorkerFile();
  });
  return newWorker;
}

/**
 * A list that is polled, read by a worker. The same answer as last time is the very same object, and in a new
 * one the rows that stayed the same are the same objects: callers see at a glance what has changed.
 */
export async function readPolledList(
  url: string,
  name: string,
  isPart: boolean,
  isLengthEnough: boolean,
): Promise<{ reply: List; date?: number }> {
  worker ??= start();
  const request: ListRequest = { id: ++lastId, url, name, isPart, isLengthEnough };
  const answer = await new Promise<ListAnswer>(settle => {
    pendingRequests.set(request.id, { request, settle });
    worker!.postMessage(request);
  });
  if (answer.error) throw Object.assign(new Error(answer.error.message), answer.error);
  return { reply: lists.get(url)!, date: answer.date };
}
