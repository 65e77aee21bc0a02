import { html } from 'lit-html';
import { delay } from '../../core/delay';
import { page, wrap } from '../../core/page';
import { confirmedTime, toPlatformTime } from '../../core/platform-time';
import { saveSession } from '../../core/session/save-session';
import { currentSession, isAssessmentInProgress, sessionLife, timeLeft } from '../../core/session/session';
import { withTimeout } from '../../core/with-timeout';
import { secondsLeft } from '../../domain/attempts/attempt-clock';
import { SAME_START_MS } from '../../domain/attempts/reconcile';
import { findById } from '../../ui/elements';
import { hideLoading, showLoading } from '../../ui/waiting/busy';
import { startQuizTimerWithTime } from './countdown';
import { deviceSync } from './device-sync';
import { readLongerTime } from './longer-time';

const ANSWER_MS = 5000;
const ASK_AGAIN_MS = 2000;

const notAnswering = html`
  <span class="loading-title">Waiting for Ovrana Online...</span>
  <div class="loading-subtitle">Your time seems to be over. Your answers are safe on this device.</div>
  <div class="loading-subtitle">They are handed in once the platform has confirmed the time.</div>
`;

/**
 * Whether the platform has told how the attempt stands and how long it may take. Two readings in a row leave it to
 * another device.
 */
async function isSettled(): Promise<boolean> {
  // Once the questions are on the screen, what has been answered there decides whether a reset ends the attempt.
  const isFirst = !deviceSync.hasRead && !deviceSync.isActive;
  try {
    // Settling would take the attempt from the device where the student is.
    const mayBeElsewhere = !isFirst || deviceSync.isIdle || deviceSync.isUntouched;
    const verdict = mayBeElsewhere && (await withTimeout(ANSWER_MS, deviceSync.checkForUpdates()));
    if (verdict === 'elsewhere' || verdict === 'unread') return false;
    if (isFirst) await page.settleAttempt();
    await readLongerTime();
  } catch (error) {
    console.warn('☁️ The attempt could not be looked up:', (error as Error).message);
    return false;
  }
  return deviceSync.hasJustRead;
}

/**
 * Whether the platform's time, as this page has counted it since the last reply, leaves more than a minute. Then the
 * device's clock was set while the line was away, or the device slept: only the platform can tell which.
 */
function isClockDoubtful(): boolean {
  const { lesson, quizStartTime } = currentSession;
  const now = confirmedTime();
  return (
    now > 0 &&
    secondsLeft(lesson?.quizTimer, toPlatformTime(Number(quizStartTime)), now) * 1000 > SAME_START_MS
  );
}

/**
 * A request that failed says nothing about the time, so it is made again for as long as it takes. Only a phone that
 * knows itself offline has nobody to ask.
 */
async function recheckAttempt(): Promise<void> {
  const form = findById('quiz-form');
  showLoading('Checking your attempt...');
  // The overlay stops no keyboard, and what is typed now comes after the deadline.
  form?.toggleAttribute('inert', true);
  saveSession();
  const isOpen = () => isAssessmentInProgress() && (navigator.onLine || isClockDoubtful());
  try {
    while (isOpen() && !(await sessionLife.during(isSettled())) && isOpen()) {
      showLoading(notAnswering);
      await sessionLife.during(delay(ASK_AGAIN_MS));
    }
  } finally {
    form?.toggleAttribute('inert', false);
  }
  // Not so for whoever had to leave: they read why.
  hideLoading();
}

let rechecking: Promise<void> | null = null;

/**
 * The teacher may have given more time in the last minute. Where it ran out while the page was closed or the device
 * slept, the attempt may also have gone on elsewhere since, been handed in or been taken back, and perhaps it is only
 * the device's clock that has changed. So the platform is asked before it is handed in from here.
 */
export function recheckBeforeLateSubmit(): void {
  wrap('autoSubmitQuiz', async next => {
    if (!isAssessmentInProgress() || page.isDemoSession()) return next();
    const focused = document.activeElement as HTMLElement | null;
    rechecking ??= recheckAttempt().finally(() => {
      rechecking = null;
    });
    await rechecking;
    if (isAssessmentInProgress() && !timeLeft()) return next();
    if (deviceSync.isActive) {
      startQuizTimerWithTime(timeLeft());
      focused?.focus({ preventScroll: true });
    } else page.loadLessonPage();
  });
}
