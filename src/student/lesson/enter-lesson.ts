import type { Access } from '../../core/api/client';
import { removeKey } from '../../core/device/browser-storage';
import { KEYS } from '../../core/device/storage-keys';
import { page } from '../../core/page';
import { keptAttempt } from '../../core/session/attempt-on-device';
import { nameLessonInAddress } from '../../core/session/lesson-in-address';
import { noteLessonRead } from '../../core/session/renew-lesson';
import {
  emptySession,
  isAssessmentInProgress,
  isClosedToStudent,
  replaceSession,
  type Session,
  type SessionStudent,
} from '../../core/session/session';
import { getStudentAssignedSet } from '../../domain/attempts/assigned-set';
import type { Row } from '../../domain/basics/wire';
import { readLessonForStudent } from '../../domain/lessons/lesson';
import { hideLoading } from '../../ui/waiting/busy';
import { loadLessonPage } from './lesson-page';
import { settleAttempt } from './settle-attempt';

/** What the platform answered to a code and a username. */
export interface Admission {
  access: NonNullable<Access['data']>;
  lesson: Row;
  code: string;
  username: string;
}

function admittedStudent({ access, lesson, username }: Admission): SessionStudent {
  const { student = {}, teacher } = access;
  const lrn = String(student.lrn || student.username || username).trim();
  return {
    id: student.id ?? null,
    lrn,
    name: String(student.full_name || student.fullName || student.name || lrn || 'Student').trim(),
    teacherId: student.teacher_id || teacher?.id || lesson.teacher_id,
  };
}

function newSession(admission: Admission): Session {
  const student = admittedStudent(admission);
  const lesson = readLessonForStudent(admission.lesson, admission.code);
  lesson.teacherId ??= student.teacherId;
  noteLessonRead(lesson);
  return {
    ...emptySession(),
    student,
    lesson,
    currentQuizPage: 1,
    totalQuizPages: lesson.questionPages?.length || 1,
    assignedSet: getStudentAssignedSet(student, lesson),
    lifelineCredits: lesson.lifelineCredits,
    ...keptAttempt(student, lesson),
  };
}

/** Lets a student whom the platform knows into the lesson: to the results, a running attempt or the videos. */
export async function enterLesson(admission: Admission): Promise<void> {
  const session = newSession(admission);
  removeKey('localStorage', KEYS.loggedOut);
  replaceSession(session);
  const takenOverRow = await settleAttempt();
  if (isClosedToStudent(session.lesson) && !session.completedResult && !page.deviceSync.hasRead) {
    // An ended lesson is open to whoever has a result, and nobody knows yet.
    replaceSession(emptySession());
    throw new Error('The results could not be read');
  }

  // The next student on this device shall not find the username.
  document.querySelector<HTMLFormElement>('#student-login-form')?.reset();
  nameLessonInAddress(session.lesson!);
  hideLoading();
  // One wrong digit in the username is a classmate's, whose test may be running.
  session.isBroughtBack = session.assessmentStarted;
  loadLessonPage();
  if (isAssessmentInProgress()) page.offerNotYou();
  // The lesson page ends what is out of time, by the lesson's own limit: the teacher may have given more since Start.
  if (takenOverRow && page.antiCheat.violations >= page.antiCheat.maxViolations)
    page.antiCheat.triggerAutoSubmit();
}
