import { classAbove, clearSectionWhereTitlesDiffer, type Table, titlesIn } from './class-above';
import { withClassColumns } from './class-columns';
import {
  bareHeader,
  type Columns,
  columnsOf,
  endsForm,
  isClassLabel,
  isSubheading,
  LRN,
  textIn,
} from './columns';
import { headerAt } from './header';
import type { ListRow } from './list-types';
import { classIn, classInRow, namesClass } from './school-class';

/** Learners below a header or below the title of the next class. */
interface Part {
  columns: Columns;
  hasHeader: boolean;
  titles: ListRow[];
  rows: ListRow[];
}

export type Block = Part & Table;

/** "Adviser: Ana Cruz", but not the time at which a form was sent in */
const COLON = /(?<!\d):|:(?!\d)/;

/** School Form 1 labels what stands above its learners. */
const isLabel = (text: string) => /^school (id|name|year)/i.test(text) || isClassLabel(bareHeader(text));

/** "2026-000123" makes a learner of its row also where a remark has a colon. */
const LONG_NUMBER = /^(?:[\s,.'’-]*\d){6,}\S*$/;
/** "9-GHJK" beside a learner's name */
const USERNAME = /^\S*\d\S*$/;
/** "G7-01". The name beside it may be an adviser's, and "7-Rizal" her class. */
const USERNAME_BESIDE_ANY_NAME = /^\S*[-._]\S*\d\S*$/;

/**
 * Whether a row holds a learner: by a username, or else by a name or a class beside other cells. A title stands alone, has a
 * colon, or names a class. The surest signs come first. Totals and signatures may pass too: `readRows` sorts them out.
 */
function isLearner({ cells }: ListRow, columns: Columns, hasLrns: boolean, isBelowForm: boolean): boolean {
  const texts = cells.filter(Boolean);
  const username = textIn(cells, columns.lrn);
  const name = textIn(cells, columns.name ?? columns.firstName);
  if (columns.lrn?.some(column => LRN.test(cells[column]))) return true;
  // "School Year 2026-2027"
  if (texts.some(isLabel)) return false;
  // "Ana Cruz" who signs, while "Cruz, Ana" came late
  if (isBelowForm && !/\d/.test(username) && !name.includes(',')) return false;
  if (LONG_NUMBER.test(username)) return true;
  const { gradeLevel = [], section = [], gradeAndSection = [] } = columns;
  const classColumns = [...gradeLevel, ...section, ...gradeAndSection];
  const hasClass = textIn(cells, classColumns) !== '';
  const hasName = /\p{L}/u.test(name);
  const listColumns = Object.values(columns).flat();
  const hasNameAndMore = hasName && (hasClass || USERNAME_BESIDE_ANY_NAME.test(username));
  // Beside a learner's name and class or username, "LRN: to follow" or a link is a remark. "Prepared by:" stands in front.
  const isRemark = (column: number) =>
    hasNameAndMore && !listColumns.includes(column) && column > Math.min(...listColumns);
  const cellsWithoutRemarks = cells.map((text, column) => (isRemark(column) ? '' : text));
  if (cellsWithoutRemarks.some(text => COLON.test(text))) return false;
  if (!hasClass && !hasName) return false;
  // Otherwise "7-Rizal" beside "Ana Cruz" may be an adviser's class.
  const isLearnersName = hasClass || !hasLrns || columns.firstName || name.includes(',');
  const usernamePattern = isLearnersName ? USERNAME : USERNAME_BESIDE_ANY_NAME;
  if (!isSubheading(name) && usernamePattern.test(username)) return true;
  // "Grade 7 - Rizal" is the title of the next class, unless it fills a learner's cell for it.
  const isTitleOfClass = (cell: string, column: number) => {
    const found = classInRow([cell]);
    return found.gradeLevel && (!classColumns.includes(column) || (found.section && texts.length < 2));
  };
  if (cellsWithoutRemarks.some(isTitleOfClass)) return false;
  return hasClass || texts.length > 1 || name.includes(',');
}

/** A title fills few cells, has a colon or a label, or names a class. A gradebook's row of highest scores does none of these. */
const isTitle = (row: ListRow): boolean =>
  titlesIn([row]).length > 0 &&
  (row.cells.filter(Boolean).length <= 2 ||
    row.cells.some(cell => COLON.test(cell) || isLabel(cell)) ||
    namesClass(row.cells));

/**
 * Whether a title among the learners opens another class. "Ben Cruz" alone in the column of the names has no LRN yet, and
 * further right a long address may go on in a row of its own.
 */
function beginsClass(row: ListRow, { name = [], lastName = [] }: Columns): boolean {
  const first = row.cells.findIndex(cell => /\p{L}/u.test(cell));
  const isName = /\s/.test(row.cells[first]);
  const isLeft = [...name, ...lastName].some(column => first < column || (first === column && !isName));
  return isTitle(row) && (isLeft || namesClass(row.cells));
}

function missingColumns({ columns, above, title }: Table): string[] {
  const { lrn, name, lastName, firstName, gradeLevel, section, gradeAndSection } = columns;
  const wanted = {
    'Username (LRN)': lrn,
    'Full Name': name ?? lastName,
    // missing only where the surnames have a column of their own
    'First Name': name ?? firstName ?? !lastName,
    'Grade Level': title ?? gradeLevel ?? gradeAndSection ?? above.gradeLevel,
    Section: title ?? section ?? gradeAndSection ?? above.section,
  };
  return Object.entries(wanted).flatMap(([header, found]) => (found ? [] : `"${header}"`));
}

/** How near a line comes to being a header: with an LRN or a name nearer than with any other columns. */
const likeness = (columns: Columns): number =>
  Object.keys(columns).length + (columns.lrn ? 20 : 0) + (columns.name || columns.lastName ? 10 : 0);

/** Throws if no table has all columns. The first table names what is missing, or else the line nearest to a header. */
export function refuseMissingColumns(blocks: Block[], rows: ListRow[]): void {
  const tables = blocks.filter(block => block.rows.length);
  const nearest = () => {
    const lines = rows.map(({ cells }) => columnsOf(cells.map(bareHeader)));
    const columns = lines.reduce((best, line) => (likeness(line) > likeness(best) ? line : best));
    const titles = rows.slice(0, lines.indexOf(columns));
    return { columns, above: classIn(titles.map(({ cells }) => cells)) };
  };
  const candidates = tables.length ? tables : [nearest()];
  if (candidates.some(table => !missingColumns(table).length)) return;
  const [first] = candidates;
  const missing = missingColumns(first);
  const why = first.columns.lrn ? '' : ' Each student needs a username or an LRN to sign in.';
  if (missing.length === 1) throw new Error(`The column ${missing} is missing.${why}`);
  throw new Error(`These columns are missing: ${missing.join(', ')}.${why}`);
}

/** Begins a part at each header, and at each title that opens another class. The last one holds the titles below the table. */
function partsOf(rows: ListRow[]): Part[] {
  const parts: Part[] = [];
  let rowsSinceLearner: ListRow[] = [];
  const begin = (columns: Columns, hasHeader: boolean) => {
    const partAbove = parts.at(-1);
    const titles = rowsSinceLearner.filter(row => !partAbove || isTitle(row));
    // Totals and the like stay with the learners above, where `readRows` sorts them out.
    partAbove?.rows.push(...rowsSinceLearner.filter(row => !titles.includes(row)));
    parts.push({ columns, hasHeader, titles, rows: [] });
    rowsSinceLearner = [];
  };
  const headers = rows.map((_, index) => headerAt(rows, index));
  const hasLrns = rows.some(({ cells }) => cells.some(cell => LRN.test(cell)));
  let headerEnd = -1;
  let isBelowForm = false;
  for (const [index, row] of rows.entries()) {
    // The second line of a header may look like another header.
    if (row.number <= headerEnd) continue;
    const header = headers[index];
    const columns = parts.at(-1)?.columns;
    if (header) {
      headerEnd = header.row;
      isBelowForm = false;
      begin(columnsOf(header.texts), true);
    } else if (columns && isLearner(row, columns, hasLrns, isBelowForm)) {
      if (rowsSinceLearner.some(title => beginsClass(title, columns))) begin(columns, false);
      parts.at(-1)!.rows.push(...rowsSinceLearner, row);
      rowsSinceLearner = [];
    } else rowsSinceLearner.push(row);
    isBelowForm ||= endsForm(row.cells);
  }
  const lastPart = parts.at(-1);
  if (lastPart) begin(lastPart.columns, false);
  return parts;
}

/** Finds where classes begin: at a header, or at a title among the learners that opens another one. */
export function findTables(rows: ListRow[]): { blocks: Block[]; remarks: ListRow[] } {
  const blocks: Block[] = [];
  for (const part of partsOf(rows)) {
    const table = { columns: part.columns, ...classAbove(part.titles, part.hasHeader, blocks.at(-1)) };
    blocks.push({ ...part, ...withClassColumns(table, part.rows) });
  }
  const withLearners = blocks.filter(block => block.rows.length);
  clearSectionWhereTitlesDiffer(withLearners);
  const titleRows = new Set(withLearners.map(({ title }) => title?.row));
  // What stands between and below the tables. Below a School Form 1 there are only signatures.
  const remarks = blocks
    .slice(1)
    .flatMap(({ titles, rows: learners }) =>
      learners.length || !rows.some(({ cells }) => endsForm(cells)) ? titles : [],
    )
    .filter(({ number, cells }) => !titleRows.has(number) && !namesClass(cells));
  return { blocks, remarks };
}
