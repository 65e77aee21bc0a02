/*
 * Draws one real table with the page's styles, and checks which columns show at several widths,
 * where cells land on a card, and what a search finds. The table is built once and shared by the
 * tests, while each test gets a fresh empty body, which the table looks up by id at every drawing.
 * Its search term therefore outlasts a test, but its head does not.
 */
import { html } from 'lit-html';
import { afterEach, beforeEach, expect, it } from 'vitest';
import { page as browser, cdp } from 'vitest/browser';
import '../styles/index.css';
import { find, findAll, showScreen, until } from '../../testing/screen';
import { GroupedTable } from './grouped-table';

interface Row {
  name: string;
  minutes: number;
}

const rows: Row[] = [
  { name: 'Pinakanakakapagpabagabagdamdamin'.repeat(3), minutes: 12 },
  { name: 'Reyes, Ana', minutes: 105 },
];

const table = new GroupedTable<Row>({
  bodyId: 'rows',
  searchId: 'search',
  prefix: 'group-',
  columns: [
    { heading: 'Name', place: 'name', width: 10, grow: 1, text: ({ name }) => name },
    { heading: 'Lesson', width: 10, grow: 1, inTitle: true, text: () => 'Adding fractions' },
    { heading: 'Score', place: 'score', width: 5, text: () => '80%' },
    // What somebody adds who copies the column above, and guesses its width.
    { heading: 'Time taken', place: 'score', width: 3, text: ({ minutes }) => `${minutes} min` },
    {
      heading: 'Actions',
      place: 'actions',
      width: 6,
      buttons: true,
      // Without `text`, this column adds nothing to what a search looks through.
      cell: () => html`<button type="button">Delete</button>`,
    },
  ],
  card: ['name score', 'actions actions'],
  empty: '',
  keyOf: ({ name }) => name,
  extras: () => html``,
  row: (_, groupId, cells) => html`<tr class=${groupId}>${cells}</tr>`,
});

const media = (name: string) => cdp().send('Emulation.setEmulatedMedia', { media: name });

beforeEach(() => {
  // No head here: the table draws one, and lays out its columns, when it finds none.
  showScreen('<div class="table-box"><table class="table grouped"><tbody id="rows"></tbody></table></div>');
});

// An empty name ends the emulation, so that print rules do not leak into the next test.
afterEach(() => media(''));

/** The text of what is cut off, covers something else or is out of view. */
function misplaced(): string[] {
  const box = find<HTMLElement>('.table-box').getBoundingClientRect();
  return findAll('.grouped :is(th, td):not([colspan])').flatMap(cell => {
    // A range measures the text itself, which can be wider than the cell around it. Half a pixel
    // is allowed for rounding.
    const range = document.createRange();
    range.selectNodeContents(cell);
    const text = range.getBoundingClientRect();
    const { left, right } = cell.getBoundingClientRect();
    const isInside = text.left >= left && text.right <= right + 0.5 && right <= box.right;
    // Columns that are hidden on purpose have no place to be wrong in.
    return isInside || !cell.checkVisibility() ? [] : cell.innerText;
  });
}

// As the box narrows, Lesson goes first, since the group's title says it, then the time. On paper
// Lesson and Actions are left out at any width.
it.each([
  ['screen', 1280, 700, 'Name Lesson Score Time taken Actions'],
  ['screen', 1280, 580, 'Name Score Time taken Actions'],
  ['screen', 1280, 400, 'Name Score Actions'],
  ['print', 720, 688, 'Name Score Time taken'],
])('on %s in %i px, a box of %i px shows %s', async (medium, viewport, width, headings) => {
  await browser.viewport(viewport, 740);
  await media(medium);
  find<HTMLElement>('.table-box').style.width = `${width}px`;
  table.draw([{ key: 'a', title: 'Adding fractions', items: rows }]);
  const shown = findAll('thead th').filter(heading => heading.checkVisibility());
  expect(shown.map(heading => heading.innerText).join(' ')).toBe(headings);
  // Until they come into view, rows take no part in how wide the table is.
  await until(() => find('td').checkVisibility({ contentVisibilityAuto: true }));
  expect(misplaced()).toEqual([]);
});

it('puts a column without a place of its own below the others on a card, and says what it is', async () => {
  // Below 1021 px on screen each row is a card.
  await browser.viewport(320, 740);
  table.draw([{ key: 'a', title: 'Adding fractions', items: rows }]);
  // The skipped cell is Lesson, which is in the row but hidden on cards.
  const [name, , score, time, actions] = findAll('.grouped tr:last-child td');
  expect(misplaced()).toEqual([]);
  expect(score.getBoundingClientRect().top).toBe(name.getBoundingClientRect().top);
  // A column without a place spans a whole line after the named areas, here under the buttons.
  expect(time.getBoundingClientRect().top).toBeGreaterThanOrEqual(actions.getBoundingClientRect().bottom);
  expect(getComputedStyle(time, '::before').content).toBe('"Time taken: "');
});

it('a search finds a name in whichever order it is typed, and other words as they stand side by side', () => {
  table.draw([{ key: 'a', title: 'Grade 7', items: rows }]);
  const found = (term: string) => {
    table.filter(term);
    return findAll('#rows .name').map(({ textContent }) => textContent);
  };
  const [{ name }] = rows.slice(1);
  // "ana reyes" matches the name in any order. "fractions 80" runs across two neighbouring
  // columns, as their texts are joined by a space. "adding ana" takes words from two columns that
  // do not stand side by side, so nothing is found.
  expect([found('ana reyes'), found('fractions 80'), found('adding ana')]).toEqual([
    [name],
    rows.map(({ name }) => name),
    [],
  ]);
  // Clears the term, which the shared table would otherwise apply to its next drawing.
  table.filter();
});
