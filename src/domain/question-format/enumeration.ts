import { enumeratedAnswers } from '../results/grading-rules';
import { withoutItemMarks } from './list-marks';
import { COPY_THIS, type PageFormat } from './page-format';
import type { Question } from './question';
import {
  begins,
  joinQuestions,
  type Line,
  oneLine,
  QUESTION_NUMBER,
  type Report,
  readBlocks,
  singleBlanks,
} from './reading';
import { checkTypedKeys } from './typed-key';

/**
 * "(2 points each)", "2 points per item", "5 pts." or, before a full stop or the end, "5 points"; but not "Name 3 PTA
 * officers" or "Give 3 points of the speech"
 */
const SCORE = String.raw`\d+[\s-]?(?:pts?\b|(?:points?|puntos?)\b(?= each| per | for each|[.:]|[^(]*\)|\W*$))`;

/** The question's own number ("3." or "4-6."), its score, and "ika-3", which is "3rd" */
const NO_COUNT = new RegExp(`^${QUESTION_NUMBER}\\s|${SCORE}|\\bika-\\d+`, 'gi');

/** The first number that stands by itself in a question; 0 where there is none. Longer ones are years or quantities. */
const countIn = (question: string): number =>
  Number(/(?<!\d[,.])\b\d{1,3}\b(?![,.]\d)/.exec(question.replace(NO_COUNT, ''))?.[0] ?? 0);

const FROM_TWO_ON = 'two|dalawa three|tatlo four|apat five|lima six|anim seven|pito eight|walo'.split(' ');

/** Notes where the question may ask for another number of answers than students will get boxes. */
function checkCount(question: string, listed: number, report: Report): void {
  const count = countIn(question);
  // 1 where the question has no such word
  const inWords =
    FROM_TWO_ON.findIndex(words => RegExp(`\\b(${words})(ng)?\\b(?!-)`, 'i').test(question)) + 2;
  const asked = count || inWords;
  const text = question.replace(NO_COUNT, '');
  const mayMeanSomethingElse = [
    // "In World War 2, name …" and "… of Group 1", but not "Magbigay Ng 3 Kulay"
    `[^.?!:]\\s\\p{Lu}\\p{Ll}+\\s${count}\\b(?!\\s\\p{Lu})`,
    // "Of the 7 continents, name 3", but not "Name 3 of the 7 continents"
    `\\b${count}\\b[^,:]*[,:].*\\b\\d\\d?\\b`,
    // "… between 1 and 10"
    `\\b${count}\\s?(?:[-–]|to|and|hanggang|at)\\s?\\d`,
  ].some(pattern => new RegExp(pattern, 'u').test(text));
  if (asked > listed) {
    report(
      `The ${count ? 'first number' : 'question'} asks for ${asked} answers, but the list has ${listed}. Add some, or begin with the number you ask for.`,
    );
  } else if (count && mayMeanSomethingElse) {
    report(
      `The first number here, ${count}, says how many answers students give. Begin with the number you ask for.`,
    );
  } else if (!count && asked > 1 && asked < listed) {
    report(
      `Students get a box for each of these ${listed} answers. Write how many you ask for as a number: "${asked}".`,
    );
  }
}

const ADVICE = {
  moreThanAnAnswer:
    'Students must type all of this line. Write one answer a line, and in the question how many you ask for.',
  acceptToo: (spelling: string) =>
    `Write "- ${spelling}" below the others to accept that too, and in the question how many you ask for.`,
};

