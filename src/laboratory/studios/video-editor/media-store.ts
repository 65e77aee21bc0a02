import { requestResult } from '../../../core/device/indexed-db';
import { placeOf } from '../../../core/device/places';
import { VIDEO_MEDIA_DATABASE } from '../../../core/device/studio-keys';
import { withTimeout } from '../../../core/with-timeout';
import { type EditorMedia, readEditorMedia } from '../../../domain/studios/editor-media';
import { sim } from './state';

const STORE = 'media';
/** A store that another tab blocks never answers. */
const TIME_LIMIT_MS = 3000;

/** One person's media. */
export interface Library {
  db: IDBDatabase | null;
  /** every import of this page, so that none goes missing at the next mount when the store refuses it */
  imports: Map<string, EditorMedia>;
}

/** By the name of the database: an answer that comes late still belongs to whoever asked. */
const libraries = new Map<string, Library>();

export function currentLibrary(): Library {
  const name = placeOf(VIDEO_MEDIA_DATABASE);
  const library = libraries.get(name) ?? { db: null, imports: new Map() };
  libraries.set(name, library);
  return library;
}

/** Never fails: without a store, the media list lasts as long as the page. */
export async function initDB(): Promise<void> {
  const library = currentLibrary();
  if (library.db) return;
  try {
    const request = indexedDB.open(placeOf(VIDEO_MEDIA_DATABASE), 1);
    request.onupgradeneeded = () => request.result.createObjectStore(STORE, { keyPath: 'id' });
    const opened = await withTimeout(TIME_LIMIT_MS, requestResult(request));
    opened.onclose = opened.onversionchange = () => {
      opened.close();
      library.db = null;
    };
    library.db = opened;
  } catch (error) {
    console.warn('⚠️ The media store could not be opened:', error);
  }
}

async function ask<T>(
  { db }: Library,
  mode: IDBTransactionMode,
  request: (store: IDBObjectStore) => IDBRequest<T>,
) {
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

const dbPut = (library: Library, media: EditorMedia) => ask(library, 'readwrite', store => store.put(media));

const dbGetAll = async (library: Library) => (await ask(library, 'readonly', store => store.getAll())) ?? [];

export async function finalizeImport(media: EditorMedia, library: Library): Promise<void> {
  library.imports.set(media.id, media);
  if (library === currentLibrary()) sim.media = [...sim.media.filter(({ id }) => id !== media.id), media];
  await dbPut(library, media);
}

export async function loadAllMedia(): Promise<EditorMedia[]> {
  const library = currentLibrary();
  const all = new Map<string, EditorMedia>();
  for (const record of await dbGetAll(library)) {
    try {
      all.set(record.id, readEditorMedia(record));
    } catch {
      console.warn('⚠️ A damaged media record is left out');
    }
  }
  if (library === currentLibrary()) sim.media = [...new Map([...all, ...library.imports]).values()];
  return sim.media;
}
