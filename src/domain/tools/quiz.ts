import { type Row, rowsIn } from '../basics/wire';
import { withoutLatex } from '../formulas';
import { tagRemover } from '../html-tags';
import { jsonIn } from '../json-reply';
import { withoutMarkdown, withoutTableMarks } from '../markdown';
import { lettered } from '../readable-text';

/** Models also answer with numbers, truth values, lists and maps of pairs where a text was asked for. */
function asText(value: unknown): string {
  if (value === null || value === undefined) return '';
  if (typeof value !== 'object') return withoutTableMarks(withoutMarkdown(String(value)));
  if (Array.isArray(value)) return value.map(asText).join(', ');
  return Object.entries(value)
    .map(([key, entry]) => `${key}: ${asText(entry)}`)
    .join(', ');
}

/** Choices also come as a map from their letters, as one text, or without the letters that the answer names. */
function readOptions(options: unknown, answer: string): string[] {
  if (Array.isArray(options)) {
    const texts = options.map(asText);
    return /^[A-H]$/.test(answer) ? (lettered(texts) as string[]) : texts;
  }
  if (typeof options === 'string') return options.split('\n').filter(Boolean);
  return Object.entries(options ?? {}).map(([letter, option]) => `${letter}. ${asText(option)}`);
}

function readItem(item: Row, index: number) {
  const { number, type, question, options, answer, explanation, points } = item;
  return {
    number: asText(number) || String(index + 1),
    type: asText(type),
    question: asText(question),
    options: readOptions(options, asText(answer)),
    answer: asText(answer),
    explanation: asText(explanation),
    points: Number(points) > 0 ? Number(points) : 1,
  };
}

export type QuizItem = ReturnType<typeof readItem>;

function parseReply(json: string, prompt: string) {
  const withoutTags = tagRemover(prompt, json);
  try {
    return JSON.parse(json, (_, value) =>
      typeof value === 'string' ? withoutTags(withoutLatex(value)) : value,
    );
  } catch {
    // Fifty items can outrun the model's limit, and the parser's words tell a teacher nothing.
    throw new Error('The reply was cut off or is no quiz. Please try again, or ask for fewer items.');
  }
}

/** Reads the model's text. Throws when it is no quiz, or one without questions. */
export function parseQuiz(text: string, prompt = '') {
  const quiz = parseReply(jsonIn(text), prompt);
  const questions = rowsIn(Array.isArray(quiz) ? quiz : quiz?.questions).map(readItem);
  if (!questions.some(({ question, options }) => question || options.length))
    throw new Error('The reply holds no questions. Please try again.');
  return { title: asText(quiz.title), questions };
}

export type GeneratedQuiz = ReturnType<typeof parseQuiz>;

/** The model's own `totalPoints` is often not the sum of its items, so it is never used. */
export function totalPoints({ questions }: GeneratedQuiz): number {
  return Number(questions.reduce((sum, { points }) => sum + points, 0).toFixed(2));
}

export const quizTitle = ({ title }: GeneratedQuiz): string => title || 'Generated Quiz';

export function quizText(quiz: GeneratedQuiz, subtitle: string): string {
  const items = quiz.questions.map(
    ({ number, type, question, options }) =>
      `${number}. ${type && `(${type}) `}${question}\n${options.map(option => `   ${option}\n`).join('')}\n`,
  );
  const answers = quiz.questions.map(({ number, answer }) => `${number}. ${answer}\n`);
  return [
    `${quizTitle(quiz)}\n${subtitle}\n\n`,
    ...items,
    '\n--- ANSWER KEY ---\n',
    ...answers,
    `\nTotal Points: ${totalPoints(quiz)}`,
  ].join('');
}
