import { withoutInvisible } from '../basics/invisible';
import { bare, columnsOf, endsForm, LRN } from '../people/class-list/columns';
import { readRows, tidyName } from '../people/class-list/rows';
import { listsApart } from '../people/class-list/side-by-side';
import { findTables } from '../people/class-list/tables';
import { withoutListNumber } from '../people/student';

const unquoted = (text: string) => text.trim().replace(/^"([^"]*)"$/, '$1');
const partsOf = (line: string, border: RegExp) => line.split(border).map(unquoted);
const areMost = (texts: string[], pattern: RegExp) =>
  texts.filter(text => pattern.test(text)).length > texts.length / 2;

/** "DELA CRUZ, JUAN P." or "REYES,JOSE,SANTOS,JR." More commas than that part a list. */
const SURNAME_FIRST = /^[^,]*\p{L}[^,]*(,[^,]+){1,3}$/u;
/** Unlike "Juan Cruz, Ana Go", one of the surnames in a class list is a single word. */
const SINGLE_WORD = /(^|,)(?![^,]*\p{L}\s+\p{L})/u;

/** What stands between the pupils of a class list: "No. MALE", "21 <=== TOTAL FEMALE", "MALE | TOTAL Per Day", an LRN. */
const HEADING =
  /^([^\p{L}]*((fe)?males?|boys|girls|lalaki|babae|total|combined|per day|no|m|f|sex|kasarian|lrn)(?!\p{L}))+[^\p{L}]*$|^[\d-]{6,}$/iu;

/** "No. Name Sex", "GRADE 7 - RIZAL", "This is the class:", "Class Adviser (Name and Signature)" */
const REMARK =
  /\b(names?|pangalan|apelyido|list|school (form|id|year)|adviser|signature|tardy|remarks|passed|failed)\b|\bby:|^grade \d+\W+\p{L}|[:!?]$/iu;

const isName = (text: string) => text !== '' && !HEADING.test(text) && !REMARK.test(text);

/** "• Ana" has a mark, and "Names: Ana, Ben" its heading in the line of the names. */
const LABEL = /^[•●▪◦*–-]\s+|^(?!.*(?:adviser|by):)[^:]+:\s*(?=\p{L})/iu;

/**
 * Copied from this tool's "Copy Text", and from the dashboard's class list: the heading of a section, and a line for each
 * cell of a row, of which the second is the name. "Group 1" alone may be drawn, to present first.
 */
const COPIED =
  /^(?:FRONT OF CLASSROOM|Group \d+:|.+\n\d+\nDelete Section|\S*\d\S*\n(.+)\n(?:Grade .*|N\/A)\n.+\n(?:\S+@\S+|N\/A))$/gm;

/** Spreadsheet programs copy a cell of several lines in quotes. */
const LINES_IN_CELL = /(?<=^|\t)"[^"\t]*\n[^"\t]*"(?=\t|\r?$)/gm;

/** A comma, but not that of "Juan Cruz, Jr." In "Ana, JR, Ben", JR is a pupil. */
const BETWEEN_NAMES = /,(?!(?<=[^\s,]\s+[^\s,]+,)\s*(?:[js]r|i{2,3}|iv)\b\.?\s*(?:,|$))/i;

/** "NAME" may be merged over its parts. Without an LRN, the import reads no second list beside the first. */
function isHeader(cells: string[]): boolean {
  const { lrn, name, lastName } = columnsOf(cells.map(bare));
  const names = lastName ?? name?.filter(column => cells[column + 1] !== '') ?? [];
  return cells.length > 1 && (lrn ? names.length > 0 : names.length === 1);
}

/** The cells of each line, also of a CSV file or of a numbered row in a PDF */
function cellsOf(lines: string[]): string[][] {
  const isCsv = lines.some(line => isHeader(partsOf(line.replace(/\(.*?\)/g, ''), /[,;]/)));
  const quoted = isCsv ? /[,;]/ : /"[,;]|[,;]"/;
  // Neither "1. Student 1" nor "1. Ana, 2. Ben"
  const numbered = /^(?!.*(\t|,\s*\d)|\d+\W*\s[^\d,]*\d+$)(\d+[.)]*\s+)+[<=\s]*\p{L}/u;
  const border = /\s+(?=\d|[mf]\s+\d+[-/]|grade\s|class adviser)|(?<=(?:^|\s)\d\S*)\s+|;/gi;
  return lines.map(line => {
    // "Juan; Ana", but not "Cruz, Juan; Go, Ana"
    if (!isCsv && !line.includes(',')) line = line.replaceAll(';', ',');
    if (quoted.test(line)) line = line.replace(/"([^"]*)"|[,;]/g, (_, text?: string) => text ?? '\t');
    return partsOf(line, numbered.test(line) ? border : /[\t;]/);
  });
}

