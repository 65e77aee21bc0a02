import { retryImport } from '../../core/retry-import';

/** A timer, not the `online` event: a dead connection often still counts as online. */
const RETRY_MS = 10_000;

let started: Promise<unknown> | undefined;

/**
 * Fetches the app shell (bottom bar, palette, consent, offline copy) and starts it for this page, once. Nobody
 * waits for it, and the page works without it.
 */
export function loadShell(networkIdle?: Promise<unknown>): Promise<unknown> {
  started ??= retryImport(() => import('../../shell'), { silent: true }).then(
    ({ startShell }) => startShell(document.documentElement.dataset.page!, networkIdle),
    () => {
      started = undefined;
      setTimeout(loadShell, RETRY_MS, networkIdle);
    },
  );
  return started;
}
