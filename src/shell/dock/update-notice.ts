import { afterAttempt } from '../attempt';
import { elementOf } from '../markup';
import { addToDock, removeFromDock } from './dock';
import markup from './update-notice.html?markup';

const SHOWN_MS = 10_000;

/** Waits for the end of an attempt, in which its "Refresh" would count as a violation. */
export function showUpdateToast(): void {
  afterAttempt(() => {
    // Two releases may have come during one attempt.
    if (document.querySelector('.ovr-toast-update')) return;
    const notice = elementOf(markup);
    notice.querySelector('button')!.addEventListener('click', () => location.reload());
    addToDock(notice);
    setTimeout(() => removeFromDock(notice), SHOWN_MS);
  });
}
