import type { Row } from '../../domain/basics/wire';
import type { ListAnswer, ListRequest } from './polled-lists-worker';

interface List {
  url: string;
  reply: Record<string, Row[]>;
}

interface Waiting {
  name: string;
  url: string;
  settle: (answer: ListAnswer) => void;
}

let worker: Worker | null = null;
let lastId = 0;
const waiting = new Map<number, Waiting>();
const lists = new Map<string, List>();

/** A worker that could not start is made anew for the next request; it then knows none of our lists. */
function fail(): void {
  worker?.terminate();
  worker = null;
  lists.clear();
  const error = { message: 'Network error: the list could not be read' };
  for (const [id, { settle }] of waiting) settle({ id, error });
  waiting.clear();
}

function take({ data }: MessageEvent<ListAnswer>): void {
  const request = waiting.get(data.id);
  if (!request) return;
  waiting.delete(data.id);
  const { name, url, settle } = request;
  const last = lists.get(name)?.reply[name] ?? [];
  if (data.rows) {
    const rows = data.rows.map(row => (typeof row === 'number' ? last[row] : row));
    lists.set(name, { url, reply: { [name]: rows } });
  }
  settle(data);
}

function start(): Worker {
  const started = new Worker(new URL('./polled-lists-worker.ts', import.meta.url), { type: 'module' });
  started.addEventListener('message', take);
  started.addEventListener('error', fail);
  return started;
}

/**
 * A list that is polled, read by a worker. The same answer as last time is the very same object, and in a new
 * one the rows that stayed the same are the same objects: callers see at a glance what has changed.
 */
export async function readList(
  url: string,
  name: string,
): Promise<{ reply: Record<string, Row[]>; date?: number }> {
  worker ??= start();
  const request: ListRequest = { id: ++lastId, url, name };
  const answer = await new Promise<ListAnswer>(settle => {
    waiting.set(request.id, { name, url, settle });
    worker!.postMessage(request);
  });
  if (answer.error) throw Object.assign(new Error(answer.error.message), answer.error);
  return { reply: lists.get(name)!.reply, date: answer.date };
}
