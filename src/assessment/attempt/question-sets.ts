/*
 * Connects the choice of a question set with the session, the page's results and the browser's
 * storage. The set is worked out once, kept in the session and then installed on the lesson.
 */
import { readKey } from '../../core/device/browser-storage';
import { oldProgressKey } from '../../core/device/storage-keys';
import { currentSession, type SessionStudent } from '../../core/session/session';
import { storage } from '../../core/store';
import { getStudentAssignedSet as drawSet } from '../../domain/attempts/assigned-set';
import { installSet } from '../../domain/attempts/question-sets';
import type { Lesson } from '../../domain/lessons/lesson';
import type { QuestionPage } from '../../domain/question-format/question';

export { generate20AssessmentSets, migrateToMultiPageFormat } from '../../domain/attempts/question-sets';

export function getStudentAssignedSet(
  student: Partial<SessionStudent> | null | undefined,
  lesson: Partial<Lesson> | null | undefined,
): string {
  return drawSet(student, lesson, storage.results, (studentKey, lessonKey) => {
    const key = oldProgressKey(studentKey, lessonKey);
    // The tab's own storage goes first; localStorage is asked only when that gives null or
    // undefined.
    return readKey('sessionStorage', key) ?? readKey('localStorage', key);
  });
}

export function prepareStudentQuestionPages(lesson: Lesson | null | undefined): QuestionPage[] {
  if (!lesson) return [];
  const { student } = currentSession;
  // A set already in the session wins, so repeated calls don't draw again. Without a student none
  // is drawn.
  if (!currentSession.assignedSet && student) {
    currentSession.assignedSet = getStudentAssignedSet(student, lesson);
  }
  return installSet(lesson, currentSession.assignedSet);
}
