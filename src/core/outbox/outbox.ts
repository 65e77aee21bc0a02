import { type RestError, reasonOf } from '../api/http';
import { isStorageBlocked, keysOf, readJson, removeKey, writeKeyMakingRoom } from '../device/browser-storage';
import { backUpKey, removeBackedUpKey } from '../device/indexed-backup';
import { nextSaveTime } from '../device/save-time';
import { UNSENT_PREFIX } from '../device/storage-keys';
import { noteListChange } from '../store';
import { UNSENT_LESSON } from './unsent-lesson';

/** Something a person made that has not reached the platform yet. */
export interface Unsent<T> {
  id: string;
  record: T;
  keptAt: number;
  /** the platform's reason for refusing it; it is not sent again by itself */
  refused?: string;
  /** the HTTP status of that refusal */
  refusedWith?: number;
}

/** Resolves once the platform has the record; fails with the reason otherwise. */
type Sender<T> = (record: T, id: string) => Promise<void>;

const senders = new Map<string, Sender<never>>();
const keyOf = (kind: string, id: string) => `${UNSENT_PREFIX}${kind}_${id}`;

/** Records that the device has no room for live at least as long as the page. */
const inMemory = new Map<string, string>();

function store(key: string, text: string): boolean {
  backUpKey(key, text, { atOnce: true });
  if (writeKeyMakingRoom(key, text)) return inMemory.delete(key) || true;
  inMemory.set(key, text);
  return false;
}

function notifyChange(kind: string): void {
  // Lessons that wait stand in the page's list.
  if (kind === UNSENT_LESSON) noteListChange();
  document.dispatchEvent(new CustomEvent('unsent-changed', { detail: kind }));
}

// Another tab may have sent or changed it.
window.addEventListener('storage', ({ key }) => {
  if (key?.startsWith(UNSENT_PREFIX)) notifyChange(key.slice(UNSENT_PREFIX.length).split('_')[0]);
});

/** Each folder sends its own kind of record. */
export function registerSender<T>(kind: string, send: Sender<T>): void {
  senders.set(kind, send as Sender<never>);
}

/**
 * Keeps a record until it has arrived, a newer one in place of the older. One that the platform has just
 * refused (`error`) isn't sent again by itself. Answers whether the device has it.
 */
export function keepUnsent<T>(kind: string, id: string, record: T, error?: RestError): boolean {
  const unsent: Unsent<T> = { id, record, keptAt: nextSaveTime(), ...(error && refusalIn(error)) };
  const isStored = store(keyOf(kind, id), JSON.stringify(unsent));
  notifyChange(kind);
  return isStored;
}

/** Adds to a record that still waits what a try has found out, for the next one. */
export function amendUnsent<T>(kind: string, id: string, changes: Partial<T>): void {
  const unsent = read<T>(keyOf(kind, id));
  if (unsent) store(keyOf(kind, id), JSON.stringify({ ...unsent, record: { ...unsent.record, ...changes } }));
}

export function forgetUnsent(kind: string, id: string): void {
  removeKey('localStorage', keyOf(kind, id));
  removeBackedUpKey(keyOf(kind, id));
  inMemory.delete(keyOf(kind, id));
  notifyChange(kind);
}

/** Whether it outlives this page: a full device has no room for it. */
export const isOnDevice = (kind: string, id: string): boolean => !inMemory.has(keyOf(kind, id));

const read = <T>(key: string): Unsent<T> | null =>
  inMemory.has(key) ? JSON.parse(inMemory.get(key)!) : readJson<Unsent<T>>('localStorage', key);

export function unsentOf<T>(kind: string): Unsent<T>[] {
  const keys = new Set([...keysOf('localStorage'), ...inMemory.keys()]);
  return [...keys]
    .filter(key => key.startsWith(keyOf(kind, '')))
    .map(key => read<T>(key))
    .filter(unsent => unsent !== null)
    .sort((a, b) => a.keptAt - b.keptAt);
}

/** An answer that won't change by asking again. The platform also refuses with status 200. */
export const isRefusal = ({ status = 0 }: { status?: number }): boolean =>
  status === 200 || (status >= 400 && status < 500 && status !== 408 && status !== 429);

const refusalIn = (error: RestError): Pick<Unsent<unknown>, 'refused' | 'refusedWith'> | undefined =>
  isRefusal(error) ? { refused: reasonOf(error), refusedWith: error.status } : undefined;

async function sendOne(kind: string, id: string): Promise<void> {
  const key = keyOf(kind, id);
  const unsent = read(key);
  if (!unsent || unsent.refused) return;
  try {
    await (senders.get(kind) as Sender<unknown>)(unsent.record, id);
    if (read(key)?.keptAt === unsent.keptAt) forgetUnsent(kind, id);
  } catch (error) {
    console.warn(`☁️ A ${kind} waits to be sent`, (error as Error).message);
    const refusal = refusalIn(error as RestError);
    if (!refusal) return;
    store(key, JSON.stringify({ ...unsent, ...refusal }));
    notifyChange(kind);
  }
}

const sendingByKey = new Map<string, Promise<void>>();

export const isBeingSent = (kind: string, id: string): boolean => sendingByKey.has(keyOf(kind, id));

/** Sends one record, whatever else waits. Whoever asks while it is on its way waits for the same try. */
export function sendNow(kind: string, id: string): Promise<void> {
  const key = keyOf(kind, id);
  const sending = sendingByKey.get(key) ?? sendOne(kind, id).finally(() => sendingByKey.delete(key));
  sendingByKey.set(key, sending);
  return sending;
}

async function sendAll(): Promise<void> {
  for (const kind of senders.keys()) {
    for (const { id } of unsentOf(kind)) await sendNow(kind, id);
  }
}

let sending: Promise<unknown> | null = null;

/** Sends what waits, one record at a time and from one tab only. */
export function sendUnsent(): Promise<unknown> {
  const sendOnce = () =>
    // Blocked site data leaves each tab an outbox of its own, and forbids the lock too.
    navigator.locks && !isStorageBlocked()
      ? navigator.locks.request('ovrana-unsent', { ifAvailable: true }, lock =>
          lock ? sendAll() : undefined,
        )
      : sendAll();
  sending ??= sendOnce().finally(() => {
    sending = null;
  });
  return sending;
}
