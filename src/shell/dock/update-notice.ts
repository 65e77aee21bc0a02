import { afterAttempt } from '../attempt';
import { elementOf } from '../markup';
import { addToDock } from './dock';
import markup from './update-notice.html?markup';

const SHOWN_MS = 10_000;

/** Waits for the end of an attempt, in which its "Refresh" would count as a violation. */
export function showUpdateToast(): void {
  afterAttempt(() => {
    const notice = elementOf(markup);
    notice.querySelector('button')!.addEventListener('click', () => location.reload());
    addToDock(notice);
    setTimeout(() => notice.remove(), SHOWN_MS);
  });
}
