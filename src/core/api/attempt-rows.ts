import { type Row, rowsIn } from '../../domain/basics/wire';
import { readResult } from '../../domain/results/result';
import { isAttemptOf } from '../../domain/results/result-row';
import type { Result } from '../../domain/results/result-types';
import { withTimeout } from '../with-timeout';
import { apiClient } from './client';

const LIMIT_MS = 15_000;

export interface AttemptOf {
  lrn: string;
  lesson: { id: number | string; code: string };
  teacherId?: unknown;
}

/** Where there are none, some platforms write null, or nothing at all. A refusal doesn't say that there are none. */
function resultsIn(reply: Row | null): Row[] {
  const { results = [], success, error } = reply ?? { error: true };
  if (success === false || error || (results && !Array.isArray(results))) {
    throw new Error('The platform answered without results');
  }
  return rowsIn(results);
}

/**
 * One student's attempts at one lesson as the platform has them, newest first. Fails when they can't be read, which is
 * not the same as there being none. One without a status is under way.
 */
export async function readAttemptRows({ lrn, lesson, teacherId }: AttemptOf): Promise<Result[]> {
  const query = new URLSearchParams({ student_lrn: lrn, lesson_id: String(lesson.id) });
  if (teacherId) query.set('teacher_id', String(teacherId));
  return resultsIn(await withTimeout(LIMIT_MS, apiClient.request(`results?${query}`)))
    .map(row => readResult({ ...row, status: row.status || 'in_progress', classroom_code: lesson.code }))
    .filter(attempt => isAttemptOf(attempt, lrn, lesson.id));
}
