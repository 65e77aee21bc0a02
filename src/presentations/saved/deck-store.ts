import { committed, requestResult } from '../../core/device/indexed-db';
import { readStoredList } from '../../core/device/stored-list';
import { TEACHER_KEYS } from '../../core/device/teacher-keys';
import { openStore, putDeck } from './deck-database';
import { clearPendingWrite, withPendingWrite, writeRecords } from './pending-writes';
import { changedAt, isReplaced, type SavedCard, type SavedPresentation } from './saved-record';

/** Decks live in the indexed store; where that can't be opened, in one list of the local storage. */

/**
 * Safari cuts a page that was long out of sight off from its databases until it is loaded anew. The connection is
 * "closing" or "lost" then, and the decks are all there.
 */
const isCutOff = ({ message }: Error) => /connection/i.test(message);

async function objectStore(mode: IDBTransactionMode): Promise<IDBObjectStore | null> {
  try {
    return await openStore(mode);
  } catch (error) {
    if (isCutOff(error as Error)) throw error;
    console.warn('⚠️ The indexed store of decks is not available, using local storage:', error);
    return null;
  }
}

const getSavedPresentationsLS = () =>
  readStoredList<SavedPresentation>(TEACHER_KEYS.pptPresentations).filter(({ id }) => typeof id === 'string');

function setSavedPresentationsLS(list: SavedPresentation[]): void {
  if (!writeRecords(TEACHER_KEYS.pptPresentations, list)) throw new Error('Local storage is full');
}

export async function idbGet(id: string): Promise<SavedPresentation | undefined> {
  const store = await objectStore('readonly');
  return store ? requestResult(store.get(id)) : getSavedPresentationsLS().find(record => record.id === id);
}

/** A deck as the teacher left it. */
export async function getLatestRecord(id: string): Promise<SavedPresentation | undefined> {
  const stored = await idbGet(id);
  return stored && withPendingWrite(stored);
}

function saveToLS(record: SavedPresentation, openedAt: number): boolean {
  const list = getSavedPresentationsLS();
  const stored = list.find(({ id }) => id === record.id);
  if (isReplaced(stored, record, openedAt)) return false;
  setSavedPresentationsLS(
    !stored ? [record, ...list] : list.map(other => (other.id === record.id ? record : other)),
  );
  return true;
}

/** Answers whether it is stored: not if another tab has written the record since it was opened here. */
export async function idbPut(
  record: SavedPresentation,
  openedAt = Number.POSITIVE_INFINITY,
): Promise<boolean> {
  // A page that is cut off writes to the list as well, and the next start moves the deck from there.
  const store = await objectStore('readwrite').catch(() => null);
  return store ? putDeck(store, record, openedAt) : saveToLS(record, openedAt);
}

export async function idbDelete(id: string): Promise<void> {
  const store = await objectStore('readwrite');
  // First, or the next start would move an older copy back.
  setSavedPresentationsLS(getSavedPresentationsLS().filter(record => record.id !== id));
  if (store) {
    store.delete(id);
    await committed(store);
  }
  clearPendingWrite(id);
}

const cardOf = ({
  presentationData: _deck,
  slideImages: _images,
  slideBackgrounds: _backgrounds,
  ...card
}: SavedPresentation): SavedCard => card;

/** One record at a time: with their pictures, all of them would not fit a phone's memory. */
async function idbGetAll(store: IDBObjectStore): Promise<SavedCard[]> {
  const cards: SavedCard[] = [];
  const request = store.openCursor();
  for (let cursor = await requestResult(request); cursor; cursor = await requestResult(request)) {
    cards.push(cardOf(cursor.value));
    cursor.continue();
  }
  return cards;
}

/** Newest first. */
export async function getSavedPresentations(): Promise<SavedCard[]> {
  const store = await objectStore('readonly');
  const cards = store ? await idbGetAll(store) : getSavedPresentationsLS().map(cardOf);
  return cards.sort((a, b) => changedAt(b) - changedAt(a));
}

/** Moves the decks that the database lacks, or holds in an older state, out of the fallback list. */
export async function migrateToIndexedDB(): Promise<void> {
  for (const record of getSavedPresentationsLS()) {
    const store = await objectStore('readwrite');
    if (!store) return;
    const held: SavedPresentation | undefined = await requestResult(store.get(record.id));
    if (held && changedAt(held) >= changedAt(record)) continue;
    store.put(record);
    await committed(store);
    setSavedPresentationsLS(getSavedPresentationsLS().filter(({ id }) => id !== record.id));
  }
}
