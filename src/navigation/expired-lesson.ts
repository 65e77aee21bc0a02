import { page } from '../core/page';
import { handedInResult } from '../core/session/handed-in-result';
import { currentSession, isClosedToStudent } from '../core/session/session';

/** An ended lesson stays open to the attempt under way and to whoever has completed it. */
export function isAccessExpired(): boolean {
  const { lesson, completedResult } = currentSession;
  return isClosedToStudent(lesson) && !completedResult && !handedInResult();
}

/** Ends the student's session and says why on the sign-in page; Back doesn't lead into the lesson again. */
export function refuseStudent(message: string): void {
  page.clearStudentSession(true);
  history.replaceState({ page: 'student-login-page' }, '', location.pathname);
  page.showPage('student-login-page');
  if (message) page.showStudentLoginError(message);
}
