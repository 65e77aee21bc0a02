/** A row of a class list that came from a spreadsheet, with its number there. */
export interface ListRow {
  number: number;
  cells: string[];
  /** by column: the text of a merged cell that reaches down into this row */
  mergedFromAbove?: string[];
}

export interface ListedStudent {
  row: number;
  lrn: string;
  name: string;
  gradeLevel: string;
  section: string;
  email: string;
}

export interface ClassList {
  students: ListedStudent[];
  /** rows that can't be taken, and why */
  errors: { row: number; reason: string; isKnown?: boolean }[];
}

/**
 * The names under which schools keep these columns, without blanks, signs and what stands in brackets. Where
 * several are filled, the first of them counts.
 */
const HEADERS = {
  lrn: [
    'username',
    'lrn',
    'learnerreferencenumber',
    'learnerreferenceno',
    'learnersreferencenumber',
    'learnersreferenceno',
    'lrnnumber',
    'lrnno',
    'studentusername',
    'studentlrn',
    'learnerlrn',
    'studentid',
    'studentnumber',
    'studentno',
    'userid',
  ],
  name: [
    'fullname',
    'name',
    'studentfullname',
    'studentname',
    'studentsname',
    'nameofstudent',
    'nameofstudents',
    'learnername',
    'learnersname',
    'nameoflearner',
    'nameoflearners',
    'completename',
    'student',
    'learner',
    'pangalan',
  ],
  lastName: ['lastname', 'surname', 'familyname', 'apelyido'],
  firstName: ['firstname', 'givenname'],
  middleName: ['middlename', 'middleinitial', 'mi'],
  gradeLevel: ['gradelevel', 'grade', 'yearlevel', 'gradeyearlevel', 'gradeyear', 'level', 'baitang'],
  section: ['section', 'sectionname', 'classsection', 'class', 'pangkat', 'seksyon'],
  gradeAndSection: [
    'gradesection',
    'gradeandsection',
    'gradelevelsection',
    'gradelevelandsection',
    'grsection',
    'grsec',
    'yearsection',
    'yearandsection',
    'yrsec',
    'baitangatpangkat',
    'baitangatseksyon',
  ],
  email: ['email', 'emailaddress', 'studentemail', 'mail', 'depedemail'],
};

type Field = keyof typeof HEADERS;
type Columns = Partial<Record<Field, number[]>>;

const bare = (header: string) =>
  header
    .toLowerCase()
    .replace(/\(.*?\)/gs, '')
    .replace(/[^\p{L}\d]/gu, '');

function columnsOf({ cells }: ListRow): Columns {
  const headers = cells.map(bare);
  const columns: Columns = {};
  for (const [field, names] of Object.entries(HEADERS)) {
    const found = names.flatMap(name => headers.flatMap((header, column) => (header === name ? column : [])));
    if (found.length) columns[field as Field] = found;
  }
  return columns;
}

/** Above the headers there may be the school's name, the adviser, or a line "Section: Sampaguita". */
function findHeaders(rows: ListRow[]): { columns: Columns; row: number } {
  const lines = rows.map(row => ({ columns: columnsOf(row), row: row.number }));
  const withUsernames = lines.filter(({ columns }) => columns.lrn);
  const count = ({ columns }: (typeof lines)[number]) => Object.keys(columns).length;
  return (withUsernames.length ? withUsernames : lines).reduce((best, line) =>
    count(line) > count(best) ? line : best,
  );
}

interface SchoolClass {
  gradeLevel: string;
  section: string;
}

/** As the rest of the page names it: a title may say "GRADE 7" or only "7". */
const gradeName = (grade: string): string => grade.replace(/^(?:grade\s*)?(\d+)$/i, 'Grade $1');

/** "Grade 7 - Rizal", "7-Rizal", "11 STEM A" */
function splitClass(text: string): SchoolClass {
  const [, gradeLevel = '', section = ''] = /^(\D*\d+)(?!\d)[^\p{L}\d]*(.+)$/u.exec(text) ?? [];
  return { gradeLevel: gradeName(gradeLevel), section };
}

/**
 * Many lists name the class once, above their table: "Section", "Rizal" in two cells as in School Form 1,
 * "Section: Rizal" in one, or "Grade 7 - Rizal" as a title.
 */
function classAbove(rows: ListRow[], header: number): SchoolClass {
  const lines = rows
    .filter(({ number }) => number < header)
    .map(({ cells }) => cells.flatMap(cell => cell.split(/(?<=:)|\s{2,}/)).filter(part => part.trim()))
    .reverse();
  const named = (field: Field) => {
    const isLabel = (part: string) => HEADERS[field].includes(bare(part));
    const value = lines.map(parts => parts[parts.findIndex(isLabel) + 1 || parts.length]).find(Boolean) ?? '';
    // Behind a label without a value comes the next label.
    const isValue = !/:\s*$/.test(value) && !Object.values(HEADERS).flat().includes(bare(value));
    return isValue ? value.replace(/\(.*\)/, '').trim() : '';
  };
  const title = lines.flat().find(part => /^\s*grade\s*\d+\s*[-–—]\s*\p{L}/iu.test(part)) ?? '';
  const both = splitClass(named('gradeAndSection') || title.replace(/\(.*\)/, '').trim());
  return {
    gradeLevel: gradeName(named('gradeLevel')) || both.gradeLevel,
    section: named('section') || both.section,
  };
}

