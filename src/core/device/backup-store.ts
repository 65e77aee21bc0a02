const DATABASE = 'ovrana_on_disk';
export const STORE = 'keys';

/** Somebody who types is not interrupted at every key. */
const GATHER_MS = 400;

let database: IDBDatabase | undefined;
let opening: Promise<IDBDatabase> | undefined;

export function openBackup(): Promise<IDBDatabase> {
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

const waitingTexts = new Map<string, string | null>();
let gathering: ReturnType<typeof setTimeout> | undefined;

/** Answers whether the store takes them. */
export async function writeWaiting(): Promise<boolean> {
  clearTimeout(gathering);
  gathering = undefined;
  try {
    // An open store is written to before the page can go away.
    const transaction = (database ?? (await openBackup())).transaction(STORE, 'readwrite');
    const store = transaction.objectStore(STORE);
    for (const [key, text] of waitingTexts) {
      if (text) store.put(text, key);
      else store.delete(key);
    }
    waitingTexts.clear();
    transaction.commit?.();
    return true;
  } catch (error) {
    console.warn('⚠️ The indexed store takes nothing; the key-value storage has to do', error);
    return false;
  }
}

/** A text of null deletes the key. */
export type Write = [key: string, text: string | null, atOnce: boolean];

/** Answers false where a write at once is refused. */
export async function queueWrite(...[key, text, atOnce]: Write): Promise<boolean> {
  waitingTexts.set(key, text);
  if (atOnce) return writeWaiting();
  gathering ??= setTimeout(writeWaiting, GATHER_MS);
  return true;
}
