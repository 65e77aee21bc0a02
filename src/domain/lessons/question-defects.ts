import { isKnownType } from '../attempts/question-sets';
import type { Row } from '../basics/wire';
import type { Question } from '../question-format/question';
import { gradeQuestion } from '../results/grading-rules';

type ListField = {
  [Field in keyof Question]-?: NonNullable<Question[Field]> extends unknown[] ? Field : never;
}[keyof Question];

const LISTS: Record<ListField, true> = {
  options: true,
  acceptableAnswers: true,
  rightItems: true,
  allLeftItems: true,
  leftItems: true,
  correctAnswers: true,
  additionalAnswers: true,
  allValidAnswers: true,
};

const isGiven = (value: unknown) => value !== undefined && value !== null;
const isFilled = (value: unknown) =>
  isGiven(value) && Object.keys(typeof value === 'object' ? value! : String(value).trim()).length > 0;

const KEYS = [
  'correctAnswer',
  'answer',
  'acceptableAnswers',
  'answers',
  'pairs',
  'correctAnswers',
  'allValidAnswers',
];

/** Files made elsewhere name the right option by its position, its letter or its words, as grading takes them. */
function hasRightOption(question: Row): boolean {
  const options: unknown[] = question.options ?? ['True', 'False'];
  return options.some((_, position) => gradeQuestion(question as Question, position).isCorrect);
}

/** Whether the question has what its type is graded by. */
function isGradable(question: Row): boolean {
  if (question.type === 'essay') return true;
  if (['multiple-choice', 'true-false'].includes(question.type)) return hasRightOption(question);
  return KEYS.some(name => isFilled(question[name]));
}

/** Why a question from a file can't be asked or graded, if it can't. */
export function questionDefect(question: Row, pageType: unknown): string | undefined {
  const type = question.type || pageType || 'multiple-choice';
  if (!isKnownType(type)) return `has the unknown type "${type}"`;
  const damaged = Object.keys(LISTS).find(name => isGiven(question[name]) && !Array.isArray(question[name]));
  if (damaged) return `has "${damaged}" that is not a list`;
  if (isGiven(question.question) && typeof question.question !== 'string') return 'has no text';
  if (type === 'multiple-choice' && !(question.options?.length >= 2)) return 'has fewer than two options';
  if (!isGradable({ ...question, type, options: question.options ?? undefined }))
    return 'has no right answer';
}
