import { getUniqueDeviceId } from '../../core/browser-storage';
import { isLessonExpired, parseStartTimeMs } from '../../core/dates';
import { page } from '../../core/page';
import { apiClient, type RestError } from '../../core/rest';
import { readAttemptRows, within } from '../../core/results';
import { currentSession, isClosedToStudent, type Session, type SessionStudent } from '../../core/session';
import { resultSaved } from '../../core/storage-keys';
import { changed, storage } from '../../core/store';
import { sendUnsent } from '../../core/unsent';
import { unsentResultOf } from '../../core/unsent-result';
import { wipe } from '../../core/wipe';
import { getStudentAssignedSet } from '../../domain/assigned-set';
import { lifelineCount } from '../../domain/attempt';
import type { Lesson } from '../../domain/lesson';
import { type Result, readOwnResult } from '../../domain/result';
import { isAttemptOf } from '../../domain/result-row';

/** Two starts further apart than this are two attempts. */
const SAME_START_MS = 5000;

const SENDING_MS = 15_000;

/** The platform's rows of this student and lesson; null when they can't be read. */
async function readOwnResults(student: SessionStudent, lesson: Lesson): Promise<Result[] | null> {
  const { lrn, teacherId } = student;
  try {
    const rows = await readAttemptRows({ lrn, lessonId: lesson.id, teacherId });
    return rows.filter(row => isAttemptOf(row, lrn, lesson.id)).map(row => readOwnResult(row, lesson, lrn));
  } catch (error) {
    console.warn('⚠️ The results could not be read', (error as Error).message);
    return null;
  }
}

const isThisDevice = ({ active_device_id }: Result) =>
  !active_device_id || active_device_id === getUniqueDeviceId();

/** Whether the attempt has gone on elsewhere since this device kept its copy. */
function hasMoved(row: Result, session: Session): boolean {
  if (!session.assessmentStarted || !isThisDevice(row)) return true;
  if (!row.startTime) return false;
  const apart = parseStartTimeMs(row.startTime) - parseStartTimeMs(session.quizStartTime);
  return Math.abs(apart) > SAME_START_MS;
}

/** A teacher's reset deletes the row. Claiming it for this device tells whether it is still there. */
async function isRowDeleted(id: number | string): Promise<boolean> {
  try {
    await apiClient.updateResult(id, { active_device_id: getUniqueDeviceId() });
    return false;
  } catch (error) {
    return (error as RestError).status === 404;
  }
}

function forgetAttempt(session: Session): void {
  const { student, lesson } = session as { student: SessionStudent; lesson: Lesson };
  wipe(resultSaved({ lrn: student.lrn, lessonId: lesson.id, lessonCode: lesson.code }));
  page.antiCheat.clearViolations();
  lesson._resultId = null;
  Object.assign(session, {
    assessmentStarted: false,
    quizStartTime: null,
    currentAnswers: {},
    lockedAnswers: {},
    currentQuizPage: 1,
    lifelineCredits: lifelineCount(lesson.lifelineCredits),
  });
}

function lockResults(session: Session, completedResult: Result): void {
  const lessonExpired = isLessonExpired(session.lesson);
  Object.assign(session, { showingResults: true, completedResult, lessonExpired, assessmentStarted: false });
}

/**
 * Brings the session in line with what the platform and this device know of the student's attempt. Answers
 * the row that was taken over from another device, if there was one.
 */
export async function settleAttempt(): Promise<Result | undefined> {
  const session = currentSession;
  const { student, lesson } = session as { student: SessionStudent; lesson: Lesson };

  if (unsentResultOf(student.lrn, lesson.id)) {
    await within(SENDING_MS, sendUnsent()).catch(error => console.warn('⚠️', (error as Error).message));
  }
  const unsent = unsentResultOf(student.lrn, lesson.id);
  if (unsent) {
    lockResults(session, unsent.record.result);
    return;
  }

  const results = await readOwnResults(student, lesson);
  if (session !== currentSession) return;
  storage.results = results ?? [];
  changed();
  if (!results) return;

  const completed = results.find(result => result.status === 'completed');
  if (completed) {
    // The dashboard ends an attempt with the answers it has; this device may hold later ones.
    const goesOn =
      session.assessmentStarted && completed.submission_mode === 'timer' && isThisDevice(completed);
    if (goesOn) {
      completed.status = 'in_progress';
      lesson._resultId = completed.id;
    } else lockResults(session, completed);
    return;
  }

  const row = results.find(result => result.status === 'in_progress');
  if (row) {
    lesson._resultId = row.id;
    if (isClosedToStudent(lesson) || !hasMoved(row, session)) return;
    void page.takeCloudRow(row);
    return row;
  }
  if (!session.assessmentStarted) {
    session.assignedSet = getStudentAssignedSet(student, lesson, results);
  } else if (lesson._resultId && (await isRowDeleted(lesson._resultId))) {
    forgetAttempt(session);
  }
}
