import { html } from 'lit-html';
import { sendUnsent } from '../../core/outbox/outbox';
import { page } from '../../core/page';
import { handedInResult } from '../../core/session/handed-in-result';
import { canAnswer, currentSession, type Session, stopSessionTimers } from '../../core/session/session';
import { stopAttempt } from '../../core/session/stop-session';
import { type Lesson, questionItems } from '../../domain/lessons/lesson';
import type { Result } from '../../domain/results/result-types';
import { showBanner } from '../../ui/messages';
import { hideLoading, showLoading } from '../../ui/waiting/busy';
import { leaveAssessment } from '../page/results-page';
import { gradeToResult, takeAnswersOnScreen } from './attempt-result';
import { triggerDashboardUpdate } from './dashboard-message';
import { saveResultToCloud } from './hand-in';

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

const PATIENCE_MS = 5000;
const RETRY_MS = 3000;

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

function grade(session: Session, lesson: Lesson): Result | undefined {
  if (!questionItems(lesson).length) {
    giveUp(session, '❌ Error: No questions found. Cannot grade assessment.');
    return undefined;
  }
  try {
    return gradeToResult(lesson);
  } catch (error) {
    console.error('❌ The answers could not be graded', error);
    giveUp(session, '❌ Error grading assessment. Please try again.');
    return undefined;
  }
}

/**
 * Ends the attempt of this page: grades it, hands it in and shows the result. Only what belongs to the same
 * session is touched once the save has ended: the student may have logged out, and another one signed in.
 */
export async function submitQuiz(event?: Submission): Promise<void> {
  event?.preventDefault?.();
  const session = currentSession;
  if (session.isSubmitting || session.showingResults) return;
  session.isSubmitting = true;
  stopAttempt();
  showLoading(submitting);
  const { student, lesson } = session;
  if (!student || !lesson) {
    giveUp(session);
    return;
  }
  const isDemo = page.isDemoSession();
  const earlierResult = isDemo ? undefined : handedInResult();
  if (earlierResult) {
    page.showResults(earlierResult);
    return;
  }
  session.currentAnswers ??= {};
  takeAnswersOnScreen(session.currentAnswers);
  const result = grade(session, lesson);
  if (!result) return;
  if (isDemo) {
    hideLoading();
    leaveAssessment();
    await saveResultToCloud(result, lesson);
    return;
  }

  const { autoSubmit: kind = 'manual', autoSubmitReason: reason = '' } = reasonOf(event);
  const saving = saveResultToCloud(result, lesson);
  let isShown = false;
  const show = () => {
    if (!isShown && session === currentSession) page.showResults(result);
    isShown = true;
  };
  if (kind === 'timer' || kind === 'violation') show();
  // The result is safe by now, so nobody waits for a line that has stopped half-way.
  const showTimer = setTimeout(show, PATIENCE_MS);
  const isSaved = await saving;
  clearTimeout(showTimer);
  show();
  if (isSaved) await triggerDashboardUpdate(result, kind, reason);
  else setTimeout(sendUnsent, RETRY_MS);
}

const automatic = (autoSubmit: string, autoSubmitReason: string): Submission => ({
  target: { dataset: { autoSubmit, autoSubmitReason } },
});

export async function autoSubmitQuiz(): Promise<void> {
  stopSessionTimers('timerInterval');
  if (!canAnswer()) return;
  showBanner('⏰ Time is up! Your assessment is being submitted automatically.', 'error', 4000);
  await submitQuiz(automatic('timer', 'Time expired (00:00)'));
}

/** For the support staff's console: ends the attempt whatever it is doing. */
export async function autoSubmitAssessment(): Promise<void> {
  if (!currentSession.student || !currentSession.lesson) return;
  await submitQuiz(automatic('forced', 'System auto-submit'));
}
