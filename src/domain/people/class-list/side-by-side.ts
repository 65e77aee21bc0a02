import { bare, HEADERS, LRN } from './columns';
import type { ListRow } from './list-types';
import { namesClass } from './school-class';

const isHeader = (cell = '') => HEADERS.lrn.includes(bare(cell));

/** A class's title, without learners or headers beside it. */
const isTitle = (cells: string[]) =>
  namesClass(cells) && !cells.some(cell => isHeader(cell) || LRN.test(cell));

/** The column where a second list begins whose header or title stands beside a learner of the first, or the other way round. */
function borderIn(rows: ListRow[]): number | undefined {
  const columns = [
    ...new Set(rows.flatMap(({ cells }) => cells.flatMap((cell, at) => (isHeader(cell) ? at : [])))),
  ];
  for (const { cells } of rows) {
    const learner = columns.find(column => LRN.test(cells[column]));
    const other = columns.find(column => isHeader(cells[column]) || isTitle([cells[column] ?? '']));
    if (learner === undefined || other === undefined) continue;
    const [left, right] = [learner, other].sort((a, b) => a - b);
    // The learners' numbers stand in front.
    const blank = cells.slice(0, right).lastIndexOf('');
    return blank > left ? blank + 1 : right;
  }
}

/**
 * Lists whose headers stand in the same rows are read together, since one title may be meant for both. Uneven ones have
 * nothing to do with each other, and are read one by one.
 */
export function listsApart(rows: ListRow[]): ListRow[][] {
  const border = borderIn(rows);
  if (border === undefined) return [rows];
  const hasTitles = rows.some(({ cells }) => isTitle(cells.slice(border)));
  const part = (isOwn: (column: number, cells: string[]) => boolean) =>
    rows
      .map(row => ({
        ...row,
        cells: row.cells.map((cell, column) => (isOwn(column, row.cells) ? cell : '')),
      }))
      .filter(({ cells }) => cells.some(Boolean));
  const left = part(column => column < border);
  const right = part((column, cells) => column >= border || (!hasTitles && isTitle(cells)));
  return [left, right].flatMap(listsApart);
}
