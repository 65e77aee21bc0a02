import { withoutInvisible } from '../basics/invisible';
import { bare, columnsOf, endsForm, LRN, namesStudents } from '../people/class-list/columns';
import { readRows, tidyName } from '../people/class-list/rows';
import { listsApart } from '../people/class-list/side-by-side';
import { findTables } from '../people/class-list/tables';
import { withoutListNumber } from '../people/student';

const trimmed = (texts: string[]) => texts.map(text => text.trim()).filter(Boolean);
const unquoted = (text: string) => text.trim().replace(/^"([^"]*)"$/, '$1');
const areMost = (texts: string[], pattern: RegExp) =>
  texts.filter(text => pattern.test(text)).length > texts.length / 2;

/** "DELA CRUZ, JUAN P.", "REYES, JOSE, JR." or "REYES,JOSE,SANTOS,JR." More commas than that part a list. */
const SURNAME_FIRST = /^[^,]*\p{L}[^,]*,[^,]*\p{L}[^,]*(?:,[^,]+){0,2}$/u;

/** "Juan Cruz, Ana Go". Of the surnames in a class list, some are a single word. */
const WHOLE_NAMES = /^[^,]*\p{L}\s+\p{L}[^,]*(?:,[^,]*\p{L}\s+\p{L}[^,]*)+$/u;

/** What stands between the pupils of a class list: "No. MALE", "21 <=== TOTAL FEMALE", "MALE | TOTAL Per Day", an LRN. */
const HEADING =
  /^([^\p{L}]*((fe)?males?|boys|girls|lalaki|babae|total|combined|per day|no|m|f|sex|kasarian|lrn)(?!\p{L}))+[^\p{L}]*$|^[\d-]{6,}$/iu;

/** "No. Name Sex", "CLASS LIST", "Prepared by:", "Class Adviser (Name and Signature)" */
const REMARK = /\b(names?|pangalan|apelyido|list|school (form|id|year)|adviser|signature)\b|\bby:/i;

/**
 * What "Copy Text" gives besides names, and the heading of a section in the dashboard's class list. "Group 1" alone may
 * be drawn, to present first.
 */
const COPIED_MARKS = /^(FRONT OF CLASSROOM|Group \d+:|.+\n\d+\nDelete Section)$|---/gm;

/** A row of the dashboard's class list is copied with a line for each cell. The name is the second, the last an address. */
const ROSTER_ROW = /^\S*\d\S*\n(.+)\n(?:Grade .*|N\/A)\n.+\n(?:\S+@\S+|N\/A)$/gm;

/** A comma, but not that of "Juan Cruz, Jr." In "Ana, JR, Ben", JR is a pupil. */
const BETWEEN_NAMES = /,(?!(?<=[^\s,]\s+[^\s,]+,)\s*(?:[js]r|i{2,3}|iv)\b\.?\s*(?:,|$))/i;

/** Without an LRN, the import reads no second list beside the first. */
function isHeaderOfOne(cells: string[]): boolean {
  const { name, lastName } = columnsOf(cells.map(bare));
  return (name ?? lastName)?.length === 1;
}

/** The rows of a CSV file, or of a table in a PDF, get tabs between their cells, as a spreadsheet copies them. */
function withTabs(lines: string[]): string[] {
  if (lines.length < 2) return lines;
  const isHeader = (line: string) =>
    !line.includes('\t') && !isHeaderOfOne([line]) && isHeaderOfOne(line.split(/[,;]/).map(unquoted));
  if (lines.some(isHeader) || areMost(lines, /"[,;]|[,;]"/))
    return lines.map(line => line.replace(/"([^"]*)"|[,;]/g, (_, quoted?: string) => quoted ?? '\t'));
  const filled = lines.filter(line => /\p{L}/u.test(line) && !HEADING.test(line));
  // Neither "1. Student 1" nor "1. Ana, 2. Ben"
  const row = /^(?!.*(\t|,\s*\d)|\d+\W*\s[^\d,]*\d+$)(\d+[.)]*\s+)+\p{L}/u;
  if (!areMost(filled, row)) return lines;
  // Without a column for the sex, a last "M" is an initial.
  const sex = areMost(filled, /\s[mf](\s+\d.*)?$/i) ? '|[mf](?:\\s+\\d|$)' : '';
  const border = new RegExp(`\\s+(?=\\d|grade\\s|class adviser${sex})|(?<=(?:^|\\s)\\d\\S*)\\s+`, 'gi');
  return lines.map(line => (/^\d|,.*\d/.test(line) ? line.replace(border, '\t') : line));
}

/** The import knows who stands below a header, if that has an LRN. */
function belowHeader(table: string[][]): string[][] | undefined {
  const isWhole = (cells: string[]) => namesStudents(columnsOf(cells.map(bare)));
  const isHeader = table.some(isWhole) ? isWhole : isHeaderOfOne;
  const header = table.find(isHeader);
  if (!header) return;
  // "NAME" may be merged over its parts.
  const isInParts = !table.flat().some(cell => SURNAME_FIRST.test(cell));
  const spansOf = (cells: string[]) =>
    cells.map((_, column) => cells.slice(column + 1).findIndex(Boolean) + 1 || cells.length - column);
  const rowOf = (cells: string[], number: number) => ({
    number,
    cells: [isHeader(cells) && !isWhole(cells) ? 'LRN' : '', ...cells],
    spans: isInParts ? [1, ...spansOf(cells)] : undefined,
  });
  // The first rows may have been copied without their header.
  const rows = [rowOf(header, 0), ...table.map((cells, index) => rowOf(cells, index + 2))];
  const pupils = listsApart(rows).flatMap(part => readRows(findTables(part).blocks));
  return table.map((_, index) =>
    pupils.flatMap(({ isRemark, student: { row, name } }) => (row === index + 2 && !isRemark && name) || []),
  );
}

