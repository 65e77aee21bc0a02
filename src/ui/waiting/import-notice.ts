import { ImportError } from '../../core/retry-import';
import { showToastNotification } from '../messages';

/** Says that the page is waiting for its own code, for as long as it does, and when it has given up. */
export function listenForSlowImports(): void {
  const notice = document.createElement('div');
  notice.className = 'banner import-notice';
  notice.setAttribute('role', 'status');
  notice.textContent = 'Waiting for the connection… The page goes on by itself.';
  document.addEventListener('import-status', ({ detail }) => {
    if (detail === 'waiting') document.body.append(notice);
    else if (detail === 'done') notice.remove();
    else showToastNotification(new ImportError().message, 'error');
  });
}
