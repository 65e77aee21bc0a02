import type { PageType, Question } from './question';
import { oneLine } from './reading';

/** A question from the quiz generator. Without `type`, no page holds such a question as it was copied. */
export interface CopiedQuestion extends Omit<Question, 'type'> {
  type?: PageType;
  /** as the quiz names it */
  kind: string;
}

const ANSWER_KEY = /^\s*--- ANSWER KEY ---\s*$/m;
const OPTION = /^(?: {3}|\t|\s*(?=[A-H][.)]\s))\s*/i;

const withoutLetter = (text: string) => text.replace(/^\s*[A-H][.)]\s+/i, '').trim();

/** The position of the right option. Undefined where letter and text contradict each other: the teacher decides. */
function positionOf(answer: string, options: string[]): number | undefined {
  const letter = /^\s*([A-H])(?:[.)]|$)/i.exec(answer)?.[1].toUpperCase();
  const byLetter = letter ? letter.charCodeAt(0) - 65 : -1;
  const byText = options.indexOf(withoutLetter(answer));
  if (byLetter < 0 || byText < 0) return [byText, byLetter].find(position => position in options);
  return options[byLetter] === options[byText] ? byLetter : undefined;
}

function readQuestion(lines: string[], answer: string): CopiedQuestion {
  const [, kind, first] = /^\s*\d+\.\s*(?:\(([^)]*)\)\s+)?(.*)$/.exec(lines[0])!;
  const options = lines
    .slice(1)
    .filter(line => OPTION.test(line))
    .map(line => withoutLetter(line));
  const question = oneLine([first, ...lines.slice(1).filter(line => !OPTION.test(line))].join('\n'));
  const copied = { kind: kind || 'Other', question };
  const truth = /^(?:(true|tama)|false|mali)\b/i.exec(answer);
  if (/match/i.test(copied.kind)) return copied;
  if (/essay/i.test(copied.kind)) return { ...copied, type: 'essay' };
  if (truth && options.length < 3)
    return { ...copied, type: 'true-false', options: ['True', 'False'], correctAnswer: truth[1] ? 0 : 1 };
  if (options.length > 1)
    return { ...copied, type: 'multiple-choice', options, correctAnswer: positionOf(answer, options) };
  if (/blank/i.test(copied.kind))
    return { ...copied, type: 'fill-blanks', question: question.replace(/_{2,}/g, '_____'), answer };
  return /identif/i.test(copied.kind) ? { ...copied, type: 'identification', answer } : copied;
}

/** The questions of a text that the quiz generator has copied. Undefined for any other text. */
export function readCopiedQuiz(text: string): CopiedQuestion[] | undefined {
  const [quiz, key] = text.replace(/\r\n?/g, '\n').replaceAll('\u00a0', ' ').split(ANSWER_KEY);
  const answers = [...(key ?? '').matchAll(/^\s*(\d+)\.[ \t]*(.*)$/gm)];
  if (!answers.length) return undefined;
  const lines = quiz.split('\n').filter(line => line.trim());
  // The key tells which number comes next, so a numbered list within a question begins no question.
  const starts: number[] = [];
  for (const [, number] of answers) {
    const from = (starts.at(-1) ?? -1) + 1;
    const begins = (mark: string) =>
      lines.findIndex((line, at) => at >= from && line.trim().startsWith(mark));
    const start = [begins(`${number}. (`), begins(`${number}. `)].find(at => at >= 0);
    if (start === undefined) return undefined;
    starts.push(start);
  }
  return answers.map(([, , answer], index) =>
    readQuestion(lines.slice(starts[index], starts[index + 1]), answer.trim()),
  );
}