function checkHeaders(columns: Columns, above: SchoolClass): void {
  const { lrn, name, lastName, gradeLevel, section, gradeAndSection } = columns;
  const wanted = {
    Username: lrn,
    'Full Name': name ?? lastName,
    'Grade Level': (gradeLevel ?? gradeAndSection) || above.gradeLevel,
    Section: (section ?? gradeAndSection) || above.section,
  };
  const missing = Object.entries(wanted).flatMap(([header, found]) => (found ? [] : `"${header}"`));
  if (missing.length === 1) throw new Error(`The column ${missing} is missing.`);
  if (missing.length) throw new Error(`These columns are missing: ${missing.join(', ')}.`);
}

/** Formulas that point to an empty cell give 0. */
const textIn = (cells: string[] = [], columns: number[] = []) =>
  columns.map(column => cells[column]?.trim()).find(value => value && value !== '0') ?? '';

/** A number format may have put commas into an LRN. */
const withoutGrouping = (lrn: string) => (/^\d{1,3}(,\d{3})+$/.test(lrn) ? lrn.replaceAll(',', '') : lrn);

/** School Form 1 writes "REYES,MARK, -" for a learner without a middle name. */
const tidyName = (name: string) => name.replace(/\s*,\s*/g, ', ').replace(/, -$/, '');

function read(
  { number, cells, mergedFromAbove }: ListRow,
  columns: Columns,
  above: SchoolClass,
): ListedStudent {
  const text = (field: Field) => textIn(cells, columns[field]);
  const given = `${text('firstName')} ${text('middleName')}`.trim();
  const lrn = withoutGrouping(text('lrn'));
  const name = tidyName(text('name')) || [text('lastName'), given].filter(Boolean).join(', ');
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
    gradeLevel: classOf('gradeLevel'),
    section: classOf('section'),
    email: text('email'),
  };
}

/** School Form 1 sums up its boys and girls between the names: "<=== TOTAL MALE", "COMBINED". */
const SUM_LABEL =
  /^(grand)?(total(noof|numberof)?((fe)?males?|boys|girls|learners|students)?|(fe)?males?(total)?|combined(total)?)\d*$/;

const isSumLine = ({ lrn, name }: ListedStudent) =>
  SUM_LABEL.test(bare(name)) || (SUM_LABEL.test(bare(lrn)) && !/\p{L}/u.test(name));

/** The last sum of a School Form 1. Below it stand the form's remarks and signatures. */
const endsTable = ({ lrn, name }: ListedStudent) => /^combined/.test(bare(name) || bare(lrn));

function problemWith({ lrn, name, gradeLevel, section }: ListedStudent): string | undefined {
  if (!lrn || !name || !gradeLevel || !section) {
    return 'Missing required fields (Username, Full Name, Grade Level, or Section)';
  }
  if (/^\d(\.\d+)?E\+\d+$/i.test(lrn)) {
    return `The username was cut short to ${lrn}. Format the column as text and enter it again`;
  }
}

/** Finds the students in a spreadsheet as schools keep them. A missing column is an error of the whole file. */
export function readClassList(rows: ListRow[], isKnown: (lrn: string) => boolean): ClassList {
  const headers = findHeaders(rows);
  let { columns } = headers;
  let above = classAbove(rows, headers.row);
  checkHeaders(columns, above);
  let isBelowTable = false;
  const list: ClassList = { students: [], errors: [] };
  for (const row of rows) {
    if (row.number <= headers.row) continue;
    // Each printed page, and each further class, has its headers again.
    const repeated = columnsOf(row);
    if (repeated.lrn && (repeated.name || repeated.lastName)) {
      columns = { ...columns, ...repeated };
      above = classAbove(rows, row.number);
      isBelowTable = false;
      continue;
    }
    const student = read(row, columns, above);
    if (isSumLine(student)) {
      isBelowTable ||= endsTable(student);
      continue;
    }
    const { lrn, name, section, email } = student;
    if (isBelowTable && !/^\d{6,}$/.test(lrn)) continue;
    // Printed forms number their empty lines, and may name the grade in them.
    if (!lrn && !name && !section && !email) continue;
    const problem = problemWith(student);
    if (problem) list.errors.push({ row: row.number, reason: problem });
    else if (isKnown(lrn)) {
      const reason = `Student with Username "${lrn}" already exists`;
      list.errors.push({ row: row.number, reason, isKnown: true });
    } else list.students.push(student);
  }
  return list;
}
