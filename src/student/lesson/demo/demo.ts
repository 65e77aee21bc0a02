/*
 * Runs the demo lesson without an account. loginAsDemo puts a fresh session built from
 * DEMO_STUDENT and DEMO_LESSON in place, marks the tab as a demo and opens the lesson page.
 * saveDemoResults answers where a real save would, and logoutFromDemo stops the session, wipes its
 * traces and reloads.
 */
import cap from 'icon:graduation-cap';
import { html, render } from 'lit-html';
import { removeKey, writeKey } from '../../../core/device/browser-storage';
import { KEYS, progressKey, resultSaved } from '../../../core/device/storage-keys';
import { retryImport } from '../../../core/retry-import';
import { emptySession, replaceSession } from '../../../core/session/session';
import { stopSession } from '../../../core/session/stop-session';
import { wipe } from '../../../core/session/wipe';
import { storage } from '../../../core/store';
import type { Student } from '../../../domain/people/student';
import { loadLessonPage } from '../lesson-page';
import { DEMO_LESSON, DEMO_STUDENT } from './demo-lesson';

/** A signed-in teacher's lists hold the teacher's own class only. */
export function initializeDemoLesson(): void {
  // Lesson and student are looked up by id and lrn before they are added, so a second call adds
  // nothing.
  if (storage.currentTeacher) return;
  if (!storage.lessons.some(lesson => lesson.id === DEMO_LESSON.id)) storage.lessons.push(DEMO_LESSON);
  if (!storage.students.some(student => student.lrn === DEMO_STUDENT.lrn)) {
    storage.students.push(DEMO_STUDENT as unknown as Student);
  }
}

export function addDemoAccessButton(): void {
  const form = document.querySelector('.login-form');
  if (!form || document.getElementById('demo-access-btn')) return;
  const offer = document.createElement('div');
  offer.id = 'demo-access-container';
  offer.className = 'stack';
  render(
    html`<p>🎓 Want to see how the student portal works?</p>
      <button id="demo-access-btn" class="btn btn-wide" type="button" data-action="loginAsDemo">
        ${cap} Try Demo Lesson (DEMO101)
      </button>
      <p class="hint">📝 No account needed • 🔒 No data saved • 🎯 Full access to demo lesson</p>`,
    offer,
  );
  form.append(offer);
}

export function loginAsDemo(): void {
  // Start would go on with the last visitor's attempt.
  removeKey(localStorage, progressKey(DEMO_STUDENT.lrn, DEMO_LESSON.code));
  // The empty session is spread first so that the fields after it win. The lesson is a shallow
  // copy: assigning one of its fields leaves DEMO_LESSON as it was, but nested arrays and objects
  // are shared with it.
  replaceSession({
    ...emptySession(),
    student: DEMO_STUDENT,
    lesson: { ...DEMO_LESSON },
    isDemo: true,
    startTime: Date.now(),
    noSaveResults: true,
  });
  // Both keys live in session storage, which belongs to this tab; logoutFromDemo removes them by
  // the same names.
  writeKey(sessionStorage, KEYS.demo, 'true');
  writeKey(sessionStorage, KEYS.demoStudent, JSON.stringify(DEMO_STUDENT));
  // Has to follow replaceSession: the lesson page reads the current session and shows the landing
  // page when student or lesson is missing.
  loadLessonPage();
  // The connection may be gone by the time of the result.
  retryImport(() => import('../../demo-results'), { silent: true }).catch(() => {});
}

/** Leaves nothing of the demo behind, and the sign-in ready for a real student. */
export function logoutFromDemo(): void {
  stopSession();
  wipe('clearSession', { keepSignedIn: true });
  wipe(resultSaved({ lrn: DEMO_STUDENT.lrn, lessonId: DEMO_LESSON.id, lessonCode: DEMO_LESSON.code }));
  wipe({ tab: { names: [KEYS.demo, KEYS.demoStudent] } });
  // Replaces the whole query without adding a history entry. The reload comes last, so the page
  // starts anew from this address and the wiped storage.
  history.replaceState(null, '', `${location.pathname}?page=student-portal`);
  location.reload();
}

/** Stands in for saving: a demo's result is shown and forgotten. */
export function saveDemoResults(results: unknown): { success: true; isDemoResult: true; message: string } {
  console.log('🎓 Demo result', results);
  return {
    success: true,
    isDemoResult: true,
    message: 'Demo Assessment Completed - Results not saved',
  };
}