/** Boys and girls may stand side by side: a row has as many pupils as LRNs. The next names are their parents'. */
function withoutHeader(table: string[][]): string[][] {
  const pupils = [LRN, /^(m|f|(fe)?male)$/i, /\d[/-]\d/]
    .map(mark => Math.max(...table.map(cells => cells.filter(cell => mark.test(cell)).length)))
    .find(Boolean);
  const texts = table.map(cells =>
    cells.map(tidyName).filter(cell => cell && !HEADING.test(cell) && !REMARK.test(cell)),
  );
  // A table may have a whole name in each cell, and one row the whole class.
  const isGrid = (table.length === 1 && !pupils) || texts.flat().every(text => /\p{L}\s+\p{L}/u.test(text));
  return texts.map(row => {
    const names = row.filter(text => !/\d/.test(text));
    const whole = isGrid || names.length === pupils ? names : names.filter(name => /,\s*\p{L}/u.test(name));
    const each = Math.ceil(whole.length / (pupils ?? whole.length));
    return whole.length
      ? whole.filter((_, place) => place % each === 0)
      : trimmed([(names.length ? names : row).join(' ')]);
  });
}

/** "Names: Ana, Ben" has its heading in the line of the names. */
const withoutLabel = (line: string) =>
  unquoted(line.replace(/^[•●▪◦*–-]\s+|^(?!.*(?:adviser|by):)[^:\t]+:\s*(?=\p{L})/giu, ''));

/** Class lists write the surname first; only at least two such lines tell that from two names. Single names have no comma. */
function namesInLines(lines: string[], inTable: string[]): string[] {
  const withComma = [...inTable, ...lines].filter(line => line.includes(','));
  const isSurnameFirst =
    withComma.length > 1 &&
    areMost(withComma, SURNAME_FIRST) &&
    !withComma.every(line => WHOLE_NAMES.test(line));
  return lines.flatMap(line =>
    isSurnameFirst && SURNAME_FIRST.test(line) ? line : trimmed(line.split(BETWEEN_NAMES)).map(unquoted),
  );
}

/**
 * The distinct names of a table, or of a list that is separated by line breaks or commas; those that stand in it more than
 * once; and what seems to be a title, a remark or a signature.
 */
export function parseNames(text: string): Record<'names' | 'repeated' | 'unread', string[]> {
  const list = withoutInvisible(text).replace(COPIED_MARKS, '').replace(ROSTER_ROW, '$1');
  const all = withTabs(list.split(/[\r\n]+/).filter(line => line.trim()));
  const table = all.filter(line => line.includes('\t')).map(line => line.split('\t').map(unquoted));
  const rows = belowHeader(table) ?? withoutHeader(table);
  const inTable = rows.flatMap((names, row) => {
    const [number] = /^\d{1,3}(?=[.)]*\s)/.exec(table[row].join(' ').trim()) ?? [];
    return number ? names.map(name => `${number}. ${name}`) : names;
  });
  // Printed forms number their empty lines, but a class may also be drawn by its numbers.
  const hasNames = /\p{L}/u.test(list);
  const lines = trimmed(all.filter(line => !line.includes('\t')).flatMap(line => line.split(';')))
    .filter(line => !(hasNames && /^\d+\W*$/.test(line)))
    .map(withoutLabel);
  const inLines = namesInLines(lines, inTable);
  const isName = (text: string) => !HEADING.test(text) && (/^\d/.test(text) || !REMARK.test(text));
  const seen = new Set<string>();
  const found = new Set<string>();
  const repeated = new Set<string>();
  // Of two numbered pupils with one name, the second keeps the number, which tells them apart.
  for (const name of [...inTable, ...inLines.filter(isName)]) {
    const [numbered, bare] = [name, withoutListNumber(name)].map(words => words.replace(/\s+/g, ' '));
    const own = found.has(bare) && !seen.has(name) ? numbered : bare;
    if (found.has(own)) repeated.add(own);
    seen.add(name);
    found.add(own);
  }
  // Titles stand above the first pupil, a legend and signatures below the form's last sum.
  const [first, end] = [rows.findIndex(names => names.length), table.findIndex(endsForm)];
  const others = table.filter((_, row) => row > first && !rows[row].length && (end < 0 || row < end));
  const unread = [...others, ...inLines.filter(text => !isName(text)).map(text => [text])]
    .filter(cells => !isHeaderOfOne(cells) && cells.some(cell => /\p{L}/u.test(cell) && !HEADING.test(cell)))
    .map(cells => trimmed(cells).join(' '));
  return { names: [...found], repeated: [...repeated], unread };
}
