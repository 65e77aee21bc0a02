import { bareHeader, columnsOf, HEADERS, isClassLabel, isHeader, LRN, namesStudents } from './columns';
import type { ListRow } from './list-types';
import { classInRow } from './school-class';

const NAME_PARTS = ['lastname', 'firstname', 'middlename', 'nameextension'];

/** "Grade: 7, Section: Rizal" is a title, though a header may hold both words. */
const isClassTitle = (cells: string[]) =>
  cells.some(cell => /:\s*$/.test(cell)) || Boolean(classInRow(cells).gradeLevel);

/**
 * The texts of a header that has joined lines, or undefined. "NAME" may stand over "Last Name", "First Name" and "M.I.", and
 * "GUARDIAN" over another "Name", which is left out.
 */
function joinLines(rows: ListRow[], index: number): string[] | undefined {
  const [row, next] = [rows[index], rows[index + 1]];
  if (next?.number !== row.number + 1) return;
  if ([row, next].some(({ cells }) => isClassTitle(cells) || cells.some(cell => LRN.test(cell)))) return;
  const upper = row.cells.map(bareHeader);
  const lower = next.cells.map(bareHeader);
  // "Section" above another header labels the title's class.
  const hasLabel = upper.some((text, column) => lower[column] && isClassLabel(text));
  if (hasLabel || !lower.some(isHeader)) return;
  const isUsed = (column: number) => rows.slice(index + 2).some(({ cells }) => cells[column]);
  let group = '';
  return Array.from({ length: Math.max(upper.length, lower.length) }, (_, column) => {
    group = upper[column] || group;
    if (!lower[column]) return upper[column] && isUsed(column) ? upper[column] : '';
    return /guardian|parent|father|mother|adviser|contact/.test(group) ? '' : lower[column];
  });
}

/** The texts of a header's line. "NAME" may be merged over the parts of the names, without a line that tells them apart. */
function withNameParts(rows: ListRow[], index: number): string[] {
  const { cells, spans } = rows[index];
  const headers = cells.map(bareHeader);
  // Remarks and signatures stand in any column, but have no username.
  const isLearner = (row: ListRow) =>
    columnsOf(headers).lrn?.some(column => /^\W*\d[\d\s,.-]*(-\w+)?$/.test(row.cells[column]));
  const learners = spans ? rows.slice(index + 1).filter(isLearner) : [];
  for (const [start, text] of [...headers.entries()]) {
    const span = spans?.[start] ?? 1;
    if (!HEADERS.name.includes(text)) continue;
    const holdsText = (column: number) => learners.some(row => /\p{L}/u.test(row.cells[column] ?? ''));
    const parts = Array.from({ length: span }, (_, offset) => start + offset).filter(holdsText);
    headers[start] = '';
    if (parts.length < 2) headers[parts[0] ?? start] = text;
    else for (const [part, column] of parts.entries()) headers[column] = NAME_PARTS[part] ?? '';
  }
  return headers;
}

export interface Header {
  /** the number of its last line */
  row: number;
  /** by column */
  texts: string[];
}

export function headerAt(rows: ListRow[], index: number): Header | undefined {
  const { number, cells } = rows[index];
  const joined = joinLines(rows, index);
  if (joined && namesStudents(columnsOf(joined))) {
    const lower = columnsOf(rows[index + 1].cells.map(bareHeader));
    // A line above the header may only name the class.
    const isNeeded =
      !namesStudents(lower) || Object.keys(columnsOf(joined)).length > Object.keys(lower).length;
    return isNeeded ? { row: number + 1, texts: joined } : undefined;
  }
  return namesStudents(columnsOf(cells.map(bareHeader)))
    ? { row: number, texts: withNameParts(rows, index) }
    : undefined;
}