/** Notes what may be no answer, or not the whole of it. `keys` has a place for each line. */
function checkAnswers(lines: Line[], keys: string[], report: Report): void {
  const answers = keys.filter(Boolean);
  if (lines.every(line => /^-\d/.test(line.text))) {
    report(`This reads as "${answers[0]}". For negative numbers write "- -${answers[0]}".`, lines[0]);
  }
  // One such line is an answer, as "1-propanol", "2 Samuel" and "A. Mabini" are. Where all have one, it numbers them.
  const isNumbered = ({ text }: Line, index: number) =>
    new RegExp(`^(?:${index + 1}[ -]\\p{L}|${String.fromCharCode(65 + index)}[.)])`, 'u').test(text);
  if (lines.length > 1 && lines.every(isNumbered)) {
    report(
      'The letters or numbers count as part of these answers. Remove them if they only number the lines.',
      lines[0],
    );
  }
  lines.forEach((line, index) => {
    const key = keys[index];
    if (!key) return;
    if (/\b(?:ENUM|ANSWERS?):/i.test(key)) {
      report('This counts as an answer. Begin each question with "ENUM:", and nothing in front of it.', line);
    }
    if (/\p{L}{2}\s?\/\s?\p{L}{2}| \/ /u.test(key)) report(ADVICE.moreThanAnAnswer, line);
    checkTypedKeys(line, [key], answers, ADVICE, report);
  });
}

/** Where most answers have a dash, a line without one may be a remark: "(any order)". */
function checkUnmarkedLines(lines: Line[], keys: string[], report: Report): void {
  const unmarked = lines.filter((line, index) => keys[index] === singleBlanks(line.text));
  if (unmarked.length >= lines.length / 2) return;
  for (const line of unmarked) {
    report('This line counts as an answer too, though it has no dash. Remove it if it is none.', line);
  }
}

const read = (text: string) =>
  readBlocks(text, 'ENUM:', (question, lines, report) => {
    const headerAt = lines.findIndex(line => /^ANSWERS?:/i.test(line.text));
    if (headerAt < 0) {
      report('Write "ANSWERS:" below this question, and below it one answer a line.');
      return [];
    }
    const header = lines[headerAt];
    if (!/^ANSWERS?:$/i.test(header.text)) {
      report('Write the answers below this line, one a line. What stands here is not read.', header);
    }
    const answerLines = lines.slice(headerAt + 1).filter(line => !begins(line.text, 'NOTE:'));
    const keys = withoutItemMarks(answerLines.map(line => line.text));
    const answers = keys.filter(Boolean);
    if (!answers.length) {
      report('Write the answers below this line, one a line: "- Answer".', header);
      return [];
    }
    checkCount(question, answers.length, report);
    const count = countIn(question);
    if (!count) checkUnmarkedLines(answerLines, keys, report);
    checkAnswers(answerLines, keys, report);
    const totalItems = count || answers.length;
    return Array.from({ length: totalItems }, (_, itemIndex) => ({
      type: 'enumeration-item' as const,
      question,
      itemIndex,
      totalItems,
      correctAnswers: answers.slice(0, totalItems),
      additionalAnswers: answers.slice(totalItems),
      allValidAnswers: answers,
    }));
  });

/** Older records hold one question for the whole list. */
const answersOf = (question: Question): unknown[] => question.allValidAnswers ?? enumeratedAnswers(question);

const example = `ENUM: List 3 primary colors
ANSWERS:
- RED
- BLUE
- YELLOW

ENUM: Name 4 parts of a plant
ANSWERS:
- ROOT
- STEM
- LEAF
- FLOWER

`;

export const enumeration: PageFormat = {
  heading: 'Enumeration Questions',
  input: 'enumeration-questions-input',
  keyword: 'ENUM:',
  sample: `${example}NOTE: Each required item is numbered continuously and has its own answer box. Teachers can add more valid answers than the required count.`,
  placeholder: `${COPY_THIS}${example}⚡ NEW: Each required item gets a separate answer box with continuous numbering!`,
  rules: [
    { text: '"ENUM:" starts each question' },
    { text: 'The question states how many items are to be listed' },
    { text: '"ANSWERS:" opens the list of all correct answers' },
    { text: 'Each answer starts with a dash "-"' },
    { caption: 'NEW', text: 'Each required item gets its own answer box' },
    { text: 'Numbering continues from the previous pages' },
    { text: 'You may add more valid answers than the required count' },
    { text: 'Answers are compared without regard to case' },
  ],
  read,
  write: questions =>
    joinQuestions(
      questions.filter(question => !question.itemIndex),
      question => [
        `ENUM: ${oneLine(question.question)}`,
        'ANSWERS:',
        ...answersOf(question).map(answer => `- ${oneLine(answer)}`),
      ],
    ),
};
