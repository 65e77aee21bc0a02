/**
 * The test files that share a browser run one after the other, and each closes its page while something may
 * still be on its way to the platform. What such a page kept on the device is none of the next file's business,
 * nor is what it had the platform do wrong.
 */
await fetch('/test/usual', { method: 'POST' });
localStorage.clear();
sessionStorage.clear();
for (const { name } of await indexedDB.databases()) {
  await new Promise((done, fail) => {
    const deletion = indexedDB.deleteDatabase(name!);
    deletion.onsuccess = done;
    deletion.onerror = () => fail(deletion.error);
  });
}

export {};
