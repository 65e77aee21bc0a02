import { currentSession } from '../../core/session/session';
import { storage } from '../../core/store';
import { isAttemptOf, isRunning } from '../../domain/results/result-row';
import type { Result } from '../../domain/results/result-types';

function isOfAttempt(row: Result): boolean {
  const { student, lesson } = currentSession;
  return isRunning(row) && Boolean(lesson && isAttemptOf(row, student?.lrn ?? '', lesson.id));
}

/** Notes which row holds the running attempt. Its id ties every write to it, also the submission's. */
export function keepOwnRow(id: Result['id'], fields: Partial<Result> = {}): Result {
  const { student, lesson } = currentSession;
  const existingRow = storage.results.find(row => row.id === id);
  const row = existingRow ?? ({ id, lessonId: lesson!.id, studentLrn: student!.lrn } as Result);
  Object.assign(row, { status: 'in_progress' }, fields);
  storage.results = [row, ...storage.results.filter(other => other !== row && !isOfAttempt(other))];
  lesson!._resultId = id;
  return row;
}

/** The page's copy of the attempt's row. The id travels with the lesson, so that a reload keeps it. */
export function ownRow(): Result | undefined {
  const id = currentSession.lesson?._resultId;
  return storage.results.find(isOfAttempt) ?? (id ? keepOwnRow(id) : undefined);
}

/** The platform has removed it: the next write creates a row anew. */
export function forgetOwnRow(): void {
  storage.results = storage.results.filter(row => !isOfAttempt(row));
  if (currentSession.lesson) currentSession.lesson._resultId = null;
}
