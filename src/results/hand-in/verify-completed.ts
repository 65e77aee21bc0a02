import { readAttemptRows } from '../../core/api/attempt-rows';
import { apiClient } from '../../core/api/client';
import { delay } from '../../core/delay';
import { type LessonOfResult, unsentResultOf } from '../../core/outbox/unsent-result';
import { page } from '../../core/page';
import { storage } from '../../core/store';
import { isRunning } from '../../domain/results/result-row';
import type { Result } from '../../domain/results/result-types';
import { announceResult } from './dashboard-message';
import { reportSyncBugToTeacher } from './sync-bug';

const CHECK_AFTER_MS = 3000;
const CHECKS = 4;

export const readRowsOf = ({ studentLrn: lrn }: Result, lesson: LessonOfResult): Promise<Result[]> =>
  readAttemptRows({ lrn, lesson, teacherId: lesson.teacherId });

/** A late heartbeat has set the row back to in_progress: every field that it wrote is restored. */
async function completeAgain(rowId: number | string, result: Result): Promise<void> {
  await apiClient.updateResult(rowId, {
    status: 'completed',
    score: result.score,
    total_questions: result.total,
    answers: JSON.stringify(result.answers),
    submitted_at: result.date,
    assessment_started: false,
  });
}

/** Checks up to four times that the platform holds the attempt as completed, and rewrites it if not. */
export async function verifySyncStatus(
  result: Result,
  lesson: LessonOfResult,
  attempt = 0,
): Promise<boolean> {
  await delay(CHECK_AFTER_MS);
  const isLast = attempt + 1 >= CHECKS;
  let reason: Error;
  try {
    const rows = await readRowsOf(result, lesson);
    if (rows.some(row => !isRunning(row))) return true;
    const [row] = rows;
    // Stored and gone: the teacher has deleted it.
    if (!row && isLast && unsentResultOf(result.studentLrn, lesson.id)?.record.stage === 'stored')
      return false;
    reason = new Error(
      row
        ? `Status sync failed after ${CHECKS} attempts: Student completed but still shows in-progress`
        : `Result not found in cloud database after ${CHECKS} attempts`,
    );
    if (row && !isLast) await completeAgain(row.id, result);
  } catch (error) {
    reason = error as Error;
  }
  if (isLast) await reportSyncBugToTeacher(result, lesson, reason);
  else await verifySyncStatus(result, lesson, attempt + 1);
  return false;
}

/** Tells the dashboards of this browser of a completed attempt and checks that it stays completed. */
export async function forceTeacherDashboardSync(result: Result, lesson: LessonOfResult): Promise<void> {
  try {
    announceResult(result, { teacherId: lesson.teacherId, forcedSync: true });
    if (storage.currentTeacher) {
      await page.loadAllData(true);
      page.updateDashboardStats();
      page.loadInProgressTable();
      page.loadResultsTable();
    }
    await verifySyncStatus(result, lesson);
  } catch (error) {
    await reportSyncBugToTeacher(result, lesson, error as Error);
  }
}
