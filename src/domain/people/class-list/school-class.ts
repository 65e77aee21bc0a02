export interface SchoolClass {
  gradeLevel: string;
  section: string;
  /** a strand, or what stands in brackets: tells sections of one name apart */
  qualifier?: string;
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

/** What may stand behind a section's name: "S.Y. 2026-2027", "Adviser: R. Cruz", "1st Quarter". */
const REMARK =
  /[\t(,;|]|(?<!\p{L})(?:s\.?\s?y\.?(?=\W*\d)|school|adviser|advisory|teacher|mrs?\.|ms\.|master\s?list|(?:class\s)?(?:list|record)|learners?|students?|pupils?|(?:(?:\d\p{L}{2}|first|second|third|fourth)\s)?(?:quarter|semester|grading)|room|subject|for|late|transfer\w*|drop\w*|nothing|grade|level|section|\d{4})(?!\p{L})/iu;
const SUBJECT =
  /^(?:english|filipino|math\w*|science|araling panlipunan|ap|mapeh|tle|esp|edukasyon.*|values.*|gmrc)$/i;

const withoutRemarks = (text: string): string =>
  text.split(REMARK, 1)[0].replace(/^[^\p{L}\d]+|[^\p{L}\d.]+$/gu, '');

/** "STEM (Newton)" */
export const withQualifier = ({ section, qualifier }: SchoolClass): string =>
  qualifier ? `${section} (${qualifier})` : section;

const STRAND = /(?<!\p{L})(?:stem|abm|humss|gas|tvl|academic|techpro|sports|arts)(?!\p{L})/iu;
export const isStrand = (text: string): boolean => STRAND.exec(text)?.[0] === text;

/** "Newton" in "STEM (Newton)", "STEM" in "Strand: STEM", but neither "(Ms. Santos)" nor "(45 learners)" */
const qualifierIn = (text: string): string =>
  withoutRemarks(/(?:\(|strand[:\t]\s*)(\p{L}[^)\t]*)/iu.exec(text)?.[1] ?? '');

/** "TVL (EIM) - A" is section "TVL - A". */
const withoutQualifier = (section: string): string =>
  section.replace(/\s*(\([^()]*\))(?=\s*[-–—]|\s+\p{L}(?!\p{L}))/gu, (all, brackets) =>
    qualifierIn(brackets) ? '' : all,
  );

function gradeOf(number: string): string {
  const text = number.toLowerCase();
  const grade = Number(text) || Math.max(NUMERALS.indexOf(text), WORDS.indexOf(text));
  if (grade < 0 || grade > 12) return '';
  return grade ? `Grade ${grade}` : 'Kinder';
}

/** Reads "Section", "Rizal" in two cells as in School Form 1, "Section: Rizal" in one, and "GRADE 7 RIZAL (S.Y. 2026-2027)". */
export function classInRow(cells: string[]): SchoolClass {
  const parts = cells.flatMap(cell => cell.trim().split(/\s{2,}/)).filter(Boolean);
  const text = parts.join('\t').replace(/\n/g, ' ').replace(BOTH, 'Grade ');
  const alone = parts.length === 1 ? WITHOUT_PREFIX.exec(text) : null;
  const [, number = '', rest = ''] = GRADE.exec(text) ?? alone ?? [];
  const name = rest.replace(SECOND_GRADE, '').replace(/^[ ,.:–—-]+/, '');
  const named = SECTION.exec(text)?.[1] ?? name;
  const section = withoutRemarks(withoutQualifier(named));
  const isOpen = SECOND_GRADE.test(rest) || (alone && !section);
  return {
    gradeLevel: isOpen ? '' : gradeOf(number),
    section,
    qualifier: qualifierIn(/strand.*/i.exec(text)?.[0] ?? named) || STRAND.exec(text)?.[0],
  };
}

/** The class that the titles above a table name. The nearest counts; a gradebook's "Grade 7 - Science" is none. */
export function classIn(titles: string[][]): SchoolClass {
  const found = titles.map(classInRow).reverse();
  return {
    gradeLevel: found.find(({ gradeLevel }) => gradeLevel)?.gradeLevel ?? '',
    section: found.find(({ section }) => section && !SUBJECT.test(section))?.section ?? '',
    qualifier: found.find(({ qualifier }) => qualifier)?.qualifier,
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
  const name = text.replace(/\s*\(.*?\)/g, '');
  const [, number = '', rest = name] = GRADE.exec(`Grade ${name}`) ?? [];
  const section = (SECTION.exec(rest)?.[1] ?? rest).replace(/^[^\p{L}\d]+/u, '').trim();
  return { gradeLevel: gradeOf(number), section, qualifier: qualifierIn(text) };
}

/** What a title may name, be it the school. The question about it proposes this section. */
export const classInTitle = (title: string): SchoolClass => ({
  gradeLevel: '',
  section: classInRow([title]).section || withoutRemarks(title),
  qualifier: qualifierIn(title),
});
