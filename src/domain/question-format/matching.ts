import { gradeQuestion } from '../grading-rules';
import { type MatchingChoice, PAGE_TYPE_NAMES, type Question } from '../question';
import { COPY_THIS, type PageFormat } from './page-format';
import { accepted, type Line, oneLine, problemList, type Reading } from './reading';

/** A part runs from the first place where its word stands to the next part's word. */
const PARTS = {
  instruction: /MATCH:\s*(.+?)(?=LEFT:|$)/is,
  left: /LEFT:\s*(.+?)(?=RIGHT:|$)/is,
  right: /RIGHT:\s*(.+?)(?=ANSWERS:|$)/is,
  answers: /ANSWERS:\s*(.+)$/is,
};

type Problems = ReturnType<typeof problemList>;

function linesOf(page: string, part: RegExp, { report }: Problems): Line[] {
  const found = part.exec(page);
  if (!found) return [];
  const lineNumberAt = (position: number) => page.slice(0, position).split('\n').length;

  const lineStart = page.lastIndexOf('\n', found.index) + 1;
  if (page.slice(lineStart, found.index).trim()) {
    const [text] = page.slice(lineStart).split('\n');
    const word = found[0].slice(0, found[0].indexOf(':') + 1);
    report(`"${word}" begins a part of the page. Use another word in this line.`, {
      number: lineNumberAt(lineStart),
      text: text.trim(),
    });
  }
  const first = lineNumberAt(found.index + found[0].length - found[1].length);
  const lines = found[1].trim().split('\n');
  return lines.map((text, index) => ({ number: first + index, text })).filter(line => line.text.trim());
}

/** The whole page is one group. */
function read(text: string): Reading {
  const page = String(text ?? '');
  const problems = problemList();
  const { report, sorted } = problems;
  const opening = page.split('\n').findIndex(line => line.trim());
  if (opening < 0) return { questions: [], problems: [] };
  const refuse = (expected: string): Reading => {
    report(expected, { number: opening + 1, text: page.split('\n')[opening].trim() });
    return { questions: [], problems: sorted() };
  };
  if (!/^\s*MATCH:/i.test(page)) return refuse('Begin the page with "MATCH:" and the instructions.');

  const left = linesOf(page, PARTS.left, problems).map((line, index) => {
    const text = line.text.trim();
    const [, number, rest] = /^Q?(\d+)\.\s*(.*)$/i.exec(text) ?? [];
    return { line, number: number ?? String(index + 1), text: rest || text };
  });

  const rightItems: MatchingChoice[] = [];
  for (const line of linesOf(page, PARTS.right, problems)) {
    const [, letter, choice] = /^([A-Z])\.\s*(.+)$/i.exec(line.text) ?? [];
    if (letter) rightItems.push({ letter: letter.toUpperCase(), text: choice.trim() });
    else report('Choices look like "A. Text", without blanks in front.', line);
  }

  const allAnswers: Record<string, string> = {};
  for (const line of linesOf(page, PARTS.answers, problems)) {
    const answer = line.text.trim();
    const [, number, letter] = /^(\d+)[-–—]([A-Z])$/i.exec(answer) ?? [];
    if (number) {
      allAnswers[number] = letter.toUpperCase();
      if (!left.some(item => item.number === number)) report(`No item below "LEFT:" has this number.`, line);
      if (!rightItems.some(item => item.letter === allAnswers[number])) {
        report('No choice below "RIGHT:" has this letter.', line);
      }
    } else if (/^Q?\d+\W*[A-Z](?![A-Z])/i.test(answer)) {
      report('Answers look like "1-B": a number, a dash and a letter, without blanks.', line);
    }
  }

  if (!left.length) return refuse('Write the numbered items below a line "LEFT:".');
  if (!rightItems.length) return refuse('Write the lettered choices below a line "RIGHT:".');
  if (!Object.keys(allAnswers).length) return refuse('Write the answers below a line "ANSWERS:", such as "1-B".');

  const question = PARTS.instruction.exec(page)?.[1].trim() ?? '';
  const allLeftItems = left.map(item => item.text);
  const questions: Question[] = [];
  left.forEach(({ line, number, text: leftItem }, pairIndex) => {
    const correctAnswer = allAnswers[number];
    if (!correctAnswer) {
      report(`This item has no answer. Add "${number}-" and its letter below "ANSWERS:".`, line);
      return;
    }
    questions.push({
      type: 'matching-item',
      question,
      leftItem,
      rightItems,
      correctAnswer,
      pairIndex,
      totalPairs: left.length,
      allLeftItems,
      allAnswers,
    });
  });
  return { questions, problems: sorted() };
}

export const parseMatchingQuestions = (text: string): Question[] => accepted(read(text));

interface Group {
  instruction: string;
  left: string[];
  right: MatchingChoice[];
  /** the letter of each item on the left; none for an item that is not asked */
  letters: (string | undefined)[];
  /** number → letter, where the numbers are known */
  answers: Record<string, string>;
}

/** Older records hold one question for the whole group, with letters or with the matching texts as its key. */
function groupedQuestion(question: Question): Group {
  const instruction = question.question || 'Match the following terms with their correct descriptions';
  const letters = gradeQuestion({ ...question, type: 'matching' }, '').correct.split(', ');
  if (question.leftItems?.length) {
    return { instruction, left: question.leftItems.map(String), right: question.rightItems ?? [], letters, answers: {} };
  }
  const pairs = (Array.isArray(question.pairs) ? question.pairs : []) as Record<string, unknown>[];
  const texts = pairs.map(({ answer, match, right }) => oneLine(answer ?? match ?? right));
  const choices = [...new Set(texts)].sort();
  const letterOf = (text: string) => String.fromCharCode(65 + choices.indexOf(text));
  return {
    instruction,
    left: pairs.map(pair => oneLine(pair.left)),
    right: choices.map(text => ({ letter: letterOf(text), text })),
    letters: texts.map(letterOf),
    answers: {},
  };
}
