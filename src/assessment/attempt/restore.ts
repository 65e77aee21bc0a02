import { page } from '../../core/page';
import { handedInResult } from '../../core/session/handed-in-result';
import { currentSession, isClosedToStudent, SUBMISSIONS_CLOSED, timeLeft } from '../../core/session/session';
import { parseStartTimeMs } from '../../domain/basics/dates';
import { loadSavedPage } from '../questions/question-screen';
import { showQuestionScreen } from '../screen';
import { startAttemptServices } from './attempt-services';
import { startQuizTimerWithTime } from './countdown';
import { deviceSync } from './device-sync';
import { saveAssessmentProgress } from './heartbeat';

/** Whoever has just opened the page is still there, also on a line that takes its time. */
const OPENING_MS = 60_000;

/**
 * Puts the session's running attempt back on the lesson page. Several callers may ask for it in a row: timers
 * are replaced, and nothing runs twice.
 */
export function restoreAssessment(): void {
  const session = currentSession;
  const { lesson } = session;
  const result = session.completedResult ?? handedInResult();
  if (result) {
    page.showResults(result);
    return;
  }
  if (!lesson || isClosedToStudent(lesson)) {
    page.refuseStudent(lesson ? SUBMISSIONS_CLOSED : '');
    return;
  }
  showQuestionScreen();
  loadSavedPage(lesson);

  // The clock has run on since the attempt's first start.
  session.quizStartTime = parseStartTimeMs(session.quizStartTime);
  const left = timeLeft();
  if (!left) {
    // Whoever restores the attempt has more to do before it is handed in.
    setTimeout(() => page.autoSubmitQuiz(), 100);
    return;
  }
  startQuizTimerWithTime(left);
  const isOpening = !deviceSync.isActive;
  startAttemptServices();
  if (isOpening) deviceSync.noteStudent(OPENING_MS);
  void saveAssessmentProgress();
}
