import { withTimeout } from '../with-timeout';
import {
  holdKey,
  keysOf,
  readJson,
  readKey,
  removeKey,
  writeKey,
  writeKeyMakingRoom,
} from './browser-storage';
import { requestResult } from './indexed-db';
import { nextSaveTime, noteSaveTime } from './save-time';
import { KEYS, progressKey } from './storage-keys';

const DATABASE = 'ovrana_on_disk';
const STORE = 'keys';

/** Somebody who types is not interrupted at every key. While the page is hidden, timers take up to a second. */
const GATHER_MS = 400;
const READING_MS = 3000;

/** By key, when a copy in the store ended that could not be deleted there. */
type EndedCopies = Record<string, number>;

let database: IDBDatabase | undefined;
let opening: Promise<IDBDatabase> | undefined;

function openBackup(): Promise<IDBDatabase> {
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

/** What each key is to hold; null for nothing. */
const textsByKey = new Map<string, string | null>();
const waitingKeys = new Set<string>();
let gathering: ReturnType<typeof setTimeout> | undefined;

/** Answers whether the store takes them. */
async function writeWaiting(): Promise<boolean> {
  clearTimeout(gathering);
  gathering = undefined;
  try {
    // An open store is written to before the page can go away.
    const transaction = (database ?? (await openBackup())).transaction(STORE, 'readwrite');
    const store = transaction.objectStore(STORE);
    for (const key of waitingKeys) {
      const text = textsByKey.get(key);
      if (text) store.put(text, key);
      else store.delete(key);
    }
    waitingKeys.clear();
    transaction.commit?.();
    return true;
  } catch (error) {
    console.warn('⚠️ The indexed store takes nothing; the key-value storage has to do', error);
    return false;
  }
}

/**
 * Browsers bring their key-value storage to disk up to a minute late, so one that is killed, or a phone whose
 * battery dies, forgets that minute. What the indexed store has taken is on disk, so the few keys that nobody
 * may lose lie there too: the running attempt, what has not been sent yet, and lesson drafts. Answers false where a
 * write at once is refused.
 */
export async function backUpKey(key: string, text: string | null, { atOnce = false } = {}): Promise<boolean> {
  if (textsByKey.get(key) === text) return true;
  textsByKey.set(key, text);
  waitingKeys.add(key);
  if (atOnce || document.hidden) return writeWaiting();
  gathering ??= setTimeout(writeWaiting, GATHER_MS);
  return true;
}

/**
 * At once: the page may be gone in a moment, and what has ended must not come back. Safari cuts pages that were long
 * out of sight off from the indexed store, so what they can't delete there is noted for the next start.
 */
export async function removeBackedUpKey(key: string, mark: string | null = null): Promise<void> {
  if (await backUpKey(key, mark, { atOnce: true })) return;
  const ended = { ...readJson<EndedCopies>('localStorage', KEYS.endedCopies), [key]: nextSaveTime() };
  writeKey('localStorage', KEYS.endedCopies, JSON.stringify(ended));
}

const ENDED = '{"ended":true';

/** In place of the attempt, the moment it ended: the key-value storage may still have it after a kill. */
export function endBackedUpAttempt(): void {
  if (textsByKey.get(KEYS.backup)?.startsWith(ENDED)) return;
  void removeBackedUpKey(KEYS.backup, `${ENDED},"timestamp":${nextSaveTime()}}`);
}

async function readAll(): Promise<[key: string, text: string][]> {
  const store = (await openBackup()).transaction(STORE).objectStore(STORE);
  const [keys, texts] = await Promise.all([requestResult(store.getAllKeys()), requestResult(store.getAll())]);
  return keys.map((key, index) => [String(key), texts[index]]);
}

interface Copy {
  timestamp?: number;
  keptAt?: number;
  ended?: boolean;
  currentSession?: {
    student?: { lrn: string };
    lesson?: { code: string };
    assessmentStarted?: boolean;
    showingResults?: boolean;
  };
}

function parse(text: string | null): Copy {
  try {
    return JSON.parse(text ?? '{}') ?? {};
  } catch {
    return {};
  }
}

function savedAt({ timestamp, keptAt }: Copy): number {
  const time = Number(keptAt ?? timestamp) || 0;
  noteSaveTime(time);
  return time;
}

function attemptIn({ currentSession }: Copy): string {
  const { student, lesson } = currentSession ?? {};
  return student && lesson ? progressKey(student.lrn, lesson.code) : '';
}

function dropAttemptBefore(endedAt: number): void {
  for (const key of [KEYS.session, KEYS.backup]) {
    const copy = parse(readKey('localStorage', key));
    if (copy.currentSession?.assessmentStarted && savedAt(copy) < endedAt) removeKey('localStorage', key);
  }
}

/** The attempt has more than one copy, and the newest of them goes on. */
function recoverAttempt(text: string): void {
  const savedCopy = parse(text);
  if (savedCopy.ended) {
    dropAttemptBefore(savedAt(savedCopy));
    return;
  }
  const ofTab = parse(readKey('sessionStorage', KEYS.session));
  const copies = [
    ofTab,
    parse(readKey('localStorage', KEYS.session)),
    parse(readKey('localStorage', KEYS.backup)),
  ];
  if (copies.some(copy => savedAt(copy) >= savedAt(savedCopy))) return;
  if (savedCopy.currentSession?.showingResults) {
    dropAttemptBefore(savedAt(savedCopy));
    if (!writeKeyMakingRoom(KEYS.session, text)) writeKey('sessionStorage', KEYS.session, text);
    return;
  }
  writeKeyMakingRoom(attemptIn(savedCopy), text);
  // Where the device's storage is full, a new tab has room of its own.
  const needsTab = !writeKeyMakingRoom(KEYS.backup, text) && !savedAt(ofTab);
  if (needsTab || attemptIn(ofTab) === attemptIn(savedCopy)) writeKey('sessionStorage', KEYS.session, text);
}

/** Before anybody is brought back: where the browser forgot the last minute, its storage gets it again. */
export async function recoverFromBackup(): Promise<void> {
  try {
    const knownKeys = keysOf('localStorage');
    const ended = readJson<EndedCopies>('localStorage', KEYS.endedCopies) ?? {};
    for (const [key, text] of await withTimeout(READING_MS, readAll())) {
      if (savedAt(parse(text)) < ended[key]) void removeBackedUpKey(key);
      else if (key === KEYS.backup) recoverAttempt(text);
      else if (
        savedAt(parse(text)) > savedAt(parse(readKey('localStorage', key))) ||
        !knownKeys.includes(key)
      ) {
        if (!writeKeyMakingRoom(key, text)) holdKey(key, text);
      }
    }
    removeKey('localStorage', KEYS.endedCopies);
  } catch (error) {
    console.warn('⚠️ The indexed store could not be read', error);
  }
}
