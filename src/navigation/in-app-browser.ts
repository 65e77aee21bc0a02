/*
 * Blocks the page with a modal notice that asks the reader to open the address in a standard
 * browser. The notice's button names its action in `data-action`, so `copyLink` is published
 * before the dialog is shown. A press copies the address and reveals the confirmation line inside
 * the same dialog.
 */
import messenger from 'icon:facebook-messenger';
import { html, render } from 'lit-html';
import { publish } from '../core/page';

/** Messenger's own browser loses sessions, so the address is carried over to a real one. */
function copyLink(): void {
  const field = document.createElement('textarea');
  field.value = location.href;
  // The field goes inside the dialog because everything outside an open modal dialog is inert and
  // could not take the selection that `copy` works on.
  document.querySelector('.in-app-browser')?.append(field);
  field.select();
  document.execCommand('copy');
  field.remove();
  document.getElementById('copy-success')?.removeAttribute('hidden');
}

const notice = html`
  <div class="card stack">
    <p class="in-app-sign">${messenger}</p>
    <h2>Browser Not Supported</h2>
    <p>
      You are using Facebook or Messenger's built-in browser. To ensure your assessment works correctly without
      sudden logouts or auto-submits, you must use a standard browser.
    </p>
    <div class="notice info">
      <p><strong>How to fix this:</strong></p>
      <p>1. Tap the <strong>three dots (⋮)</strong> at the top right.</p>
      <p>
        2. Select "<strong>Open in Browser</strong>", "<strong>Open in Chrome</strong>", or
        "<strong>Open in Safari</strong>".
      </p>
    </div>
    <button class="btn btn-primary btn-wide" type="button" data-action="copyLink">Copy Link</button>
    <p id="copy-success" class="notice ok" role="status" hidden>Link copied! Paste it in Chrome/Safari.</p>
  </div>
`;

/** Covers the page for good; the application goes on beneath it. */
export function warnOfInAppBrowser(): void {
  publish({ copyLink });
  const dialog = document.createElement('dialog');
  dialog.className = 'in-app-browser';
  // With `none`, neither Escape nor a click outside closes the dialog.
  dialog.setAttribute('closedby', 'none');
  dialog.setAttribute('aria-label', 'Browser Not Supported');
  render(notice, dialog);
  document.body.append(dialog);
  document.body.style.overflow = 'hidden';
  dialog.showModal();
}
