import { html } from 'lit-html';
import type { Reply } from '../core/api/client';
import { resultSaved } from '../core/device/storage-keys';
import { forgetUnsent, keepUnsent } from '../core/outbox/outbox';
import { UNSENT_RESULT, type UnsentResult, unsentResultId } from '../core/outbox/unsent-result';
import { page } from '../core/page';
import { handedInResult } from '../core/session/handed-in-result';
import { saveSession } from '../core/session/save-session';
import {
  currentSession,
  isAssessmentInProgress,
  type Session,
  stopSessionTimers,
} from '../core/session/session';
import { wipe } from '../core/session/wipe';
import { storage } from '../core/store';
import type { ViolationReport } from '../domain/attempts/violation-report';
import { type Lesson, questionItems } from '../domain/lessons/lesson';
import { isAttemptOf } from '../domain/results/result-row';
import type { Result } from '../domain/results/result-types';
import { showBanner } from '../ui/messages';
import { hideLoading, showLoading } from '../ui/waiting/busy';
import { gradeToResult, takeAnswersOnScreen } from './attempt-result';
import { saveResultToCloud, sendSoon, storedResult, whileSaving } from './cloud-save';
import { recordOf } from './completed-row';
import { triggerDashboardUpdate } from './dashboard-message';
import { endedAttempt } from './reconcile-result';
import { leaveAssessment } from './results-page';
import { showSaveState } from './save-notice';

/** A form's submit event, a key press, or what the timer and the monitor pass in its place. */
interface Submission {
  preventDefault?(): void;
  target?: unknown;
}

interface Reason {
  autoSubmit?: string;
  autoSubmitReason?: string;
}

const reasonOf = (event?: Submission): Reason =>
  (event?.target as { dataset?: Reason } | undefined)?.dataset ?? {};

const idOf = ({ result, lesson }: UnsentResult) => unsentResultId(result.studentLrn, lesson.id);

const PATIENCE_MS = 5000;

const submitting = html`
  <span class="loading-title">Submitting your answers...</span>
  <span class="loading-subtitle">Please wait while we save and grade your assessment.</span>
  <span class="loading-warning">Do not close or refresh this page.</span>
`;

/** Ends a submission that led to no result; the questions stay, and Submit works again. */
function giveUp(session: Session, message?: string): void {
  hideLoading();
  session.isSubmitting = false;
  if (message) showBanner(message, 'error', 5000);
}

/** Stops all that runs for the attempt. The lease goes first, or our own result looks like another device's. */
function stopAttempt(): ViolationReport | undefined {
  if (page.deviceSync?.isActive) page.deviceSync.stop();
  showLoading(submitting);
  stopSessionTimers('timerInterval', 'autoSaveInterval', 'cloudAutoSaveInterval');
  const report = page.antiCheat?.getViolationReport();
  if (page.antiCheat?.isActive) page.antiCheat.deactivate();
  return report;
}

function grade(session: Session, lesson: Lesson, report: ViolationReport | undefined): Result | undefined {
  if (!questionItems(lesson).length) {
    giveUp(session, '❌ Error: No questions found. Cannot grade assessment.');
    return undefined;
  }
  try {
    return gradeToResult(lesson, report);
  } catch (error) {
    console.error('❌ The answers could not be graded', error);
    giveUp(session, '❌ Error grading assessment. Please try again.');
    return undefined;
  }
}

function forgetAttempt({ result, lesson }: UnsentResult): void {
  wipe(resultSaved({ lrn: result.studentLrn, lessonId: lesson.id, lessonCode: lesson.code }));
}

/** From here on the attempt is handed in, whatever happens to the connection, the page or the browser. */
function handIn(session: Session, record: UnsentResult): void {
  // First: saving the ended session replaces the attempt's copy on the disk.
  const keep = () => keepUnsent(UNSENT_RESULT, idOf(record), record);
  if (!keep()) {
    // On a full device the result takes the place of the attempt that it was made of.
    forgetAttempt(record);
    keep();
  }
  session.showingResults = true;
  session.completedResult = record.result;
  saveSession();
}

