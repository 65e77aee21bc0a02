import { parseStartTimeMs } from '../basics/dates';
import { fromJson, isMap, type Row } from '../basics/wire';
import type { AnswerMap, Result } from './result-types';

/** The username under whichever name it is kept. */
export function studentIn(row: Row): string {
  const { student_username, studentUsername, student_lrn, studentLrn, username, lrn } = row;
  const name = student_username || studentUsername || student_lrn || studentLrn || username || lrn;
  return String(name || '').trim();
}

/** To compare with the id of a lesson: the platform may hand it back as a text. */
export const lessonIdOf = ({ lessonId }: Pick<Result, 'lessonId'>): string => String(lessonId ?? '');

/** Results from before there were sets name none. */
export const assignedSetOf = ({ assignedSet }: Pick<Result, 'assignedSet'>): string => assignedSet || 'SET 1';

/** Whether the student can go on with an attempt. Nothing replaces one that has ended. */
const GOES_ON: Record<Result['status'], boolean> = { in_progress: true, completed: false };

/** A word that is not known here counts as a result, so that no heartbeat replaces it. */
export const readStatus = ({ status }: Row): Result['status'] =>
  Object.hasOwn(GOES_ON, status) ? status : 'completed';

export const isRunning = ({ status }: Pick<Result, 'status'>): boolean => GOES_ON[status];

/** Whether it has a result that counts. */
export const isCompleted = ({ status }: Pick<Result, 'status'>): boolean => status === 'completed';

/** How many violations have cost the student a warning. */
export const violationCount = ({ violationReport }: Pick<Result, 'violationReport'>): number =>
  violationReport?.totalViolations ?? 0;

/** When a result was handed in; without a readable time, just now. */
export const submittedAt = ({ date }: Pick<Result, 'date'>): number => parseStartTimeMs(date);

/**
 * Whether a result was handed in before an attempt began. Its student has been allowed to take the lesson again,
 * and an import has brought the old result back meanwhile.
 */
export const isEarlierResult = (result: Result, { startTime }: Result): boolean =>
  Boolean(startTime) && submittedAt(result) < parseStartTimeMs(startTime);

/** Whether it is this student's attempt at this lesson. Usernames count in any letter case. */
export function isAttemptOf(
  attempt: Pick<Result, 'studentLrn' | 'lessonId'>,
  lrn: string,
  lessonId: number | string,
): boolean {
  return (
    attempt.studentLrn.toLowerCase() === lrn.trim().toLowerCase() && lessonIdOf(attempt) === String(lessonId)
  );
}

/** What stored results say where nothing was answered. Another wording would make answers of the old ones. */
export const NO_ANSWER = 'No answer';

/** The answers of an attempt, to go on with. */
export function answerMapOf({ answers }: Pick<Result, 'answers'>): AnswerMap {
  if (isMap(answers)) return { ...answers };
  const given = answers.map((answer, index) => [`question-${index}`, answer?.selected]);
  return Object.fromEntries(given.filter(([, selected]) => selected && selected !== NO_ANSWER));
}

/** Among the locks of a row, this name holds which questions its answers belong to (`domain/attempts/asked-questions.ts`). */
export const ASKED = 'asked';

/** The locks of an attempt; null when they can't be read, so that nothing is locked on a guess. */
export function lockMapOf({ lockedAnswers }: Pick<Result, 'lockedAnswers'>): Record<string, boolean> | null {
  const locks = fromJson(lockedAnswers);
  if (lockedAnswers && locks === undefined) return null;
  if (!isMap(locks)) return {};
  const { [ASKED]: _, ...positions } = locks;
  return positions as Record<string, boolean>;
}
