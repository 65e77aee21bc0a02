/*
 * Reports a completed attempt whose status could not be confirmed. The report is built once, kept
 * in this tab's session storage, then posted to the browser's other pages, and shown as a card if
 * a teacher is signed in here.
 */
import warning from 'icon:triangle-exclamation';
import { html, render } from 'lit-html';
import { writeKey } from '../../core/device/browser-storage';
import { post } from '../../core/device/channel';
import { syncBugKey } from '../../core/device/storage-keys';
import type { LessonOfResult } from '../../core/outbox/unsent-result';
import { storage } from '../../core/store';
import { percentage } from '../../domain/results/grading';
import type { Result } from '../../domain/results/result-types';
import { fadeOutAfter } from '../../ui/messages';

/** A completion that could not be confirmed, for whoever looks into it. */
function syncBugReport(result: Result, lesson: LessonOfResult, error?: Error) {
  // The score becomes text, such as "2/3 (67%)". The statuses under details are fixed wording too,
  // not read from any row.
  const { score, total } = result;
  return {
    type: 'sync_failure',
    severity: 'critical',
    timestamp: new Date().toISOString(),
    studentName: result.studentName,
    studentLrn: result.studentLrn,
    lessonTitle: lesson.title,
    lessonCode: lesson.code,
    lessonId: lesson.id,
    score: `${score}/${total} (${percentage(score, total)}%)`,
    issue: 'Student completed assessment but status did not sync properly',
    details: {
      studentSees: 'Completed assessment page with score',
      teacherSees: 'Student STILL showing in "In Progress" tab',
      expectedStatus: 'completed',
      actualStatus: 'in_progress (not updated)',
      errorMessage: error?.message || 'Unknown error',
      teacherId: lesson.teacherId,
    },
    recommendation: 'Please manually verify student result in database or refresh dashboard',
    autoFixAttempted: true,
  };
}

export type SyncBugReport = ReturnType<typeof syncBugReport>;

export function showTeacherSyncBugNotification(report: SyncBugReport): void {
  const card = document.createElement('div');
  card.className = 'card stack sync-bug';
  card.setAttribute('role', 'alert');
  // lit-html inserts the names and the title as text, so markup in them is displayed and not run.
  render(
    html`
      <h2>${warning} 🐛 Sync Bug Detected</h2>
      <p>
        <strong>${report.studentName}</strong> completed "${report.lessonTitle}" but status did not sync properly.
      </p>
      <p>Score: ${report.score}</p>
      <p>Please check "Results" tab or refresh dashboard.</p>
      <button class="btn" type="button" @click=${() => card.remove()}>Dismiss</button>
    `,
    card,
  );
  document.body.append(card);
  // Dismiss removes the card at once and doesn't stop this timer, which then ends on a card that
  // has already left the page.
  fadeOutAfter(15_000, card);
}

export async function reportSyncBugToTeacher(
  result: Result,
  lesson: LessonOfResult,
  error?: Error,
): Promise<void> {
  const report = syncBugReport(result, lesson, error);
  // A report that could not be stored is neither posted nor shown. The key depends on the student
  // alone, so a later report replaces the one before, even for another lesson.
  if (!writeKey('sessionStorage', syncBugKey(result.studentLrn), JSON.stringify(report))) return;
  post({ type: 'sync_bug_report', bugReport: report });
  if (storage.currentTeacher) showTeacherSyncBugNotification(report);
}
