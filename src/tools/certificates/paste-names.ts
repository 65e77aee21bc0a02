/*
 * Turns a pasted list of names into one certificate for each. `pasteNames` leaves the ordinary
 * paste alone unless it lands on the recipient's name, spans several lines, lists at least two
 * names and is confirmed. `addPages` then records history once, so a single undo step covers the
 * whole list.
 */
import { createPage, MAX_PAGES } from '../../domain/tools/certificate';
import { parseNames } from '../../domain/tools/groups';
import { copyBase } from './canvas/apply-to-all';
import { showCurrentPage } from './canvas/canvas';
import { canvasElementAt } from './canvas/floating';
import { controlOf } from './form';
import { pushHistory } from './history';
import { certificates, currentPage } from './state';
import { renewTyping } from './typing-steps';

function addPages([first, ...others]: string[]): void {
  pushHistory();
  const page = currentPage();
  page.name = first;
  for (const name of others) {
    const added = createPage({ ...page, name });
    copyBase(page, added);
    certificates.pages.push(added);
  }
  showCurrentPage();
  renewTyping();
}

/** A class list pasted as the recipient would be one name that runs on: each pupil gets a certificate instead. */
export function pasteNames(event: ClipboardEvent): void {
  if (event.target !== controlOf('name') && canvasElementAt(event)?.dataset.key !== 'name') return;
  const text = event.clipboardData?.getData('text/plain').trim() ?? '';
  if (!/[\r\n]/.test(text)) return;
  const { listed } = parseNames(text);
  if (listed.length < 2 || !confirm(`Make a certificate for each of the ${listed.length} names?`)) return;
  event.preventDefault();
  event.stopPropagation();
  // The current page takes the first name, so a list adds one page fewer than it has names: 5
  // pages and 10 names make 14.
  if (certificates.pages.length + listed.length - 1 > MAX_PAGES) alert(`Maximum ${MAX_PAGES} pages allowed.`);
  else addPages(listed);
}
