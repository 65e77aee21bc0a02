import type { PageType } from '../question';
import { QUESTION_TYPES, tidyText } from '../question-types';
import { splitAnswerKey } from './answer-key';
import { type Choice, choiceLetter, KEY_SIGN, readChoices, withoutChoices } from './choices';
import { endsQuestion, PARTICULAR, readSection, type Section } from './headings';

/** "1.", "1)" or "(1)", also with a line for the answer in front: "__B__ 1." "1896." numbers nothing. */
const ITEM =
  /^\*?(?:_+\s*(?:([A-Za-z]{1,8})\s*_+\s*)?)?(?:(?:no\.|q)\s*)?\(?(\d{1,3})\s*(\.\)?|\)|:)(\s*)(.*)$/i;
const ANSWER =
  /^\W*(?:(?:correct|right|tamang|ang)\s+)*(?:answer(?:\s*key)?|ans|sagot|key)(?:\s+(?:is|ay))?\s*[:.=–-]+\s*(\S.*)$/i;
const NO_ANSWER = /^\W*(?:answer|ans|sagot)[\W_]*$/i;

interface Item {
  number: number;
  /** what follows the number */
  sign: string;
  question: string;
  choices: string[];
  answer: string;
  section: Section;
  /** lines above it that may be anything */
  others: string[];
}

/** Not the "B. Write the plural form" below a question that has its choice B. */
function isNextChoice(line: string, choices: string[]): boolean {
  const letter = choiceLetter(line) ?? '';
  if (!letter || !choices.length) return letter === 'A' || letter === 'B';
  const read = readChoices(choices);
  if (read.length > 3) return letter > 'D';
  // "A. Vitamin B. complex" is no B yet, but "a. red b. blue c. green" is.
  const known =
    read.length > choices.length + 1 ? read.map(choice => choice.letter) : choices.map(choiceLetter);
  return !known.includes(letter);
}

/**
 * Text from a PDF is cut at the end of each line: "a. He was born in", "Manila.", "b. …". The next part of a test would
 * have a capital letter.
 */
const isWithinChoice = (line: string, next: string, choices: string[]): boolean =>
  !/^\W*\w{1,3}[.)]/.test(line) &&
  !endsQuestion(line, true) &&
  (ANSWER.test(next) || (/^\W*[b-h]/.test(next) && isNextChoice(next, choices)));

/** A question that is one paragraph, and has no choices that a part's letter could belong to. */
const isStatement = ({ section }: Item) => section.truths ?? section.typed;

/** "ARTS" or "B. Write the plural" below such a question */
const isTitle = (line: string): boolean =>
  /^[\p{Lu}\s]+$/u.test(line) || endsQuestion(line.replace(/^[A-H][.)]\s/, ''), true);

/** Cuts a test into its numbered questions. What follows the last one comes by itself. */
function readItems(lines: string[]): { items: Item[]; rest: string[] } {
  const items: Item[] = [];
  let between: string[] = [];
  let item: Item | undefined;

  /** Whether more of the question may follow. */
  const isOpen = () =>
    Boolean(item && !between.length && !item.choices.length && !item.answer && !item.section.truths);
  /** "2.5 + 3 = ?" is the second question only right after the first. */
  const isNext = (number: number, sign: string, isDecimal: boolean) =>
    isDecimal
      ? number === (item?.number ?? 0) + 1 && sign !== ':' && !isOpen()
      : !item ||
        (number === item.number + 1 && (sign === item.sign || !isOpen())) ||
        (!isOpen() && (number === 1 || (number > item.number && number < item.number + 6)));

  /** Above the questions, directions can have numbers of their own. */
  const areDirections = () =>
    items.length > 1 && isOpen() && items.every(({ choices, answer }) => !choices.length && !answer);

  for (const [at, line] of lines.entries()) {
    const [, answer = '', digits, sign, blank, question] = ITEM.exec(line) ?? [];
    const number = Number(digits);
    if (item?.choices.length && between.length === 1 && isWithinChoice(between[0], line, item.choices)) {
      item.choices.push(`${item.choices.pop()} ${between.pop()}`);
    }
    if (number === 1 && areDirections()) {
      between = items.splice(0).flatMap(({ question, others }) => [...others, question]);
      item = undefined;
    }
    if (digits && isNext(number, sign, !blank && /^\d/.test(question))) {
      item = { number, sign, question, choices: [], answer, ...readSection(between, item?.section) };
      items.push(item);
      between = [];
    } else if (item && /^\W*a/.test(line) && choiceLetter(line) && /^\W*[AB]/.test(item.choices[0] ?? '')) {
      // "A. Cats fly. B. Dogs bark. Which is true?" comes before the choices.
      item.question = [item.question, ...item.choices, ...between].join(' ').trim();
      item.choices = [line];
      between = [];
    } else if (!item || between.length) between.push(line);
    else if (/^_*$/.test(line) || NO_ANSWER.test(line) || truthsNamedBy(line)) continue;
    else if (!item.answer && ANSWER.test(line)) item.answer = ANSWER.exec(line)![1];
    else if (isStatement(item) && (!lines[at - 1] || isTitle(line))) between.push(line);
    else if (endsQuestion(line, !isOpen(), item.question)) between.push(line);
    else if (isNextChoice(line, item.choices)) item.choices.push(line);
    else if (!item.choices.length && !item.answer) item.question += ` ${line}`;
    // Text that was no paragraph is cut within a sentence.
    else if (/^\p{Ll}/u.test(line) && !item.answer) item.choices.push(`${item.choices.pop()} ${line}`);
    else between.push(line);
  }
  // A part can be one question without a number. Many tests end with a saying.
  const { others } = readSection(between);
  const rest = between.filter(line => others.includes(line) || line.includes('?'));
  return { items, rest: rest.filter(line => !/^[“"].*[”"]$/.test(line)) };
}

