import type { PageType } from '../question';
import { QUESTION_TYPES, tidyText } from '../question-types';
import { inParts, splitAnswerKey } from './answer-key';
import { type Choice, choiceLetter, KEY_SIGN, readChoice } from './choices';
import { type Item, readItems, truthsNamedBy } from './items';

const SAYS = [
  /^(?:t|true|tama|correct|wasto|[✓✔/])$/i,
  /^(?:f|false|m|mali|wrong|incorrect|di[- ]?wasto|x)$/i,
];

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

/** One question in the format of the page type that it fits, with what students need to read wherever it comes in their order. */
function write(
  item: Item,
  listed: string | undefined,
  pageType: PageType,
  isAmongChoices: boolean,
): [PageType, string[]] {
  const { section } = item;
  const choices = item.choices
    .map(readChoice)
    .sort((a, b) => a.letter.charCodeAt(0) - b.letter.charCodeAt(0));
  const hasChoices = choices.length > 1;
  const said = section.truths && !hasChoices ? SAID.exec(item.question) : null;
  const asked = said ? item.question.slice(0, said.index) : item.question;
  const question =
    section.task && asked
      ? `${section.task}${/[\p{L}\d]$/u.test(section.task) ? ':' : ''} ${asked}`
      : section.task + asked;
  const answer = item.answer || said?.[1] || listed || '';
  const bare = answer.replace(/[\s.]+$/, '');
  const truths = hasChoices ? undefined : (section.truths ?? truthsNamedBy(bare));
  if (hasChoices || truths) {
    const all = truths?.map((truth, at) => ({ letter: 'AB'[at], text: truth, isMarked: false })) ?? choices;
    return ['multiple-choice', [`Q: ${question}`, ...markedChoices(all, truths, bare)]];
  }
  // A letter alone names a choice, which may stand in a list that the whole part shares.
  const isTyped = !item.choices.length && !/^\W*[a-h]\W*$/i.test(answer);
  const isFill = (section.hasBlanks || pageType === 'fill-blanks') && /_{2,}/.test(question);
  const type =
    isTyped && (answer || (pageType === 'multiple-choice' && !isAmongChoices))
      ? isFill
        ? 'fill-blanks'
        : 'identification'
      : pageType;
  const blanks = isFill ? question.replace(/_{2,}/g, blank => blank.padEnd(5, '_')) : question;
  return [
    type,
    [`${QUESTION_TYPES[type].keyword} ${blanks}`, ...(answer && isTyped ? [`ANSWER: ${answer}`] : [])],
  ];
}

/** Not "Choose the correct answer. Ana …" */
const ANSWER_BEHIND = /\s+\(?(?=(?:(?:correct |tamang )?(?:answer|sagot)\s*:|ans\s*[:.]) *[^\s_])/i;

/**
 * An answer behind a question or its choices gets a line of its own, and "Question 1" its number. The quiz generator has
 * the type in front of each question.
 */
const tidyLines = (text: string): string[] =>
  text.split('\n').flatMap(raw => {
    const line = raw
      .trim()
      .replace(/^#+\s+/, '')
      .replace(/^(?:question|item|tanong)\s*(?:no\.?|#)?\s*(\d{1,3})(?:\s*[.:)]\s*|$)/i, '$1. ')
      .replace(/^(\d+\. )\((?:multiple choice|true or false|identification)\) /i, '$1')
      .replace(/^[-•·]\s+(?=[☐□]|\(?[a-h][.)])/i, '')
      .replace(/^[☐□]\s*/, '');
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
  const left = inParts(key);
  for (const item of inParts(items)) {
    const at = left.findIndex(({ number, part }) => number === item.number && part === item.part);
    const [listed] = at < 0 ? [] : left.splice(at, 1);
    const isAmongChoices = items.some(({ section, choices }) => section === item.section && choices.length);
    const [type, lines] = write(item, listed?.answer, pageType, isAmongChoices);
    // Nothing is said of lines above the first question of a page.
    if (last) add(last, item.others);
    add(type, lines);
    if (!last) add(type, item.others);
    last = type;
    isUnderstood ||= lines.length > 1 || item.section.texts.some(lines => lines.length);
  }
  add(last ?? pageType, rest);
  // An answer without its question tells that one was not recognised.
  const unused = left.map(({ number, answer }) => `${number}. ${answer}`);
  if (unused.length) add(last ?? pageType, [`Answer key: ${unused.join(' ')}`]);
  const written = (texts: string[]) => texts.join('\n\n').replaceAll(KEY_SIGN, '');
  return new Map(isUnderstood ? [...parts].map(([type, texts]) => [type, written(texts)]) : []);
}

/** The questions of a page with the answers of a list that comes by itself. Empty unless it is one, and all of it fits. */
export function withAnswerKey(page: string, list: string): string {
  const { test, key } = splitAnswerKey(tidyLines(tidyText(list)));
  // Something stands above the first question, if only an empty line.
  const [above, ...questions] = `\n${page}`.split(/^(?=(?:Q|ID|FILL):)/im);
  const answers = new Map(key.map(({ number, answer }) => [number, answer.replace(/[\s.]+$/, '')]));
  const keyed = questions.map((text, at) => {
    const answer = answers.get(at + 1);
    const isTyped = !/^Q:/i.test(text);
    const right =
      answer && !isTyped && rightLetter(answer, text.split('\n').filter(choiceLetter).map(readChoice));
    if (!answer || !(isTyped || right)) return text;
    answers.delete(at + 1);
    if (isTyped) return text.replace(/.*/, line => `${line}\nANSWER: ${answer}`);
    return text.replace(/\s*\[correct\]$/gim, '').replace(new RegExp(`^${right}\\).*`, 'm'), '$& [correct]');
  });
  const isKey = key.length && !answers.size && !test.some(Boolean) && !/^ANSWER:/im.test(page);
  return isKey ? [above, ...keyed].join('').slice(1) : '';
}
