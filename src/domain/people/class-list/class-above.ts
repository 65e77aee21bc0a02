import { isSum, textIn } from './columns';
import type { HeaderTable } from './header';
import type { ListRow, Title } from './list-types';
import { classIn, classInRow, classInTitle, gradeName, splitClass, type TitledClass } from './school-class';

export interface Table extends HeaderTable {
  above: TitledClass;
  /** what stands above the table where the class should be named */
  title?: Title;
}

export const textsIn = (rows: ListRow[]): Title[] =>
  rows
    .map(({ number, cells }) => ({ row: number, text: cells.filter(cell => cell && !isSum(cell)).join(' ') }))
    .filter(({ text }) => /\p{L}/u.test(text) || classInRow([text]).section)
    .map(title => ({ ...title, ...classInTitle(title.text) }));

/** Without a new title the last class goes on. Of two tables side by side, the first may be titled for both. */
export function withClass(table: HeaderTable, titles: ListRow[], hasHeader: boolean, before?: Table): Table {
  const own = titles.map(row => ({ ...row, cells: row.cells.slice(table.start, table.end) }));
  const [mine, shared] = [own, titles].map(rows => classIn(rows.map(({ cells }) => cells)));
  const newGrade = mine.gradeLevel || shared.gradeLevel;
  const gradeLevel = newGrade || before?.above.gradeLevel || '';
  const below = (named?: TitledClass, title = gradeLevel ? undefined : textsIn(titles).at(-1)) => ({
    ...table,
    above: { section: '', strand: mine.strand || shared.strand, ...named, gradeLevel },
    title,
  });
  if (mine.section) return below(mine);
  if (shared.section) {
    const beside = own.filter((_, index) => classInRow(titles[index].cells).section === shared.section);
    const title = textsIn(beside).find(({ section }) => ![shared.section, ''].includes(section));
    return title ? below(undefined, title) : below(shared);
  }
  const texts = textsIn([...titles, ...own]).reverse();
  const title = texts.find(({ section }) => section) ?? (hasHeader || newGrade ? texts[0] : undefined);
  return title || !before ? below(undefined, title) : { ...table, above: before.above, title: before.title };
}

const most = (texts: string[], test: (text: string) => unknown) =>
  texts.filter(test).length > texts.length / 2;

const hasBoth = (text: string) => {
  const { gradeLevel, section } = splitClass(text);
  return gradeLevel && section;
};

/** "Grade" is also what schools call a mark, and "Section" may hold "7-Rizal". */
export function withClassColumns({ columns, ...table }: Table, rows: ListRow[]): Table {
  const valuesIn = (places?: number[]) => rows.map(({ cells }) => textIn(cells, places)).filter(Boolean);
  const { gradeLevel, section, gradeAndSection } = columns;
  const whole = gradeAndSection ?? [section, gradeLevel].find(places => most(valuesIn(places), hasBoth));
  const isNamed = whole
    ? most(valuesIn(whole), hasBoth)
    : table.above.gradeLevel && table.above.section && !section;
  const hasOther = whole || table.above.gradeLevel || table.title;
  const isMark = isNamed || (hasOther && most(valuesIn(gradeLevel), text => !gradeName(text)));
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
