/*
 * Offers the shell's commands in a searchable dialog that the keyboard can work. The dialog is
 * built at first need and its rows are remembered in `commandList`; a search then puts the
 * matching ones into the list and selects the first. Keys and clicks both end in `executeCommand`,
 * which counts positions in the filtered list.
 */
import { page } from '../../core/page';
import { createShellDialog, showShellDialog } from '../shell-dialog';
import { ovrPlaySound, toggleSound } from '../sounds';
import markup from './palette.html?markup';

let dialog: HTMLDialogElement | undefined;
/** Every row of the markup, also those that the search has taken off the list. */
let commandList: HTMLElement[] = [];

const field = () => document.getElementById('ovr-command-input') as HTMLInputElement;
const list = () => document.getElementById('ovr-command-results')!;
const listedRows = () => [...list().children] as HTMLElement[];
const selectedIndex = () => listedRows().findIndex(row => row.classList.contains('selected'));

function select(chosen: HTMLElement | undefined): void {
  // All rows are gone through, not just the listed ones, so that a row the search took off does
  // not come back still marked beside the new choice.
  for (const row of commandList) {
    row.classList.toggle('selected', row === chosen);
    row.setAttribute('aria-selected', String(row === chosen));
  }
  field().setAttribute('aria-activedescendant', chosen?.id ?? '');
  chosen?.scrollIntoView({ block: 'nearest' });
}

function renderCommandResults(query: string): void {
  // Phones put a blank behind a suggested word.
  const term = query.trim().toLowerCase();
  const rows = commandList.filter(row =>
    [...row.querySelectorAll('span')].some(({ textContent }) => textContent.toLowerCase().includes(term)),
  );
  list().replaceChildren(...rows);
  list().hidden = !rows.length;
  field().setAttribute('aria-expanded', String(rows.length > 0));
  dialog!.querySelector<HTMLElement>('.empty-state')!.hidden = rows.length > 0;
  select(rows[0]);
}

function navigateResults(direction: 1 | -1): void {
  const rows = listedRows();
  // Both ends wrap round: of 5 rows, 4 + 1 gives 0, and 0 - 1 gives -1, which `at` reads as the
  // last. An empty list gives NaN, read as 0, and nothing is selected.
  select(rows.at((selectedIndex() + direction) % rows.length));
}

/** Runs the row at this position of the list as it is filtered. */
export function executeCommand(index: number): void {
  // A caller may run a command before the palette was ever opened; the rows have to exist by then.
  initCommandPalette();
  const row = listedRows()[index];
  if (!row) return;
  closeCommandPalette();
  const { address, command } = row.dataset;
  if (address) location.assign(address);
  else if (command === 'toggleSound') toggleSound();
  else {
    page.toggleTheme();
    ovrPlaySound('click');
  }
}

function handleKey(event: KeyboardEvent): void {
  if (event.key === 'ArrowDown') navigateResults(1);
  else if (event.key === 'ArrowUp') navigateResults(-1);
  else if (event.key === 'Enter') executeCommand(selectedIndex());
  else return;
  event.preventDefault();
}

function initCommandPalette(): HTMLDialogElement {
  if (dialog?.isConnected) return dialog;
  dialog = createShellDialog(markup);
  // Read before the first search, while the list still holds every row.
  commandList = listedRows();
  for (const row of commandList)
    row.addEventListener('click', () => executeCommand(listedRows().indexOf(row)));
  field().addEventListener('input', () => renderCommandResults(field().value));
  field().addEventListener('keydown', handleKey);
  return dialog;
}

export function openCommandPalette(): void {
  showShellDialog(initCommandPalette());
  field().value = '';
  // An empty term is found in any span, so the search left from last time is undone.
  renderCommandResults('');
}

const closeCommandPalette = () => dialog?.close();

export function toggleCommandPalette(): void {
  if (dialog?.open) closeCommandPalette();
  else openCommandPalette();
}
