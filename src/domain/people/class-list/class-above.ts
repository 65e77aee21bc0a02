import { groupBy } from '../../basics/group-by';
import { classKey } from '../known-classes';
import { type Columns, isSum } from './columns';
import type { ListRow, Title } from './list-types';
import {
  classIn,
  classInRow,
  classInTitle,
  namesClass,
  type TitledClass,
  withStrand,
  wordsBeside,
} from './school-class';

/** The class of learners, and where their rows hold what. */
export interface Table {
  columns: Columns;
  above: TitledClass;
  /** what stands above the learners where the class should be named */
  title?: Title;
}

export const textsIn = (rows: ListRow[]): Title[] =>
  rows
    .map(({ number, cells }) => ({
      row: number,
      text: cells
        .filter(cell => cell && !isSum(cell))
        .join(' ')
        .replace(/\s+/g, ' '),
    }))
    .filter(({ text }) => /\p{L}/u.test(text) || classInRow([text]).section)
    .map(title => ({ ...title, ...classInTitle(title.text) }));

function joined(rows: ListRow[]): Title | undefined {
  const texts = textsIn(rows);
  const text = texts.map(each => each.text).join(' ');
  return texts[0] && { ...texts[0], text, ...classInTitle(text) };
}

/** All that stands above a table, from what names its grade or strand on. */
const titleOf = (rows: ListRow[]) => joined(rows.slice(rows.findIndex(({ cells }) => namesClass(cells))));

/** Without a new title the last class goes on. */
export function classAbove(titles: ListRow[], hasHeader: boolean, before?: Table): Omit<Table, 'columns'> {
  const previous = before?.above;
  const found = classIn(
    titles.map(({ cells }) => cells),
    previous?.hasOwnGrade ? '' : previous?.gradeLevel,
  );
  const { hasOwnGrade = previous?.hasOwnGrade } = found;
  const gradeLevel = found.gradeLevel || previous?.gradeLevel || '';
  const strand = found.strand || (found.gradeLevel ? '' : (previous?.strand ?? ''));
  const below = (section: string, title?: Title) => ({
    above: { section: withStrand(section, strand), gradeLevel, strand, hasOwnGrade },
    title: title && { ...title, section: withStrand(title.section, strand) },
  });
  if (found.section) return below(found.section, titleOf(titles));
  // A strand may have one section only, and the school's name and address stand above it.
  const from = titles.findIndex(({ cells }) => namesClass(cells));
  const texts = textsIn(titles.slice(Math.max(from, 0))).reverse();
  const named = texts.find(({ section }) => section);
  if (found.strand && !named) return below(found.strand, joined(titles));
  const title = named ?? (hasHeader || found.gradeLevel ? texts[0] : undefined);
  return title || !before ? below('', title) : { above: before.above, title: before.title };
}

/** "GRADE 11 - STEM" may stand above "NEWTON" and above "DARWIN": only the teacher knows whether that is one class. */
export function askWhereTitlesDiffer(tables: Table[]): void {
  const named = tables.filter(({ above }) => above.section);
  for (const alike of groupBy(named, ({ above }) => classKey(above)).values()) {
    const others = alike.map(({ above, title }) => above.strand + wordsBeside(above.section, title?.text));
    if (new Set(others).size === 1) continue;
    for (const table of alike) table.above = { ...table.above, section: '' };
  }
}
