/*
 * Copies the shown exemplar to the clipboard as plain text and as markup, and confirms it on the
 * button for two seconds. The markup is prepared on a clone, so the page keeps its lit-html
 * markers.
 */
import check from 'icon:check';
import copy from 'icon:copy';
import { html, render } from 'lit-html';
import { copyToClipboard } from '../../../core/files/clipboard';
import { byId } from '../../../ui/elements';
import { documentRoot } from './preview';

/** The document for a word processor: without the templates' comments, and with tables that need no style sheet. */
export function markupOf(root: HTMLElement): string {
  const clone = root.cloneNode(true) as HTMLElement;
  const comments = document.createNodeIterator(clone, NodeFilter.SHOW_COMMENT);
  // A NodeIterator adjusts its position when the current node is removed, so deleting during the
  // walk skips nothing.
  for (let comment = comments.nextNode(); comment; comment = comments.nextNode())
    (comment as Comment).remove();
  for (const table of clone.querySelectorAll('table')) {
    // These properties reflect to attributes, which is how they get into outerHTML.
    Object.assign(table, { border: '1', cellSpacing: '0', cellPadding: '6', width: '100%' });
  }
  for (const cell of clone.querySelectorAll('th, td')) cell.setAttribute('valign', 'top');
  for (const cell of clone.querySelectorAll('.ex-notes, .ex-notes-head')) cell.setAttribute('width', '25%');
  return clone.outerHTML;
}

export function drawCopyButton(isCopied = false): void {
  render(isCopied ? html`${check} Copied!` : html`${copy} Copy`, byId('copy-btn'));
}

let feedback: ReturnType<typeof setTimeout> | undefined;

export async function copyExemplar(): Promise<void> {
  const root = documentRoot();
  if (!root) return;
  if (!(await copyToClipboard(root.innerText, markupOf(root)))) return alert('Failed to copy to clipboard.');
  drawCopyButton(true);
  // Without this, the timer of an earlier copy would cut the new confirmation short.
  clearTimeout(feedback);
  feedback = setTimeout(() => drawCopyButton(), 2000);
}
