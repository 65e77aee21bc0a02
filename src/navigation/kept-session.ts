import { readJson, readKey, type StoreName } from '../core/device/browser-storage';
import { KEYS, progressKey } from '../core/device/storage-keys';
import type { SessionSnapshot } from '../core/session/save-session';
import { STUDENT, signedOutAt } from '../core/session/signed-out';
import { isMap } from '../domain/basics/wire';
import type { Teacher } from '../domain/people/teacher';

/** A copy that can't be read counts as none, so that a sound one takes its place. */
function copyIn(store: StoreName, key: string): SessionSnapshot | null {
  const copy = readJson<SessionSnapshot>(store, key);
  return isMap(copy) && copy.currentSession !== undefined ? copy : null;
}

const savedAt = (copy: SessionSnapshot | null) => Number(copy?.timestamp) || 0;

function copyOfDevice(): SessionSnapshot | null {
  const session = copyIn('localStorage', KEYS.session);
  const backup = copyIn('localStorage', KEYS.backup);
  const newest = savedAt(backup) > savedAt(session) ? backup : (session ?? backup);
  if (newest) return newest;
  const teacher = readJson<Teacher>('localStorage', KEYS.teacherSession);
  return teacher?.id ? { currentTeacher: teacher, currentSession: {} } : null;
}

export const hasRunningAttempt = ({ currentSession: session }: SessionSnapshot) =>
  session?.assessmentStarted === true && session.student && session.lesson && !session.showingResults;

/** A phone drops a tab that is out of sight and loads it again later; another tab may have gone on meanwhile. */
function preferLaterProgress(own: SessionSnapshot): SessionSnapshot {
  const { student, lesson, showingResults } = own.currentSession ?? {};
  if (!student || !lesson || showingResults) return own;
  const progress = copyIn('localStorage', progressKey(student.lrn, lesson.code));
  return progress && (!hasRunningAttempt(own) || savedAt(progress) > savedAt(own)) ? progress : own;
}

/**
 * The session to go on with: this tab's own copy, else the newest of the device. After a logout only a
 * running attempt comes back.
 */
export function keptSession(): SessionSnapshot | null {
  const ofTab = copyIn('sessionStorage', KEYS.session);
  // A teacher's own tab outlasts a student's logout in another one, as when she tries her lesson.
  if (ofTab?.currentTeacher) {
    return savedAt(ofTab) >= signedOutAt(ofTab.currentTeacher.email) ? ofTab : null;
  }
  const copy = ofTab ? preferLaterProgress(ofTab) : copyOfDevice();
  if (!copy) return null;
  if (hasRunningAttempt(copy)) return copy;
  const isOut = readKey('localStorage', KEYS.loggedOut) === 'true';
  return isOut || (ofTab && savedAt(ofTab) < signedOutAt(STUDENT)) ? null : copy;
}

/** Whose session it is. A copy that names a teacher is the teacher's, whatever else it holds. */
export function roleIn(copy: SessionSnapshot | null): 'student' | 'teacher' | null {
  if (copy?.currentTeacher) return 'teacher';
  return copy?.currentSession?.student && copy.currentSession.lesson ? 'student' : null;
}
