import { readJson, writeKey } from './browser-storage';
import { within } from './results';
import { KEYS, progressKey } from './storage-keys';

/**
 * Browsers bring their key-value storage to disk up to a minute late, so one that is killed, or a phone whose
 * battery dies, forgets that minute. What the indexed store has taken is on disk, so a running attempt lies
 * there too.
 */
const DATABASE = 'ovrana_attempt';
const STORE = 'copies';
const RUNNING = 'running';

/** Somebody who types is not interrupted at every key. */
const GATHER_MS = 400;
const READING_MS = 500;

let database: IDBDatabase | undefined;
let opening: Promise<IDBDatabase> | undefined;

function open(): Promise<IDBDatabase> {
  opening ??= new Promise((done, fail) => {
    const request = indexedDB.open(DATABASE, 1);
    request.onupgradeneeded = () => request.result.createObjectStore(STORE);
    request.onerror = () => fail(request.error);
    request.onsuccess = () => {
      database = request.result;
      done(database);
    };
  });
  return opening;
}

let text: string | null | undefined;
let gathering: ReturnType<typeof setTimeout> | undefined;

function put(store: IDBDatabase): void {
  const transaction = store.transaction(STORE, 'readwrite');
  if (!text) transaction.objectStore(STORE).delete(RUNNING);
  else transaction.objectStore(STORE).put(text, RUNNING);
  transaction.commit?.();
}

function write(): void {
  gathering = undefined;
  try {
    if (database) put(database);
    else
      open()
        .then(put)
        .catch(() => {});
  } catch (error) {
    console.warn('⚠️ The attempt lies in the key-value storage only', error);
  }
}

/** Keeps the latest copy of the running attempt. */
export function keepOnDisk(copy: string): void {
  text = copy;
  gathering ??= setTimeout(write, GATHER_MS);
}

/** At once: the page may be gone in a moment, and a finished attempt must not come back. */
export function forgetOnDisk(): void {
  if (text === null) return;
  clearTimeout(gathering);
  text = null;
  write();
}

function read(store: IDBDatabase): Promise<string | undefined> {
  return new Promise((done, fail) => {
    const request = store.transaction(STORE).objectStore(STORE).get(RUNNING);
    request.onsuccess = () => done(request.result);
    request.onerror = () => fail(request.error);
  });
}

interface Copy {
  timestamp?: number;
  currentSession?: { student?: { lrn: string }; lesson?: { code: string } };
}

const attemptIn = (copy: Copy | null): string => {
  const { student, lesson } = copy?.currentSession ?? {};
  return student && lesson ? progressKey(student.lrn, lesson.code) : '';
};

/** Before anybody is brought back: where the browser forgot the last minute, the copies get it again. */
export async function recoverFromDisk(): Promise<void> {
  try {
    const found = await within(READING_MS, open().then(read));
    if (!found) return;
    const kept = JSON.parse(found) as Copy;
    const ofTab = readJson<Copy>(sessionStorage, KEYS.session);
    const copies = [
      ofTab,
      readJson<Copy>(localStorage, KEYS.session),
      readJson<Copy>(localStorage, KEYS.backup),
    ];
    if (copies.some(copy => Number(copy?.timestamp) >= Number(kept.timestamp))) return;
    writeKey(localStorage, attemptIn(kept), found);
    writeKey(localStorage, KEYS.backup, found);
    if (attemptIn(ofTab) === attemptIn(kept)) writeKey(sessionStorage, KEYS.session, found);
  } catch (error) {
    console.warn('⚠️ No copy of an attempt could be read from the indexed store', error);
  }
}
