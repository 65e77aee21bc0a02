import check from 'icon:check';
import copy from 'icon:copy';
import { html, render } from 'lit-html';
import { copyToClipboard } from '../../core/files/clipboard';
import { element } from '../elements';
import { documentRoot } from './preview';

/** Without the comments that the templates leave. A `<` in a text is serialised as `&lt;`, so none is touched. */
export const markupOf = (root: HTMLElement): string => root.outerHTML.replace(/<!--.*?-->/g, '');

export function drawCopyButton(isCopied = false): void {
  render(isCopied ? html`${check} Copied!` : html`${copy} Copy`, element('copy-btn'));
}

let feedback: ReturnType<typeof setTimeout> | undefined;

export async function copyExemplar(): Promise<void> {
  const root = documentRoot();
  if (!root) return;
  if (!(await copyToClipboard(root.innerText, markupOf(root)))) return alert('Failed to copy to clipboard.');
  drawCopyButton(true);
  clearTimeout(feedback);
  feedback = setTimeout(() => drawCopyButton(), 2000);
}
