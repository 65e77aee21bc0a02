import trash from 'icon:trash';
import { html, nothing, render, type TemplateResult } from 'lit-html';
import type { Row } from '../../domain/basics/wire';
import { byId } from '../../ui/elements';
import { keepFocus } from '../../ui/keep-focus';
import { updateTableBody } from '../../ui/page-updates';
import { api, onLogout } from './api';

/** The body of a table, by the id of either. */
const bodyOf = (id: string) => document.querySelector<HTMLElement>(`tbody#${id}, #${id} > tbody`)!;

/** Without rows the table says `empty`, or stays blank. */
export function fillTable(id: string, rows: TemplateResult[], empty?: string): void {
  const body = bodyOf(id);
  body.querySelector('.placeholder')?.remove();
  keepFocus(
    () => (empty ? updateTableBody(body, rows, empty) : render(rows, body)),
    () => body.closest<HTMLElement>('.table-box')?.focus({ preventScroll: true }),
  );
}

/** A table whose first read failed must not go on saying "Loading...". */
export async function loadTable(id: string, path: string): Promise<Row> {
  const placeholder = bodyOf(id).querySelector('.placeholder td');
  try {
    return await api(path);
  } catch (error) {
    placeholder?.replaceChildren('This could not be loaded.');
    throw error;
  }
}

export const deleteButton = (title: string, what: unknown, run: () => void): TemplateResult =>
  html`<button class="btn btn-danger btn-icon" type="button" title=${title} aria-label="${title}: ${what}" @click=${run}>${trash}</button>`;

const FIRST_ROWS = 25;
const MORE_ROWS = 200;

/** How far each long list has grown. It stays so when the list is read again, after a deletion for one. */
const grownTo = new Map<string, number>();

onLogout(() => grownTo.clear());

/** For another search, which begins with the first rows. */
export const shrinkTable = (id: string): unknown => grownTo.delete(id);

/** Thousands of rows would make every key of a search slow, so a long list grows on request. */
export function fillLongTable<Item>(
  id: string,
  items: Item[],
  row: (item: Item) => TemplateResult,
  empty?: string,
): void {
  const limit = grownTo.get(id) ?? FIRST_ROWS;
  fillTable(id, items.slice(0, limit).map(row), empty);
  function showMore(): void {
    grownTo.set(id, limit + MORE_ROWS);
    fillLongTable(id, items, row, empty);
    // The button has moved far down, or is gone: the keyboard goes on at the first new row.
    const first = bodyOf(id).children[limit] as HTMLElement;
    first.tabIndex = -1;
    first.focus({ preventScroll: true });
  }
  render(
    html`<span class="soft small" role="status">Showing ${Math.min(limit, items.length).toLocaleString()} of ${items.length.toLocaleString()} found</span>
      ${items.length > limit ? html`<button class="btn" type="button" @click=${showMore}>Show more</button>` : nothing}`,
    byId(`${id}-more`),
  );
}
