/*
 * Listens on two channels for word that a teacher has reset an attempt, and sends the student back
 * to the login page. A message passes through handleMessage, which checks its type and the
 * student, and then handleTeacherResetAssessment, which refuses while an attempt is being taken.
 * The session is wiped before the login page is shown.
 */
import { DASHBOARD_CHANNEL, type DashboardMessage, DEVICE_CHANNEL, listen } from '../../core/device/channel';
import { page } from '../../core/page';
import { currentSession } from '../../core/session/session';
import { wipe } from '../../core/session/wipe';
import { areQuestionsOnDisplay } from '../screen';

declare module '../../core/page' {
  interface PageOperations {
    _teacherResetBroadcastAttached?: boolean;
  }
}

/** An attempt that is being taken goes on: the next heartbeat makes its row anew. */
const isInsideAssessment = () =>
  currentSession.assessmentStarted ||
  document.body.classList.contains('in-assessment') ||
  areQuestionsOnDisplay();

/**
 * Both sides are compared as text, so the number 123 matches " 123 ". A missing value would become
 * the word "undefined" or "null", which is why the caller rules out empty ones first.
 */
const normalized = (value: unknown) => String(value).trim().toLowerCase();

function handleMessage({ type, studentLrn }: DashboardMessage): void {
  const { student, showingResults } = currentSession;
  if (type !== 'assessment_reset_by_teacher' || !studentLrn || !student || showingResults) return;
  if (normalized(studentLrn) === normalized(student.lrn)) handleTeacherResetAssessment();
}

export function handleTeacherResetAssessment(): void {
  if (isInsideAssessment()) return;
  // The alert blocks the page until it is dismissed, so the wipe comes first and doesn't wait for
  // the student.
  wipe('teacherReset');
  alert('Your teacher has reset your assessment attempt. You can now log in to take the assessment again.');
  (document.getElementById('student-login-form') as HTMLFormElement | null)?.reset();
  page.showPage('student-login-page');
}

/** Hears the dashboards of this browser. */
export function setupTeacherResetWatchdog(): void {
  // The flag makes a second call harmless; without it the handler would be attached again to both
  // channels.
  if (page._teacherResetBroadcastAttached) return;
  page._teacherResetBroadcastAttached = true;
  for (const channel of [DASHBOARD_CHANNEL, DEVICE_CHANNEL]) listen(channel, handleMessage);
}
