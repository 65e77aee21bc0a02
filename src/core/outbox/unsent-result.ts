import type { AttemptOnDevice } from '../../domain/attempts/reconcile';
import type { Lesson } from '../../domain/lessons/lesson';
import type { Result } from '../../domain/results/result-types';
import { type Unsent, unsentOf } from './outbox';

/** What a result says of its lesson. */
export interface LessonOfResult {
  id: number | string;
  title: string;
  code: string;
  quizTimer: number;
  teacherId?: unknown;
}

/** A finished attempt that the platform has not confirmed yet, with all that sending it needs. */
export interface UnsentResult {
  result: Result;
  lesson: LessonOfResult;
  deviceSwitched: boolean;
  deviceSwitchCount: number;
  /** The platform has taken it over a row that was there. Once there is none, the teacher has deleted the result. */
  isStored?: boolean;
  /** what it was graded from: the platform may hold later answers, and it is then graded again */
  attempt?: Pick<AttemptOnDevice, 'progress' | 'startedAt' | 'rowAnswers'> & { lesson: Lesson };
}

export const UNSENT_RESULT = 'result';

export const unsentResultId = (lrn: string, lessonId: number | string): string =>
  `${lrn.trim().toLowerCase()}_${lessonId}`;

/** A student's result of this lesson that still waits on this device: the attempt is over all the same. */
export function unsentResultOf(lrn: string, lessonId: number | string): Unsent<UnsentResult> | undefined {
  const id = unsentResultId(lrn, lessonId);
  return unsentOf<UnsentResult>(UNSENT_RESULT).find(kept => kept.id === id);
}
