/** The result of a request to the indexed store, as a promise. */
export const requestResult = <T>(request: IDBRequest<T>): Promise<T> =>
  new Promise((done, fail) => {
    request.onsuccess = () => done(request.result);
    request.onerror = () => fail(request.error);
  });

/** A full disk shows only as the transaction's abort. Committing at once lets a write outlive a closing page. */
export function committed({ transaction }: IDBObjectStore): Promise<void> {
  return new Promise((done, fail) => {
    transaction.oncomplete = () => done();
    transaction.onabort = () => fail(transaction.error);
    transaction.commit?.();
  });
}
