import type { Table } from './class-above';
import { type Columns, textIn } from './columns';
import type { ListRow } from './list-types';
import { gradeName, splitClass } from './school-class';

/** Where a header was found: several columns may have it, and the first that is filled counts. */
type Column = number[] | undefined;

const textOf = (row: ListRow, column: Column): string =>
  textIn(row.cells, column) || textIn(row.mergedFromAbove, column);

const filledRows = (rows: ListRow[], column: Column) => rows.filter(row => textOf(row, column));

/** Whether more than half of what stands in the column passes the test. */
function isTrueOfMost(
  rows: ListRow[],
  column: Column,
  test: (text: string, row: ListRow) => boolean,
): boolean {
  const filled = filledRows(rows, column);
  return filled.filter(row => test(textOf(row, column), row)).length > filled.length / 2;
}

const isClassAbove = ({ above }: Table): boolean => Boolean(above.gradeLevel && above.section);

/** Below a title with the class, a column that few learners fill belongs to a small table beside them. */
const isOfSmallTable = (table: Table, rows: ListRow[], column: Column): boolean =>
  isClassAbove(table) && filledRows(rows, column).length < rows.length / 2;

/** Whether a cell such as "7-Rizal" names a class. Beside "Grade 7", "1-Rizal" is only the first section. */
function isWholeClass(text: string, gradeBeside: string): boolean {
  const { gradeLevel, section } = splitClass(text);
  return Boolean(gradeLevel && section) && ['', gradeLevel].includes(gradeName(gradeBeside));
}

/** The column that names each learner's whole class, whatever its header says. */
function wholeClassColumn({ gradeAndSection, section, gradeLevel }: Columns, rows: ListRow[]): Column {
  // Where the grade's own column is tried, its cell is also the grade beside it.
  const test = (text: string, row: ListRow) => isWholeClass(text, textOf(row, gradeLevel));
  return gradeAndSection ?? [section, gradeLevel].find(column => isTrueOfMost(rows, column, test));
}

/** Whether the column "Grade" holds marks. */
function holdsMarks(table: Table, rows: ListRow[], wholeClass: Column): boolean {
  const { gradeLevel, section } = table.columns;
  // Below a title with the class, a number is a mark, while a multigrade class has "Grade 5" and "Grade 6" here.
  if (isClassAbove(table) && !wholeClass && !section) {
    return !isTrueOfMost(rows, gradeLevel, text => /\p{L}/u.test(text) && gradeName(text) !== '');
  }
  const isGradeElsewhere = Boolean(wholeClass || table.above.gradeLevel || table.title);
  return isGradeElsewhere && isTrueOfMost(rows, gradeLevel, text => !gradeName(text));
}

/** The column that names each learner's section, or else that of the strands if no section stands elsewhere. */
function sectionColumn({ columns, above, title }: Table, wholeClass: Column): Column {
  const { section, strand } = columns;
  // A strand may have one section only.
  const isElsewhere = wholeClass || above.section || title?.section;
  return section ?? (isElsewhere ? undefined : strand);
}

/** Finds out which columns tell the learners' classes. Their headers alone don't. */
export function withClassColumns(found: Table, rows: ListRow[]): Table {
  const ofLearners = (column: Column) => (isOfSmallTable(found, rows, column) ? undefined : column);
  const { gradeLevel, section, gradeAndSection } = found.columns;
  const columns = {
    ...found.columns,
    gradeLevel: ofLearners(gradeLevel),
    section: ofLearners(section),
    gradeAndSection: ofLearners(gradeAndSection),
  };
  const table = { ...found, columns };
  const wholeClass = wholeClassColumn(columns, rows);
  const isGradeLevel = !holdsMarks(table, rows, wholeClass);
  return {
    ...table,
    columns: {
      ...columns,
      gradeLevel: isGradeLevel ? columns.gradeLevel : undefined,
      section: sectionColumn(table, wholeClass),
      gradeAndSection: wholeClass,
    },
  };
}
