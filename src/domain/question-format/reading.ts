import type { Question } from './question';

/** A line that a teacher should look at again, and what was expected there, in words for the teacher. */
export interface QuestionProblem {
  /** counted from 1 */
  line: number;
  /** the place of its question on the page, counted from 1; 0 above the first */
  question?: number;
  text: string;
  expected: string;
  /** The line is understood; only its key may be stricter than meant. */
  isMinor?: boolean;
  /** Only the answer is missing. */
  isUnanswered?: boolean;
}

export interface Reading {
  questions: Question[];
  problems: QuestionProblem[];
}

export interface Line {
  number: number;
  text: string;
  question?: number;
}

type Kind = Pick<QuestionProblem, 'isMinor' | 'isUnanswered'>;

/** Notes what was expected on a line; without a line, on the one that opens the question. Only the first note on a line is kept. */
export type Report = (expected: string, line?: Line, kind?: Kind) => void;

export const begins = (text: string, keyword: string): boolean =>
  text.slice(0, keyword.length).toUpperCase() === keyword;

/** "3.", "4-6." or "7.)" in front of a question */
export const QUESTION_NUMBER = String.raw`\d+(?: ?[-–—] ?\d+)?[.)]+`;

/** Collects problems; of several on one line the first says enough. */
export function collectProblems() {
  const byLine = new Map<number, QuestionProblem>();
  return {
    report(expected: string, { number, text, question }: Line, kind?: Kind): void {
      if (!byLine.has(number)) byLine.set(number, { line: number, text, question, expected, ...kind });
    },
    // Lists of many problems are cut off at their end.
    sorted: () =>
      [...byLine.values()].sort(
        (a, b) => Number(a.isMinor ?? false) - Number(b.isMinor ?? false) || a.line - b.line,
      ),
  };
}

/** What belongs to a question of any type. "Choose the correct answer:" and "Total Points: 20" belong to a title. */
const OF_A_QUESTION = /^\W*(?:ANSWERS?:|POINTS:\s*\d)|^[A-D]\.?\)|\[correct\]/i;

/**
 * Reads a page whose questions each open with a line that begins with `keyword`. `read` gets the question's
 * text and the lines below it, trimmed and without the empty ones.
 */
export function readBlocks(
  text: string,
  keyword: string,
  read: (question: string, lines: Line[], report: Report) => Question[],
): Reading {
  const blocks: Line[][] = [[]];
  const { report, sorted } = collectProblems();
  // Page scripts hand in whatever a field held.
  String(text ?? '')
    .split('\n')
    .forEach((raw, index) => {
      if (begins(raw, keyword)) blocks.push([]);
      const line = { number: index + 1, text: raw.trim(), question: blocks.length - 1 };
      if (line.text) blocks[blocks.length - 1].push(line);
    });

  const questions: Question[] = [];
  const filled = blocks.filter(block => block.length);
  for (const block of filled) {
    const [first, ...lines] = block;
    const hasKeyword = begins(first.text, keyword);
    // A test has its title and instructions above the first question.
    if (!hasKeyword && filled.length > 1 && !block.some(line => OF_A_QUESTION.test(line.text))) continue;
    const question = hasKeyword ? first.text.slice(keyword.length).trim() : '';
    if (!question) {
      report(`Begin each question with "${keyword}" and write it on the same line.`, first);
      continue;
    }
    // In a text that nobody has tidied, an indented keyword ends the question, but opens none.
    const next = lines.findIndex(line => begins(line.text, keyword));
    const own = next < 0 ? lines : lines.slice(0, next);
    questions.push(...read(question, own, (expected, line = first, kind) => report(expected, line, kind)));
  }
  return { questions, problems: sorted() };
}

/** The accepted questions. What a teacher should look at goes to the console. */
export function questionsOf({ questions, problems }: Reading): Question[] {
  for (const { line, expected } of problems) console.warn(`⚠️ Question text, line ${line}: ${expected}`);
  return questions;
}

/** A key as students will type it. */
export const singleBlanks = (answer: string): string => answer.replace(/\s+/g, ' ');

/** Text of a record, fit to stand on one line of the format. */
export const oneLine = (text: unknown): string =>
  String(text ?? '')
    .replace(/\s*\n\s*/g, ' ')
    .trim();

/** Writes each question as lines of its own, with an empty line between two. */
export const joinQuestions = <Item extends Question>(
  questions: Item[],
  lines: (question: Item) => string[],
): string => questions.map(question => lines(question).join('\n')).join('\n\n');
