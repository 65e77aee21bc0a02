import chevronDown from 'icon:chevron-down';
import chevronRight from 'icon:chevron-right';
import { html, nothing, render, type TemplateResult } from 'lit-html';
import { repeat } from 'lit-html/directives/repeat.js';
import './grouped-table.css';
import { isFound, searchText } from '../../domain/basics/text';
import { safeBtoa } from '../helpers';
import { whenIdle } from '../when-idle';
import { type Column, classesOf, layOutColumns } from './columns';

export interface Group<Item> {
  /** tells the group apart; its id on the page is made of it */
  key: string;
  title: string;
  items: Item[];
}

interface Look<Item> {
  bodyId: string;
  searchId: string;
  /** how the ids of its groups begin */
  prefix: string;
  columns: Column<Item>[];
  /** the places on the card that a row is on phones and tablets, line by line */
  card: string[];
  empty: string;
  keyOf: (item: Item) => unknown;
  /** the `<tr>` around the cells of an item */
  row: (item: Item, groupId: string, cells: TemplateResult[]) => TemplateResult;
  /** figures and controls beside the title of a group */
  extras: (group: Group<Item>, id: string) => TemplateResult;
  /** what a search finds of a group's header; without it, headers are not searched */
  headerText?: (group: Group<Item>) => string;
  /**
   * Folding a group hides the rows that a search has found, and shows those that it has hidden. Otherwise it hides or shows
   * the whole group.
   */
  togglesEachRow?: boolean;
  /** what is written into its rows from elsewhere */
  onDraw?: () => void;
}

/** A table is on screen at once and complete a moment later; a very long one grows as somebody scrolls. */
const FIRST_LINES = 24;
const MORE_LINES = 60;
const VERY_LONG = 400;
const AHEAD = '300px';

/** What stands in an empty cell. A search finds it like any other text. */
const MISSING = 'N/A';

/** Takes the focus over when its row goes: the next row's own buttons would be pressed by mistake. */
function titleAbove(row: Element): HTMLElement | null {
  let header: Element | null = row;
  while (header && !header.matches('.group-header')) header = header.previousElementSibling;
  return header?.querySelector('button') ?? null;
}

/**
 * A table whose rows stand in groups that can be folded and searched; both last over redraws. A redraw changes
 * only what is different, so that focus, scroll and choices stay.
 */
export class GroupedTable<Item> {
  private groups: Group<Item>[] = [];
  private term = '';
  private readonly ids = new Map<string, string>();
  private readonly folded = new Set<string>();
  /** whether a group was opened or folded by hand while a search is on */
  private readonly openInSearch = new Map<string, boolean>();
  private lines = FIRST_LINES;
  private isWaiting = false;
  private readonly end = new IntersectionObserver(
    entries => {
      if (entries.some(({ isIntersecting }) => isIntersecting)) this.grow();
    },
    { rootMargin: AHEAD },
  );

  private readonly classes: string[];

  constructor(private readonly look: Look<Item>) {
    this.classes = classesOf(look.columns, look.card);
    document.addEventListener('input', ({ target }) => {
      if (target instanceof HTMLInputElement && target.id === look.searchId) this.filter(target.value);
    });
    // Nobody scrolls on paper.
    window.addEventListener('beforeprint', () => {
      if (document.getElementById(look.bodyId)?.offsetParent) this.render(Number.POSITIVE_INFINITY);
    });
  }

  draw(groups: Group<Item>[]): void {
    this.groups = groups;
    const box = document.getElementById(this.look.searchId) as HTMLInputElement | null;
    // What stands in the box is what the table shows, also after a search from the console or a reload.
    if (box?.value) this.term = searchText(box.value.trim());
    else if (box) box.value = this.term;
    this.render();
  }

  filter(term = ''): void {
    this.term = searchText(term.trim());
    this.openInSearch.clear();
    if (this.look.togglesEachRow) this.folded.clear();
    this.lines = FIRST_LINES;
    this.render();
  }

  toggle(groupId: string): void {
    const group = this.groups.find(group => this.idOf(group) === groupId);
    if (!group) return;
    const isOpen = this.look.togglesEachRow ? !this.folded.has(groupId) : this.shown(group).length > 0;
    if (isOpen) this.folded.add(groupId);
    else this.folded.delete(groupId);
    this.openInSearch.set(groupId, !isOpen);
    this.render();
  }

  private idOf({ key }: Group<Item>): string {
    const known = this.ids.get(key);
    if (known) return known;
    // Without their signs, the encodings of two keys can be the same.
    const plain = this.look.prefix + safeBtoa(key).replace(/[^A-Za-z0-9]/g, '');
    const id = [...this.ids.values()].includes(plain) ? `${plain}-${this.ids.size}` : plain;
    this.ids.set(key, id);
    return id;
  }

