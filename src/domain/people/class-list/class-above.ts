import { groupBy } from '../../basics/group-by';
import { classKey } from '../known-classes';
import { type Columns, isSubheading } from './columns';
import type { ListRow, Title } from './list-types';
import {
  classIn,
  classInRow,
  namesClass,
  sectionInTitle,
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

export const titlesIn = (rows: ListRow[]): Title[] =>
  rows
    .map(({ number, cells }) => ({
      row: number,
      text: cells
        .filter(cell => cell && !isSubheading(cell))
        .join(' ')
        .replace(/\s+/g, ' '),
    }))
    .filter(({ text }) => /\p{L}/u.test(text) || classInRow([text]).section)
    .map(title => ({ ...title, section: sectionInTitle(title.text) }));

function asOneTitle(rows: ListRow[]): Title | undefined {
  const titles = titlesIn(rows);
  const text = titles.map(title => title.text).join(' ');
  return titles[0] && { ...titles[0], text, section: sectionInTitle(text) };
}

/** All that stands above a table, from what names its grade, section or strand on. */
const titleOf = (rows: ListRow[]) => asOneTitle(rows.slice(rows.findIndex(({ cells }) => namesClass(cells))));

/** The class that the titles above a table name, or else that of the table before. */
export function classAbove(
  titles: ListRow[],
  hasHeader: boolean,
  previousTable?: Table,
): Omit<Table, 'columns'> {
  const previous = previousTable?.above;
  // A grade that the section before named itself ("VI-RIZAL") says nothing about the next one.
  const found = classIn(
    titles.map(({ cells }) => cells),
    previous?.hasOwnGrade ? '' : previous?.gradeLevel,
  );
  const { hasOwnGrade = previous?.hasOwnGrade } = found;
  const gradeLevel = found.gradeLevel || previous?.gradeLevel || '';
  const strand = found.strand || (found.gradeLevel ? '' : (previous?.strand ?? ''));
  const withSection = (section: string, title?: Title) => ({
    above: { section: withStrand(section, strand), gradeLevel, strand, hasOwnGrade },
    title: title && { ...title, section: withStrand(title.section, strand) },
  });
  // The title comes along, since `clearSectionWhereTitlesDiffer` may take the section back.
  if (found.section) return withSection(found.section, titleOf(titles));
  // What stands above the first title with a class is the school's name and address.
  const from = titles.findIndex(({ cells }) => namesClass(cells));
  const nearestFirst = titlesIn(titles.slice(Math.max(from, 0))).reverse();
  // A title's section is only a guess, which the teacher is asked about.
  const titleWithSection = nearestFirst.find(({ section }) => section);
  // A strand may have one section only.
  if (found.strand && !titleWithSection) return withSection(found.strand, asOneTitle(titles));
  // Among the learners, a title without a class may be a remark: they stay in the class before.
  const title = titleWithSection ?? (hasHeader || found.gradeLevel ? nearestFirst[0] : undefined);
  return title || !previousTable
    ? withSection('', title)
    : { above: previousTable.above, title: previousTable.title };
}

/**
 * "NEWTON" and "DARWIN" may each stand above "GRADE 11 - STEM": only the teacher knows whether that is one class. Learners
 * without a section are asked about.
 */
export function clearSectionWhereTitlesDiffer(tables: Table[]): void {
  for (const ofClass of groupBy(tables, ({ above }) => classKey(above)).values()) {
    const otherWords = ofClass.map(
      ({ above, title }) => above.strand + wordsBeside(above.section, title?.text),
    );
    if (new Set(otherWords).size === 1) continue;
    for (const table of ofClass) table.above = { ...table.above, section: '' };
  }
}
