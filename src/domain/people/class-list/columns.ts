/**
 * The names under which schools keep these columns, without blanks, signs and what stands in brackets. Where
 * several are filled, the first of them counts.
 */
const HEADER_WORDS = {
  lrn: `username lrn learnerusername learnerlrn learnerid learnernumber userid idnumber lrnnumber lrnonly lrnlearner
    lrnid lrnidnumber lrnusername lrnlearnernumber lrnnumberlearner learnerreferencenumber learnerreferencenumberlrn
    learnerreferencenumberlearner lrnlearnerreferencenumber`,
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
  nos: 'number',
  gr: 'grade',
  sec: 'section',
  yr: 'year',
  lvl: 'level',
  names: 'name',
};

/** "Section (e.g. Rizal)", "Extension, if any" */
const EXPLANATION = /\(.*?\)|\b(?:e\.?g|if any|if applicable)\b.*/gs;
/** "Student's", "LEARNERS'", "Pupil", "Mag-aaral" */
const LEARNER = /(student|learner|pupil|child|mag-?aaral|\bbata\b)(['’`]?s\b['’`]?)?/g;
/** "Grade and Section", "Pangalan ng Mag-aaral", "Your 12-digit LRN" */
const SMALL_WORDS = /\b(?:and|at|of|the|ng|mga|your|12.digits?)\b/g;
/** "Last Name, First Name, M.I." in one column */
const NAME_IN_PARTS = /^\W*(?:last ?name|surname|family ?name|apelyido)\W*,.*/s;
/** "Complete Name", "Buong Pangalan" */
const WHOLE_NAME = /\b(?:complete name|buong pangalan)\b/;

/** A header as `HEADERS` has it: "learnername" for "LEARNERS' NAMES", "Student's Name" and "Pupil name". */
export const bareHeader = (header = ''): string =>
  header
    .toLowerCase()
    .replace(EXPLANATION, '')
    .replace(LEARNER, 'learner')
    .replace(SMALL_WORDS, '')
    .replace(NAME_IN_PARTS, 'full name')
    .replace(WHOLE_NAME, 'full name')
    .replace(/\b[a-z]+\b/g, word => LONG_FORMS[word] ?? word)
    .replace(/[^\p{L}\d]/gu, '');

/** Twelve digits, be it in groups: "136-728-140-123" */
export const LRN = /(?:[\s,.'’-]*\d){12}/;

/** "Section" as a header above the learners' sections, or as a label in front of "Rizal" in a title. */
export const isClassLabel = (bareText: string): boolean =>
  [HEADERS.gradeLevel, HEADERS.section, HEADERS.strand].some(names => names.includes(bareText));

export const isHeader = (bareText: string) => Object.values(HEADERS).some(names => names.includes(bareText));

/** "BOYS", "Male Name", "Girls' Names" */
const LEARNERS_OF_ONE_SEX = /^(name)?(boys|girls|(fe)?males?|lalaki|babae)(name)?$/;

/** Finds the columns by their bare headers; those before `start` belong to a table further left. */
export function columnsOf(headers: string[], start = 0): Columns {
  const columns: Columns = {};
  for (const [field, names] of Object.entries(HEADERS)) {
    const found = names.flatMap(name =>
      headers.flatMap((header, column) => (column >= start && header === name ? column : [])),
    );
    if (found.length) columns[field as Field] = found;
  }
  // Of two tables side by side, one may have "BOYS" above its names and the other "GIRLS".
  const ofOneSex = headers.findIndex((text, column) => column >= start && LEARNERS_OF_ONE_SEX.test(text));
  if (columns.lrn && !columns.name && !columns.lastName && ofOneSex >= 0) columns.name = [ofOneSex];
  return columns;
}

export const namesStudents = ({ lrn, name, lastName }: Columns) => Boolean(lrn && (name || lastName));

/** The first filled cell of these. Formulas that point to an empty one give 0. */
export const textIn = (cells: string[] = [], columns: number[] = []): string =>
  columns.map(column => cells[column]?.trim()).find(value => value && value !== '0') ?? '';

/** "MALE", "II. Girls", "M" */
const SEX = '([a-d]|i+)?((fe)?males?|boys|girls|lalaki|babae|m|f)';

/** What stands between the names of one class, as `bareHeader` gives it: subheadings and totals */
const SUBHEADINGS = [
  // "<=== TOTAL MALE" in School Form 1, "Total number of learners"
  `total(number)?(${SEX}|learner)?`,
  // "M", "Boys total"
  `${SEX}(total)?`,
  // "COMBINED" in School Form 1
  'combined(total)?',
  // "Page 2"
  'page',
  // "Group 1"
  'group',
  // "Old learners", "Irregular", "Transferees"
  '((old|new|(ir)?regular)(learner)?|repeater|transferee)s?',
  // "With High Honors"
  'with(high(est)?)?honors?',
  // in a gradebook
  'highestpossiblescores?',
];
const SUBHEADING = new RegExp(`^(grand)?(${SUBHEADINGS.join('|')})(perday)?\\d*$`);

export const isSubheading = (text: string): boolean => SUBHEADING.test(bareHeader(text));

/** The last total of a School Form 1. Below it stand a legend and signatures, and learners who came later. */
export const endsForm = (cells: string[]): boolean =>
  cells.some(cell => isSubheading(cell) && /combined/i.test(cell));
