import { page } from '../../core/page';
import { serverNow } from '../../core/platform-time';
import { currentSession } from '../../core/session/session';
import { trimAnswer } from '../../domain/attempts/attempt';
import type { Lesson } from '../../domain/lessons/lesson';
import { gradeAttempt } from '../../domain/results/grading';
import type { AnswerMap, Result } from '../../domain/results/result-types';

/**
 * What was typed last may not have reached the session yet. An empty field takes no earlier answer away. Questions
 * that aren't on display are those of the last student.
 */
export function takeAnswersOnScreen(answers: AnswerMap): void {
  const fields = document.querySelectorAll<HTMLInputElement>(
    '#assessment-section:not([hidden]) #quiz-questions :is(input, textarea, select)[name]',
  );
  for (const { name, type, checked, value } of fields) {
    const isChoice = type === 'radio' || type === 'checkbox';
    if (value.trim() && (checked || !isChoice)) answers[name] = trimAnswer(value);
  }
}

/** The score is the count of correct items; essays wait for the teacher. `lesson` carries the pages of `set`. */
export function gradesOf(lesson: Lesson, answerMap: AnswerMap, set: string) {
  const { answers, correct } = gradeAttempt(lesson, { ...answerMap });
  return { assignedSet: set, score: correct, total: answers.length, answers };
}

/** Grades the attempt of this page. */
export function gradeToResult(lesson: Lesson): Result {
  const { student, currentAnswers, assignedSet } = currentSession;
  // Time can be over at the sign-in, before the student's own set was ever on the screen.
  page.prepareStudentQuestionPages(lesson);
  return {
    id: Date.now(),
    lessonId: lesson.id,
    studentLrn: student!.lrn,
    studentName: student!.name || 'Unknown Student',
    lessonCode: lesson.code,
    lessonTitle: lesson.title,
    ...gradesOf(lesson, currentAnswers, assignedSet || 'SET 1'),
    date: new Date(serverNow()).toISOString(),
    status: 'completed',
    violationReport: page.antiCheat?.getViolationReport(),
  };
}
