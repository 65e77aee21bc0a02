import { html, render, type TemplateResult } from 'lit-html';
import { ImportError, PageUpdatedError } from '../../core/retry-import';
import { showToastNotification } from '../messages';

function createNotice(content: string | TemplateResult): HTMLElement {
  const notice = document.createElement('div');
  notice.className = 'banner import-notice';
  notice.setAttribute('role', 'status');
  render(content, notice);
  return notice;
}

/** Says that the page is waiting for its own code, for as long as it does, and when it has given up. */
export function listenForSlowImports(): void {
  const waiting = createNotice('Waiting for the connection… The page goes on by itself.');
  // Stays until it is answered: nothing that this page has not fetched yet can be had without a reload.
  const updated = createNotice(
    html`${new PageUpdatedError().message}<button class="btn" @click=${() => location.reload()}>Reload</button>`,
  );
  document.addEventListener('import-status', ({ detail }) => {
    if (detail === 'waiting') document.body.append(waiting);
    else if (detail === 'done') waiting.remove();
    else if (detail === 'failed') showToastNotification(new ImportError().message, 'error');
    else document.body.append(updated);
  });
}
