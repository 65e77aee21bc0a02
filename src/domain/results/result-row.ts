import { parseStartTimeMs } from '../basics/dates';
import { fromJson, isMap, type Row } from '../basics/wire';
import type { AnswerMap } from './result-types';

/** The username that a row belongs to, under whichever name it is kept. */
export function studentOf(row: Row): string {
  const { student_username, studentUsername, student_lrn, studentLrn, username, lrn } = row;
  const name = student_username || studentUsername || student_lrn || studentLrn || username || lrn;
  return String(name || '').trim();
}

export const lessonIdOf = (row: Row): string => String((row.lessonId || row.lesson_id) ?? '');

export const assignedSetOf = (row: Row): string => row.assigned_set || row.assignedSet || 'SET 1';

/** Rows from before attempts under way were kept have no status. */
export const isCompleted = ({ status }: Row): boolean => !status || status === 'completed';

/** When a row was handed in; without a readable time, just now. */
export const submittedAt = (row: Row): number =>
  parseStartTimeMs(row.submitted_at || row.submittedAt || row.date);

/**
 * Whether a result was handed in before an attempt began. Its student has been allowed to take the lesson again,
 * and an import has brought the old result back meanwhile.
 */
export function isEarlierResult(result: Row, attempt: Row): boolean {
  const start = attempt.start_time || attempt.startTime;
  return Boolean(start && start !== 'null') && submittedAt(result) < parseStartTimeMs(start);
}

export const lifelinesOf = (row: Row): unknown => row.lifeline_credits ?? row.lifelineCredits;

/** Whether a row is this student's attempt at this lesson. Usernames count in any letter case. */
export function isAttemptOf(row: Row, lrn: string, lessonId: number | string): boolean {
  return studentOf(row).toLowerCase() === lrn.trim().toLowerCase() && lessonIdOf(row) === String(lessonId);
}

/** The answers of an attempt under way, to go on with. */
export function answerMapOf(row: Row): AnswerMap {
  if (isMap(row.rawAnswers)) return { ...row.rawAnswers };
  const answers = fromJson(row.answers);
  if (isMap(answers)) return { ...answers };
  if (!Array.isArray(answers)) return {};
  const given = answers.map((answer, index) => [`question-${index}`, answer?.selected]);
  return Object.fromEntries(given.filter(([, selected]) => selected && selected !== 'No answer'));
}

/** Among the locks of a row, this name holds which questions its answers belong to (`domain/attempts/asked-questions.ts`). */
export const ASKED = 'asked';

/** The locks of an attempt; null when they can't be read, so that nothing is locked on a guess. */
export function lockMapOf(row: Row): Record<string, boolean> | null {
  const stored = row.locked_answers || row.lockedAnswers;
  const locks = fromJson(stored);
  if (stored && locks === undefined) return null;
  if (!isMap(locks)) return {};
  const { [ASKED]: _, ...positions } = locks;
  return positions as Record<string, boolean>;
}