/** Only what the platform shows has arrived. Then the kept result goes, and all that the device knows of it. */
async function confirm(record: UnsentResult, isLive: () => boolean): Promise<void> {
  if (!(await storedResult(record))) throw new Error('The platform took it but does not show it');
  record.result.cloudSaved = true;
  forgetUnsent(UNSENT_RESULT, idOf(record));
  if (isLive()) page.markDeviceFreshForNextLogin();
}

function noteFailure(result: Result, error: Error): void {
  console.warn('☁️ The result waits to be sent:', error.message);
  result.cloudSaved = false;
  result.cloudSaveError = error.message;
  result.cloudSaveAttempts = Number(result.cloudSaveAttempts ?? 0) + 1;
  sendSoon();
}

function keepHere(result: Result): void {
  const others = storage.results.filter(row => !isAttemptOf(row, result.studentLrn, result.lessonId));
  storage.results = [...others, result];
}

/**
 * Ends the attempt of this page: grades it, hands it in and shows the result. Only what belongs to the same
 * session is touched once the save has ended: the student may have logged out, and another one signed in.
 */
export async function submitQuiz(event?: Submission): Promise<void> {
  event?.preventDefault?.();
  const session = currentSession;
  const isLive = () => session === currentSession;
  if (session.isSubmitting || session.showingResults) return;
  session.isSubmitting = true;
  const report = stopAttempt();
  const { student, lesson } = session;
  if (!student || !lesson) {
    giveUp(session);
    return;
  }
  const isDemo = page.isDemoSession();
  const earlier = isDemo ? undefined : handedInResult();
  if (earlier) {
    page.showResults(earlier);
    return;
  }
  session.currentAnswers ??= {};
  takeAnswersOnScreen(session.currentAnswers);
  const result = grade(session, lesson, report);
  if (!result) return;
  if (isDemo) {
    hideLoading();
    leaveAssessment();
    await saveResultToCloud(result, lesson);
    return;
  }

  const { autoSubmit: kind = 'manual', autoSubmitReason: reason = '' } = reasonOf(event);
  const showsFirst = kind === 'timer' || kind === 'violation';
  const record = { ...recordOf(result, lesson), attempt: endedAttempt(lesson) };
  await whileSaving(idOf(record), async () => {
    handIn(session, record);
    let isShown = false;
    const show = () => {
      if (isLive() && !isShown) page.showResults(result);
      isShown = true;
    };
    // The result is safe by now, so nobody waits for a line that has stopped half-way.
    const showing = setTimeout(show, PATIENCE_MS);
    if (showsFirst) show();
    let reply: Reply;
    try {
      reply = await saveResultToCloud(result, lesson, record);
    } catch (error) {
      noteFailure(result, error as Error);
      if (isLive()) keepHere(result);
      show();
      return;
    } finally {
      clearTimeout(showing);
    }
    if (isLive()) {
      forgetAttempt(record);
      saveSession();
    }
    // Without a reply, an earlier result of this attempt is on the screen: the one that the teacher has.
    if (reply) show();
    await triggerDashboardUpdate(result, kind, reason);
    await confirm(record, isLive).catch(error => noteFailure(result, error));
  });
  showSaveState();
}

const automatic = (autoSubmit: string, autoSubmitReason: string): Submission => ({
  target: { dataset: { autoSubmit, autoSubmitReason } },
});

export async function autoSubmitQuiz(): Promise<void> {
  stopSessionTimers('timerInterval');
  if (!isAssessmentInProgress() || currentSession.isSubmitting) return;
  showBanner('⏰ Time is up! Your assessment is being submitted automatically.', 'error', 4000);
  await submitQuiz(automatic('timer', 'Time expired (00:00)'));
}

/** For the support staff's console: ends the attempt whatever it is doing. */
export async function autoSubmitAssessment(): Promise<void> {
  if (!currentSession.student || !currentSession.lesson) return;
  await submitQuiz(automatic('forced', 'System auto-submit'));
}
