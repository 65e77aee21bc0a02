import { isSameLearner, nameKey } from './learner-names';
import { type Student, withoutListNumber } from './student';
import { tidyUsername } from './username';

/** A row of a class list that came from a spreadsheet, with its number there. */
export interface ListRow {
  number: number;
  cells: string[];
  /** by column: the text of a merged cell that reaches down into this row */
  mergedFromAbove?: string[];
  /** by column: how many columns its merged cell covers */
  spans?: number[];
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
  /** rows that can't be taken, and why; `known` is a learner whom the roster has already */
  errors: { row: number; reason: string; known?: ListedStudent }[];
  /** rows that seem to hold titles, remarks or signatures */
  notes: number[];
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
    'lrnnumber',
    'lrnno',
    'learnerusername',
    'learnerlrn',
    'learnerid',
    'learnernumber',
    'learnerno',
    'userid',
    'idnumber',
    'idno',
  ],
  name: [
    'fullname',
    'name',
    'learnerfullname',
    'learnername',
    'nameoflearner',
    'fullnameoflearner',
    'completename',
    'lastnamefirstname',
    'lastnamefirstnamemiddlename',
    'lastnamefirstnamemiddleinitial',
    'lastnamefirstnamemi',
    'learner',
    'pangalanngmagaaral',
    'pangalan',
  ],
  lastName: ['lastname', 'surname', 'familyname', 'apelyido', 'last'],
  firstName: ['firstname', 'givenname', 'unangpangalan', 'first', 'given'],
  middleName: ['middlename', 'middleinitial', 'mi', 'gitnangpangalan', 'middle'],
  extension: ['nameextension', 'extensionname', 'nameext', 'extname', 'extension', 'ext', 'suffix'],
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
    'yearsec',
    'baitangatpangkat',
    'baitangatseksyon',
  ],
  email: ['email', 'emailaddress', 'learneremail', 'mail', 'depedemail'],
};

const NAME_PARTS = ['lastname', 'firstname', 'middlename', 'nameextension'];

type Field = keyof typeof HEADERS;
type Columns = Partial<Record<Field, number[]>>;

