import { csvField } from '../basics/csv';
import { withoutInvisible } from '../basics/invisible';
import { withoutListNumber } from '../people/student';

const trimmed = (texts: string[]) => texts.map(text => text.trim()).filter(Boolean);

/** "DELA CRUZ, JUAN P.", "REYES, JOSE, JR." or "REYES,JOSE,SANTOS,JR." More commas than that part a list. */
const SURNAME_FIRST = /^[^,]*\p{L}[^,]*,[^,]*\p{L}[^,]*(?:,[^,]+){0,2}$/u;

/** "Juan Cruz, Ana Go". Of the surnames in a class list, some are a single word. */
const WHOLE_NAMES = /^[^,]*\p{L}\s+\p{L}[^,]*(?:,[^,]*\p{L}\s+\p{L}[^,]*)+$/u;

/**
 * What stands between and above the pupils of a class list: "No. MALE", "21 <=== TOTAL FEMALE", "MALE | TOTAL Per Day",
 * "NAME (Last Name, First Name)".
 */
const HEADING =
  /^([^\p{L}]*((fe)?males?|boys|girls|lalaki|babae|total|combined|per day|no)(?!\p{L}))+[^\p{L}]*$|\b(sur)?names?\b|\b(pangalan|apelyido)\b/iu;

/** The last are the headings of the files that this tool writes. */
const NO_NAME = /^(m|f|sex|kasarian|lrn|[\d-]{6,}|((group|row col) )?students?)$/i;

/**
 * What "Copy Text" gives besides names, and the heading of a section in the dashboard's class list. "Group 1" alone may
 * be drawn, to present first.
 */
const COPIED_MARKS = /^(FRONT OF CLASSROOM|Group \d+:|.+\n\d+\nDelete Section)$|---/gm;

/** A row of the dashboard's class list is copied with a line for each cell. The name is the second, the last an address. */
const ROSTER_ROW = /^\S*\d\S*\n(.+)\n(?:Grade .*|N\/A)\n.+\n(?:\S+@\S+|N\/A)$/gm;

/** A comma, but not that of "Juan Cruz, Jr." In "Ana, JR, Ben", JR is a pupil. */
const BETWEEN_NAMES = /,(?!(?<=[^\s,]\s+[^\s,]+,)\s*(?:[js]r|i{2,3}|iv)\b\.?\s*(?:,|$))/i;

const QUOTED_NAME = /"[^"\n,]+,[^"\n]+"/g;

/** The text of a CSV file with one quoted name in each row gets tabs between its cells, as a spreadsheet copies them. */
function withTabs(text: string): string {
  const lines = trimmed(text.split(/[\r\n]+/));
  const rows = lines.filter(
    line => line.match(QUOTED_NAME)?.length === 1 && /[,;]/.test(line.replace(QUOTED_NAME, '')),
  );
  const isCsv = rows.length > 1 && rows.length >= lines.length - 1;
  return isCsv ? text.replace(/"([^"\n]*)"|[,;]/g, (_, quoted?: string) => quoted ?? '\t') : text;
}

/** Rows copied from a spreadsheet or a table, as lines: without LRNs, sexes and other cells that hold no name. */
function linesOfTable(lines: string[]): string[] {
  const rows = lines.filter(line => !HEADING.test(line)).map(line => trimmed(line.split('\t')));
  const namesIn = (cells: string[]) =>
    cells.map(withoutListNumber).filter(cell => !/\d/.test(cell) && !/^(m|f|(fe)?male)$/i.test(cell));
  // A table may have a whole name in each cell.
  const isGrid = rows.every(cells => cells.every(cell => /^\d{1,3}[.)]*$|\p{L}\s+\p{L}/u.test(cell)));
  return rows.flatMap(cells => {
    const names = namesIn(cells);
    if (cells.length === 1 || !names.length) return cells.join(' ');
    // One row may hold the whole class.
    if (rows.length === 1) return names;
    const whole = isGrid ? names : names.filter(name => /,\s*\p{L}/u.test(name));
    // Boys and girls often stand side by side. Beside an LRN or a birth date, the next names are the parents'.
    if (whole.length > 1 && !cells.some(cell => /\d{4}|\d[/-]\d/.test(cell))) return whole;
    const number = /^\d{1,3}[.)]*$/.test(cells[0]) ? `${Number.parseInt(cells[0], 10)}. ` : '';
    return number + (whole[0] ?? names.join(' '));
  });
}

