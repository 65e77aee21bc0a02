/*
 * Posts the outcome of an attempt on the device channel, then reloads and redraws this page's own
 * dashboard if a teacher is signed in here.
 */
import { post } from '../core/device/channel';
import { page } from '../core/page';
import { currentSession } from '../core/session/session';
import { storage } from '../core/store';
import type { Result } from '../domain/results/result-types';

/** Tells open dashboards how an attempt ended. It lives here, so that no student's phone fetches the dashboard. */
export async function triggerDashboardUpdate(
  result: Result,
  submissionType: string,
  submissionReason: string,
): Promise<void> {
  const { studentName, studentLrn, lessonTitle, lessonCode, lessonId, score, correct, total } = result;
  post({
    type: 'assessment_completed',
    studentName,
    studentLrn,
    lessonTitle,
    lessonCode,
    lessonId,
    score,
    correct,
    total,
    submissionType,
    submissionReason,
    timestamp: new Date().toISOString(),
  });
  // The message has gone out by now. A signed-in student ends it here, even with `currentTeacher`
  // set.
  if (!storage.currentTeacher || currentSession.student) return;
  try {
    await page.loadAllData(true);
    page.refreshTeacherDashboard();
  } catch (error) {
    // A failed reload ends in a warning, so the caller's promise still resolves.
    console.warn('⚠️ The dashboard could not be refreshed', error);
  }
}
