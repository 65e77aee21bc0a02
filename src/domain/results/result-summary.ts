import { type AnswersOfAttempt, alignAnswers } from '../attempts/asked-questions';
import { studentPages } from '../attempts/question-sets';
import { isMap } from '../basics/wire';
import type { Lesson } from '../lessons/lesson';
import { calculateScoreFromAnswers, gradeAndNormalizeAnswers, percentage, toTwoDecimals } from './grading';
import { assignedSetOf, lessonIdOf } from './result-row';
import type { GradedList, Result } from './result-types';

/** The lesson of a result; by its title only when no lesson has its id. */
export function lessonOf(result: Result, lessons: readonly Lesson[]): Lesson | undefined {
  const [id, title] = [lessonIdOf(result), result.lessonTitle];
  return (
    lessons.find(lesson => String(lesson.id) === id) ??
    (title ? lessons.find(lesson => lesson.title === title) : undefined)
  );
}

/** Answers of an attempt count the questions of its set, so they are graded against the pages of that set. */
export function gradedAnswersOf(attempt: AnswersOfAttempt, lesson?: Lesson | null): GradedList {
  if (!lesson || !isMap(attempt.answers)) return gradeAndNormalizeAnswers(attempt.answers);
  const { answers } = alignAnswers(attempt, lesson);
  const questionPages = studentPages(lesson, assignedSetOf(attempt));
  return gradeAndNormalizeAnswers(answers, { questions: lesson.questions, questionPages });
}

/** What lists, cards and workbooks say about a result. */
export function summarizeResult(result: Result, lesson?: Lesson | null) {
  const answers = gradedAnswersOf(result, lesson);
  const score = calculateScoreFromAnswers(answers, result);
  const count = toTwoDecimals(score.correct);
  const total = score.total || result.total || lesson?.questions?.length || 0;
  return {
    answers,
    /** correct items to two decimals: an essay counts as the part of its points that it was given */
    count,
    total,
    percent: percentage(count, total),
    essayPending: score.essayPending,
    set: assignedSetOf(result),
  };
}

export type ResultSummary = ReturnType<typeof summarizeResult>;
