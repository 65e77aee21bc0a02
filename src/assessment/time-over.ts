import { page, wrap } from '../core/page';
import { currentSession, isAssessmentInProgress } from '../core/session';
import { secondsLeft } from '../domain/attempt-clock';
import { hideLoading, showLoading } from '../ui/busy';
import { deviceSync } from './device-sync';

async function look(): Promise<void> {
  showLoading('Checking your attempt...');
  await page.settleAttempt();
  deviceSync.noteReading();
  hideLoading();
}

let looking: Promise<void> | null = null;

/**
 * Time may have run out while the page was closed. The attempt may have gone on elsewhere since, been handed in
 * or been taken back by the teacher, so the platform is asked before it is handed in from here.
 */
export function lookBeforeSubmittingLate(): void {
  wrap('autoSubmitQuiz', async next => {
    const session = currentSession;
    if (isAssessmentInProgress() && !deviceSync.hasRead && !page.isDemoSession()) {
      looking ??= look().finally(() => {
        looking = null;
      });
      await looking;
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
