import { committed, requestResult } from '../../core/device/indexed-db';
import { placeOf } from '../../core/device/places';
import { TEACHER_DATABASES } from '../../core/device/teacher-keys';
import { isReplaced, type SavedPresentation } from './saved-record';

/**
 * Gives a database's one store, in a transaction of its own at each call. An opening that failed stays failed. A worker
 * can't tell whose records its page shows, and names their place.
 */
function storeOpener(databaseName: string, storeName: string, options?: IDBObjectStoreParameters) {
  const databases = new Map<string, Promise<IDBDatabase>>();
  async function openDB(place: string): Promise<IDBDatabase> {
    const request = indexedDB.open(place, 1);
    request.onupgradeneeded = () => request.result.createObjectStore(storeName, options);
    return requestResult(request);
  }
  return async (mode: IDBTransactionMode, place = placeOf(databaseName)): Promise<IDBObjectStore> => {
    const database = databases.get(place) ?? openDB(place);
    databases.set(place, database);
    return (await database).transaction(storeName, mode).objectStore(storeName);
  };
}

export const openStore = storeOpener(TEACHER_DATABASES.decks, 'presentations', { keyPath: 'id' });

/** A database of its own: the decks' stays at version 1, which tabs with an older page have open. */
export const openPendingPictures = storeOpener(TEACHER_DATABASES.pendingPictures, 'pictures');

/** Writes a deck, unless that would undo what another tab has written since it was opened. Answers whether it did. */
export async function putDeck(
  store: IDBObjectStore,
  record: SavedPresentation,
  openedAt: number,
): Promise<boolean> {
  // The page may be closing, and only what has been asked for by then is still done.
  const isChecked = openedAt !== Number.POSITIVE_INFINITY;
  if (isChecked && isReplaced(await requestResult(store.get(record.id)), record, openedAt)) return false;
  store.put(record);
  await committed(store);
  return true;
}
