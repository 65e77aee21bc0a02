import { page, wrap } from '../../core/page';
import { currentSession, isAssessmentInProgress } from '../../core/session/session';
import { withTimeout } from '../../core/with-timeout';
import { secondsLeft } from '../../domain/attempts/attempt-clock';
import { findById } from '../../ui/elements';
import { hideLoading, showLoading } from '../../ui/waiting/busy';
import { deviceSync } from './device-sync';

const RECHECK_MS = 5000;

const readAgain = () => withTimeout(RECHECK_MS, deviceSync.checkForUpdates());

async function recheckAttempt(): Promise<void> {
  const session = currentSession;
  const form = findById('quiz-form');
  showLoading('Checking your attempt...');
  // The overlay stops no keyboard, and what is typed now comes after the deadline.
  form?.toggleAttribute('inert', true);
  try {
    if (!deviceSync.hasRead) await page.settleAttempt();
    // The second reading makes sure, and leaves the attempt to the other device.
    else if ((await readAgain()) === 'elsewhere') await readAgain();
  } catch (error) {
    console.warn('☁️ The attempt is handed in as it stands here:', (error as Error).message);
  }
  form?.toggleAttribute('inert', false);
  // Whoever had to leave reads why.
  if (session !== currentSession) return;
  deviceSync.noteReading();
  hideLoading();
}

let rechecking: Promise<void> | null = null;

/**
 * Time may have run out while the page was closed or the device slept. The attempt may have gone on elsewhere
 * since, been handed in or been taken back by the teacher, and perhaps it is only the device's clock that has
 * changed. So the platform is asked before it is handed in from here.
 */
export function recheckBeforeLateSubmit(): void {
  wrap('autoSubmitQuiz', async next => {
    const session = currentSession;
    if (isAssessmentInProgress() && !deviceSync.hasJustRead && !page.isDemoSession()) {
      rechecking ??= recheckAttempt().finally(() => {
        rechecking = null;
      });
      await rechecking;
      if (session !== currentSession) return;
      const { lesson, quizStartTime } = session;
      if (!isAssessmentInProgress() || secondsLeft(lesson?.quizTimer, Number(quizStartTime))) {
        page.loadLessonPage();
        return;
      }
    }
    return next();
  });
}