const unquoted = (text: string) => text.replace(/^"([^"]*)"$/, '$1');

/** "Names: Ana, Ben" has its heading in the line of the names. */
const withoutMarks = (line: string) => unquoted(line.replace(/^[•●▪◦*–-]\s+|^[^:\t]+:\s*(?=\p{L})/gu, ''));

/**
 * The distinct names of a list that is separated by line breaks or commas, and those that stand in it more than once.
 * Class lists write the surname first; only at least two such lines tell that from two names. Single names have no
 * comma.
 */
export function parseNames(text: string): { names: string[]; repeated: string[] } {
  const list = withoutInvisible(text).replace(COPIED_MARKS, '').replace(ROSTER_ROW, '$1');
  const lines = linesOfTable(trimmed(withTabs(list).split(/[\r\n;]+/)).map(withoutMarks));
  const withComma = lines.filter(line => line.includes(','));
  const isSurnameFirst =
    withComma.length > 1 &&
    withComma.every(line => SURNAME_FIRST.test(line)) &&
    !withComma.every(line => WHOLE_NAMES.test(line));
  const names = isSurnameFirst
    ? lines
    : trimmed(lines.flatMap(line => line.split(BETWEEN_NAMES))).map(unquoted);
  const seen = new Set<string>();
  const found = new Set<string>();
  const repeated = new Set<string>();
  // Of two numbered pupils with one name, the second keeps the number, which tells them apart.
  for (const name of names) {
    const [numbered, bare] = [name, withoutListNumber(name)].map(words => words.replace(/\s+/g, ' '));
    if (HEADING.test(bare) || NO_NAME.test(bare)) continue;
    const own = found.has(bare) && !seen.has(name) ? numbered : bare;
    if (found.has(own)) repeated.add(own);
    seen.add(name);
    found.add(own);
  }
  return { names: [...found], repeated: [...repeated] };
}

/** Deals the names like cards, so that the sizes of the groups differ by one at most. */
export function dealGroups(names: string[], wanted: number) {
  const count = Math.min(wanted, names.length);
  const groups = Array.from({ length: count }, (_, group) => names.filter((_, k) => k % count === group));
  return { mode: 'groups' as const, groups };
}

export type Groups = ReturnType<typeof dealGroups>;

/** From the front row back; an empty seat is an empty text. */
export function fillSeats(names: string[], rows: number, cols: number) {
  const grid = Array.from({ length: rows }, (_, row) =>
    Array.from({ length: cols }, (_, col) => names[row * cols + col] ?? ''),
  );
  return { mode: 'seats' as const, rows, cols, grid };
}

export type SeatPlan = ReturnType<typeof fillSeats>;
export type Arrangement = Groups | SeatPlan;

/** Names stay bare, unless a spreadsheet would run or misread them. */
const csvName = (name: string) => (/^[=+\-@]|[",]/.test(name) ? csvField(name) : name);

const asLines = (lines: string[]) => lines.map(line => `${line}\n`).join('');

export function arrangementCsv(result: Arrangement): string {
  if (result.mode === 'groups') {
    const members = result.groups.flatMap((names, i) => names.map(name => `Group ${i + 1},${csvName(name)}`));
    return asLines(['Group,Student', ...members]);
  }
  const seats = result.grid.flatMap((names, row) =>
    names.flatMap((name, col) => (name ? `${row + 1},${col + 1},${csvName(name)}` : [])),
  );
  return asLines(['Row,Col,Student', ...seats]);
}

export function arrangementText(result: Arrangement): string {
  if (result.mode === 'groups') {
    return asLines(
      result.groups.flatMap((names, i) => [
        `Group ${i + 1}:`,
        ...names.map((name, k) => `  ${k + 1}. ${name}`),
        '',
      ]),
    );
  }
  const rows = result.grid.map(names => names.map(name => name || '---').join('\t'));
  return asLines(['FRONT OF CLASSROOM', '', ...rows]);
}