const SAYS = [
  /^(?:t|true|tama|correct|wasto|[✓✔/])$/i,
  /^(?:f|false|m|mali|wrong|incorrect|di[- ]?wasto|x)$/i,
];

const truthsNamedBy = (answer: string): string[] | undefined =>
  [
    ['True', 'False'],
    ['Tama', 'Mali'],
  ].find(truths => truths.some(truth => truth.toLowerCase() === answer.toLowerCase()));

/** The letter of the right choice. An answer can also name its text: "Manila" or "B. Manila". */
function rightLetter(answer: string, choices: Choice[]): string | undefined {
  const letter = /^\W*([a-h])(?:[\W]|$)/i.exec(answer)?.[1].toUpperCase();
  const byText = choices.find(({ text }) => text.toLowerCase() === answer.toLowerCase());
  const byLetter = choices.find(choice => choice.letter === letter);
  const byInitial = choices.find(({ text }) => truthsNamedBy(text) && text[0] === answer.toUpperCase());
  return (/^\W*\w\W*$/.test(answer) ? (byLetter ?? byText ?? byInitial) : (byText ?? byLetter))?.letter;
}

function rightTruth(answer: string, truths: string[]): number {
  const named = truths.findIndex(truth => answer && truth.toLowerCase().startsWith(answer.toLowerCase()));
  return named < 0 ? SAYS.findIndex(words => words.test(answer)) : named;
}

/** What students need to read with the question, wherever it comes in their order. */
function inFull(question: string, { number, section }: Item, hasChoices: boolean): string {
  const { passage, range: [from, to] = [0, Number.POSITIVE_INFINITY], task, directions } = section;
  const isWhole = /[?_:]/.test(question) || (!hasChoices && !PARTICULAR.test(task));
  const asked = isWhole ? '' : question ? task : directions;
  return [passage && number >= from && number <= to ? passage : '', asked, question]
    .filter(Boolean)
    .join(' ');
}

/** Right after a statement: "The sun is a star. TRUE" or "(Tama)" */
const SAID = /(?:(?<=[.!?])\s+|\s*\()(true|false|tama|mali)\)?$/i;

/** The choices of a question, or the two answers of a statement, with the right one marked. */
function markedChoices(choices: Choice[], truths: string[] | undefined, answer: string): string[] {
  const marked = choices.filter(({ isMarked }) => isMarked).map(({ letter }) => letter);
  const named = truths ? 'AB'[rightTruth(answer, truths)] : rightLetter(answer, choices);
  // A test that is bold all over has no key in it.
  const right = named ?? (marked.length === 1 ? marked[0] : undefined);
  return choices.map(({ letter, text }) => `${letter}) ${text}${letter === right ? ' [correct]' : ''}`);
}

