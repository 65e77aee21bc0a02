import { removeKey, writeKey } from '../../core/device/browser-storage';
import { KEYS, resultSaved } from '../../core/device/storage-keys';
import { page } from '../../core/page';
import { emptySession, replaceSession } from '../../core/session/session';
import { wipe } from '../../core/session/wipe';
import { storage } from '../../core/store';
import type { Student } from '../../domain/people/student';
import { DEMO_LESSON, DEMO_STUDENT } from './demo-lesson';

/** A signed-in teacher's lists hold the teacher's own class only. */
export function initializeDemoLesson(): void {
  if (storage.currentTeacher) return;
  if (!storage.lessons.some(lesson => lesson.id === DEMO_LESSON.id)) storage.lessons.push(DEMO_LESSON);
  if (!storage.students.some(student => student.lrn === DEMO_STUDENT.lrn)) {
    storage.students.push(DEMO_STUDENT as unknown as Student);
  }
}

export function loginAsDemo(): void {
  initializeDemoLesson();
  removeKey('localStorage', KEYS.loggedOut);
  const codeInLink = new URLSearchParams(location.search).get('code');
  replaceSession({
    ...emptySession(),
    student: DEMO_STUDENT,
    // With the link's own code, a reload doesn't take the link for another lesson's.
    lesson: { ...DEMO_LESSON, code: codeInLink ?? DEMO_LESSON.code },
    isDemo: true,
    startTime: Date.now(),
    noSaveResults: true,
  });
  writeKey('sessionStorage', KEYS.demo, 'true');
  writeKey('sessionStorage', KEYS.demoStudent, JSON.stringify(DEMO_STUDENT));
  page.loadLessonPage();
}

/** Leaves nothing of the demo behind, and the sign-in ready for a real student. */
export function logoutFromDemo(): void {
  wipe('clearSession', { keepSignedIn: true });
  wipe(resultSaved({ lrn: DEMO_STUDENT.lrn, lessonId: DEMO_LESSON.id, lessonCode: DEMO_LESSON.code }));
  wipe({ tab: { names: [KEYS.demo, KEYS.demoStudent] } });
  const address = new URL(location.href);
  address.searchParams.set('page', 'student-portal');
  address.hash = '';
  history.replaceState(null, '', address);
  location.reload();
}
