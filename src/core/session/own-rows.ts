import type { Result } from '../../domain/results/result-types';
import { readAttemptRows } from '../api/attempt-rows';
import { currentSession, sessionLife } from './session';

/** What the platform has of the session's student and lesson; null when it can't be read. */
export function readOwnRows(): Promise<Result[] | null> {
  const { student, lesson } = currentSession;
  const teacherId = student!.teacherId ?? lesson!.teacherId;
  const reading = readAttemptRows({ lrn: student!.lrn, lesson: lesson!, teacherId });
  return sessionLife.during(
    reading.catch((error: Error) => {
      console.warn('⚠️ The results could not be read', error.message);
      return null;
    }),
  );
}