/** The import reads nobody without a column for the LRN. */
function belowHeader(table: string[][]): string[][] {
  const hasLrn = (cells: string[] = []) => Boolean(columnsOf(cells.map(bare)).lrn);
  // The second line of a header may have another "Name", that of the guardian.
  const lacksLrn = (number: number) =>
    isHeader(table[number]) && !hasLrn(table[number]) && !hasLrn(table[number - 1]);
  const rows = table.map((cells, number) => ({ number, cells: [lacksLrn(number) ? 'LRN' : '', ...cells] }));
  const names: string[][] = table.map(() => []);
  for (const { isRemark, student } of listsApart(rows).flatMap(part => readRows(findTables(part).blocks)))
    if (student.name && !isRemark) names[student.row].push(student.name);
  return names;
}

/** Boys and girls may stand side by side: a row has as many pupils as LRNs. The next names are their parents'. */
function withoutHeader(table: string[][]): string[][] {
  const most = (mark: RegExp) => Math.max(...table.map(row => row.filter(cell => mark.test(cell)).length));
  const pupils = most(LRN) || most(/^(m|f|(fe)?male)$/i);
  const rows = table.map(cells => cells.map(tidyName).filter(isName));
  // A table may have a whole name in each cell, and one row the whole class.
  const isGrid = (table.length === 1 && !pupils) || !rows.flat().some(text => SINGLE_WORD.test(text));
  return rows.map(texts => {
    const names = texts.filter(text => !/\d/.test(text));
    const whole = isGrid ? names : names.filter(name => /, \p{L}/u.test(name));
    const each = Math.ceil(whole.length / (pupils || whole.length));
    if (whole.length) return whole.filter((_, place) => place % each === 0);
    return texts.length ? [(names.length ? names : texts).join(' ')] : [];
  });
}

/**
 * The distinct names of a table, or of a list that is separated by line breaks or commas; those that stand in it more than
 * once; and what seems to be a title, a remark or a signature.
 */
export function parseNames(text: string): Record<'names' | 'repeated' | 'unread', string[]> {
  const list = withoutInvisible(text)
    .replace(LINES_IN_CELL, cell => cell.replace(/\s+/g, ' '))
    .replace(COPIED, '$1');
  // Printed forms number their empty lines, but a class may also be drawn by its numbers.
  const lines = list.match(/.*\p{L}.*/gu) ?? list.match(/.*\d.*/g) ?? [];
  const table = cellsOf(lines);
  const inTable = (table.some(isHeader) ? belowHeader : withoutHeader)(table);
  const withComma = lines.filter(line => line.includes(','));
  const isSurnameFirst =
    withComma.length > 1 &&
    areMost(withComma, SURNAME_FIRST) &&
    withComma.some(line => SINGLE_WORD.test(line));
  const rows = table.map((cells, row) => {
    const [number] = /^\d{1,3}(?=[.)]*$)/.exec(cells.find(Boolean) ?? '') ?? [];
    if (cells.length > 1) return inTable[row].map(name => (number ? `${number}. ${name}` : name));
    const line = unquoted(cells[0].replace(LABEL, ''));
    const names = isSurnameFirst ? [line] : partsOf(line, BETWEEN_NAMES);
    return isName(line) ? names.filter(isName) : [];
  });
  const sex = areMost(rows.flat(), /\s[mf]$/i) ? /\s[mf]$/i : '';
  const numbered = rows.flat().map(name => name.replace(sex, '').replace(/\s+/g, ' '));
  const unnumbered = numbered.map(withoutListNumber);
  // Of two numbered pupils with one name, the second keeps the number, which tells them apart.
  const names = numbered.map((name, place) =>
    unnumbered.indexOf(unnumbered[place]) < place && numbered.indexOf(name) === place
      ? name
      : unnumbered[place],
  );
  const repeated = names.filter((name, place) => names.indexOf(name) < place);
  // Titles stand above the first pupil, a legend and signatures below the form's last sum.
  const [first, end] = [rows.findIndex(each => each.length), table.findIndex(endsForm)];
  const unread = table
    .filter((_, row) => row > first && !rows[row].length && (end < 0 || row < end))
    .map(cells => cells.filter(Boolean).join(' '))
    .filter(line => !HEADING.test(line));
  return { names: [...new Set(names)], repeated: [...new Set(repeated)], unread };
}
