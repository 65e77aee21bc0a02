import { isSum } from './columns';

export interface SchoolClass {
  gradeLevel: string;
  section: string;
}

export interface TitledClass extends SchoolClass {
  /** of a senior high school */
  strand: string;
}

/** Elementary schools write "Grade IV" and "Grade Six" too. */
const NUMERALS = 'kinder i ii iii iv v vi vii viii ix x xi xii'.split(' ');
const WORDS = 'kindergarten one two three four five six seven eight nine ten eleven twelve'.split(' ');
/** Neither a mark such as 85.5 nor a score such as 8/10. */
const NUMBER = String.raw`(\d{1,2}(?![\d%]|[./]\d)|(?:${[...NUMERALS, ...WORDS].join('|')})(?!\p{L}))`;
const PREFIX = String.raw`(?:(?:grades?|gr|baitang|class|year|level)[^\p{L}\d]*|g[\s.-]?(?=\d))+`;
const GRADE = new RegExp(String.raw`(?<!\p{L})(?:${PREFIX}|(?=kinder))${NUMBER}(.*)`, 'iu');
/** "7 - Rizal", "VI-RIZAL" and "11 STEM A", but neither "7 Cruz, Ana" nor "12 June 2026" */
const WITHOUT_PREFIX =
  /^(\d{1,2}|[ivx]+(?=\s?[-–—]))(\s?[-–—:]\s?(?:\p{L}[^,]*|\d{1,2}$)|\s\p{L}(?!.*\d{4})[^,]*)$/iu;

/** A multigrade class: "Grade 3 & 4 - Mabini". */
const SECOND_GRADE = new RegExp(String.raw`^\s*(?:&|and|at)\s*(?:${PREFIX})?${NUMBER}`, 'iu');

const SECTION_LABEL = String.raw`(?<!\p{L})(?:section|sec|pangkat|seksyon)(?!\p{L})`;
const SECTION = new RegExp(String.raw`${SECTION_LABEL}[^\p{L}\d]*(.*)`, 'iu');
/** "Section: 7-Rizal" */
const OWN_GRADE = new RegExp(String.raw`^${NUMBER}\s?[-–—]\s?([\p{L}\d].*)`, 'iu');

/** "Grade & Section: 7 - Rizal" */
const BOTH = new RegExp(
  `(?:level|grade|gr|baitang|year|yr)[ .]*(?:and|at|[&/-])[ .]*${SECTION_LABEL}`,
  'giu',
);

/** The strands of senior high schools, and the special programmes of others. */
const PROGRAM = String.raw`(?<!\p{L})(?:stem|abm|humss|gas|tvl(?:[-–]\p{L}+)?|academic|techpro|sports|arts|ste|ssc|sp[ajst]|spfl)(?!\p{L})`;
const PROGRAMS = new RegExp(PROGRAM, 'giu');
const ONLY_PROGRAM = new RegExp(`^${PROGRAM}$`, 'iu');

/** Enrolment systems write the names of the strands in full. */
const LONG_NAMES: [RegExp, string][] = [
  [/science\W+technology.*?math\w*(?:\W+stem\b\)?)?/gi, 'STEM'],
  [/accountancy.*?management(?:\W+abm\b\)?)?/gi, 'ABM'],
  [/humanities.*?social sciences?(?:\W+humss\b\)?)?/gi, 'HUMSS'],
  [/general academic(?:\W+gas\b\)?)?/gi, 'GAS'],
  [/technical\W*vocational\W*livelihood(?:\W+tvl\b\)?)?/gi, 'TVL'],
];

/** Senior high schools often begin with the strand: "Section: STEM 11-A" is "Grade 11 STEM A". */
const PROGRAM_FIRST = new RegExp(
  String.raw`^(?:.*${SECTION_LABEL})?\W*(${PROGRAM})\W*(?:grade|gr)?\W*(1[12])(?!\d)[\s–-]*`,
  'iu',
);

