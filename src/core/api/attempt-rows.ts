import { isAttemptOf } from '../../domain/results/result-row';
import { withTimeout } from '../with-timeout';
import { apiClient, type Reply } from './client';

const LIMIT_MS = 15_000;

export interface AttemptOf {
  lrn: string;
  lessonId: number | string;
  teacherId?: number | string | null;
}

/**
 * The platform's rows of one student for one lesson, newest first. Fails when they can't be read, which is
 * not the same as there being none.
 */
export async function readAttemptRows({ lrn, lessonId, teacherId }: AttemptOf): Promise<Reply[]> {
  const query = new URLSearchParams({ student_lrn: lrn, lesson_id: String(lessonId) });
  if (teacherId) query.set('teacher_id', String(teacherId));
  const reply = await withTimeout(LIMIT_MS, apiClient.request(`results?${query}`));
  if (!Array.isArray(reply?.results)) throw new Error('The platform answered without results');
  return reply.results.filter((row: Reply) => isAttemptOf(row, lrn, lessonId));
}
