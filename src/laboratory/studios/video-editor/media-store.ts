import { requestResult } from '../../../core/device/indexed-db';
import { placeOf } from '../../../core/device/owners';
import { DATABASES } from '../../../core/device/storage-keys';
import { withTimeout } from '../../../core/with-timeout';
import { type EditorMedia, readEditorMedia } from '../../../domain/studios/editor-media';
import { sim } from './state';

const STORE = 'media';
/** A store that another tab blocks never answers. */
const TIME_LIMIT_MS = 3000;

let db: IDBDatabase | null = null;

/** Every import of this page, so that none goes missing at the next mount when the store refuses it. */
const memStore = new Map<string, EditorMedia>();

/** Never fails: without a store, the media list lasts as long as the page. */
export async function initDB(): Promise<void> {
  const name = placeOf(DATABASES.videoMedia);
  if (db?.name === name) return;
  if (db) memStore.clear();
  db?.close();
  db = null;
  try {
    const request = indexedDB.open(name, 1);
    request.onupgradeneeded = () => request.result.createObjectStore(STORE, { keyPath: 'id' });
    const opened = await withTimeout(TIME_LIMIT_MS, requestResult(request));
    opened.onclose = opened.onversionchange = () => {
      opened.close();
      db = null;
    };
    db = opened;
  } catch (error) {
    console.warn('⚠️ The media store could not be opened:', error);
  }
}

async function ask<T>(mode: IDBTransactionMode, request: (store: IDBObjectStore) => IDBRequest<T>) {
  try {
    return (
      db &&
      (await withTimeout(
        TIME_LIMIT_MS,
        requestResult(request(db.transaction(STORE, mode).objectStore(STORE))),
      ))
    );
  } catch (error) {
    console.warn('⚠️ The media store failed:', error);
    return null;
  }
}

const dbPut = (media: EditorMedia) => ask('readwrite', store => store.put(media));

const dbGetAll = async () => (await ask('readonly', store => store.getAll())) ?? [];

export async function finalizeImport(media: EditorMedia): Promise<void> {
  memStore.set(media.id, media);
  sim.media.push(media);
  await dbPut(media);
}

export async function loadAllMedia(): Promise<EditorMedia[]> {
  const all = new Map<string, EditorMedia>();
  for (const record of await dbGetAll()) {
    try {
      all.set(record.id, readEditorMedia(record));
    } catch {
      console.warn('⚠️ A damaged media record is left out');
    }
  }
  sim.media = [...new Map([...all, ...memStore]).values()];
  return sim.media;
}
