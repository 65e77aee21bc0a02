import { bare, type Columns, columnsOf } from './columns';
import { type Header, headerAt } from './header';
import type { ListRow } from './list-types';
import { classIn, isClassTitle, type SchoolClass, spellOutClass } from './school-class';

export interface Table {
  columns: Columns;
  above: SchoolClass;
}

/** Tables side by side with the rows below them, up to the next header or the title of the next class. */
export interface Block {
  tables: Table[];
  rows: ListRow[];
  hasHeader: boolean;
}

/** What stands above one of two tables side by side is meant for it; else it is meant for both. */
function tablesBelow(titles: ListRow[], { tables }: Header): Table[] {
  const shared = classIn(titles.map(({ cells }) => cells));
  return tables.map(({ start, end, columns }) => {
    const own = classIn(titles.map(({ cells }) => cells.slice(start, end)));
    const above = {
      gradeLevel: own.gradeLevel || shared.gradeLevel,
      section: own.section || shared.section,
    };
    return { columns, above };
  });
}

function missingColumns({ columns, above }: Table): string[] {
  const { lrn, name, lastName, firstName, gradeLevel, section, gradeAndSection } = columns;
  const wanted = {
    Username: lrn,
    'Full Name': name ?? lastName,
    'First Name': name ?? firstName ?? !lastName,
    'Grade Level': (gradeLevel ?? gradeAndSection) || above.gradeLevel,
    Section: (section ?? gradeAndSection) || above.section,
  };
  return Object.entries(wanted).flatMap(([header, found]) => (found ? [] : `"${header}"`));
}

/** A missing column is an error of the whole file. It is named by the line that comes nearest to being a header. */
function refuseWithout(tables: Table[], rows: ListRow[]): void {
  const count = (columns: Columns) => Object.keys(columns).length;
  const likely = rows.map(({ cells }, index) => ({ columns: columnsOf(cells.map(bare)), index }));
  const nearest = () => {
    const withLrn = likely.filter(({ columns }) => columns.lrn);
    const { columns, index } = (withLrn.length ? withLrn : likely).reduce((best, line) =>
      count(line.columns) > count(best.columns) ? line : best,
    );
    return { columns, above: classIn(rows.slice(0, index).map(({ cells }) => cells)) };
  };
  const missing = (tables.length ? tables : [nearest()]).map(missingColumns);
  if (missing.some(({ length }) => !length)) return;
  const [first] = missing;
  if (first.length === 1) throw new Error(`The column ${first} is missing.`);
  throw new Error(`These columns are missing: ${first.join(', ')}.`);
}

/** Finds where classes begin. The next one may have a title only, and no headers of its own. */
export function findTables(rows: ListRow[]): Block[] {
  const blocks: Block[] = [];
  const titles: ListRow[] = [];
  let lastHeader: Header | undefined;
  for (let index = 0; index < rows.length; index += 1) {
    const row = lastHeader ? spellOutClass(rows[index]) : rows[index];
    const header = headerAt(rows, index);
    lastHeader = header ?? lastHeader;
    if (header && header.row > row.number) index += 1;
    const isTitle = !header && (!lastHeader || isClassTitle(row));
    if (isTitle) titles.push(row);
    if (lastHeader && (header || isTitle)) {
      blocks.push({ tables: tablesBelow(titles, lastHeader), rows: [], hasHeader: Boolean(header) });
    } else blocks.at(-1)?.rows.push(row);
  }
  refuseWithout(
    blocks.flatMap(({ tables }) => tables),
    rows,
  );
  return blocks;
}
