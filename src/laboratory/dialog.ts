/*
 * Opens and closes the laboratory's dialogs, which are built anew at each opening and removed from
 * the page at closing, so nothing typed carries over to the next.
 */
import { html, type TemplateResult } from 'lit-html';
import { hideDialog, showDialog } from '../ui/dialogs/dialog';
import { dialogHeader } from '../ui/dialogs/dialog-header';
import { drawDialog } from '../ui/dialogs/draw-dialog';
import { findById } from '../ui/elements';

interface LabDialog {
  title: string;
  body: TemplateResult;
  footer?: TemplateResult;
  /** run by the close button, the backdrop and Escape */
  close(): void;
}

/** Takes a dialog off the page, with whatever was typed into it. */
export function closeLabDialog(id: string): void {
  const dialog = findById(id);
  if (!dialog) return;
  hideDialog(dialog);
  dialog.remove();
}

export function closeLabDialogs(): void {
  // `querySelectorAll` returns a fixed list, so removing dialogs during the loop skips none.
  for (const { id } of document.querySelectorAll('.mlab-dialog')) closeLabDialog(id);
}

export function openLabDialog(id: string, { title, body, footer, close }: LabDialog): void {
  closeLabDialog(id);
  const content = html`
    ${dialogHeader(id, title, close)}
    <div class="modal-body stack">${body}</div>
    ${footer && html`<div class="modal-footer">${footer}</div>`}
  `;
  const dialog = drawDialog(id, content, 'close');
  // `closeLabDialogs` finds its dialogs by the class `mlab-dialog`; without it, this one would
  // stay open when a visit ends.
  dialog.classList.add('mlab-dialog', 'modal-wide');
  showDialog(dialog);
}