/** "LEARNERS' NAMES", "Student's Name" and "Pupil name" are the same. */
const bare = (header = '') =>
  header
    .toLowerCase()
    .replace(/\(.*?\)/gs, '')
    .replace(/(student|learner|pupil)(['’`]?s\b['’`]?)?/g, 'learner')
    .replace(/\bnames\b/g, 'name')
    .replace(/\byr\b/g, 'year')
    .replace(/[^\p{L}\d]/gu, '');

const isHeader = (text: string) => Object.values(HEADERS).some(names => names.includes(text));

/** Finds the columns by their bare headers; those before `start` belong to a table further left. */
function columnsOf(headers: string[], start = 0): Columns {
  const columns: Columns = {};
  for (const [field, names] of Object.entries(HEADERS)) {
    const found = names.flatMap(name =>
      headers.flatMap((header, column) => (column >= start && header === name ? column : [])),
    );
    if (found.length) columns[field as Field] = found;
  }
  // In two tables side by side, each may name its column after those who stand in it.
  const sex = headers.findIndex(
    (text, column) => column >= start && /^(nameof)?(boys|girls|(fe)?males?)(name)?$/.test(text),
  );
  if (columns.lrn && !columns.name && !columns.lastName && sex >= 0) columns.name = [sex];
  return columns;
}

const namesStudents = ({ lrn, name, lastName }: Columns) => Boolean(lrn && (name || lastName));

/** "Grade: 7, Section: Rizal" is a title, though a header may hold both words. */
const namesClass = (cells: string[]) =>
  cells.some(cell => /:\s*$/.test(cell)) || /\d/.test(classIn([cells]).gradeLevel);

/** "NAME" may stand over "Last Name", "First Name" and "M.I.", and "GUARDIAN" over another "Name". */
function joinLines(rows: ListRow[], index: number): string[] | undefined {
  const [row, next] = [rows[index], rows[index + 1]];
  if (next?.number !== row.number + 1 || namesClass(row.cells)) return;
  const upper = row.cells.map(bare);
  const lower = next.cells.map(bare);
  const isData = (text: string, column: number) =>
    /\d{6}/.test(text) || (text && HEADERS.lrn.includes(upper[column]) && !isHeader(text));
  if (!upper.some(isHeader) || !lower.some(isHeader)) return;
  if (upper.some(text => /\d{6}/.test(text)) || lower.some(isData)) return;
  const isUsed = (column: number) => rows.slice(index + 2).some(({ cells }) => cells[column]);
  let group = '';
  return Array.from({ length: Math.max(upper.length, lower.length) }, (_, column) => {
    group = upper[column] || group;
    if (!lower[column]) return upper[column] && isUsed(column) ? upper[column] : '';
    return /guardian|parent|father|mother|adviser|contact/.test(group) ? '' : lower[column];
  });
}

/** "NAME" may be merged over the parts of the names without a second line that tells them apart. */
function splitName(rows: ListRow[], index: number): string[] {
  const { cells, spans } = rows[index];
  const headers = cells.map(bare);
  // Remarks and signatures stand in any column.
  const isLearner = (row: ListRow) =>
    columnsOf(headers).lrn?.some(column => /^\W*\d[\d\s,.-]*(-\w+)?$/.test(row.cells[column]));
  const learners = spans ? rows.slice(index + 1).filter(isLearner) : [];
  for (const [start, text] of [...headers.entries()]) {
    const span = spans?.[start] ?? 1;
    if (span < 2 || !HEADERS.name.includes(text)) continue;
    const holdsText = (column: number) => learners.some(row => /\p{L}/u.test(row.cells[column] ?? ''));
    const parts = Array.from({ length: span }, (_, offset) => start + offset).filter(holdsText);
    headers[start] = '';
    if (parts.length < 2) headers[parts[0] ?? start] = text;
    else for (const [part, column] of parts.entries()) headers[column] = NAME_PARTS[part] ?? '';
  }
  return headers;
}

/** Boys may stand on the left and girls on the right: where the headers begin again, so does a table. */
function tablesIn(headers: string[]): Header['tables'] {
  const whole = columnsOf(headers);
  const starts = [0];
  let seen = new Set<string>();
  headers.forEach((text, column) => {
    if (text && seen.has(text) && HEADERS.lrn.some(name => seen.has(name))) {
      starts.push(column);
      seen = new Set();
    }
    seen.add(text);
  });
  const tables = starts.map((start, index) => {
    const end = starts[index + 1];
    return { start, end, columns: columnsOf(headers.slice(0, end), start) };
  });
  if (!tables.every(({ columns }) => namesStudents(columns))) return [{ start: 0, columns: whole }];
  const { gradeLevel, section, gradeAndSection } = whole;
  return tables.map(table => ({
    ...table,
    columns: { gradeLevel, section, gradeAndSection, ...table.columns },
  }));
}

interface Header {
  /** the number of its last line */
  row: number;
  /** from left to right, each with its first column and the one behind its last */
  tables: { start: number; end?: number; columns: Columns }[];
}

function headerAt(rows: ListRow[], index: number): Header | undefined {
  const { number, cells } = rows[index];
  const one = cells.map(bare);
  const two = joinLines(rows, index);
  if (two && namesStudents(columnsOf(two))) {
    const lower = columnsOf(rows[index + 1].cells.map(bare));
    // A line above the header may only name the class.
    const isNeeded = !namesStudents(lower) || Object.keys(columnsOf(two)).length > Object.keys(lower).length;
    return isNeeded ? { row: number + 1, tables: tablesIn(two) } : undefined;
  }
  return namesStudents(columnsOf(one))
    ? { row: number, tables: tablesIn(splitName(rows, index)) }
    : undefined;
}

interface SchoolClass {
  gradeLevel: string;
  section: string;
}

/** "7", "GRADE 7", "Gr. 7" and "Grade 7 (Year I)" are one grade. */
const gradeName = (grade: string): string => {
  const [, number] = /^(?:(?:grade|gr|g)[\s.-]*)?0*(\d+)(?:\.0)?\s*(?:\(.*\))?$/i.exec(grade) ?? [];
  return number ? `Grade ${number}` : grade;
};

/** "Grade 7 - Rizal", "7-Rizal", "11 STEM A" */
function splitClass(text: string): SchoolClass {
  const [, gradeLevel = '', section = ''] = /^(\D*\d+)(?!\d)[^\p{L}\d]*(.+)$/u.exec(text) ?? [];
  return { gradeLevel: gradeName(gradeLevel), section };
}

/**
 * Many lists name the class once, above their table: "Section", "Rizal" in two cells as in School Form 1,
 * "Section: Rizal" in one, or "Grade 7 - Rizal" as a title. The nearest counts.
 */
function classIn(titles: string[][]): SchoolClass {
  const lines = titles
    .map(cells => cells.flatMap(cell => cell.split(/(?<=:)|\s{2,}/)).filter(part => part.trim()))
    .reverse();
  const named = (field: Field) => {
    const isLabel = (part: string) => HEADERS[field].includes(bare(part));
    const value = lines.map(parts => parts[parts.findIndex(isLabel) + 1 || parts.length]).find(Boolean) ?? '';
    // Behind a label without a value comes the next label.
    const isValue = !/:\s*$/.test(value) && !isHeader(bare(value));
    return isValue ? value.replace(/\(.*\)/, '').trim() : '';
  };
  const title = lines.flat().find(part => /^\s*(grade|gr\.?)\s*\d+\s*[-–—]\s*\p{L}/iu.test(part)) ?? '';
  const both = splitClass(named('gradeAndSection') || title.replace(/\(.*\)/, '').trim());
  return {
    gradeLevel: gradeName(named('gradeLevel')) || both.gradeLevel,
    section: named('section') || both.section,
  };
}

interface Table {
  columns: Columns;
  above: SchoolClass;
  /** Below the last sum of a School Form 1 stand the form's remarks and signatures. */
  hasEnded?: boolean;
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

const INCOMPLETE = 'Missing required fields (Username, Full Name, Grade Level, or Section)';

function problemWith({ lrn, name, gradeLevel, section }: ListedStudent): string | undefined {
  if (!lrn || !name || !gradeLevel || !section) {
    return INCOMPLETE;
  }
  if (/^\d(\.\d+)?E\+\d+$/i.test(lrn)) {
    return `The username was cut short to ${lrn}. Format the column as text and enter it again`;
  }
}

/** Tells a learner from others: by username and name, or by name and class where a row has no username. */
const learnerKeys = ({ lrn, name, gradeLevel, section }: ListedStudent) => ({
  byUsername: `${lrn.toLowerCase()}|${nameKey(name)}`,
  byClass: `${nameKey(name)}|${gradeLevel}|${section}`.toLowerCase(),
});

const CLASS_LABELS = [...HEADERS.gradeLevel, ...HEADERS.section, ...HEADERS.gradeAndSection];

/** Among learners, "7 - Rizal" and "Grade 7 Rizal" name a class too; above them, "Grade 7 Masterlist" doesn't. */
function spellOutClass(row: ListRow): ListRow {
  const parts = row.cells.filter(Boolean);
  const [, grade, section] =
    /^(?:grade|gr\.?|g)?\s*(\d{1,2})(?:\s*[-–—:]\s*|\s+)(\p{L}[^,]*)$/iu.exec(parts[0] ?? '') ?? [];
  return grade && parts.length === 1 ? { ...row, cells: [`Grade ${grade} - ${section}`] } : row;
}

/** "Section: Rizal" or "Grade 7 - Rizal" between two tables. */
function isClassTitle({ cells }: ListRow): boolean {
  const parts = cells.filter(Boolean);
  const { gradeLevel, section } = parts.length < 3 ? classIn([parts]) : { gradeLevel: '', section: '' };
  return Boolean(gradeLevel || section) || parts.some(part => CLASS_LABELS.includes(bare(part)));
}

/**
 * Finds the students in a spreadsheet as schools keep them: one class or several, below each other or side by side.
 * Every row with a name or a username is in one of the three lists.
 */
export function readClassList(
  rows: ListRow[],
  inRoster: (learner: ListedStudent) => Student | undefined,
): ClassList {
  const list: ClassList = { students: [], errors: [], notes: [] };
  const found: Table[] = [];
  const titles: ListRow[] = [];
  let tables: Table[] = [];
  let lastHeader: Header | undefined;
  /** Rows without a username: whether they are titles is known when the next table begins. */
  let doubtful: ListedStudent[] = [];
  /** the rows of those who are taken, by both keys */
  const taken = new Map<string, number>();

  const repeats = (student: ListedStudent) => {
    const { byUsername, byClass } = learnerKeys(student);
    const row = taken.get(student.lrn ? byUsername : byClass);
    return row && `${student.name} is already there, in row ${row}`;
  };

  function settleDoubtful(isTitle: (student: ListedStudent) => boolean): void {
    for (const student of doubtful) {
      if (isTitle(student)) list.notes.push(student.row);
      else list.errors.push({ row: student.row, reason: repeats(student) || INCOMPLETE });
    }
    doubtful = [];
  }

  function take(row: ListRow, table: Table): void {
    const student = read(row, table);
    const { lrn, name, email } = student;
    const sum = sumLabel(student, row.cells);
    if (sum) {
      table.hasEnded ||= sum.startsWith('combined');
      return;
    }
    // Printed forms number their empty lines, and may name the class in them.
    if (!lrn && !name && !email) return;
    const hasNumber = /^\d{6,}$/.test(lrn);
    if (table.hasEnded && !hasNumber) {
      list.notes.push(row.number);
      return;
    }
    const problem = problemWith(student) || repeats(student);
    if (problem === INCOMPLETE && !hasNumber) {
      doubtful.push(student);
      return;
    }
    settleDoubtful(() => false);
    if (problem) {
      list.errors.push({ row: row.number, reason: problem });
      return;
    }
    const { byUsername, byClass } = learnerKeys(student);
    taken.set(byClass, row.number);
    const owner = inRoster(student);
    if (owner) {
      const isKnown = isSameLearner(owner.name, name);
      const reason = `Student with Username "${owner.lrn}" already exists${isKnown ? '' : `: ${owner.name}`}`;
      list.errors.push({ row: row.number, reason, known: isKnown ? student : undefined });
    } else {
      list.students.push(student);
      taken.set(byUsername, row.number);
    }
  }

  for (let index = 0; index < rows.length; index += 1) {
    const row = lastHeader ? spellOutClass(rows[index]) : rows[index];
    const header = headerAt(rows, index);
    if (header) {
      settleDoubtful(({ name, gradeLevel, section }) => !name || !(gradeLevel || section));
      tables = tablesBelow(titles, header);
      found.push(...tables);
      lastHeader = header;
      if (header.row > row.number) index += 1;
    } else if (!lastHeader) titles.push(row);
    else if (isClassTitle(row)) {
      // The next class may begin without headers of its own.
      titles.push(row);
      tables = tablesBelow(titles, lastHeader).map((table, at) => ({ ...tables[at], above: table.above }));
      found.push(...tables);
    } else for (const table of tables) take(row, table);
  }
  settleDoubtful(() => false);
  refuseWithout(found, rows);
  return { ...list, notes: [...new Set(list.notes)] };
}
