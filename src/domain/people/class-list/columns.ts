/**
 * The names under which schools keep these columns, without blanks, signs and what stands in brackets. Where
 * several are filled, the first of them counts.
 */
const HEADER_WORDS = {
  lrn: 'username lrn learnerusername learnerlrn learnerid learnernumber userid idnumber',
  name: 'fullname name learnerfullname learnername namelearner fullnamelearner learner pangalanlearner pangalan',
  lastName: 'lastname surname familyname apelyido last',
  firstName: 'firstname givenname unangpangalan first given',
  middleName: 'middlename middleinitial mi gitnangpangalan middle',
  extension: 'nameextension extensionname nameext extname extension ext suffix',
  gradeLevel:
    'gradelevel grade yearlevel gradeyearlevel gradeyear year level baitang gradestrand gradelevelstrand',
  section: 'newsection section currentsection sectionname classsection class pangkat seksyon',
  strand:
    'specialization course cluster strand trackstrand strandtrack strandcourse shsstrand strandenrolled program track',
  gradeAndSection:
    'gradesection gradelevelsection yearsection yearlevelsection strandsection baitangpangkat baitangseksyon',
  email: 'email emailaddress learneremail mail depedemail',
};

export type Field = keyof typeof HEADER_WORDS;
export type Columns = Partial<Record<Field, number[]>>;

export const HEADERS = Object.fromEntries(
  Object.entries(HEADER_WORDS).map(([field, words]) => [field, words.split(/\s+/)]),
) as Record<Field, string[]>;

const LONG_FORMS: Record<string, string> = {
  stud: 'learner',
  ref: 'reference',
  no: 'number',
  gr: 'grade',
  sec: 'section',
  yr: 'year',
  lvl: 'level',
  names: 'name',
};

/** "LEARNERS' NAMES", "Student's Name" and "Pupil name" are the same, and so are "Gr. & Sec." and "Grade and Section". */
export const bare = (header = ''): string =>
  header
    .toLowerCase()
    .replace(/\(.*?\)|\b(?:e\.?g|if any|if applicable)\b.*/gs, '')
    .replace(/(student|learner|pupil|child|mag-?aaral|\bbata\b)(['’`]?s\b['’`]?)?/g, 'learner')
    .replace(/\b(?:and|at|of|ng|mga|your|12.digits?)\b/g, '')
    .replace(
      /^\W*(?:last ?name|surname|family ?name|apelyido)\W*,.*|\b(?:complete name|buong pangalan)\b/s,
      'full name',
    )
    .replace(/\b[a-z]+\b/g, word => LONG_FORMS[word] ?? word)
    .replace(/[^\p{L}\d]/gu, '')
    // Forms that learners fill in explain themselves: "LRN - 12 digits".
    .replace(/^(lrn|learnerreferencenumber)(?!.*\d{6}).*/, 'lrn');

export const LRN = /(?:[\s,.'’-]*\d){12}/;

/** "Section" may stand above learners' sections, or in front of the only one. */
export const isClassLabel = (text: string): boolean =>
  [HEADERS.gradeLevel, HEADERS.section, HEADERS.strand].some(names => names.includes(text));

export const isHeader = (text: string) => Object.values(HEADERS).some(names => names.includes(text));

/** Finds the columns by their bare headers; those before `start` belong to a table further left. */
export function columnsOf(headers: string[], start = 0): Columns {
  const columns: Columns = {};
  for (const [field, names] of Object.entries(HEADERS)) {
    const found = names.flatMap(name =>
      headers.flatMap((header, column) => (column >= start && header === name ? column : [])),
    );
    if (found.length) columns[field as Field] = found;
  }
  // In two tables side by side, each may name its column after those who stand in it.
  const sex = headers.findIndex(
    (text, column) => column >= start && /^(name)?(boys|girls|(fe)?males?|lalaki|babae)(name)?$/.test(text),
  );
  if (columns.lrn && !columns.name && !columns.lastName && sex >= 0) columns.name = [sex];
  return columns;
}

export const namesStudents = ({ lrn, name, lastName }: Columns) => Boolean(lrn && (name || lastName));

/** Formulas that point to an empty cell give 0. */
export const textIn = (cells: string[] = [], columns: number[] = []): string =>
  columns.map(column => cells[column]?.trim()).find(value => value && value !== '0') ?? '';

const SEX = '([a-d]|i+)?((fe)?males?|boys|girls|lalaki|babae|m|f)';
/** Groups within a class */
const GROUP = '(group|((old|new|(ir)?regular)(learner)?|repeater|transferee)s?|with(high(est)?)?honors?)';
const SUM = new RegExp(
  `^(grand)?(total(number)?(${SEX}|learner)?|${SEX}(total)?|combined(total)?|page|${GROUP}|highestpossiblescores?)(perday)?\\d*$`,
);

/** What stands between the names of one class: "<=== TOTAL MALE" and "COMBINED" in School Form 1, "M", "Page 2", "Group 1". */
export const isSum = (text: string): boolean => SUM.test(bare(text));

/** The last sum of a School Form 1. Below it stand a legend and signatures, and learners who came later. */
export const endsForm = (cells: string[]): boolean =>
  cells.some(cell => isSum(cell) && /combined/i.test(cell));
