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

/**
 * How far a handed-in result has come:
 * - `kept` on this device, which sends it;
 * - `stored` by the platform, where progress that was late may still open the attempt again;
 * - `confirmed`: the platform shows it, and this device forgets it;
 * - `deleted` by the teacher after it was stored: it isn't sent again.
 */
export type Stage = 'kept' | 'stored' | 'confirmed' | 'deleted';

/** A finished attempt that the platform has not confirmed yet, with all that sending it needs. */
export interface UnsentResult {
  stage: Stage;
  result: Result;
  lesson: LessonOfResult;
  deviceSwitchCount: number;
  /** what it was graded from: the platform may hold later answers, and it is then graded again */
  attempt?: Pick<AttemptOnDevice, 'progress' | 'startedAt' | 'rowAnswers'> & { lesson: Lesson };
}

export const UNSENT_RESULT = 'result';

export const unsentResultId = (lrn: string, lessonId: number | string): string =>
  `${lrn.trim().toLowerCase()}_${lessonId}`;

/** A student's result of this lesson that still waits on this device: the attempt is over all the same. */
export function unsentResultOf(lrn: string, lessonId: number | string): Unsent<UnsentResult> | undefined {
  const id = unsentResultId(lrn, lessonId);
  return unsentOf<UnsentResult>(UNSENT_RESULT).find(unsent => unsent.id === id);
}
