import { requestResult } from '../../core/device/indexed-db';

const DB_NAME = 'sivra_ppt_db';
const DB_STORE = 'presentations';
const DB_VERSION = 1;

let database: Promise<IDBDatabase> | undefined;

async function openDB(): Promise<IDBDatabase> {
  const request = indexedDB.open(DB_NAME, DB_VERSION);
  request.onupgradeneeded = () => request.result.createObjectStore(DB_STORE, { keyPath: 'id' });
  return requestResult(request);
}

/** The store in a transaction of its own. An opening that failed stays failed. */
export async function openStore(mode: IDBTransactionMode): Promise<IDBObjectStore> {
  database ??= openDB();
  return (await database).transaction(DB_STORE, mode).objectStore(DB_STORE);
}

/** A full disk shows only as the transaction's abort. Committing at once lets a write outlive a closing page. */
export function committed({ transaction }: IDBObjectStore): Promise<void> {
  return new Promise((done, fail) => {
    transaction.oncomplete = () => done();
    transaction.onabort = () => fail(transaction.error);
    transaction.commit?.();
  });
}
