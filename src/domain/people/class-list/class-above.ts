import { groupBy } from '../../basics/group-by';
import { classKey } from '../known-classes';
import { type Columns, isSum, textIn } from './columns';
import type { ListRow, Title } from './list-types';
import {
  classIn,
  classInRow,
  classInTitle,
  gradeName,
  namesClass,
  splitClass,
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

/** "Grade" is also what schools call a mark, "Section" may hold "7-Rizal", and both may belong to a small table beside. */
export function withClassColumns({ columns, ...table }: Table, rows: ListRow[]): Table {
  const textOf = (row: ListRow, places?: number[]) =>
    textIn(row.cells, places) || textIn(row.mergedFromAbove, places);
  const most = (places: number[] | undefined, test: (text: string, row: ListRow) => unknown) => {
    const filled = rows.filter(row => textOf(row, places));
    return filled.filter(row => test(textOf(row, places), row)).length > filled.length / 2;
  };
  const { above } = table;
  const isNamedAbove = above.gradeLevel && above.section;
  const isOfFew = (places?: number[]) =>
    isNamedAbove && rows.filter(row => textOf(row, places)).length < rows.length / 2;
  const [gradeLevel, section, gradeAndSection] = [
    columns.gradeLevel,
    columns.section,
    columns.gradeAndSection,
  ].map(places => (isOfFew(places) ? undefined : places));
  // "1-Rizal" of Grade 7 is the first section.
  const hasBoth = (text: string, row: ListRow) => {
    const own = splitClass(text);
    return own.gradeLevel && own.section && ['', own.gradeLevel].includes(gradeName(textOf(row, gradeLevel)));
  };
  const whole = gradeAndSection ?? [section, gradeLevel].find(places => most(places, hasBoth));
  const isGivenAbove = isNamedAbove && !whole && !section;
  const hasOther = whole || above.gradeLevel || table.title;
  // Below a title with the class, marks are numbers, while a multigrade class has "Grade 5" and "Grade 6" there.
  const isMark = isGivenAbove
    ? !most(gradeLevel, text => /\p{L}/u.test(text) && gradeName(text))
    : hasOther && most(gradeLevel, text => !gradeName(text));
  // A strand may have one section only.
  const isNamed = whole || above.section || table.title?.section;
  return {
    ...table,
    columns: {
      ...columns,
      gradeLevel: isMark || gradeLevel === whole ? undefined : gradeLevel,
      section: section && section !== whole ? section : isNamed ? undefined : columns.strand,
      gradeAndSection: whole,
    },
  };
}
