import { delay } from './delay';

const PAUSES_MS = [300, 700, 1000, 2000, 4000, 8000];
const NOTICE_AFTER_MS = 1500;

/** What the person is told of the imports they wait for; `ui/waiting/import-notice.ts` shows it. */
export type ImportStatus = 'waiting' | 'done' | 'failed' | 'updated';

declare global {
  interface DocumentEventMap {
    'import-status': CustomEvent<ImportStatus>;
  }
}

/** The code could not be fetched. The next call tries again. */
export class ImportError extends Error {
  override message = 'This part of the page could not be loaded. Check your connection and try again.';
}

/** A newer release has taken the place of this page's files: only a reload helps. */
export class PageUpdatedError extends ImportError {
  override message = 'This page was updated. Reload it to go on.';
}

/** What a tool says of a failed import in words of its own, unless only a reload helps. */
export const importFailure = (error: unknown, words: string): string =>
  error instanceof PageUpdatedError ? error.message : words;

const announce = (detail: ImportStatus) =>
  document.dispatchEvent(new CustomEvent('import-status', { detail }));

async function importWithRetries<T>(load: () => Promise<T>): Promise<T> {
  for (let attempt = 0; ; attempt++) {
    try {
      return await load();
    } catch (error) {
      // A failed fetch is a TypeError. Anything else comes from the module itself and would only repeat.
      if (!(error instanceof TypeError)) throw error;
      if (error.cause === 404) {
        announce('updated');
        throw new PageUpdatedError(undefined, { cause: error });
      }
      if (attempt === PAUSES_MS.length) throw new ImportError(undefined, { cause: error });
      await delay(PAUSES_MS[attempt]);
    }
  }
}

let slowImports = 0;

/**
 * Every `import()` goes through here: it is retried for about 16 s, and the person is told while it is slow.
 * `silent` is for what nobody waits for, and for callers that show their own progress and failure.
 */
export async function retryImport<T>(load: () => Promise<T>, { silent = false } = {}): Promise<T> {
  if (silent) return importWithRetries(load);
  let isSlow = false;
  const timer = setTimeout(() => {
    isSlow = true;
    slowImports += 1;
    announce('waiting');
  }, NOTICE_AFTER_MS);
  try {
    return await importWithRetries(load);
  } catch (error) {
    if (error instanceof ImportError && !(error instanceof PageUpdatedError)) announce('failed');
    throw error;
  } finally {
    clearTimeout(timer);
    if (isSlow && --slowImports === 0) announce('done');
  }
}
