import type { PageType } from './question';
import { QUESTION_TYPES, tidyText } from './question-types';

/** "1." or "2)", but not "3.14" or "1896." */
const NUMBER = String.raw`\d{1,3}[.)]+(?!\d)`;

/** A question can have a line for its answer in front: "____ 1. …" */
const NUMBER_IN_FRONT = new RegExp(`^_*[ \\t]*${NUMBER}\\s*`);
const BETWEEN_QUESTIONS = new RegExp(`^(?=_*[ \\t]*${NUMBER})`, 'm');

const numberOf = (numbered: string): number => Number(/\d+/.exec(numbered));

const isWithoutGaps = (numbered: string[]): boolean =>
  numbered.every((text, index) => numberOf(text) === numberOf(numbered[0]) + index);

/** Columns can come row by row: 1, 4, 2, 5. Where a number is missing or there twice, one may be mistyped, and all stay. */
function inNumberOrder(numbered: string[]): string[] {
  const sorted = [...numbered].sort((one, other) => numberOf(one) - numberOf(other));
  return isWithoutGaps(sorted) ? sorted : numbered;
}

const LABEL = '(?:(?:correct|tamang) )?(?:answer|sagot):';
const ANSWER_LABEL = new RegExp(`^(?:[✅✔✓☑]\ufe0f? ?)?${LABEL}`, 'gim');
/** "The Moon is a star. Answer: False", but not "How many? Answer: ____ kg", nor within a question */
const LABEL_BEHIND_SENTENCE = new RegExp(`(?<=[.?!])[ \\t]+${LABEL}(?!.*(?:__|\\?))`, 'i');
/** Chats write choices as a list, "- A) Typhoon", and teachers "* b." for the right one. */
const BULLET = /^(?:[-•]|(\*))[ \t]+(?=\(?[a-e][.)])/gim;
/** "b. Manila *". Between two choices, nobody can tell to which a loose mark belongs. */
const BEFORE_MARK_AT_END = /(?<=\S)[ \t]+(?=[*✅✔✓☑]\ufe0f?$)/gm;
const ROOM_FOR_ANSWER = /^ANSWER:[ \t_]*$/gm;

/** The letter in front of a choice: "a.", "(B)", "c.)", or "*d)" with an asterisk that marks the answer */
const markOf = (letters: string) => String.raw`(?<!\S)\*?\(?[${letters}](?:\.\)|[.)])`;
const MARK = /^(\*?)\(?([a-e])(?:\.\)|[.)])\s*/i;

/** Places where a choice can begin, but not right behind the letter of another: "B. A. Mabini" */
const beginOf = (letters: string) => String.raw`(?=${markOf(letters)})(?<!${markOf('a-eA-E')}[ \t]+)`;
const ON_A_LINE_OR_IN_A_COLUMN = String.raw`(?<=[\n\t]| {2})`;
/** "7 a.m." is no choice, nor is "a) True" behind "ANSWER:". */
const ANYWHERE = String.raw`(?![A-Za-z]\.[A-Za-z]\.)(?<!\nANSWER:.*)`;

/** How the letters of choices follow each other. Two columns are read down. The page's check names a fifth as one too many. */
const ORDERS = ['ABC', 'ABCD', 'ABCDE', 'ACBD'];
/**
 * The clearest first: choices behind each other can't always be told from initials. By lines alone, two choices don't count:
 * "A. 1 C. 3" above "B. 2 D. 4" has four.
 */
const READINGS: [places: string, orders: string[]][] = [
  [ON_A_LINE_OR_IN_A_COLUMN, ORDERS],
  [ANYWHERE, ['AB', ...ORDERS]],
];
const PATTERNS = READINGS.flatMap(([places, orders]) =>
  ['a-e', 'A-E'].map(letters => ({ between: new RegExp(places + beginOf(letters)), orders })),
);

/** Gives each choice a line of its own, if their letters are in order. */
function separateChoices(text: string): string | undefined {
  for (const { between, orders } of PATTERNS) {
    const [asked, ...found] = text.split(between);
    const choices = found.map(choice =>
      choice.trimEnd().replace(MARK, (_, star, letter) => `${letter.toUpperCase()}) ${star}`),
    );
    if (orders.includes(choices.map(([letter]) => letter).join('')))
      return [asked.trimEnd(), ...choices.sort()].join('\n');
  }
}

/**
 * Looks for choices up to the first empty line, then up to the second, then in all of the text: below the choices,
 * "B. True or False" may head the next part.
 */
function writeChoices(question: string): string {
  const emptyLines = Array.from(question.trimEnd().matchAll(/\n\s*\n/g), ({ index }) => index);
  for (const end of [...emptyLines.slice(0, 2), question.trimEnd().length]) {
    const separated = separateChoices(question.slice(0, end));
    if (separated) return separated + question.slice(end);
  }
  return question;
}

