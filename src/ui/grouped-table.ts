import chevronDown from 'icon:chevron-down';
import chevronRight from 'icon:chevron-right';
import { html, nothing, render, type TemplateResult } from 'lit-html';
import { repeat } from 'lit-html/directives/repeat.js';
import './grouped-table.css';
import { safeBtoa } from './helpers';

export interface Group<Item> {
  /** tells the group apart; its id on the page is made of it */
  key: string;
  title: string;
  items: Item[];
  /** beside the title: figures and controls */
  extras?: TemplateResult;
  /** what a search finds of the header; without it, headers are not searched */
  text?: string;
}

export interface RowPlace {
  groupId: string;
  /** a search passes over the row */
  isHidden: boolean;
}

interface Look<Item> {
  bodyId: string;
  searchId: string;
  /** how the ids of its groups begin */
  prefix: string;
  columns: number;
  empty: string;
  keyOf: (item: Item) => unknown;
  /** what a search finds of a row */
  textOf: (item: Item) => string;
  row: (item: Item, place: RowPlace) => TemplateResult;
  /** A fold turns each row by itself, also those that a search hides, and lasts until the next search. */
  turnsRows?: boolean;
}

/** A long table is on screen at once and complete a moment later. */
const FIRST_ROWS = 40;
const MORE_ROWS = 80;

const whenIdle: (work: () => void) => unknown =
  'requestIdleCallback' in window ? work => requestIdleCallback(work, { timeout: 500 }) : setTimeout;

/**
 * A table whose rows stand in groups that can be folded and searched; both last over redraws. A redraw changes
 * only what is different, so that focus, scroll and choices stay.
 */
export class GroupedTable<Item> {
  private groups: (Group<Item> & { id: string })[] = [];
  private term = '';
  private readonly folded = new Set<string>();
  /** groups opened or folded by hand while a search is on */
  private readonly chosen = new Map<string, boolean>();
  private room = FIRST_ROWS;
  private isGrowing = false;

  constructor(private readonly look: Look<Item>) {
    document.addEventListener('input', ({ target }) => {
      if (target instanceof HTMLInputElement && target.id === look.searchId) this.filter(target.value);
    });
  }

  idOf(key: string): string {
    return this.look.prefix + safeBtoa(key).replace(/[^A-Za-z0-9]/g, '');
  }

  draw(groups: Group<Item>[]): void {
    this.groups = groups.map(group => ({ ...group, id: this.idOf(group.key) }));
    const box = document.getElementById(this.look.searchId) as HTMLInputElement | null;
    // What stands in the box is what the table shows, also after a search from the console or a reload.
    if (box?.value) this.term = box.value.trim().toLowerCase();
    else if (box) box.value = this.term;
    this.render();
  }

  filter(term = ''): void {
    this.term = term.trim().toLowerCase();
    this.chosen.clear();
    if (this.look.turnsRows) this.folded.clear();
    this.render();
  }

  toggle(groupId: string): void {
    const group = this.groups.find(({ id }) => id === groupId);
    if (!group) return;
    const isOpen = this.look.turnsRows ? !this.folded.has(groupId) : this.shown(group).size > 0;
    if (isOpen) this.folded.add(groupId);
    else this.folded.delete(groupId);
    this.chosen.set(groupId, !isOpen);
    this.render();
  }

  private found({ items, text }: Group<Item>): Item[] {
    const { term } = this;
    if (!term || text?.toLowerCase().includes(term)) return items;
    return items.filter(item => this.look.textOf(item).toLowerCase().includes(term));
  }

  private shown(group: Group<Item> & { id: string }, found = this.found(group)): Set<Item> {
    const isFolded = this.folded.has(group.id);
    if (this.look.turnsRows) {
      const rows = new Set(found);
      return isFolded ? new Set(group.items.filter(item => !rows.has(item))) : rows;
    }
    const isOpen = this.term ? this.chosen.get(group.id) : !isFolded;
    return new Set(isOpen === undefined ? found : isOpen ? group.items : []);
  }

  private render(): void {
    const body = document.getElementById(this.look.bodyId);
    if (!body) return;
    const { columns, empty, keyOf, row } = this.look;
    const isComplete = this.room === Number.POSITIVE_INFINITY;
    let room = this.room;
    let waiting = 0;

    const drawn = this.groups.map(group => {
      const found = this.found(group);
      const shown = this.shown(group, found);
      // What a search hides stays in place, ready to come back; a folded group has no rows.
      const isFolded = !shown.size && this.folded.has(group.id);
      const wanted = isFolded ? [] : isComplete ? group.items : [...shown];
      const rows = wanted.slice(0, room);
      room -= rows.length;
      waiting += wanted.length - rows.length;
      return { ...group, rows, shown, isHidden: this.term !== '' && !found.length };
    });

    const templates = repeat(
      drawn,
      ({ id }) => id,
      ({ id, title, extras, rows, shown, isHidden }) => html`
        <tr class="group-header" ?hidden=${isHidden} @click=${() => this.toggle(id)}>
          <th colspan=${columns} scope="rowgroup">
            <button class="group-title" type="button" aria-expanded=${shown.size > 0}>
              <span id="${id}-icon">${shown.size > 0 ? chevronDown : chevronRight}</span> ${title}
            </button>
            ${extras ?? nothing}
          </th>
        </tr>
        ${repeat(rows, keyOf, item => row(item, { groupId: id, isHidden: !shown.has(item) }))}
      `,
    );
    const none = html`<tr class="group-header"><td class="empty-state" colspan=${columns}>${empty}</td></tr>`;
    render(this.groups.length ? templates : none, body);
    if (!isComplete) this.grow(waiting);
  }

  /** Draws the rest when nobody waits for the page. */
  private grow(waiting: number): void {
    if (this.isGrowing) return;
    this.isGrowing = true;
    whenIdle(() => {
      this.isGrowing = false;
      this.room = waiting > MORE_ROWS ? this.room + MORE_ROWS : Number.POSITIVE_INFINITY;
      this.render();
    });
  }
}
