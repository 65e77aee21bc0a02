/*
 * Turns "Q:" text into multiple choice questions and back. For reading, readBlocks hands over one
 * question with the lines below it; these are split into single choices, checked in order from A
 * to D, and either become options with the index of the right one or make the question drop out.
 * Problems go through the report callback, so a doubtful line can be named while its question
 * stands. Writing takes the right letter from the grading rules and marks the choice at that
 * position.
 */
import { gradeQuestion } from '../results/grading-rules';
import { COPY_THIS, type PageFormat } from './page-format';
import type { Question } from './question';
import { joinQuestions, type Line, oneLine, type Report, readBlocks } from './reading';

/**
 * The index of a letter is the position of its choice; past D the lookup gives undefined, which
 * readChoices takes as too many.
 */
const LETTERS = 'ABCD';
const TOO_MANY = 'There can be four choices at most.';

/** Printed exams often have two choices on a line, with a tab or blanks between them: "A) 1   C) 3". */
function oneChoiceALine(lines: Line[]): Line[] {
  // The lookahead leaves the letter on its part, and the copied line fields let a report point to
  // the line as typed. E to H split too, so that a fifth choice is named instead of ending up in
  // the text of the one before.
  const parts = lines.flatMap(line =>
    line.text.split(/(?:\s{2,}|\t)(?=[A-H]\.?\))/i).map(text => ({ ...line, text })),
  );
  // Parts without a letter from A to D sort last, in the order they had.
  const letterOf = ({ text }: Line) => (/^[A-D]\.?\)/i.test(text) ? text[0].toUpperCase() : 'Z');
  // Sorting happens only when a line was split; otherwise B and C in the wrong order on lines of
  // their own would be put right silently instead of being reported.
  return parts.length === lines.length
    ? lines
    : parts.sort((a, b) => letterOf(a).charCodeAt(0) - letterOf(b).charCodeAt(0));
}

/** The choices of one question; null when they can't be told apart or none is marked. */
function readChoices(lines: Line[], report: Report): Pick<Question, 'options' | 'correctAnswer'> | null {
  const options: string[] = [];
  let correctAnswer: number | undefined;
  for (const line of oneChoiceALine(lines)) {
    // The text matches lazily so that a closing "[correct]" lands in the mark; at the beginning of
    // a choice it stays text.
    const [, letter, text, mark] = /^([A-D])\.?\)\s*(.+?)(\s*\[correct\])?$/i.exec(line.text) ?? [];
    if (!letter) {
      const unread =
        'This line is not read. Each question ("Q:") and each choice ("A)") is one line: join what was broken. Copy a story behind "Q:", and delete the rest.';
      report(/^[E-H]\.?\)/i.test(line.text) ? TOO_MANY : unread, line);
      // An unread line doesn't count as a choice, so the letter expected next stays the same.
      continue;
    }
    const next = LETTERS[options.length];
    if (letter.toUpperCase() !== next) {
      report(next ? `The next choice must begin with "${next})".` : TOO_MANY, line);
      return null;
    }
    // The index may be 0, so it is compared with undefined and not tested for truth.
    if (mark && correctAnswer !== undefined) {
      report('Only one choice of a question can be marked [correct].', line);
      return null;
    }
    // Taken before the push, the length is the index of this choice.
    if (mark) correctAnswer = options.length;
    // PDFs run choices together: "B) 10 NC. 50 N D. 100 N".
    const [following, oneAfter] = 'BCDEF'.slice(options.length);
    // For B, one option is already read, so the letters looked for are C and D: "10 NC. 50 N D.
    // 100 N" matches by "C. " followed by "D. ". A sign before the blank, as in "(a + c)", rules
    // out the form with a parenthesis. The question stands either way.
    if (
      new RegExp(`(?<![+–-]) ${following}\\.?\\)|${following}\\. .* ${oneAfter}\\. `, 'i').test(text) ||
      /\s[b-e]\. \S/.test(text)
    ) {
      report('Another choice begins within this line. Write each on a line of its own.', line);
    }
    if (options.includes(text.trim())) report('A choice above reads the same, but only one is right.', line);
    options.push(text.trim());
  }
  if (options.length < 2) {
    report('This question needs at least two choices below it: "A) …" and "B) …".');
    return null;
  }
  if (correctAnswer === undefined) {
    report('Write [correct] after the right choice of this question.', undefined, { isUnanswered: true });
    return null;
  }
  return { options, correctAnswer };
}

const read = (text: string) =>
  readBlocks(text, 'Q:', (question, lines, report) => {
    // No choices means an empty list, so this question drops out and the others stay.
    const choices = readChoices(lines, report);
    return choices ? [{ type: 'multiple-choice', question, ...choices }] : [];
  });

/** A question as its lines of text. */
export const choiceLines = (
  question: string,
  options: string[],
  isCorrect: (option: string, position: number) => boolean,
): string[] => [
  `Q: ${oneLine(question)}`,
  ...options.map((option, position) => {
    const mark = isCorrect(option, position) ? ' [correct]' : '';
    return `${String.fromCharCode(65 + position)}) ${oneLine(option)}${mark}`;
  }),
];

const write = (questions: Question[]): string =>
  joinQuestions(questions, question => {
    // Only the right letter is used here, so the mark that is written follows the same rules as
    // grading.
    const { correctLetter } = gradeQuestion(question, '');
    const isCorrect = (_option: string, position: number) => LETTERS[position] === correctLetter;
    return choiceLines(question.question, question.options ?? [], isCorrect);
  });

const sample = `Q: What is the capital of the Philippines?
A) Cebu City
B) Manila [correct]
C) Davao City
D) Baguio City

Q: Which planet is closest to the Sun?
A) Venus
B) Mercury [correct]
C) Earth
D) Mars

Q: How many sides does a hexagon have?
A) Four
B) Five
C) Six [correct]
D) Eight`;

export const multipleChoice: PageFormat = {
  heading: 'Multiple Choice Questions',
  input: 'quiz-questions-input',
  keyword: 'Q:',
  sample,
  placeholder: COPY_THIS + sample,
  rules: [
    { text: '"Q:" starts each question (required)' },
    { text: '"A)" "B)" "C)" "D)" mark the choices: a letter and a closing parenthesis' },
    { text: '"[correct]" marks the right answer (required on one choice)' },
    { text: 'Blank lines between questions are optional but recommended' },
  ],
  read,
  write,
};