/** "B) *Tokyo", "B) Tokyo*" or "B) Tokyo✅" */
const WITH_MARK = /^([A-E]\) )(?:\*(.+)|(.*\S)[*✅✔✓☑]\ufe0f?)$/gm;
/** Chats put a cross behind each wrong choice where they tick the right one. */
const CROSS_AT_END = /(?<=^[A-E]\) .*\S)[ \t]*[❌✗✘]\ufe0f?$/gm;

/** What a key calls true and false statements */
const TRUTHS = [/^(?:t|true|tama)$/i, /^(?:f|false|m|mali)$/i];

const isSame = (choice: string, answer: string): boolean =>
  choice.toLowerCase() === answer.toLowerCase() ||
  TRUTHS.some(truth => truth.test(choice) && truth.test(answer));

const ANSWER = /\n+ANSWER:[ \t]*(.*\S)/i;

/** Choices can also stand in columns: "A) 1   C) 3". */
const CHOICE = /(?<=^|\t| {2})[A-D]\).*?\S(?=\s*(?:\t| {2})[A-H]\)|\s*$)/gm;

/**
 * Marks the choice that an answer names by its letter or its text ("C. Aquino" can be choice B). Without such a choice, the
 * question stays as it is.
 */
function markChoice(question: string, answer: string): string {
  const unmarked = question.replace(ANSWER, '').replace(/\s*\[correct\]/gi, '');
  const choices = unmarked.match(CHOICE) ?? [];
  const [letter] = /^[A-D](?=\s?[.)(–-]|$)/i.exec(answer) ?? [];
  const byLetter = choices.find(choice => choice[0] === letter?.toUpperCase());
  const byText = choices.find(choice => isSame(choice.slice(2).trim(), answer));
  const right = answer.length === 1 ? (byLetter ?? byText) : (byText ?? byLetter);
  return right ? unmarked.replace(right, () => `${right} [correct]`) : question;
}

const insertBelowFirstLine = (question: string, lines: string): string =>
  question.replace(/$/m, () => `\n${lines}`);

/** Our quiz generator's copied text names each question's type. Students need it only where the page is of another one. */
const TYPE_OF_PAGE = new RegExp(
  [
    String.raw`(?<=^Q: )\((?:Multiple Choice|True or False|Situation/Problem)\) `,
    String.raw`(?<=^(?:ID|FILL|ESSAY): )\((?:Identification|Fill in the Blank|Essay|Situation/Problem)\) `,
  ].join('|'),
  'i',
);

function writeQuestion(numbered: string, type: PageType): string {
  const { keyword } = QUESTION_TYPES[type];
  let question = numbered.replace(NUMBER_IN_FRONT, `${keyword} `).replace(LABEL_BEHIND_SENTENCE, '\nANSWER:');
  if (keyword === 'Q:') question = writeChoices(question).replace(WITH_MARK, '$1$2$3 [correct]');
  if (question.includes('[correct]')) question = question.replace(CROSS_AT_END, '');
  if (type === 'fill-blanks') question = question.replace(/_{2,}/g, blank => blank.padEnd(5, '_'));
  const isStatement = type === 'true-false' || /^Q: \(True or False\)/i.test(question);
  question = question.replace(TYPE_OF_PAGE, '');
  if (isStatement && !/^A\)/m.test(question)) {
    question = insertBelowFirstLine(question.replace(/^True\s+False[ \t]*\n/im, ''), 'A) True\nB) False');
  }
  const [, answer] = ANSWER.exec(question) ?? [];
  return answer ? markChoice(question, answer) : question;
}

const KEY_HEADING = new RegExp(
  `^[^\\w\\n]*(?:answer key|key to corrections?|susi sa pagwawasto)\\b.*?(?=\\s${NUMBER}|$)`,
  'im',
);
/** "1. B" and "2. Jose Rizal" in "1. B  2. Jose Rizal". The "3)" of "1. (2, 3)" has nothing behind it. */
const KEY_ANSWER = new RegExp(`(?<!\\S)${NUMBER}[ \\t]*\\S.*?(?=\\s+${NUMBER}[ \\t]*\\S|$)`, 'gm');

export const countAnswerKeys = (text: string): number =>
  text.match(new RegExp(KEY_HEADING, 'gim'))?.length ?? 0;
export const isAnswerKey = (text: string): boolean => tidyText(text).trim().search(KEY_HEADING) === 0;

