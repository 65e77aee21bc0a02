import type { ViolationLogEntry } from '../../domain/attempts/violation-report';
import {
  keepProgressOf,
  readJson,
  readKey,
  removeKey,
  writeKey,
  writeKeyMakingRoom,
} from '../device/browser-storage';
import { backUpKey, endBackedUpAttempt } from '../device/indexed-backup';
import { nextSaveTime } from '../device/save-time';
import { KEYS, progressKey } from '../device/storage-keys';
import { page } from '../page';
import { leastTime, toPlatformTime } from '../platform-time';
import { storage } from '../store';
import { currentSession, isAssessmentInProgress, type Session } from './session';
import { lessonText } from './stored-lesson';

/** The stored form of a session; its field names are read by every release. */
export interface SessionSnapshot {
  currentSession: Partial<Session> & {
    violations?: number;
    violationLog?: ViolationLogEntry[];
    clockOffset?: number;
  };
  currentTeacher: typeof storage.currentTeacher;
  currentPage?: string;
  timestamp?: number;
  leastTime?: number;
}

/** Its submission is confirmed, and the device wiped: nothing may bring it back until a lesson opens in it again. */
let wipedSession: Session | undefined;

export function pauseSaving(paused: boolean): void {
  wipedSession = paused ? currentSession : undefined;
}

/** The snapshot without the times that close it. */
function snapshotBody(): string {
  const session = currentSession;
  const monitor = (page as { antiCheat?: { violations: number; violationLog: unknown[] } }).antiCheat;
  const rest = JSON.stringify({
    videoCompleted: session.videoCompleted,
    isRewatching: session.isRewatching,
    assessmentStarted: session.assessmentStarted,
    quizStartTime: session.quizStartTime,
    assignedSet: session.assignedSet || 'SET 1',
    lifelineCredits: session.lifelineCredits,
    lockedAnswers: session.lockedAnswers ?? {},
    currentAnswers: session.currentAnswers,
    // Saved after each heartbeat too, or what it has sent would look like a change that the row has not seen.
    rowAnswers: session.rowAnswers,
    currentQuizPage: session.currentQuizPage,
    totalQuizPages: session.totalQuizPages,
    showingResults: session.showingResults || false,
    completedResult: session.completedResult || null,
    // Tells after a reload whether a row of another device is newer than this copy.
    deviceSwitchCount: session.deviceSwitchCount || undefined,
    // Dates a result that is handed in after an offline reload.
    clockOffset: toPlatformTime(0) || undefined,
    violations: monitor?.violations || 0,
    violationLog: monitor?.violationLog || [],
  });
  const lesson = session.lesson ? lessonText(session.lesson) : 'null';
  const currentPage = document.querySelector('.page.active')?.id;
  const pageField = currentPage ? `,"currentPage":${JSON.stringify(currentPage)}` : '';
  const student = JSON.stringify(session.student);
  return (
    `{"currentSession":{"student":${student},"lesson":${lesson},${rest.slice(1)},` +
    `"currentTeacher":${JSON.stringify(storage.currentTeacher)}${pageField}`
  );
}

/** The stamp stands last, where a full device reads which copy is the oldest. */
const withTimestamp = (body: string) =>
  `${body},"leastTime":${Math.floor(leastTime())},"timestamp":${nextSaveTime()}}`;

let lastBody = '';

/** Another tab has written the same keys: the next timed save can't rely on what this one wrote. */
window.addEventListener('storage', () => {
  lastBody = '';
});

let deviceFull = false;

/** Whether the last save found no room on the device. The screens say so. */
export const isDeviceFull = (): boolean => deviceFull;

let lastProgress: { session?: Session; text: string; answers: string } = { text: '', answers: '' };

/**
 * A tab that the phone had frozen saves as it wakes, before it hears that another one took the attempt over. Without
 * a new answer of its own it must leave that tab's copy alone.
 */
function isOvertaken(): boolean {
  const { student, lesson, currentAnswers } = currentSession;
  if (lastProgress.session !== currentSession || !isAssessmentInProgress()) return false;
  if (lastProgress.answers !== JSON.stringify(currentAnswers)) return false;
  const storedText = readKey('localStorage', progressKey(student!.lrn, lesson!.code));
  return storedText !== null && storedText !== lastProgress.text;
}

