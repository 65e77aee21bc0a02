/*
 * Shows the quick search and the table of shortcuts, each in a shell dialog that is built once and
 * found again by its class.
 */
import './boxes.css';
import { html, render } from 'lit-html';
import { createShellDialog, showShellDialog } from '../shell-dialog';
import helpMarkup from './help.html?markup';
import quickSearchMarkup from './quick-search.html?markup';

const boxOf = (selector: string, markup: string) =>
  document.querySelector<HTMLDialogElement>(selector) ?? createShellDialog(markup);

export function showQuickSearch(): void {
  // The same key press opens the palette, which belongs on top whichever of the two was fetched first.
  const palette = document.querySelector<HTMLDialogElement>('#ovr-command-palette[open]');
  // Modal dialogs lie in the order in which they were shown, so the palette is closed and shown
  // again to come out on top.
  palette?.close();
  showShellDialog(boxOf('.quick-search-modal', quickSearchMarkup));
  palette?.showModal();
}

export function showHelp(shortcuts: Record<string, string>): void {
  const box = boxOf('.help-modal', helpMarkup);
  const rows = Object.entries(shortcuts).map(
    ([combination, action]) => html`<tr><td><kbd>${combination}</kbd></td><td>${action}</td></tr>`,
  );
  // Rendered at each opening, so that added and removed shortcuts show.
  render(rows, box.querySelector('tbody')!);
  showShellDialog(box);
}
