import { post } from '../../core/device/channel';
import { page } from '../../core/page';
import { currentSession } from '../../core/session/session';
import { storage } from '../../core/store';
import type { Result } from '../../domain/results/result-types';

/** Tells the dashboards of this browser of a completed attempt. */
export function announceResult(result: Result, more: object): void {
  const { studentName, studentLrn, lessonTitle, lessonCode, lessonId, score, total } = result;
  const student = { studentName, studentLrn };
  const lesson = { lessonTitle, lessonCode, lessonId };
  // Whoever listens finds the count of right answers under either name.
  const counts = { score, correct: score, total };
  const timestamp = new Date().toISOString();
  post({ type: 'assessment_completed', ...student, ...lesson, ...counts, timestamp, ...more });
}

/** Tells open dashboards how an attempt ended. It lives here, so that no student's phone fetches the dashboard. */
export async function triggerDashboardUpdate(
  result: Result,
  submissionType: string,
  submissionReason: string,
): Promise<void> {
  announceResult(result, { submissionType, submissionReason });
  if (!storage.currentTeacher || currentSession.student) return;
  try {
    await page.loadAllData(true);
    page.refreshTeacherDashboard();
  } catch (error) {
    console.warn('⚠️ The dashboard could not be refreshed', error);
  }
}
