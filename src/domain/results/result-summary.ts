import { alignRow } from '../attempts/asked-questions';
import { studentPages } from '../attempts/question-sets';
import { fromJson, isMap, type Row } from '../basics/wire';
import type { Lesson } from '../lessons/lesson';
import { calculateScoreFromAnswers, gradeAndNormalizeAnswers, percentage, toTwoDecimals } from './grading';
import { assignedSetOf, lessonIdOf } from './result-row';
import type { GradedList } from './result-types';

/** The lesson of a result; by its title only when no lesson has its id. */
export function lessonOf(result: Row, lessons: readonly Lesson[]): Lesson | undefined {
  const id = lessonIdOf(result);
  const title = result.lessonTitle || result.lesson_title;
  return (
    lessons.find(lesson => String(lesson.id) === id) ??
    (title ? lessons.find(lesson => lesson.title === title) : undefined)
  );
}

/** Answers of an attempt count the questions of its set, so they are graded against the pages of that set. */
export function gradedAnswersOf(result: Row, lesson?: Lesson | null): GradedList {
  const stored = fromJson(result.answers);
  if (!lesson || !isMap(stored)) return gradeAndNormalizeAnswers(stored);
  const assigned_set = assignedSetOf(result);
  const locked_answers = result.locked_answers || result.lockedAnswers;
  const { answers } = alignRow({ answers: stored, assigned_set, locked_answers }, lesson);
  const questionPages = studentPages(lesson, assigned_set);
  return gradeAndNormalizeAnswers(answers, { questions: lesson.questions, questionPages });
}

/** What lists, cards and workbooks say about a result. */
export function summarizeResult(result: Row, lesson?: Lesson | null) {
  const answers = gradedAnswersOf(result, lesson);
  const score = calculateScoreFromAnswers(answers, result);
  const count = toTwoDecimals(score.correct);
  const total: number =
    score.total || result.total || result.total_questions || lesson?.questions?.length || 0;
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
