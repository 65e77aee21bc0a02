/*
 * Shows a short success message at the end of the page, one at a time, as a new one first removes
 * the one before.
 */
import check from 'icon:check';
import { html, render } from 'lit-html';
import { findById } from '../../ui/elements';

const SHOWN_MS = 2500;
const FADE_MS = 300;

export function _toast(message: string): void {
  findById('mlab-toast')?.remove();
  const toast = Object.assign(document.createElement('div'), {
    id: 'mlab-toast',
    className: 'toast toast-success',
  });
  toast.setAttribute('role', 'status');
  render(html`${check} ${message}`, toast);
  document.body.append(toast);
  setTimeout(() => toast.classList.add('leaving'), SHOWN_MS);
  // Counted from the start: leaving begins at 2500 ms, removal follows at 2800.
  setTimeout(() => toast.remove(), SHOWN_MS + FADE_MS);
}
