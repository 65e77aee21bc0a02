import { groupBy } from '../../basics/group-by';
import { classKey } from '../student';
import { isSum, textIn } from './columns';
import type { HeaderTable } from './header';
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

export interface Table extends HeaderTable {
  above: TitledClass;
  /** what stands above the table where the class should be named */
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

/** Without a new title the last class goes on. Of two tables side by side, the first may be titled for both. */
export function withClass(table: HeaderTable, titles: ListRow[], hasHeader: boolean, before?: Table): Table {
  const own = titles.map(row => ({ ...row, cells: row.cells.slice(table.start, table.end) }));
  // A row that is empty above this table may be meant for all of them.
  const forAll = titles.filter((_, index) => !own[index].cells.some(Boolean));
  const [mine, shared, common] = [own, titles, forAll].map(rows => classIn(rows.map(({ cells }) => cells)));
  const newGrade = mine.gradeLevel || shared.gradeLevel;
  const gradeLevel = newGrade || before?.above.gradeLevel || '';
  const newStrand = mine.strand || common.strand;
  const strand = newStrand || (newGrade ? '' : (before?.above.strand ?? ''));
  const below = (section: string, title?: Title) => ({
    ...table,
    above: { section: withStrand(section, strand), gradeLevel, strand },
    title: title && { ...title, section: withStrand(title.section, strand) },
  });
  if (mine.section) return below(mine.section, titleOf(own));
  const isStrandAlone = Boolean(mine.strand);
  if (shared.section && !isStrandAlone) {
    const beside = own.filter((_, index) => classInRow(titles[index].cells).section === shared.section);
    const title = textsIn(beside).find(({ section }) => ![shared.section, ''].includes(section));
    return title ? below('', title) : below(shared.section, titleOf(titles));
  }
  // A strand may have one section only, and the school's name stands above it.
  const from = newStrand ? titles.findIndex(({ cells }) => namesClass(cells)) : 0;
  const texts = textsIn([...(isStrandAlone ? [] : titles.slice(from)), ...own.slice(from)]).reverse();
  const named = texts.find(({ section }) => section);
  if (newStrand && !named) return below(newStrand, joined(isStrandAlone ? own : titles));
  const title = named ?? (hasHeader || newGrade ? texts[0] : undefined);
  return title || !before ? below('', title) : { ...table, above: before.above, title: before.title };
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

const most = (texts: string[], test: (text: string) => unknown) =>
  texts.filter(test).length > texts.length / 2;

const hasBoth = (text: string) => {
  const { gradeLevel, section } = splitClass(text);
  return gradeLevel && section;
};

/** "Grade" is also what schools call a mark, "Section" may hold "7-Rizal", and both may belong to a small table beside. */
export function withClassColumns({ columns, ...table }: Table, rows: ListRow[]): Table {
  const valuesIn = (places?: number[]) =>
    rows.map(row => textIn(row.cells, places) || textIn(row.mergedFromAbove, places)).filter(Boolean);
  const { above } = table;
  const isNamedAbove = above.gradeLevel && above.section;
  const own = (places?: number[]) =>
    isNamedAbove && valuesIn(places).length < rows.length / 2 ? undefined : places;
  const [gradeLevel, section, gradeAndSection] = [
    columns.gradeLevel,
    columns.section,
    columns.gradeAndSection,
  ].map(own);
  const whole = gradeAndSection ?? [section, gradeLevel].find(places => most(valuesIn(places), hasBoth));
  const hasOther = whole || above.gradeLevel || table.title;
  const grades = valuesIn(gradeLevel);
  // A multigrade class has "Grade 5" and "Grade 6" there, where marks are numbers.
  const isMark =
    (isNamedAbove && !whole && !section && !most(grades, text => /\p{L}/u.test(text) && gradeName(text))) ||
    (hasOther && most(grades, text => !gradeName(text)));
  return {
    ...table,
    columns: {
      ...columns,
      gradeLevel: isMark || gradeLevel === whole ? undefined : gradeLevel,
      section: section === whole ? undefined : section,
      gradeAndSection: whole,
    },
  };
}
