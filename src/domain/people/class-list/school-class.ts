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
const PREFIX = String.raw`(?:(?:grade|gr|baitang|class|year|level)[^\p{L}\d]*|g[\s.-]?(?=\d))+`;
const GRADE = new RegExp(String.raw`(?<!\p{L})(?:${PREFIX}|(?=kinder))${NUMBER}(.*)`, 'iu');
/** "7 - Rizal" and "11 STEM A", but neither "7 Cruz, Ana" nor "12 June 2026" */
const WITHOUT_PREFIX = /^(\d{1,2})(\s?[-–—:]\s?(?:\p{L}[^,]*|\d{1,2}$)|\s\p{L}(?!.*\d{4})[^,]*)$/u;

/** A multigrade class: "Grade 3 & 4 - Mabini". */
const SECOND_GRADE = new RegExp(String.raw`^\s*(?:&|and|at)\s*(?:${PREFIX})?${NUMBER}`, 'iu');

const SECTION_LABEL = String.raw`(?<!\p{L})(?:section|sec|pangkat|seksyon)(?!\p{L})`;
const SECTION = new RegExp(String.raw`${SECTION_LABEL}[^\p{L}\d]*(.*)`, 'iu');
/** "Grade & Section: 7 - Rizal", "Section: 7-Rizal" */
const BOTH = new RegExp(
  String.raw`(?:level|grade|gr|baitang|year|yr)[ .]*(?:and|at|[&/-])[ .]*${SECTION_LABEL}|${SECTION_LABEL}\W+(?=\d+\s?[-–—]\s?\p{L})`,
  'giu',
);

const STRAND = /(?<!\p{L})(?:stem|abm|humss|gas|tvl(?:[-–]\p{L}+)?|academic|techpro|sports|arts)(?!\p{L})/iu;

/**
 * What may stand behind a section's name: "S.Y. 2026-2027", "Adviser: R. Cruz", "1st Quarter", or one bracket without the
 * other. In "STEM, Galileo" the name goes on.
 */
const REMARK = new RegExp(
  String.raw`[\t;|]|(?<!${STRAND.source}),|\((?![^()]*\))|(?<!\([^()]*)\)|(?<!\p{L})(?:s\.?\s?y\.?(?=\W*\d)|school|adviser|advisory|teacher|mrs?\.|ms\.|master\s?list|(?:class\s)?(?:list|record)|learners?|students?|pupils?|(?:(?:\d\p{L}{2}|first|second|third|fourth)\s)?(?:quarter|semester|grading)|room|subject|course|for|late|transfer\w*|drop\w*|nothing|year|grade|level|section|\d{4})(?!\p{L})`,
  'iu',
);
const SUBJECT =
  /^(?:english|filipino|math\w*|science|araling panlipunan|ap|mapeh|tle|esp|edukasyon.*|values.*|gmrc)$/i;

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
const strandName = (text: string): string => withoutRemarks(text.replace(/^.*track\W+(?=\p{L})/iu, ''));

/** A school form labels the strand, and what the learners of a technical one are trained for. */
const strandIn = (text: string): string =>
  strandName(/(?:strand|course)\s*[:\t]\s*([^\t]*)/iu.exec(text)?.[1] ?? '') || STRAND.exec(text)?.[0] || '';

/** Each strand has a section A of its own, while a section with a name may hold learners of several. */
export const sectionOf = (section: string, strand: string): string =>
  /^(?:\p{L}|\d+)$/u.test(section) && ![section, ''].includes(strandName(strand))
    ? `${section} (${strandName(strand)})`
    : section;

function gradeOf(number: string): string {
  const text = number.toLowerCase();
  const grade = Number(text) || Math.max(NUMERALS.indexOf(text), WORDS.indexOf(text));
  if (grade < 0 || grade > 12) return '';
  return grade ? `Grade ${grade}` : 'Kinder';
}

/** Reads "Section", "Rizal" in two cells as in School Form 1, "Section: Rizal" in one, and "GRADE 7 RIZAL (S.Y. 2026-2027)". */
export function classInRow(cells: string[]): TitledClass {
  const parts = cells.flatMap(cell => cell.trim().split(/\s{2,}/)).filter(Boolean);
  const text = tidyBrackets(parts.join('\t').replace(/\n/g, ' ')).replace(BOTH, 'Grade ');
  const alone = parts.length === 1 ? WITHOUT_PREFIX.exec(text) : null;
  const [, number = '', rest = ''] = GRADE.exec(text) ?? alone ?? [];
  const name = rest.replace(SECOND_GRADE, '').replace(/^[ ,.:–—-]+/, '');
  const section = withoutRemarks(SECTION.exec(text)?.[1] ?? name);
  const isOpen = SECOND_GRADE.test(rest) || (alone && !section);
  return { gradeLevel: isOpen ? '' : gradeOf(number), section, strand: strandIn(text) };
}

export const namesClass = (cells: string[]): boolean => Object.values(classInRow(cells)).some(Boolean);

/** The class that the titles above a table name. The nearest counts; a gradebook's "Grade 7 - Science" is none. */
export function classIn(titles: string[][]): TitledClass {
  const found = titles.map(classInRow).reverse();
  const strand = found.find(each => each.strand)?.strand ?? '';
  return {
    gradeLevel: found.find(({ gradeLevel }) => gradeLevel)?.gradeLevel ?? '',
    section: sectionOf(found.find(({ section }) => section && !SUBJECT.test(section))?.section ?? '', strand),
    strand,
  };
}

/** "7", "GRADE 7", "Gr. 7", "VII" and "Grade 7 (Year I)" are one grade; a mark is none. */
export const gradeName = (text: string): string =>
  classInRow([`Grade ${text.replace(/\.0+$/, '')}`]).gradeLevel;

/** "STEM 11-A": senior high schools often begin with the strand. */
const STRAND_FIRST = new RegExp(String.raw`^\s*${STRAND.source}\D*(1[12])(?!\d)`, 'iu');

/** "Grade 7 - Rizal", "7-Rizal", "11 STEM A": who writes no title means every word. */
export function splitClass(text: string): SchoolClass {
  const strand = STRAND_FIRST.exec(text);
  if (strand) return { gradeLevel: gradeOf(strand[1]), section: text.trim() };
  const [, number = '', rest = text] = GRADE.exec(`Grade ${text}`) ?? [];
  const section = tidyBrackets(SECTION.exec(rest)?.[1] ?? rest)
    .replace(/^[^\p{L}\d]+/u, '')
    .trim();
  return { gradeLevel: gradeOf(number), section };
}

/** What a title may name, be it the school. The question about it proposes this section. */
export const classInTitle = (title: string): SchoolClass => ({
  gradeLevel: '',
  section: classInRow([title]).section || withoutRemarks(title),
});
