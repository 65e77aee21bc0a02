/*
 * Settles whether the lesson is shown as finished, goes on, starts afresh or is taken over from
 * another device. A result still waiting on this device is looked at first and decides alone;
 * otherwise the student's rows are read from the platform and reconciled with what the device
 * holds. The outcome is written into the shared session and `storage.results`, and only a row to
 * be taken over is returned.
 */
import { resultSaved } from '../../core/device/storage-keys';
import { sendUnsent } from '../../core/outbox/outbox';
import { unsentResultOf } from '../../core/outbox/unsent-result';
import { page } from '../../core/page';
import { isLessonExpired } from '../../core/platform-time';
import { attemptOnDevice, noteRow, takeProgress } from '../../core/session/attempt-on-device';
import { isRowDeleted, readOwnRows } from '../../core/session/own-rows';
import { renewLesson } from '../../core/session/renew-lesson';
import { currentSession, type Session, type SessionStudent, sessionLife } from '../../core/session/session';
import { wipe } from '../../core/session/wipe';
import { noteListChange, storage } from '../../core/store';
import { withTimeout } from '../../core/with-timeout';
import { getStudentAssignedSet } from '../../domain/attempts/assigned-set';
import { reconcileAttempt } from '../../domain/attempts/reconcile';
import type { Lesson } from '../../domain/lessons/lesson';
import type { Result } from '../../domain/results/result-types';

const SENDING_MS = 15_000;

/**
 * The storage key is built from the student and the lesson, which both stay in the session; only
 * what belongs to the attempt goes back to its starting value.
 */
function forgetAttempt(session: Session): void {
  const { student, lesson } = session as { student: SessionStudent; lesson: Lesson };
  wipe(resultSaved({ lrn: student.lrn, lessonId: lesson.id, lessonCode: lesson.code }));
  page.antiCheat.clearViolations();
  lesson._resultId = null;
  session.assessmentStarted = false;
  session.quizStartTime = null;
  session.currentAnswers = {};
  session.lockedAnswers = {};
  session.deviceSwitchCount = 0;
  session.currentQuizPage = 1;
  session.lifelineCredits = lesson.lifelineCredits;
}

function lockResults(session: Session, completedResult: Result): void {
  session.lessonExpired = isLessonExpired(session.lesson);
  session.showingResults = true;
  session.completedResult = completedResult;
  session.assessmentStarted = false;
}

/**
 * Brings the session in line with what the platform and this device know of the student's attempt. Answers
 * the row that was taken over from another device, if there was one.
 */
export async function settleAttempt(): Promise<Result | undefined> {
  const session = currentSession;
  const { student, lesson } = session as { student: SessionStudent; lesson: Lesson };

  // A sending that fails or takes longer than 15 seconds is only logged, so the student still gets
  // on to the next steps.
  if (unsentResultOf(student.lrn, lesson.id)) {
    const sending = withTimeout(SENDING_MS, sendUnsent());
    await sessionLife.during(sending.catch(error => console.warn('⚠️', (error as Error).message)));
  }
  // Asked a second time, because the sending may have cleared it. What is still here locks the
  // lesson without a look at the platform's rows.
  const unsent = unsentResultOf(student.lrn, lesson.id);
  if (unsent) {
    lockResults(session, unsent.record.result);
    return;
  }

  const rows = await readOwnRows();
  storage.results = rows ?? [];
  noteListChange();
  // No answer differs from an empty list: nothing is known of the attempt, so the session stays as
  // it is.
  if (!rows) return;

  // A function, because it must read the device's attempt anew after `forgetAttempt` has changed
  // it.
  const reconcile = () => reconcileAttempt(rows, { ...attemptOnDevice(), isFirstReading: true });
  let { verdict, row, progress, isAnew } = reconcile();
  if (isAnew) {
    forgetAttempt(session);
    await renewLesson(session);
    ({ verdict, row, progress } = reconcile());
  }
  if (!row) {
    const knownRowId = session.assessmentStarted && lesson._resultId;
    const isDeleted = knownRowId ? await sessionLife.during(isRowDeleted(knownRowId, lesson)) : false;
    // `undefined` means that the question got no answer. Only a definite yes may discard the
    // answers on this device.
    if (isDeleted === undefined) return;
    page.deviceSync.noteReading();
    if (isDeleted) forgetAttempt(session);
    else if (!session.assessmentStarted) session.assignedSet = getStudentAssignedSet(student, lesson, rows);
    return;
  }
  page.deviceSync.noteReading();
  if (verdict === 'completed') {
    lockResults(session, row);
    return;
  }
  // What the dashboard has ended goes on here, and takes the place of the dashboard's result. A result from before this
  // attempt would close the lesson.
  storage.results = [{ ...row, status: 'in_progress' }];
  if (verdict !== 'takeOver') {
    lesson._resultId = row.id;
    noteRow(row);
    takeProgress(progress);
    return;
  }
  // Not awaited: the caller gets the row while the takeover is still running.
  void page.takeCloudRow(row);
  return row;
}
