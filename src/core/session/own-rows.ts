import type { Row } from '../../domain/basics/wire';
import { readAttemptRows } from '../api/attempt-rows';
import { currentSession, sessionLife } from './session';

/** The platform's rows of the session's student and lesson; null when they can't be read. */
export function readOwnRows(): Promise<Row[] | null> {
  const { student, lesson } = currentSession;
  const teacherId = student!.teacherId ?? (lesson!.teacherId as number | undefined);
  const reading = readAttemptRows({ lrn: student!.lrn, lessonId: lesson!.id, teacherId });
  return sessionLife.during(
    reading.catch((error: Error) => {
      console.warn('⚠️ The results could not be read', error.message);
      return null;
    }),
  );
}