/** `textOfTab` is the text that the tab's own copy holds already, so that neither it nor the disk is written twice. */
function write(body: string, textOfTab?: string): void {
  if (isOvertaken()) return;
  lastBody = body;
  const text = textOfTab ?? withTimestamp(body);
  if (!textOfTab) writeKey('sessionStorage', KEYS.session, text);

  const { student, lesson, assessmentStarted, showingResults } = currentSession;
  const teacher = storage.currentTeacher;
  if (!teacher?.id && !(student && lesson)) return;
  // It ends with its tab, or the next student at this device would have to finish it first.
  if (lesson?.isDemo) return;

  // A tab that still shows the lesson must not put that in place of the attempt that another tab has begun.
  const isStudying = student && lesson && !assessmentStarted && !showingResults;
  if (isStudying && readKey('localStorage', progressKey(student.lrn, lesson.code))) return;

  const isFirstSave = lastProgress.session !== currentSession;
  let isAllStored = true;
  if (teacher?.id) isAllStored = writeKeyMakingRoom(KEYS.teacherSession, JSON.stringify(teacher));
  if (student && lesson && assessmentStarted && !showingResults) {
    if (student.lrn && lesson.code) {
      const progress = progressKey(student.lrn, lesson.code);
      keepProgressOf(progress);
      const isKept = writeKeyMakingRoom(progress, text);
      const answers = isKept ? JSON.stringify(currentSession.currentAnswers) : '';
      lastProgress = { session: currentSession, text, answers };
      isAllStored &&= isKept;
    }
    isAllStored = writeKeyMakingRoom(KEYS.backup, text) && isAllStored;
    // Without its id the device would take its own attempt for another's.
    backUpKey(KEYS.deviceId, readKey('localStorage', KEYS.deviceId));
    backUpKey(KEYS.backup, text, { atOnce: isFirstSave });
  } else if (student && lesson) {
    // After a reset, the next attempt begins in the same session.
    lastProgress.session = undefined;
    removeKey('localStorage', KEYS.backup);
    if (showingResults) backUpKey(KEYS.backup, text, { atOnce: true });
    else endBackedUpAttempt();
  }
  isAllStored = writeKeyMakingRoom(KEYS.session, text) && isAllStored;
  removeKey('localStorage', KEYS.loggedOut);
  removeKey('sessionStorage', KEYS.signInNotice);
  if (isAllStored === deviceFull) {
    deviceFull = !isAllStored;
    document.dispatchEvent(new CustomEvent('device-full', { detail: deviceFull }));
  }
}

/** Saving never throws: whoever answers or submits must not be stopped by it. */
function safely(save: () => void): void {
  if (currentSession === wipedSession) return;
  try {
    save();
  } catch (error) {
    console.error('❌ The session could not be saved', error);
  }
}

/** Keeps the session for a reload, another tab and a restart of the browser. */
export function saveSession(): void {
  safely(() => write(snapshotBody()));
}

let quickSave: { body: string; text: string } | undefined;

/**
 * The save of a key typed or a button pressed. Cheap phones feel every long text that they store, so this writes
 * the tab's own copy and leaves the others to the disk and the timed save, which follow within a second.
 * The disk takes an answer that is final `atOnce`.
 */
export function saveQuickly({ atOnce = false } = {}): void {
  safely(() => {
    const body = snapshotBody();
    const text = withTimestamp(body);
    quickSave = { body, text };
    writeKey('sessionStorage', KEYS.session, text);
    // It may come a moment after the press, and an attempt handed in meanwhile must not come back.
    if (isAssessmentInProgress() && !currentSession.lesson!.isDemo) backUpKey(KEYS.backup, text, { atOnce });
  });
}

/** The save of a timer: writes nothing when nothing has changed since the last one. */
export function saveSessionIfChanged(): void {
  safely(() => {
    const body = snapshotBody();
    if (body !== lastBody) write(body, quickSave?.body === body ? quickSave.text : undefined);
    quickSave = undefined;
  });
}

type StoredSession = SessionSnapshot['currentSession'] & { studentLrn?: string };

const sessionIn = (snapshot: (SessionSnapshot & StoredSession) | null): StoredSession | null =>
  snapshot && (snapshot.currentSession ?? snapshot);

/** An attempt at this lesson that was kept on this device, or null. */
export function getLocalAssessmentBackup(studentLrn: string, lessonCode: string): StoredSession | null {
  if (studentLrn && lessonCode) {
    const backup = sessionIn(readJson('localStorage', progressKey(studentLrn, lessonCode)));
    if (backup && (backup.student?.lrn === studentLrn || backup.studentLrn === studentLrn)) return backup;
  }
  const key = readKey('localStorage', KEYS.backup) === null ? KEYS.session : KEYS.backup;
  const session = sessionIn(readJson('localStorage', key));
  const isSameAttempt = session?.student?.lrn === studentLrn && session.lesson?.code === lessonCode;
  return isSameAttempt ? session : null;
}
