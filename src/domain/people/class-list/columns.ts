/**
 * The names under which schools keep these columns, without blanks, signs and what stands in brackets. Where
 * several are filled, the first of them counts.
 */
const HEADER_WORDS = {
  lrn: `username lrn learnerreferencenumber learnerreferenceno lrnnumber lrnno learnerusername learnerlrn learnerid
    learnernumber learnerno userid idnumber idno`,
  name: `fullname name learnerfullname learnername nameoflearner fullnameoflearner completename lastnamefirstname
    lastnamefirstnamemiddlename lastnamefirstnamemiddleinitial lastnamefirstnamemi learner pangalanngmagaaral pangalan`,
  lastName: 'lastname surname familyname apelyido last',
  firstName: 'firstname givenname unangpangalan first given',
  middleName: 'middlename middleinitial mi gitnangpangalan middle',
  extension: 'nameextension extensionname nameext extname extension ext suffix',
  gradeLevel: 'gradelevel grade yearlevel gradeyearlevel gradeyear level baitang',
  section: 'section sectionname classsection class pangkat seksyon',
  gradeAndSection: `gradesection gradeandsection gradelevelsection gradelevelandsection grsection grsec yearsection
    yearandsection yearsec baitangatpangkat baitangatseksyon`,
  email: 'email emailaddress learneremail mail depedemail',
};

export type Field = keyof typeof HEADER_WORDS;
export type Columns = Partial<Record<Field, number[]>>;

export const HEADERS = Object.fromEntries(
  Object.entries(HEADER_WORDS).map(([field, words]) => [field, words.split(/\s+/)]),
) as Record<Field, string[]>;

/** "LEARNERS' NAMES", "Student's Name" and "Pupil name" are the same. */
export const bare = (header = '') =>
  header
    .toLowerCase()
    .replace(/\(.*?\)/gs, '')
    .replace(/(student|learner|pupil)(['’`]?s\b['’`]?)?/g, 'learner')
    .replace(/\bnames\b/g, 'name')
    .replace(/\byr\b/g, 'year')
    .replace(/[^\p{L}\d]/gu, '');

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
    (text, column) => column >= start && /^(nameof)?(boys|girls|(fe)?males?)(name)?$/.test(text),
  );
  if (columns.lrn && !columns.name && !columns.lastName && sex >= 0) columns.name = [sex];
  return columns;
}

export const namesStudents = ({ lrn, name, lastName }: Columns) => Boolean(lrn && (name || lastName));
