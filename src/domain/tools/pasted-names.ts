import { withoutInvisible } from '../basics/invisible';
import { bare, columnsOf, endsForm, LRN } from '../people/class-list/columns';
import { readRows, tidyName } from '../people/class-list/rows';
import { listsApart } from '../people/class-list/side-by-side';
import { findTables } from '../people/class-list/tables';
import { withoutListNumber } from '../people/student';

const unquoted = (text: string) => text.trim().replace(/^"([^"]*)"$/, '$1');
const areMost = (texts: string[], pattern: RegExp) =>
  texts.filter(text => pattern.test(text)).length > texts.length / 2;

/** "DELA CRUZ, JUAN P." or "REYES,JOSE,SANTOS,JR." More commas than that part a list. */
const SURNAME_FIRST = /^[^,]*\p{L}[^,]*(,[^,]+){1,3}$/u;
const TWO_WORDS = /\p{L}\s+\p{L}/u;

/** What stands between the pupils of a class list: "No. MALE", "21 <=== TOTAL FEMALE", "MALE | TOTAL Per Day", an LRN. */
const HEADING =
  /^([^\p{L}]*((fe)?males?|boys|girls|lalaki|babae|total|combined|per day|no|m|f|sex|kasarian|lrn)(?!\p{L}))+[^\p{L}]*$|^[\d-]{6,}$/iu;

/** "No. Name Sex", "GRADE 7 - RIZAL", "This is the class:", "Class Adviser (Name and Signature)" */
const REMARK =
  /\b(names?|pangalan|apelyido|list|school (form|id|year)|adviser|signature|absent|remarks)\b|\bby:|^grade \d+\W+\p{L}|[:!?]$/iu;

const isName = (text: string) => text !== '' && !HEADING.test(text) && !REMARK.test(text);

/** "• Ana" has a mark, and "Names: Ana, Ben" its heading in the line of the names. */
const LABEL = /^[•●▪◦*–-]\s+|^(?!.*(?:adviser|by):)[^:]+:\s*(?=\p{L})/iu;

/**
 * Copied from this tool's "Copy Text", and from the dashboard's class list: the heading of a section, and a line for each
 * cell of a row, of which the second is the name. "Group 1" alone may be drawn, to present first.
 */
const COPIED =
  /^(?:FRONT OF CLASSROOM|Group \d+:|.+\n\d+\nDelete Section|\S*\d\S*\n(.+)\n(?:Grade .*|N\/A)\n.+\n(?:\S+@\S+|N\/A))$/gm;

/** A comma, but not that of "Juan Cruz, Jr." In "Ana, JR, Ben", JR is a pupil. */
const BETWEEN_NAMES = /,(?!(?<=[^\s,]\s+[^\s,]+,)\s*(?:[js]r|i{2,3}|iv)\b\.?\s*(?:,|$))/i;

/** "NAME" may be merged over its parts. Without an LRN, the import reads no second list beside the first. */
function isHeader(cells: string[]): boolean {
  const { lrn, name, lastName } = columnsOf(cells.map(bare));
  const names = lastName ?? name?.filter(column => cells[column + 1] !== '') ?? [];
  return cells.length > 1 && (lrn ? names.length > 0 : names.length === 1);
}

/** The cells of a line, also of a CSV file or of a numbered row in a PDF. */
function cellsOf(lines: string[]): string[][] {
  const isCsv = lines.some(line =>
    isHeader(
      line
        .replace(/\(.*?\)/g, '')
        .split(/[,;]/)
        .map(unquoted),
    ),
  );
  const quoted = isCsv ? /[,;]/ : /"[,;]|[,;]"/;
  // Neither "1. Student 1" nor "1. Ana, 2. Ben"
  const numbered = /^(?!.*(\t|,\s*\d)|\d+\W*\s[^\d,]*\d+$)(\d+[.)]*\s+)+\p{L}/u;
  const border = /\s+(?=\d|grade\s|class adviser)|(?<=(?:^|\s)\d\S*)\s+|;/gi;
  return lines.map(line => {
    if (quoted.test(line)) line = line.replace(/"([^"]*)"|[,;]/g, (_, text?: string) => text ?? '\t');
    return line.split(numbered.test(line) ? border : /[\t;]/).map(unquoted);
  });
}

