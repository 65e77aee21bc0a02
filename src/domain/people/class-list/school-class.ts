import {
  IS_SUBJECT,
  normalizedTitle,
  ONLY_PROGRAM,
  PROGRAMS,
  programIn,
  SCHOOL,
  SECTION_LABEL,
  strandIn,
  tidyBrackets,
  untilRemark,
} from './title-words';

export interface SchoolClass {
  gradeLevel: string;
  section: string;
}

export interface TitledClass extends SchoolClass {
  /** of a senior high school */
  strand: string;
  /** only the section named it: "Section: 7-Rizal" */
  hasOwnGrade?: boolean;
}

/** Elementary schools write "Grade IV" and "Grade Six" too. */
const NUMERALS = 'kinder i ii iii iv v vi vii viii ix x xi xii'.split(' ');
const WORDS = 'kindergarten one two three four five six seven eight nine ten eleven twelve'.split(' ');
/** Neither a mark such as 85.5 nor a score such as 8/10. */
const NUMBER = String.raw`(\d{1,2}(?![\d%]|[./]\d)|(?:${[...NUMERALS, ...WORDS].join('|')}|kg?)(?!\p{L}))`;
const PREFIX = String.raw`(?:(?:grades?|gr|baitang|class|year|level)[^\p{L}\d]*|g[\s.-]?(?=\d))+`;
const GRADE = new RegExp(String.raw`(?<!\p{L})(?:${PREFIX}|(?=kinder))${NUMBER}(.*)`, 'iu');
/** "7 - Rizal", "VI-RIZAL" and "11 STEM A", but neither "7 Cruz, Ana" nor "12 June 2026" */
const WITHOUT_PREFIX =
  /^(\d{1,2}|[ivx]+(?=\s?[-–—]))(\s?[-–—:]\s?(?:\p{L}[^,]*|\d{1,2}$)|\s\p{L}(?!.*\d{4})[^,]*)$/iu;

/** Levels of special education, of the Alternative Learning System and of small children, who have no grade */
const UNGRADED = String.raw`(?:als|alternative\slearning|sned|sped|special\s(?:ed\w*|needs)|(?:non|un)[-\s]?graded|nursery|pre[-\s]?school|day[-\s]?care)(?!\p{L})`;
/** "Grade Level: ALS - JHS Section: Hope" */
const UNGRADED_LEVEL = new RegExp(String.raw`${PREFIX}(${UNGRADED}(?:(?!\s*${SECTION_LABEL})[^\t])*)`, 'iu');
/** "ALS - Hope", "Nursery 1 Rose", "SPED Class - Rizal" */
const UNGRADED_CLASS = new RegExp(String.raw`^(${UNGRADED}(?:[^–—-]*(?=\s[–—-])|\s?\d*))[\s–—-]+(.+)`, 'iu');

/** A multigrade class: "Grade 3 & 4 - Mabini". */
const SECOND_GRADE = new RegExp(String.raw`^\s*(?:&|and|at)\s*(?:${PREFIX})?${NUMBER}`, 'iu');

const SECTION = new RegExp(String.raw`(?:${SECTION_LABEL}[^\p{L}\d]*)+([^\t]*)`, 'iu');
/** "7-Rizal" behind "Section:", but not "1 - Grade 7" */
const OWN_GRADE = new RegExp(String.raw`^${NUMBER}\s?[-–—]\s?((?!${PREFIX}\d)[\p{L}\d].*)`, 'iu');

/** "Grade & Section: 7 - Rizal" */
const GRADE_AND_SECTION = new RegExp(
  `(?:level|grade|gr|baitang|year|yr)[ .]*(?:and|at|[&/-])[ .]*${SECTION_LABEL}`,
  'giu',
);

/** "A", "Block 1" and "A (STEM)", but not "A (AM)" */
const SECTION_WITHOUT_NAME =
  /^((?:(?:block|set)\s)?(?:\p{L}|\d+))(?:\s*\((?!(?:[ap]m|regular)\))([^()]+)\))?$/iu;

/** "STEM A" for section A: each strand has one of its own, while a section with a name may hold learners of several. */
export function withStrand(section: string, strand: string): string {
  const [, letter, strandInBrackets = strand] = SECTION_WITHOUT_NAME.exec(section) ?? [];
  const program = programIn(strandInBrackets);
  return letter && program !== letter ? `${program} ${letter}`.trim() : section;
}

function gradeOf(number: string): string {
  const text = number.toLowerCase().replace(/^kg?$/, 'kinder');
  const grade = Number(text) || Math.max(NUMERALS.indexOf(text), WORDS.indexOf(text));
  if (grade < 0 || grade > 12) return '';
  return grade ? `Grade ${grade}` : 'Kinder';
}

/** "Class" in "Class A", but not "Gr" in "Grace" */
const PREFIX_OF_SECTION = new RegExp(String.raw`^${PREFIX}(?<!\p{L}(?=\p{L}))`, 'iu');

