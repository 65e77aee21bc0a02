import { readJson, readKey } from '../core/device/browser-storage';
import { KEYS } from '../core/device/storage-keys';
import { page } from '../core/page';
import type { SessionSnapshot } from '../core/session/save-session';
import { storage } from '../core/store';

const isLocked = () => Boolean(page.AppSettings?.isFeatureLocked('ai-assistant'));

/** Asks the stored session, since the generator pages hold none in memory. */
function isStudentSession(): boolean {
  const session =
    readJson<SessionSnapshot>('sessionStorage', KEYS.session) ??
    readJson<SessionSnapshot>('localStorage', KEYS.session);
  return Boolean(session?.currentSession?.student && !session.currentTeacher);
}

/** Whether a teacher is at work here. A teacher's session left on a shared device must not help a student. */
export function isOnDashboard(): boolean {
  const screen = document.querySelector('.page.active')?.id ?? '';
  if (isLocked() || screen.startsWith('student-')) return false;
  if (screen === 'teacher-dashboard-page') return true;
  if (isStudentSession()) return false;
  if (storage.currentTeacher?.id) return true;
  if (readKey('localStorage', KEYS.teacherSession) && !readKey('localStorage', KEYS.loggedOut)) return true;
  return /lesson-exemplar|sivra-lesson-plan|ppt-generator/i.test(location.pathname);
}
