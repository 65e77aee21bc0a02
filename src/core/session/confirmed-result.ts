import { isAttemptOf } from '../../domain/results/result-row';
import type { Result } from '../../domain/results/result-types';
import { storage } from '../store';
import { currentSession } from './session';

/** The student's result of the open lesson. Only one that the platform has confirmed ends the lesson for them. */
export function confirmedResult(): Result | undefined {
  const { student, lesson } = currentSession;
  if (!student || !lesson) return;
  return storage.results.find(
    row => row.status === 'completed' && row.cloudSaved === true && isAttemptOf(row, student.lrn, lesson.id),
  );
}