/** The import reads nobody without a column for the LRN. */
function belowHeader(table: string[][]): string[][] {
  const rows = table.map((cells, number) => {
    const lacksLrn = isHeader(cells) && !columnsOf(cells.map(bare)).lrn;
    return { number, cells: [lacksLrn ? 'LRN' : '', ...cells] };
  });
  const names: string[][] = table.map(() => []);
  for (const { isRemark, student } of listsApart(rows).flatMap(part => readRows(findTables(part).blocks)))
    if (student.name && !isRemark) names[student.row].push(student.name);
  return names;
}

/** Boys and girls may stand side by side: a row has as many pupils as LRNs. The next names are their parents'. */
function withoutHeader(table: string[][]): string[][] {
  const most = (mark: RegExp) =>
    Math.max(...table.map(cells => cells.filter(cell => mark.test(cell)).length));
  const pupils = most(LRN) || most(/^(m|f|(fe)?male)$/i);
  const rows = table.map(cells => cells.map(tidyName).filter(text => isName(text) && !/\d/.test(text)));
  // A table may have a whole name in each cell, and one row the whole class.
  const isGrid = (table.length === 1 && !pupils) || rows.flat().every(text => TWO_WORDS.test(text));
  return rows.map(names => {
    const whole = isGrid || names.length === pupils ? names : names.filter(name => /, \p{L}/u.test(name));
    const each = Math.ceil(whole.length / (pupils || whole.length));
    return whole.length ? whole.filter((_, place) => place % each === 0) : [names.join(' ')].filter(Boolean);
  });
}

/**
 * The distinct names of a table, or of a list that is separated by line breaks or commas; those that stand in it more than
 * once; and what seems to be a title, a remark or a signature.
 */
export function parseNames(text: string): Record<'names' | 'repeated' | 'unread', string[]> {
  const list = withoutInvisible(text).replace(COPIED, '$1');
  // Printed forms number their empty lines, but a class may also be drawn by its numbers.
  const filled = /\p{L}/u.test(list) ? /\p{L}/u : /\d/;
  const table = cellsOf(list.split(/[\r\n]+/).filter(line => filled.test(line)));
  const inTable = (table.some(isHeader) ? belowHeader : withoutHeader)(table);
  const texts = table.map((cells, row) => {
    const number = Number.parseInt(cells.find(Boolean) ?? '', 10);
    if (cells.length > 1) return inTable[row].map(name => (number < 1000 ? `${number}. ${name}` : name));
    return [unquoted(cells[0].replace(LABEL, ''))].filter(isName);
  });
  // Class lists write the surname first; only at least two such lines tell that from two names.
  const withComma = texts.flat().filter(text => text.includes(','));
  const isSurnameFirst =
    withComma.length > 1 &&
    areMost(withComma, SURNAME_FIRST) &&
    !withComma
      .join()
      .split(',')
      .every(part => TWO_WORDS.test(part));
  const rows = texts.map(([line], row) =>
    table[row].length > 1 || !line || (isSurnameFirst && SURNAME_FIRST.test(line))
      ? texts[row]
      : line.split(BETWEEN_NAMES).map(unquoted).filter(isName),
  );
  const numbered = rows.flat();
  const sex = areMost(numbered, /\s[mf]$/i) ? /\s[mf]$/i : '';
  const tidy = (name: string) => name.replace(sex, '').replace(/\s+/g, ' ');
  const bare = numbered.map(name => tidy(withoutListNumber(name)));
  // Of two numbered pupils with one name, the second keeps the number, which tells them apart.
  const names = numbered.map((name, place) =>
    bare.indexOf(bare[place]) < place && numbered.indexOf(name) === place ? tidy(name) : bare[place],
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
