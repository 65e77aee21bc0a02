import { retryImport } from '../../core/retry-import';

/** A timer, not the `online` event: a line that carries nothing often never goes offline. */
const RETRY_MS = 10_000;

let started: Promise<unknown> | undefined;

/**
 * Fetches the app shell (bottom bar, palette, consent, offline copy) and starts it for this page, once. Nobody
 * waits for it, and the page works without it.
 */
export function loadShell(mayUseLine?: Promise<unknown>): Promise<unknown> {
  started ??= retryImport(() => import('../../shell'), { silent: true }).then(
    ({ startShell }) => startShell(document.documentElement.dataset.page!, mayUseLine),
    () => {
      started = undefined;
      setTimeout(loadShell, RETRY_MS, mayUseLine);
    },
  );
  return started;
}
