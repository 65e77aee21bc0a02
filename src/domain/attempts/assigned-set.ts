import { hashStringSeed } from '../basics/seeded-random';
import { fromJson, isMap } from '../basics/wire';
import type { Lesson } from '../lessons/lesson';
import { isAttemptOf } from '../results/result-row';
import type { Result } from '../results/result-types';
import { SET_COUNT } from './question-sets';

const isSetName = (value: unknown): value is string => typeof value === 'string' && value.startsWith('SET ');

/**
 * The set of a student: the one an earlier attempt was stored with, else one drawn from username and code.
 * `readProgress` finds the record that older releases kept of a student's progress in a lesson.
 */
export function getStudentAssignedSet(
  student: { lrn?: unknown; username?: unknown; id?: unknown } | null | undefined,
  lesson: Partial<Lesson> | null | undefined,
  results: readonly Result[] = [],
  readProgress: (studentKey: string, lessonKey: string) => string | null = () => null,
): string {
  if (!student || !lesson) return 'SET 1';
  const studentKey = String(student.lrn || student.username || student.id || '').trim();
  const { classroom_code, code, id } = lesson;
  const lessonKey = String(classroom_code || code || id || '').trim();

  const storedRow = results.find(row => isAttemptOf(row, studentKey, id ?? ''));
  if (isSetName(storedRow?.assignedSet)) return storedRow.assignedSet;

  const progress = fromJson(readProgress(studentKey, lessonKey));
  const progressSet = isMap(progress) && (progress.assignedSet || progress.assigned_set);
  if (isSetName(progressSet)) return progressSet;

  const hash = hashStringSeed(`${studentKey}_${lessonKey}`.toUpperCase());
  return `SET ${(Math.abs(hash) % SET_COUNT) + 1}`;
}