const SUBJECT = String.raw`(?:english|filipino|math\w*|science|araling panlipunan|ap|mapeh|tle|esp|edukasyon.*|values.*|gmrc|physics|chemistry|biology|calculus|statistics|history|literature|philosophy|research|communication|writing|education|development|entrepreneurship)`;
const IS_SUBJECT = new RegExp(`^${SUBJECT}$`, 'iu');
/** "MATH 8 - MARS" */
const SUBJECT_FIRST = new RegExp(String.raw`^${SUBJECT}\s+(?=\d{1,2}\s?[-–—]\s?\p{L})`, 'iu');

const normal = (text: string): string =>
  LONG_NAMES.reduce((short, [long, name]) => short.replace(long, name), text)
    .replace(/["“”]/g, ' ')
    .replace(/\s+/g, ' ')
    .trim()
    .replace(PROGRAM_FIRST, 'Grade $2 $1 ')
    .replace(SUBJECT_FIRST, 'Grade ');

/**
 * What may stand behind a section's name: "S.Y. 2026-2027", "Adviser: R. Cruz", "1st Quarter", " - Physical Science", or one
 * bracket without the other. In "STEM, Galileo" the name goes on.
 */
const REMARK = new RegExp(
  String.raw`[\t;|]|\s[-–—]\s[^-–—\t]*\b${SUBJECT}(?!\p{L})|(?<!${PROGRAM}),|\((?![^()]*\))|(?<!\([^()]*)\)|(?<!\p{L})(?:[sa]\.?\s?y\.?(?=\W*\d)|as of|(?:fe)?males?|boys|girls|school|adviser|advisory|teacher|mrs?\.|ms\.|master\s?list|(?:class\s)?(?:list|record)|learners?|students?|pupils?|(?:(?:\d\p{L}{2}|first|second|third|fourth)\s)?(?:quarter|semester|grading)|room|subject|course|track|strand|for|late|transfer\w*|drop\w*|nothing|year|enrol\w*|sectioning|continu\w*|cont\.|page|summary|quarterly|attendance|seating|parents?|recipients|official|rm\.|grade|level|section|\d{4})(?!\p{L})`,
  'iu',
);

/** "(45 learners)" is no part of a class, as "(Newton)" and "(EIM)" are in "STEM (Newton)" and "TVL (EIM) - A". */
const tidyBrackets = (text: string): string =>
  text
    .replace(/\(([^()]*)\)/g, (all, inner) => (isSum(inner) || REMARK.test(inner) ? '' : all))
    .replace(/^([^\p{L}\d(]*)\(([^()]*)\)/u, '$1$2');

const withoutRemarks = (text: string): string =>
  tidyBrackets(text)
    .split(REMARK, 1)[0]
    .replace(/^[^\p{L}\d]+|[^\p{L}\d.)]+$/gu, '');

/** "HUMSS" in "Academic Track - HUMSS" */
const programIn = (text: string): string =>
  withoutRemarks(normal(text).replace(/(?<!\p{L})(?:academic|track|strand)(?!\p{L})(?=.*\p{L})/giu, ''));

/** A school form labels the strand, and what the learners of a technical one are trained for. */
const PROGRAM_LABEL = /(?:(?:strand|course|program|specialization)\s*[:\t]|track\s*[:\t–-])\s*([^\t]*)/giu;

const strandIn = (text: string): string => {
  const labelled = [...text.matchAll(PROGRAM_LABEL)].map(([, value]) => programIn(value));
  return labelled.findLast(Boolean) ?? text.match(PROGRAMS)?.at(-1) ?? '';
};

/** Each strand has a section A of its own, "STEM A" or "A (STEM)", while one with a name may hold learners of several. */
export function withStrand(section: string, strand: string): string {
  const [, short, own = strand] = /^(\p{L}|\d+)(?:\s*\(([^()]+)\))?$/u.exec(section) ?? [];
  const program = programIn(own);
  return short && program !== short ? `${program} ${short}`.trim() : section;
}

function gradeOf(number: string): string {
  const text = number.toLowerCase();
  const grade = Number(text) || Math.max(NUMERALS.indexOf(text), WORDS.indexOf(text));
  if (grade < 0 || grade > 12) return '';
  return grade ? `Grade ${grade}` : 'Kinder';
}

/** Reads "Section", "Rizal" in two cells as in School Form 1, "Section: Rizal" in one, and "GRADE 7 RIZAL (S.Y. 2026-2027)". */
export function classInRow(cells: string[]): TitledClass {
  const parts = cells.flatMap(cell => cell.trim().split(/\s{2,}/)).filter(Boolean);
  const text = tidyBrackets(parts.map(normal).join('\t')).replace(BOTH, 'Grade ');
  const alone = parts.length === 1 ? WITHOUT_PREFIX.exec(text) : null;
  const [, number = '', rest = ''] = GRADE.exec(text) ?? alone ?? [];
  const name = rest.replace(SECOND_GRADE, '').replace(/^[ ,.:–—-]+/, '');
  const labelled = SECTION.exec(text)?.[1] ?? '';
  const [, ownNumber = '', own = labelled] = OWN_GRADE.exec(labelled) ?? [];
  // "GRADE 11 - STEM" may go on in the next cell or row.
  const section = withoutRemarks(own || name).replace(ONLY_PROGRAM, '');
  const isOpen = SECOND_GRADE.test(rest) || (alone && !withoutRemarks(name));
  return { gradeLevel: isOpen ? '' : gradeOf(number || ownNumber), section, strand: strandIn(text) };
}

export const namesClass = (cells: string[]): boolean => Object.values(classInRow(cells)).some(Boolean);

/** The class that the titles above a table name. The nearest counts; a gradebook's "Grade 7 - Science" is none. */
export function classIn(titles: string[][]): TitledClass {
  const found = titles.map(classInRow).reverse();
  const isStrandAlone = ({ gradeLevel, section, strand }: TitledClass) => gradeLevel && strand && !section;
  const last = found.find(each => isStrandAlone(each) || (each.section && !IS_SUBJECT.test(each.section)));
  return {
    gradeLevel: found.find(({ gradeLevel }) => gradeLevel)?.gradeLevel ?? '',
    section: last?.section ?? '',
    strand: found.find(({ strand }) => strand)?.strand ?? '',
  };
}

/** "7", "GRADE 7", "Gr. 7", "VII" and "Grade 7 (Year I)" are one grade; a mark is none. */
export const gradeName = (text: string): string =>
  classInRow([`Grade ${text.replace(/\.0+$/, '')}`]).gradeLevel;

/** "Grade 7 - Rizal", "7-Rizal", "11 STEM A", "Grade 11 STEM - Section 1": who writes no title means every word. */
export function splitClass(text: string): SchoolClass {
  const whole = normal(text);
  const [, number = '', rest = whole] = GRADE.exec(`Grade ${whole}`) ?? [];
  const [name, labelled = ''] = rest
    .split(new RegExp(SECTION_LABEL, 'iu'))
    .map(part => tidyBrackets(part).replace(/^[^\p{L}\d]+|[\s-]+$/gu, ''));
  return { gradeLevel: gradeOf(number), section: labelled ? withStrand(labelled, name) : name };
}

/** What a title may name, be it the school. The question about it proposes this section. */
export const classInTitle = (title: string): SchoolClass => ({
  gradeLevel: '',
  section: withStrand(classInRow([title]).section, strandIn(title)) || withoutRemarks(title),
});

/** What a title says besides the class and remarks, such as "NEWTON" in "GRADE 11 - STEM NEWTON". */
export const wordsBeside = (section: string, title = ''): string =>
  title
    .split(section)
    .map(part => withoutRemarks(part.replace(PROGRAMS, '')))
    .join(' ')
    .trim();
