/*
 * Follows the browser's offline and online events: progress is saved at both, and a dialog covers
 * the page in between if an attempt is open.
 */
import { sendUnsent } from '../core/outbox/outbox';
import { page } from '../core/page';
import { saveSession } from '../core/session/save-session';
import { currentSession } from '../core/session/session';

const isAttemptOpen = () =>
  Boolean(currentSession.student && currentSession.lesson && currentSession.assessmentStarted);

const overlay = () => document.getElementById('connection-lost-overlay') as HTMLDialogElement | null;

function handleOffline(): void {
  if (!isAttemptOpen()) return;
  saveSession();
  if (!overlay()?.open) overlay()?.showModal();
}

function handleOnline(): void {
  // Closed whether or not an attempt is still open, since it may have ended while offline.
  overlay()?.close();
  if (isAttemptOpen()) {
    saveSession();
    void page.saveAssessmentProgress();
  }
  // Outside the condition, because other things may wait to be sent without an attempt.
  void sendUnsent();
}

/** Says so when an attempt loses the connection, and sends everything once it is back. */
export function watchConnection(): void {
  addEventListener('offline', handleOffline);
  addEventListener('online', handleOnline);
}
