import { gradeQuestion } from '../results/grading-rules';
import { COPY_THIS, type PageFormat } from './page-format';
import { PAGE_TYPE_NAMES, type Question } from './question';
import { accepted, begins, joinQuestions, oneLine, type Report, readBlocks, singleBlanks } from './reading';
import { checkTypedKeys } from './typed-key';

/** Nobody fills so many boxes: a number beyond this is a year or a quantity, not the count of answers. */
const MOST_ITEMS = 1000;

/**
 * The numbers that stand by themselves in a question, without its own ("3." or "4-6.") and its points. The first is its
 * count of answers.
 */
const numbersIn = (question: string): number[] =>
  (
    question
      .replace(/^\d+(?:\s?[-–—]\s?\d+)?[.)]+\s/, '')
      .replace(/\d+[\s-]?(?:pt|point|punto)/gi, '')
      .match(/\b\d+\b/g) ?? []
  )
    .map(Number)
    .filter(number => number < MOST_ITEMS);

/** From 2 on */
const NUMBER_WORDS = [
  'two|dalawa',
  'three|tatlo',
  'four|apat',
  'five|lima',
  'six|anim',
  'seven|pito',
  'eight|walo',
];

/** Notes where the question may ask for another number of answers than students will get boxes. */
function checkCount(question: string, count: number, answers: string[], report: Report): void {
  if (count > answers.length) {
    report(`The first number asks for ${count} answers, but only ${answers.length} are listed.`);
  }
  if (numbersIn(question).some(number => number && number !== count && number <= answers.length)) {
    report(
      `Students give ${count} answers here, as its first number says. Begin with the number you ask for.`,
    );
  }
  const inWords =
    NUMBER_WORDS.findIndex(words => new RegExp(`\\b(${words})(ng)?\\b`, 'i').test(question)) + 2;
  if (!count && inWords > 1 && inWords !== answers.length) {
    report(
      `Students get a box for each of these ${answers.length} answers. Write how many you ask for as a number: "${inWords}".`,
    );
  }
}

/** What marks a line of a list. Word's own bullets become letters and signs when they are pasted as text. */
const MARK =
  /^(?:[•*●○■▪◦⁃⦁∙]\s*|-$|(?:[-–—·‣→§üØ\uf000-\uf0ff]|\p{So}\ufe0f?)\s+|[ovq]\t\s*|\d\ufe0f?\u20e3\s*|\(?\d+(?:\.?\)|\.(?!\d))\s*)/u;

/** "1 - Red", "II. Red" or "(b) Red": this counts the lines only where it runs through all of them. */
const COUNTER = /^\(?(\d+|[ivx]+|[IVX]+|[a-z])(?:\s*[-–—:.)]+\s+|[:.)]+(?=\p{L}))/u;
const ROMAN = ['i', 'ii', 'iii', 'iv', 'v', 'vi', 'vii', 'viii', 'ix', 'x'];

const areCounted = (lines: string[]): boolean =>
  lines.length > 1 &&
  lines.every((line, index) => {
    const counter = COUNTER.exec(line)?.[1] ?? '';
    const isNext = [String(index + 1), ROMAN[index], String.fromCharCode(97 + index)].includes(
      counter.toLowerCase(),
    );
    return isNext || begins(line, 'NOTE:');
  });

/** These can also belong to an answer, such as "-5" or "o negative": they are marks only where every line has one. */
const PERHAPS_MARK = /^(?:-|o\s)\s*/;

/** The lines of a list that run a., b., c., or from another first letter. */
function letteredLines(lines: string[], first: string): string[] {
  let next = first.charCodeAt(0);
  const lettered = lines.filter(line => {
    const isNext = /^[a-z][.)](?![a-z]\.)/i.test(line) && line.charCodeAt(0) === next;
    if (isNext) next++;
    return isNext;
  });
  return lettered.length > 1 ? lettered : [];
}

/** Each line of a list without what marks it. */
function withoutMarks(lines: string[]): string[] {
  if (areCounted(lines)) return lines.map(line => singleBlanks(line.replace(COUNTER, '')));
  const lettered = letteredLines(lines, 'a');
  const isMarked = (line: string) => MARK.test(line) || PERHAPS_MARK.test(line) || lettered.includes(line);
  const areAllMarked = lines.every(line => isMarked(line) || begins(line, 'NOTE:'));
  return lines.map(line => {
    const text = line.replace(lettered.includes(line) ? /^.[.)]+/ : MARK, '');
    return singleBlanks(text === line && areAllMarked ? line.replace(PERHAPS_MARK, '') : text).trim();
  });
}

