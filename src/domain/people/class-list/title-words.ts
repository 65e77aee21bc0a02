/** Matches one of the words by itself. They may be patterns, with "\s" for a blank. */
const anyOf = (words: string) => String.raw`(?<!\p{L})(?:${words.trim().split(/\s+/).join('|')})(?!\p{L})`;

export const SECTION_LABEL = anyOf('section sec pangkat seksyon');

/** The special programmes of junior high schools */
const SPECIAL = 'ste ssc sp[ajst] spfl';
/** These, and the strands of senior high schools */
const PROGRAM = anyOf(
  String.raw`stem abm humss gas tvl(?:[-–]\p{L}+)? academic techpro sports arts ${SPECIAL}`,
);
/** A subject behind a special programme tells its sections apart: "SPJ English" and "SPJ Filipino". */
const NOT_SPECIAL = `(?<!${anyOf(SPECIAL)})`;
export const PROGRAMS = new RegExp(PROGRAM, 'giu');
export const ONLY_PROGRAM = new RegExp(`^${PROGRAM}$`, 'iu');

/** Enrolment systems write the names of the strands in full, and often the short ones behind them. */
const LONG_NAMES = {
  STEM: /science\W+technology.*?math\w*/i,
  ABM: /accountancy.*?management/i,
  HUMSS: /humanities.*?social sciences?/i,
  GAS: /general academic/i,
  TVL: /technical\W*vocational\W*livelihood/i,
};

/** Senior high schools often begin with the strand: "Section: STEM 11-A" is "Grade 11 STEM A". */
const PROGRAM_FIRST = new RegExp(
  String.raw`^(?:.*${SECTION_LABEL})?\W*(${PROGRAM})\W*(?:grade|gr)?\W*(1[12])(?!\d)[\s–-]*`,
  'iu',
);

const ONLY_SUBJECTS = String.raw`
  english filipino math\w* araling\spanlipunan ap mapeh tle esp gmrc physics chemistry biology calculus statistics
`;
/** Some of these also stand in the names of sections, such as "Special Science". */
const SUBJECT = anyOf(`${ONLY_SUBJECTS}
  science edukasyon.* values.* history literature philosophy research communication writing education development
  entrepreneurship
`);
export const IS_SUBJECT = new RegExp(`^${SUBJECT}$`, 'iu');
/** "Math" in "Rosal Math" */
const LAST_SUBJECT = new RegExp(String.raw`(?<=\p{L})${NOT_SPECIAL}\s+${anyOf(ONLY_SUBJECTS)}$`, 'iu');
/** "MATH 8 - MARS" */
const SUBJECT_FIRST = new RegExp(String.raw`^${SUBJECT}\s+(?=\d{1,2}\s?[-–—]\s?\p{L})`, 'iu');

/** A title in the usual words: "Grade 11 STEM A" for "STEM 11 - A". */
export const normalizedTitle = (text: string): string =>
  Object.entries(LONG_NAMES)
    .reduce((short, [name, long]) => short.replace(long, name).replace(`${name} (${name})`, name), text)
    .replace(/["“”\s]+/g, ' ')
    .trim()
    .replace(PROGRAM_FIRST, 'Grade $2 $1 ')
    .replace(SUBJECT_FIRST, 'Grade ');

/** What may stand behind a section's name: "S.Y. 2026-2027", "Adviser: R. Cruz", "1st Quarter", "Gng. Cruz". */
const REMARK_WORDS = anyOf(String.raw`
  [sa]\.?\s?y\.?(?=\W*\d) \d{4} year as\sof time \d{1,2}:\d\d mwf tth mtwthf? m-f
  (?:fe)?males? boys girls learners? students? pupils? parents? adviser advisory teacher m(?:rs?|s)(?=[.\s]) gng\.? bb\.
  school junior\shigh jhs room rm\. subject course track strand grade level section n\/a none nothing
  (?:(?:\d\p{L}{2}|first|second|third|fourth)\s)?(?:quarter|semester|grading) quarterly summary attendance seating
  (?:class\s|master\s?)?(?:lists?|records?|rosters?|profiles?|directory) official recipients enrol\w* sectioning continu\w* cont\. page
  for late transfer\w* drop\w*
`);

/** What ends a class in a title. */
const REMARK = new RegExp(
  [
    String.raw`[\t;|]`,
    // "Rizal - Physical Science"
    String.raw`${NOT_SPECIAL}\s[-–—]\s[^-–—\t]*${SUBJECT}`,
    // "Rizal, Room 5", but in "STEM, Galileo" the name goes on
    `(?<!${PROGRAM}),`,
    // a bracket without the other
    String.raw`\((?![^()]*\))`,
    String.raw`(?<!\([^()]*)\)`,
    REMARK_WORDS,
  ].join('|'),
  'iu',
);

/** "(45 learners)" is no part of a class, but "(Newton)" is one in "STEM (Newton)", and "(EIM)" in "TVL (EIM) - A". */
export const tidyBrackets = (text: string): string =>
  text
    .replace(/\(([^()]*)\)/g, (all, inner) => (REMARK.test(inner) || IS_SUBJECT.test(inner) ? '' : all))
    .replace(/^([^\p{L}\d(]*)\(([^()]*)\)/u, '$1$2');

/** The text up to its first remark: "Rizal" in "Rizal (S.Y. 2026-2027), Adviser: R. Cruz". */
export const untilRemark = (text: string): string =>
  tidyBrackets(text)
    .split(REMARK, 1)[0]
    .replace(/^[^\p{L}\d]+|[^\p{L}\d.)]+$/gu, '')
    .replace(LAST_SUBJECT, '');

/** No section's name */
export const SCHOOL = new RegExp(
  anyOf('school academy college institute university center department n?hs [ei]s'),
  'iu',
);

const PROGRAM_KIND = new RegExp(String.raw`${anyOf('academic track strand')}(?=.*\p{L})`, 'giu');

/** "HUMSS" in "Academic Track - HUMSS" */
export const programIn = (text: string): string =>
  untilRemark(normalizedTitle(text).replace(PROGRAM_KIND, ''));

/** A school form labels the strand, and what the learners of a technical one are trained for. */
const PROGRAM_LABEL = /(?:(?:strand|course|program|specialization)\s*[:\t]|track\s*[:\t–-])\s*([^\t]*)/giu;

export function strandIn(text: string): string {
  const labelled = [...text.matchAll(PROGRAM_LABEL)].map(([, value]) => programIn(value));
  return labelled.findLast(Boolean) ?? text.match(PROGRAMS)?.at(-1) ?? '';
}