/** Below the heading of a key that was left over, questions can follow. Those without choices can be as short as answers. */
export function areAnswers(text: string, type: PageType, lacksAnswers: boolean): boolean {
  const wordsEach = type === 'true-false' ? 3 : type === 'multiple-choice' ? 15 : lacksAnswers ? 5 : 0;
  const mostWords = wordsEach * (tidyText(text).match(KEY_ANSWER)?.length ?? 0);
  const isAsking = /[?=]\s*$|__|^B\)/m.test(readPrintedTest(text, 'multiple-choice'));
  return !isAsking && text.trim().split(/\s+/).length <= mostWords;
}

/** The last line of our quiz generator's copied text */
const TOTAL_POINTS = /^Total Points: [\d.]+$/m;

/** On matching and enumeration pages, the numbers in a pasted text belong to the items of a question. */
export const takesPrintedTest = (type: PageType): boolean => type !== 'matching' && type !== 'enumeration';

/** Essays have no key. */
const KEYWORD_LINE = /^(?=(?:Q|ID|FILL):.*[^\s_])/im;

/** The page with the answers of a key that has exactly one for each question. Any other key stands below the questions. */
export function withAnswerKey(page: string, text: string): string {
  const key = tidyText(text);
  const answers = inNumberOrder(key.match(KEY_ANSWER) ?? []);
  const parts = page.split(KEYWORD_LINE);
  const [title, questions] = KEYWORD_LINE.test(parts[0]) ? ['', parts] : [parts[0], parts.slice(1)];
  const isFitting = answers[0] && isWithoutGaps(answers) && answers.length === questions.length;
  if (!isFitting) return `${page.trimEnd()}\n\n${key}`;
  const answered = questions.map((question, index) => {
    const answer = answers[index].replace(NUMBER_IN_FRONT, '').replace(/[\s,;]+$/, '');
    return markChoice(insertBelowFirstLine(question.replace(ANSWER, ''), `ANSWER: ${answer}`), answer);
  });
  const keyed = title + answered.join('');
  const otherText = key.replace(KEY_HEADING, '').replace(KEY_ANSWER, '').replace(TOTAL_POINTS, '').trim();
  return otherText ? `${keyed.trimEnd()}\n\n${otherText}` : keyed;
}

/**
 * A test as it stands on paper, in the text format of a page: its numbers open questions, and its letters choices. All else
 * stays where it stands, and the page's check names it.
 */
export function readPrintedTest(text: string, type: PageType): string {
  const plain = tidyText(`${text.trimEnd()}\n`);
  // Only choices tell statements from questions of other types. A line alone stays as it is: it may replace another.
  const areStatements = type === 'true-false' && text.trim().includes('\n');
  const own = areStatements ? 'Q:.*\\s+A\\)' : `${QUESTION_TYPES[type].keyword}.*[^\\s_]`;
  if (!takesPrintedTest(type) || new RegExp(`^(?:${own}|MATCH:|ENUM:)`, 'im').test(plain)) return text;
  const tidy = plain
    // What was cut out of a page of another type has its keywords, and perhaps the choices that were added there.
    .replace(/^(?:Q|ID|FILL|ESSAY):[ \t]*(.*[^\s_].*)(?:\nA\) True\nB\) False$)?/gm, '1. $1')
    .replace(ANSWER_LABEL, 'ANSWER:')
    .replace(ROOM_FOR_ANSWER, '')
    .replace(BULLET, '$1')
    .replace(BEFORE_MARK_AT_END, '')
    // Word writes "(c)" so.
    .replace(/©/g, '(c)');
  const [test] = tidy.split(KEY_HEADING, 1);
  const parts = test.split(BETWEEN_QUESTIONS);
  const title = NUMBER_IN_FRONT.test(parts[0]) ? '' : parts.shift();
  const page =
    title +
    inNumberOrder(parts)
      .map(question => writeQuestion(question, type))
      .join('');
  if (page === test) return text;
  const key = tidy.slice(test.length);
  return key ? withAnswerKey(page, key) : page;
}

/** A choice or the answer, below or behind the question's own text: "1. Answer: a" and "1. a. Ana" belong to a key. */
const WITH_CHOICES_OR_ANSWER = new RegExp(`\\S(?:\\n+A\\)|\\s+${LABEL})`, 'i');

/** A test that its teacher has marked can have the heading of a key above it. Without that, it is read as a test. */
export function withoutKeyTitle(text: string): string {
  const [, below = ''] = text.split(KEY_HEADING, 2);
  // A key can stand in one line: "1. b) 2. a)".
  const test = readPrintedTest(below.replace(RegExp(`[ \\t]+(?=${NUMBER})`, 'g'), '\n'), 'multiple-choice');
  const [, firstQuestion = ''] = test.split('Q:', 2);
  return WITH_CHOICES_OR_ANSWER.test(firstQuestion) ? text.replace(KEY_HEADING, '') : text;
}
