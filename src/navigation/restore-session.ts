/*
 * Puts a kept session copy back into memory and opens the screen that belongs to it.
 * `restoreSession` lets `roleIn` pick the owner, then hands the copy to the teacher's or the
 * student's branch. A false answer tells `startUp` to open a start screen instead, while
 * `restoreTeacher` also serves alone when the dashboard is not wanted.
 */
import { removeKey } from '../core/device/browser-storage';
import { KEYS } from '../core/device/storage-keys';
import { page } from '../core/page';
import { restoreClockOffset } from '../core/platform-time';
import { restoreFromSnapshot } from '../core/session/attempt-on-device';
import { type SessionSnapshot, saveSession } from '../core/session/save-session';
import { currentSession, isAssessmentInProgress, LESSON_ENDED, type Session } from '../core/session/session';
import { wholeLesson } from '../core/session/stored-lesson';
import { storage } from '../core/store';
import { isAccessExpired } from './expired-lesson';
import { keptSession, roleIn } from './kept-session';

/** Puts the kept teacher in place without opening the dashboard. */
export function restoreTeacher({ currentTeacher }: SessionSnapshot): boolean {
  const id: unknown = currentTeacher?.id;
  // The copy comes from storage, so its type proves nothing: an id that is missing, empty, 0 or
  // neither number nor string is refused, and this tab's copy goes with it.
  if (!id || (typeof id !== 'number' && typeof id !== 'string')) {
    removeKey('sessionStorage', KEYS.session);
    return false;
  }
  storage.currentTeacher = currentTeacher;
  return true;
}

function restoreStudent({ currentSession: kept, leastTime }: SessionSnapshot): boolean {
  const lesson = wholeLesson(kept.lesson!, kept.assignedSet);
  restoreClockOffset(kept.clockOffset, leastTime);
  // Credits use `??` so that 0 left stays 0 and is not refilled from the lesson. The snapshot's
  // fields are spread last and win over those above.
  Object.assign(currentSession, {
    student: kept.student,
    lesson,
    assignedSet: kept.assignedSet || 'SET 1',
    lifelineCredits: kept.lifelineCredits ?? lesson.lifelineCredits,
    assessmentStarted: kept.assessmentStarted || false,
    isBroughtBack: kept.assessmentStarted,
    totalQuizPages: kept.totalQuizPages || 1,
    showingResults: kept.showingResults || false,
    completedResult: kept.completedResult || null,
    ...restoreFromSnapshot(kept),
  } satisfies Partial<Session>);

  if (isAccessExpired()) {
    page.clearStudentSession(true);
    page.showStudentLoginError(LESSON_ENDED);
    return false;
  }
  const { showingResults, completedResult } = currentSession;
  // A result belongs to one lesson: if it carries code A and the lesson is B, both fields are
  // reset, so A's score is not shown under B.
  if (showingResults && completedResult && completedResult.lessonCode !== lesson.code) {
    currentSession.showingResults = false;
    currentSession.completedResult = null;
  }
  // While this flag is 'true', `keptSession` gives a student back only a running attempt, so
  // leaving it would lose this session at the next reload.
  removeKey('localStorage', KEYS.loggedOut);
  saveSession();
  // The lesson page goes on to the results, the running attempt or its submission by itself.
  page.loadLessonPage();
  if (isAssessmentInProgress() && !page.isDemoSession()) page.offerNotYou();
  return true;
}

/** Brings a teacher back to the dashboard's `section` and a student back to the lesson. Answers whether it did. */
export function restoreSession(section?: string, copy = keptSession()): boolean {
  // Whatever throws on the way counts as not restored, so a damaged copy leads to a start screen
  // and does not stop the start-up.
  try {
    const owner = roleIn(copy);
    if (!copy || !owner) return false;
    if (owner === 'student') return restoreStudent(copy);
    if (!restoreTeacher(copy)) return false;
    void page.showTeacherDashboard(section);
    return true;
  } catch (error) {
    console.error('❌ The kept session could not be restored', error);
    return false;
  }
}
