import { isAttemptOf, isRunning } from '../../domain/results/result-row';
import type { Result } from '../../domain/results/result-types';
import { unsentResultOf } from '../outbox/unsent-result';
import { storage } from '../store';
import { currentSession } from './session';

/**
 * The student's result of the open lesson: confirmed by the platform, or waiting on this device to be sent.
 * Either ends the lesson for them, whatever an older tab or an older copy of the session says.
 */
export function handedInResult(): Result | undefined {
  const { student, lesson } = currentSession;
  if (!student || !lesson) return;
  const confirmedResult = storage.results.find(
    row => !isRunning(row) && row.cloudSaved === true && isAttemptOf(row, student.lrn, lesson.id),
  );
  return confirmedResult ?? unsentResultOf(student.lrn, lesson.id)?.record.result;
}
