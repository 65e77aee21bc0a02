import { isAttemptOnScreen, watchAttempt } from './attempt';
import { elementOf } from './markup';

/** A native dialog: it lies above whatever dialog the page has open, and gives the focus back by itself. */
export function createShellDialog(markup: string): HTMLDialogElement {
  const dialog = document.body.appendChild(elementOf<HTMLDialogElement>(markup));
  dialog.addEventListener('click', ({ target }) => {
    if (target === dialog || (target as Element).closest('[data-close]')) dialog.close();
  });
  // Escape and Tab must not reach the dialog below.
  dialog.addEventListener('keydown', event => event.stopPropagation());
  // The monitor takes a focused field for typing, and would overlook a switch of windows.
  watchAttempt(isOnScreen => isOnScreen && dialog.close());
  return dialog;
}

export function showShellDialog(dialog: HTMLDialogElement): void {
  if (!dialog.open && !isAttemptOnScreen()) dialog.showModal();
}
