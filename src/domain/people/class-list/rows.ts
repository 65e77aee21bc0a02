import { withoutListNumber } from '../student';
import { tidyUsername } from '../username';
import { bare, type Columns, type Field } from './columns';
import type { ListedStudent, ListRow } from './list-types';
import { gradeName, type SchoolClass, splitClass } from './school-class';
import type { Block, Table } from './tables';

interface FilledRow {
  student: ListedStudent;
  /** a title, a remark or a signature */
  isRemark: boolean;
}

/** Formulas that point to an empty cell give 0. */
const textIn = (cells: string[] = [], columns: number[] = []) =>
  columns.map(column => cells[column]?.trim()).find(value => value && value !== '0') ?? '';

/** School Form 1 writes "REYES,MARK, -" for a learner without a middle name. */
const tidyName = (name: string) =>
  /[\p{L}\d]/u.test(name)
    ? withoutListNumber(name)
        .replace(/\s*,\s*/g, ', ')
        .replace(/, -$/, '')
    : '';

const isBlankMark = (text: string) =>
  /^([-–—?.]+|n\/?a|none|tb[ad]|pending|to follow|(no|without) lrn( yet)?)$/i.test(text);

/** The name from one column or from several; "Pangalan" beside "Apelyido" is the first name. */
function nameIn(text: (field: Field) => string, { firstName }: Columns): string {
  const whole = tidyName(text('name'));
  const last = tidyName(text('lastName')).replace(/,\s*$/, '');
  const isWhole = whole && (!last || firstName || whole.toLowerCase().includes(last.toLowerCase()));
  const given = [text('firstName') || whole, text('middleName')].filter(part => part && !isBlankMark(part));
  const name = isWhole ? whole : [last, given.join(' ')].filter(Boolean).join(', ');
  const extension = text('extension');
  const isNew =
    !isBlankMark(extension) &&
    !name
      .toLowerCase()
      .split(/[\s,]+/)
      .includes(extension.toLowerCase());
  return isNew ? `${name} ${extension}`.trim() : name;
}

function read({ number, cells, mergedFromAbove }: ListRow, { columns, above }: Table): ListedStudent {
  const text = (field: Field) => textIn(cells, columns[field]);
  const lrn = isBlankMark(text('lrn')) ? '' : tidyUsername(text('lrn'));
  const name = nameIn(text, columns);
  // One merged cell often names the grade or the section for the whole class.
  const shared = (field: Field) =>
    text(field) || (lrn || name ? textIn(mergedFromAbove, columns[field]) : '');
  const both = splitClass(shared('gradeAndSection'));
  // The signatures below a table are in no class.
  const classOf = (field: keyof SchoolClass) =>
    shared(field) || both[field] || (!columns[field] && /\d/.test(lrn) ? above[field] : '');
  return {
    row: number,
    lrn,
    name,
    gradeLevel: gradeName(classOf('gradeLevel')),
    section: classOf('section'),
    email: isBlankMark(text('email')) ? '' : text('email'),
  };
}

/** School Form 1 sums up its boys and girls between the names: "<=== TOTAL MALE", "COMBINED". */
const SUM_LABEL =
  /^(grand)?(total(noof|numberof)?((fe)?males?|boys|girls|learner)?|((fe)?males?|boys|girls)(total)?|combined(total)?)\d*$/;

function sumLabel({ lrn, name }: ListedStudent, cells: string[]): string | undefined {
  if (/\p{L}/u.test(name)) return SUM_LABEL.test(bare(name)) ? bare(name) : undefined;
  // A learner's sex may stand in a column of its own; "TOTAL" does so only in a sum.
  return [lrn, ...cells]
    .map(bare)
    .find((text, index) => SUM_LABEL.test(text) && (!index || /total|comb/.test(text)));
}

const isComplete = ({ lrn, name, gradeLevel, section }: ListedStudent) =>
  Boolean(lrn && name && gradeLevel && section);

/** Reads the rows in and below the tables, and tells learners from titles, sums, remarks and signatures. */
export function readRows(blocks: Block[]): FilledRow[] {
  const filled: FilledRow[] = [];
  /** those behind the last learner: only the next header tells which are titles */
  let doubtful: FilledRow[] = [];
  /** Below the last sum of a School Form 1 stand the form's remarks and signatures. */
  const ended = new Set<number>();

  function take(row: ListRow, table: Table, place: number): void {
    const student = read(row, table);
    const { lrn, name, email } = student;
    const sum = sumLabel(student, row.cells);
    if (sum?.startsWith('combined')) ended.add(place);
    // Printed forms number their empty lines, and may name the class in them.
    if (sum || !(lrn || name || email)) return;
    const isLearner = /^\d{6,}$/.test(lrn) || (!ended.has(place) && isComplete(student));
    const entry = { student, isRemark: !isLearner && ended.has(place) };
    filled.push(entry);
    doubtful = isLearner ? [] : [...doubtful, entry];
  }

  for (const { tables, rows, hasHeader } of blocks) {
    if (hasHeader) {
      for (const entry of doubtful) {
        const { name, gradeLevel, section } = entry.student;
        entry.isRemark ||= !name || !(gradeLevel || section);
      }
      doubtful = [];
      ended.clear();
    }
    for (const row of rows) for (const [place, table] of tables.entries()) take(row, table, place);
  }
  return filled;
}