  private textOf(item: Item): string {
    return this.look.columns.map(({ text }) => text && (text(item) || MISSING)).join(' ');
  }

  private cells(item: Item): TemplateResult[] {
    return this.look.columns.map(
      ({ text, cell = text }, i) => html`
        <td class=${this.classes[i]}>${cell?.(item) || html`<span class="missing">${MISSING}</span>`}</td>
      `,
    );
  }

  private found(group: Group<Item>): Item[] {
    const { term, look } = this;
    if (!term || (look.headerText && searchText(look.headerText(group)).includes(term))) return group.items;
    // Only a name's own words come in any order: "7 A" is a class, and no pupil of Grade 7 whose name has an A.
    const name = look.columns.find(({ place }) => place === 'name')?.text;
    return group.items.filter(
      item => searchText(this.textOf(item)).includes(term) || isFound(searchText(name?.(item)), term),
    );
  }

  /** The rows of a group that are on screen. */
  private shown(group: Group<Item>, found = this.found(group)): Item[] {
    const id = this.idOf(group);
    const isFolded = this.folded.has(id);
    if (this.look.togglesEachRow) return isFolded ? group.items.filter(item => !found.includes(item)) : found;
    const isOpen = this.term ? this.openInSearch.get(id) : !isFolded;
    return isOpen === undefined ? found : isOpen ? group.items : [];
  }

  private drawHead(table: HTMLTableElement): void {
    const { columns, card, prefix } = this.look;
    render(html`<tr>${columns.map(({ heading }) => html`<th>${heading}</th>`)}</tr>`, table.createTHead());
    table.id = `${prefix}table`;
    layOutColumns(table, columns, card);
  }

  private render(room = this.lines): void {
    const body = document.getElementById(this.look.bodyId);
    const table = body?.closest('table');
    if (!body || !table) return;
    if (!table.tHead) this.drawHead(table);
    const drawn: { group: Group<Item>; id: string; rows: Item[]; isOpen: boolean }[] = [];
    let isComplete = true;
    for (const group of this.groups) {
      const found = this.found(group);
      if (!found.length) continue;
      if (room <= 0) {
        isComplete = false;
        break;
      }
      const shown = this.shown(group, found);
      const rows = shown.slice(0, room);
      drawn.push({ group, id: this.idOf(group), rows, isOpen: shown.length > 0 });
      room -= rows.length + 1;
      isComplete = rows.length === shown.length;
    }

    const { columns, empty, keyOf, row, extras } = this.look;
    const templates = repeat(
      drawn,
      ({ id }) => id,
      ({ group, id, rows, isOpen }) => html`
        <tr class="group-header" @click=${() => this.toggle(id)}>
          <th class="row" colspan=${columns.length} scope="rowgroup">
            <button class="group-title" type="button" aria-expanded=${isOpen}>
              <span id="${id}-icon">${isOpen ? chevronDown : chevronRight}</span> ${group.title}
            </button>
            <span class="group-extras">${extras(group, id)}</span>
          </th>
        </tr>
        ${repeat(rows, keyOf, item => row(item, id, this.cells(item)))}
      `,
    );
    const line = (text: string, end = false) => html`
      <tr class="group-note" ?data-end=${end}><td class="empty-state" colspan=${columns.length}>${text}</td></tr>
    `;
    const inUse = body.contains(document.activeElement) && document.activeElement?.closest('tr');
    const title = inUse ? titleAbove(inUse) : null;
    render(
      [
        templates,
        !this.groups.length ? line(empty) : !drawn.length ? line('Nothing matches this search.') : nothing,
        isComplete ? nothing : line('More…', true),
      ],
      body,
    );
    if (inUse && !inUse.isConnected) {
      const next = title?.isConnected ? title : document.getElementById(this.look.searchId);
      next?.focus({ preventScroll: true });
    }
    this.look.onDraw?.();
    this.end.disconnect();
    const last = body.querySelector('[data-end]');
    if (last) this.end.observe(last);
    const all = this.groups.reduce((sum, { items }) => sum + items.length + 1, 0);
    if (last && all <= VERY_LONG) this.growWhenIdle();
  }

  private growWhenIdle(): void {
    if (this.isWaiting) return;
    this.isWaiting = true;
    whenIdle(() => {
      this.isWaiting = false;
      this.grow();
    });
  }

  private grow(): void {
    this.lines += MORE_LINES;
    this.render();
  }
}
