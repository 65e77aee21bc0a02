import { page } from '../core/page';
import { currentSession, isClosedToStudent } from '../core/session';
import { storage } from '../core/store';

/** An ended lesson stays open to the attempt under way and to whoever has completed it. */
export function isShutOut(): boolean {
  const { student, lesson, completedResult } = currentSession;
  if (!lesson || completedResult || !isClosedToStudent(lesson)) return false;
  return !storage.results.some(
    result =>
      result.studentLrn === student?.lrn &&
      result.lessonId === lesson.id &&
      result.status === 'completed' &&
      result.cloudSaved === true,
  );
}

/** Ends the student's session and says why on the sign-in page; Back doesn't lead into the lesson again. */
export function refuseStudent(message: string): void {
  page.clearStudentSession(true);
  history.replaceState({ page: 'student-login-page' }, '', location.pathname);
  page.showPage('student-login-page');
  page.showStudentLoginError(message);
}
