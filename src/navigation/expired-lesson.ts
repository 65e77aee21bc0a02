import { page } from '../core/page';
import { handedInResult } from '../core/session/handed-in-result';
import { mayHaveChanged, renewLesson } from '../core/session/renew-lesson';
import { currentSession, isClosedToStudent } from '../core/session/session';
import { hideLoading, showLoading } from '../ui/waiting/busy';

/** An ended lesson stays open to the attempt under way and to whoever has completed it. */
export function isAccessExpired(): boolean {
  const { lesson, completedResult } = currentSession;
  return isClosedToStudent(lesson) && !completedResult && !handedInResult();
}

/** Ends the student's session and says why on the sign-in page; Back doesn't lead into the lesson again. */
function turnAway(message: string): void {
  page.clearStudentSession(true);
  history.replaceState({ page: 'student-login-page' }, '', location.pathname);
  page.showPage('student-login-page');
  if (message) page.showStudentLoginError(message);
}

/** The lesson that this page knows may be hours old, and the teacher may have extended it since. */
async function renewOrTurnAway(message: string, goOn?: () => void): Promise<void> {
  if (isRenewing) return;
  isRenewing = true;
  const session = currentSession;
  showLoading('Checking the lesson...');
  await renewLesson(session).finally(() => {
    isRenewing = false;
  });
  hideLoading();
  if (isAccessExpired()) turnAway(message);
  else {
    page.loadLessonPage();
    if (!session.showingResults) goOn?.();
  }
}

let isRenewing = false;

/** Closes an ended lesson to its student, once it is known to have ended. If it was extended, `goOn` does what was asked. */
export function refuseStudent(message: string, goOn?: () => void): void {
  if (mayHaveChanged(currentSession)) void renewOrTurnAway(message, goOn);
  else turnAway(message);
}
