import { readKey } from '../core/browser-storage';
import { currentSession, type SessionStudent } from '../core/session';
import { storage } from '../core/store';
import { getStudentAssignedSet as drawSet } from '../domain/assigned-set';
import type { Lesson } from '../domain/lesson';
import type { QuestionPage } from '../domain/question';
import { authoredPages, masterPages, studentPages } from '../domain/question-sets';

export { generate20AssessmentSets, migrateToMultiPageFormat } from '../domain/question-sets';

export function getStudentAssignedSet(
  student: Partial<SessionStudent> | null | undefined,
  lesson: Partial<Lesson> | null | undefined,
): string {
  return drawSet(student, lesson, storage.results, (studentKey, lessonKey) => {
    const key = `assessment_progress_${studentKey}_${lessonKey}`;
    return readKey(sessionStorage, key) ?? readKey(localStorage, key);
  });
}

/**
 * Puts the student's own question set on the lesson, where everything that counts questions looks. The
 * authored pages stay beside it, so doing this again gives the same set.
 */
export function prepareStudentQuestionPages(lesson: Lesson | null | undefined): QuestionPage[] {
  if (!lesson) return [];
  lesson._originalQuestionPages ??= authoredPages(lesson);
  lesson._masterPreparedPages = masterPages(lesson);
  const { student } = currentSession;
  if (!currentSession.assignedSet && student) {
    currentSession.assignedSet = getStudentAssignedSet(student, lesson);
  }
  lesson.questionPages = studentPages(lesson, currentSession.assignedSet);
  return lesson.questionPages;
}
