import { afterAttempt } from '../attempt';
import { elementOf } from '../markup';
import { addToDock, removeFromDock } from './dock';
import markup from './update-notice.html?markup';

/** Runs at once, or when the last open dialog has closed: a refresh would cost what is being typed there. */
function afterDialogs(work: () => void): void {
  const isOpen = () => document.querySelector('.modal.active, dialog[open]');
  if (!isOpen()) {
    work();
    return;
  }
  const observer = new MutationObserver(() => {
    if (isOpen()) return;
    observer.disconnect();
    work();
  });
  observer.observe(document.body, { subtree: true, childList: true, attributeFilter: ['class', 'open'] });
}

function showNotice(): void {
  // No second notice: one may be there for an earlier release, or for a script that could not be fetched.
  if (document.querySelector('.ovr-toast-update, .import-notice .btn')) return;
  const notice = elementOf(markup);
  const [refresh, close] = notice.querySelectorAll('button');
  refresh.addEventListener('click', () => location.reload());
  close.addEventListener('click', () => removeFromDock(notice));
  document.addEventListener('import-status', ({ detail }) => detail === 'updated' && removeFromDock(notice));
  addToDock(notice);
}

/** Waits for the end of an attempt, in which its "Refresh" would count as a violation. */
export const showUpdateToast = (): void => afterAttempt(() => afterDialogs(showNotice));