/** The class in a row, with what stands behind the section's label as it stands there. */
function readTitle(cells: string[]): TitledClass & { labelled: string } {
  const parts = cells.flatMap(cell => cell.trim().split(/\s{2,}/)).filter(Boolean);
  const text = tidyBrackets(parts.map(normalizedTitle).join('\t')).replace(GRADE_AND_SECTION, 'Grade ');
  const withoutPrefix = parts.length === 1 ? WITHOUT_PREFIX.exec(text) : null;
  const labelled = SECTION.exec(text)?.[1].replace(PREFIX_OF_SECTION, '') ?? '';
  const [, number = '', rest = ''] = GRADE.exec(text) ?? withoutPrefix ?? [];
  const name = rest.replace(SECOND_GRADE, '').replace(/^[ ,.:–—-]+/, '');
  const section = untilRemark(labelled || name);
  const isGradeOpen = SECOND_GRADE.test(rest) || (withoutPrefix && !section);
  return {
    gradeLevel: isGradeOpen ? '' : gradeOf(number) || (UNGRADED_LEVEL.exec(text)?.[1] ?? ''),
    // "GRADE 11 - STEM" may go on in the next cell or row.
    section: section.replace(ONLY_PROGRAM, ''),
    strand: strandIn(text),
    labelled,
  };
}

/** "Section: 7-Rizal" is Rizal of Grade 7, but "Section: 1-Rizal" is the first section where the grade above is another one. */
function withOwnGrade({ labelled, ...found }: ReturnType<typeof readTitle>, gradeAbove = ''): TitledClass {
  const [, number = '', name = ''] = OWN_GRADE.exec(labelled) ?? [];
  const ownGrade = gradeOf(number);
  const otherGrade = found.gradeLevel || gradeAbove;
  if (!ownGrade || (otherGrade && otherGrade !== ownGrade)) return found;
  return { ...found, gradeLevel: ownGrade, section: untilRemark(name), hasOwnGrade: !otherGrade };
}

/** Reads "Section", "Rizal" in two cells as in School Form 1, "Section: Rizal" in one, and "GRADE 7 RIZAL (S.Y. 2026-2027)". */
export const classInRow = (cells: string[]): TitledClass => withOwnGrade(readTitle(cells));

export const namesClass = (cells: string[]): boolean => Object.values(readTitle(cells)).some(Boolean);

/** The class that the titles above a table name. The nearest counts; a gradebook's "Grade 7 - Science" is none. */
export function classIn(titles: string[][], gradeAbove?: string): TitledClass {
  const nearestFirst = titles.map(readTitle).reverse();
  // "GRADE 11 - STEM" has no section further up either.
  const nearest = nearestFirst.find(({ gradeLevel, section, strand }) =>
    section ? !IS_SUBJECT.test(section) : gradeLevel && strand,
  );
  return withOwnGrade(
    {
      gradeLevel: nearestFirst.find(({ gradeLevel }) => gradeLevel)?.gradeLevel ?? '',
      section: nearest?.section ?? '',
      strand: nearestFirst.find(({ strand }) => strand)?.strand ?? '',
      labelled: nearest?.labelled ?? '',
    },
    gradeAbove,
  );
}

/** "7", "GRADE 7", "Gr. 7", "VII" and "Grade 7 (Year I)" are one grade; a mark is none. */
export const gradeName = (text: string): string =>
  classInRow([`Grade ${text.replace(/\.0+$/, '')}`]).gradeLevel;

/** "Grade 7 - Rizal", "7-Rizal", "11 STEM A", "Grade 11 STEM - Section 1": in a class column, every word counts. */
export function splitClass(text: string): SchoolClass {
  const plainText = normalizedTitle(text);
  const [, number = '', rest = plainText] = GRADE.exec(`Grade ${plainText}`) ?? [];
  const [name, labelled = ''] = rest
    .split(new RegExp(SECTION_LABEL, 'iu'))
    .map(part => tidyBrackets(part).replace(/^[^\p{L}\d]+|[\s-]+$/gu, ''));
  return { gradeLevel: gradeOf(number), section: labelled ? withStrand(labelled, name) : name };
}

/** The same for "ALS - Hope" too. Where the grade stands elsewhere, "SPED Rizal" is a section of it. */
export function readClass(text: string, gradeElsewhere = ''): SchoolClass {
  const found = splitClass(text);
  const hasGrade = found.gradeLevel || gradeElsewhere;
  const [, gradeLevel, section] = (!hasGrade && UNGRADED_CLASS.exec(text.trim())) || [];
  return gradeLevel ? { gradeLevel, section } : found;
}

/** The section that a title may name; the teacher is asked about it. It can be any words but a school's name. */
export const sectionInTitle = (title: string): string =>
  withStrand(classInRow([title]).section, strandIn(title)) ||
  (SCHOOL.test(title) ? '' : untilRemark(title.replace(/^\d+\W+/, '')).replace(ONLY_PROGRAM, ''));

/** What a title says besides the class and remarks, such as "NEWTON" in "GRADE 11 - STEM NEWTON". */
export const wordsBeside = (section: string, title = ''): string =>
  title
    .split(section)
    .map(part => untilRemark(part.replace(PROGRAMS, '')))
    .join(' ')
    .trim();
