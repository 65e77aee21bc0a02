import { bareHeader, columnsOf, HEADERS, LRN, namesStudents } from './columns';
import { headerAt } from './header';
import type { ListRow } from './list-types';
import { classInRow, namesClass, sectionInTitle } from './school-class';

const isLrnHeader = (cell = '') => HEADERS.lrn.includes(bareHeader(cell));
const isOfLearners = (cells: string[]) => cells.some(cell => isLrnHeader(cell) || LRN.test(cell));

/** The column where the headers begin again for a second list. The numbers in front of its learners often have none. */
function borderInHeader(headers: string[]): number | undefined {
  const repeated = headers.findIndex((text, column) => text && headers.indexOf(text) < column);
  const start = headers[repeated - 1] ? repeated : repeated - 1;
  const columnsOfBoth = [columnsOf(headers.slice(0, start)), columnsOf(headers, start)];
  return repeated > 0 && columnsOfBoth.every(namesStudents) ? start : undefined;
}

/**
 * The same where the header or title of one list stands beside a learner of the other. `lrnColumns` are those of each header:
 * one list can have the username "G7-01" beside an LRN.
 */
function borderBesideLearner({ cells }: ListRow, lrnColumns: number[][]): number | undefined {
  const hasLearner = (column: number) => LRN.test(cells[column]);
  const learner = lrnColumns.flat().find(hasLearner);
  const ofOthers = lrnColumns.filter(columns => !columns.some(hasLearner)).flat();
  const heading = ofOthers.find(column => isLrnHeader(cells[column]) || namesClass([cells[column] ?? '']));
  if (learner === undefined || heading === undefined) return;
  const [left, right] = [learner, heading].sort((a, b) => a - b);
  const blank = cells.slice(0, right).lastIndexOf('');
  return blank > left ? blank + 1 : right;
}

function borderIn(rows: ListRow[]): number | undefined {
  const headers = rows.map((_, index) => headerAt(rows, index)?.texts ?? []);
  const lrnColumns = headers
    .map(texts => texts.flatMap((text, column) => (HEADERS.lrn.includes(text) ? column : [])))
    .filter(columns => columns.length);
  if (new Set(lrnColumns.flat()).size < 2) return;
  for (const [index, row] of rows.entries()) {
    const border = borderInHeader(headers[index]) ?? borderBesideLearner(row, lrnColumns);
    if (border) return border;
  }
}

/** The part of a title that holds for one of two lists side by side, which has `ownCells` above it. */
function titleFor(cells: string[], ownCells: string[]): string[] {
  const others = cells.map((cell, column) => (ownCells[column] ? '' : cell));
  const [ownClass, otherClass] = [ownCells, others].map(part => ({
    gradeLevel: classInRow(part).gradeLevel,
    section: sectionInTitle(part.filter(Boolean).join(' ')),
  }));
  if (ownClass.section) {
    // "GRADE 7 - RIZAL | BONIFACIO": the grade stands there once.
    return ownClass.gradeLevel ? ownCells : [...ownCells, otherClass.gradeLevel];
  }
  // "GRADE 7 | GRADE 8" belong apart, but "GRADE 7 | RIZAL" is one class, and "SAN JOSE NHS" above one list holds for both.
  return ownClass.gradeLevel && !otherClass.section ? ownCells : cells;
}

/** Boys may stand on the left and girls on the right, or one class beside another: each list is read by itself. */
export function listsApart(rows: ListRow[]): ListRow[][] {
  const border = borderIn(rows);
  if (!border) return [rows];
  const part = (isOwn: (column: number) => boolean) =>
    rows
      .map(row => {
        const ownCells = row.cells.map((cell, column) => (isOwn(column) ? cell : ''));
        return { ...row, cells: isOfLearners(row.cells) ? ownCells : titleFor(row.cells, ownCells) };
      })
      .filter(({ cells }) => cells.some(Boolean));
  return [part(column => column < border), part(column => column >= border)].flatMap(listsApart);
}
