import type { Lesson } from '../lessons/lesson';
import type { Question, QuestionPage } from '../question-format/question';
import type { AnswerMap } from '../results/result-types';

/** Which answers are set as final. Each is noted under "3" and "question-3"; either one counts. */
export type LockMap = Record<string, unknown>;

/** A question and its place among all questions of the student's own order. */
export interface QuestionRef {
  question: Question;
  pageNumber: number;
  /** position on its page */
  localIndex: number;
  /** position among all questions: the number in its answer key */
  globalIndex: number;
}

export const answerKey = (index: number | string): string => `question-${index}`;

/** Boxes of one question are joined by "|"; one filled box makes an answer. */
export function hasAnswer(value: unknown): boolean {
  return String(value ?? '')
    .split('|')
    .some(part => part.trim() !== '');
}

/** The answer without the blanks around it. One stays behind a full stop: by it the grader knows a phone's own. */
export const trimAnswer = (text: string): string => text.trim() + (/\.\s+$/.test(text) ? ' ' : '');

const trimmed = (answer: unknown) => String(answer ?? '').trim();

/**
 * Whether an answer is none of those that are known, or was changed since. The hand-in trims what is on the screen, and
 * notes the boxes of a question once more, one by one.
 */
export const hasNewAnswers = (answers: AnswerMap, knownAnswers: AnswerMap = {}): boolean =>
  Object.keys(answers).some(
    key => !key.includes('-pair-') && trimmed(answers[key]) !== trimmed(knownAnswers[key]),
  );

export function isQuestionAnswered(answers: AnswerMap | null | undefined, index: number): boolean {
  if (!answers) return false;
  const key = answerKey(index);
  return (
    hasAnswer(answers[key]) ||
    Object.keys(answers).some(other => other.startsWith(`${key}-`) && hasAnswer(answers[other]))
  );
}

export function isLocked(locks: LockMap | null | undefined, index: number): boolean {
  return Boolean(locks?.[index] || locks?.[answerKey(index)]);
}

export function lock(locks: LockMap | null | undefined, index: number | string): LockMap {
  return { ...locks, [index]: true, [answerKey(index)]: true };
}

export function unlock(locks: LockMap | null | undefined, index: number | string): LockMap {
  const { [String(index)]: _, [answerKey(index)]: __, ...others } = locks ?? {};
  return others;
}

/**
 * The first question, of `count`, whose answer is not set yet; `count` when all are set.
 * Questions open one after the other, so a question is open exactly when it is not beyond this one.
 */
export function firstUnsetIndex(locks: LockMap | null | undefined, count: number): number {
  let index = 0;
  while (index < count && isLocked(locks, index)) index++;
  return index;
}

export function lessonQuestions(lesson: Partial<Lesson> | null | undefined): QuestionRef[] {
  const { questionPages, questions } = lesson ?? {};
  const hasPages = questionPages?.some(page => page?.questions?.length);
  const pages: Partial<QuestionPage>[] = hasPages ? questionPages! : [{ questions }];
  const refs: QuestionRef[] = [];
  pages.forEach((page, position) => {
    const pageNumber = page?.pageNumber || position + 1;
    page?.questions?.forEach((question, localIndex) => {
      refs.push({ question, pageNumber, localIndex, globalIndex: refs.length });
    });
  });
  return refs;
}