/** The answers of a list. */
export const listedAnswers = (lines: string[]): string[] => withoutMarks(lines).filter(Boolean);

const ADVICE = {
  tooMuch:
    'Students must type all of this line. Write one answer a line, and in the question how many you ask for.',
  also: (spelling: string) =>
    `Write "- ${spelling}" below the others to accept that too, and in the question how many you ask for.`,
};

const read = (text: string) =>
  readBlocks(text, 'ENUM:', (question, lines, report) => {
    const headerAt = lines.findIndex(line => /^ANSWERS?:/i.test(line.text));
    if (headerAt < 0) {
      report('Write "ANSWERS:" below this question, and below it one answer a line.');
      return [];
    }
    if (!/^ANSWERS?:$/i.test(lines[headerAt].text)) {
      report('Write the answers below this line, one a line. What stands here is not read.', lines[headerAt]);
    }
    let answerLines = lines.slice(headerAt + 1);
    const nextAt = answerLines.findIndex(line => begins(line.text, 'ENUM:'));
    if (nextAt >= 0) answerLines = answerLines.slice(0, nextAt);

    const listed = answerLines.map(line => line.text);
    const unmarkedLines = withoutMarks(listed);
    const answers = unmarkedLines.filter(Boolean);
    const [count = 0] = numbersIn(question);
    const correctAnswers = count ? answers.slice(0, count) : answers;
    if (!correctAnswers.length) {
      report('Write the answers below this line, one a line: "- Answer".', lines[headerAt]);
      return [];
    }
    checkCount(question, count, answers, report);
    if (answerLines.every(line => /^-\d/.test(line.text))) {
      report(`This reads as "${answers[0]}". For negative numbers write "- -${answers[0]}".`, answerLines[0]);
    }
    // "1-propanol" and "2 Samuel" are answers.
    const areNumbered = listed.every((line, index) => new RegExp(`^${index + 1}[ -]\\p{L}`, 'u').test(line));
    if (letteredLines(listed, 'A').length === listed.length || (areNumbered && listed.length > 1)) {
      report(
        'The letters or numbers count as part of these answers. Remove them if they only number the lines.',
        answerLines[0],
      );
    }
    answerLines.forEach((line, index) => {
      const key = unmarkedLines[index];
      if (!key || begins(line.text, 'NOTE:')) return;
      if (/\b(?:ENUM|ANSWERS?):/i.test(key)) {
        report(
          'This counts as an answer. Begin each question with "ENUM:", and nothing in front of it.',
          line,
        );
      }
      if (/\p{L}{2}\s?\/\s?\p{L}{2}| \/ /u.test(key)) report(ADVICE.tooMuch, line);
      checkTypedKeys(line, [key], answers, ADVICE, report);
    });
    const note = answerLines.find(line => begins(line.text, 'NOTE:'));
    if (note && !count) report('This line counts as an answer too. Remove it.', note);
    const [unmarked, ...more] = answerLines.filter(line => !/^(?:[-•*]|\d+[.)])/.test(line.text));
    if (unmarked && !count && more.length + 1 < answerLines.length / 2) {
      report('This line counts as an answer too, though it has no dash. Remove it if it is none.', unmarked);
    }
    const totalItems = count || answers.length;
    return Array.from({ length: totalItems }, (_, itemIndex) => ({
      type: 'enumeration-item' as const,
      question,
      itemIndex,
      totalItems,
      correctAnswers,
      additionalAnswers: answers.slice(correctAnswers.length),
      allValidAnswers: answers,
    }));
  });

export const parseEnumerationQuestions = (text: string): Question[] => accepted(read(text));

/** Older records hold one question for the whole list. */
const answersOf = (question: Question): string[] =>
  question.allValidAnswers ?? gradeQuestion({ ...question, type: 'enumeration' }, '').correct.split(', ');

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
  label: PAGE_TYPE_NAMES.enumeration,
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