/** One question in the format of the page type that it fits. */
function write(item: Item, listed: string | undefined, pageType: PageType): [PageType, string[]] {
  const { section } = item;
  const [text, inline] = section.truths ? [item.question, []] : withoutChoices(item.question, item.choices);
  const choices = readChoices([...inline, ...item.choices]);
  const hasChoices = choices.length > 1;
  const said = section.truths && !hasChoices ? SAID.exec(text) : null;
  const question = inFull(said ? text.slice(0, said.index) : text, item, hasChoices);
  const given = item.answer || said?.[1] || listed || '';
  // A letter alone names a choice, which may stand in a list that the whole part shares.
  const isAnswer = hasChoices || section.truths || section.typed || !/^\W*[a-h]\W*$/i.test(given);
  const answer = isAnswer ? given : '';
  const bare = answer.replace(/[\s.]+$/, '');
  const truths = hasChoices ? undefined : (section.truths ?? truthsNamedBy(bare));
  if (hasChoices || truths) {
    const all = truths?.map((truth, at) => ({ letter: 'AB'[at], text: truth, isMarked: false })) ?? choices;
    return ['multiple-choice', [`Q: ${question}`, ...markedChoices(all, truths, bare)]];
  }
  const isFill = [section.typed, pageType].includes('fill-blanks') && /_{2,}/.test(question);
  const type = answer || section.typed ? (isFill ? 'fill-blanks' : 'identification') : pageType;
  const blanks = isFill ? question.replace(/_{2,}/g, blank => blank.padEnd(5, '_')) : question;
  return [type, [`${QUESTION_TYPES[type].keyword} ${blanks}`, ...(answer ? [`ANSWER: ${answer}`] : [])]];
}

const ANSWER_BEHIND = /\s+\(?(?=(?:correct |tamang )?(?:answer|ans|sagot)\s*[:.] *[^\s_])/i;

/**
 * An answer behind a question or its choices gets a line of its own, and "Question 1" its number. The quiz generator has
 * the type in front of each question.
 */
const tidyLines = (text: string): string[] =>
  text.split('\n').flatMap(raw => {
    const line = raw
      .trim()
      .replace(/^(?:question|item|tanong)\s*(?:no\.?|#)?\s*(\d{1,3})(?:\s*[.:)]\s*|$)/i, '$1. ')
      .replace(/^(\d+\. )\((?:multiple choice|true or false|identification)\) /i, '$1')
      .replace(/^[-•·]\s+(?=\(?[a-h][.)])/i, '');
    return /^\W*(?:\d+|[a-h])[.)]/i.test(line) ? line.split(ANSWER_BEHIND) : line;
  });

/**
 * A test as it stands on paper, in the text format of the page types that it needs. Empty if the text is no such test.
 */
export function readPrintedTest(text: string, pageType: PageType): Map<PageType, string> {
  const { test, key } = splitAnswerKey(tidyLines(tidyText(text)));
  const { items, rest } = readItems(test);
  const parts = new Map<PageType, string[]>();
  const add = (type: PageType, lines: string[]) => {
    if (lines.length) parts.set(type, [...(parts.get(type) ?? []), lines.join('\n')]);
  };
  let isUnderstood = false;
  let last: PageType | undefined;
  for (const item of items) {
    // Each part of a test can begin with 1 again, and so can its key.
    const at = key.findIndex(({ number }) => number === item.number);
    const [listed] = at < 0 ? [] : key.splice(at, 1);
    const [type, lines] = write(item, listed?.answer, pageType);
    add(last ?? type, item.others);
    add(type, lines);
    last = type;
    isUnderstood ||= lines.length > 1 || Boolean(item.section.typed);
  }
  add(last ?? pageType, rest);
  // An answer without its question tells that one was not recognised.
  const unused = key.map(({ number, answer }) => `${number}. ${answer}`);
  if (unused.length) add(last ?? pageType, [`Answer key: ${unused.join(' ')}`]);
  const written = (texts: string[]) => texts.join('\n\n').replaceAll(KEY_SIGN, '');
  return new Map(isUnderstood ? [...parts].map(([type, texts]) => [type, written(texts)]) : []);
}

const withoutBlanks = (text: string): string => text.replace(/\s/g, '');
const withoutKeys = (text: string): string => withoutBlanks(text.replace(/\[correct\]|^ANSWER:.*$/gim, ''));

/**
 * The questions of a page with the answers of a list that comes by itself. Empty unless it is one, and fits: each number
 * must have its question, and the key must change, but nothing else.
 */
export function withAnswerKey(page: string, list: string, pageType: PageType): string {
  const { test, key } = splitAnswerKey(tidyLines(tidyText(list)));
  if (!key.length || test.some(Boolean) || /^ANSWER:/im.test(page)) return '';
  let number = 0;
  const numbered = page.replace(/^(?:Q|ID|FILL):/gim, () => `${++number}.`);
  const keyed = readPrintedTest(`${numbered}\n${list}`, pageType).get(pageType) ?? '';
  const isKeyed = withoutKeys(keyed) === withoutKeys(page) && withoutBlanks(keyed) !== withoutBlanks(page);
  return isKeyed ? keyed : '';
}
