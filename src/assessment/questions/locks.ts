/*
 * Answers questions about the current session's answers and locks by passing them to the attempt
 * rules in the domain layer. It keeps no state of its own.
 */
import { currentSession } from '../../core/session/session';
import {
  firstUnsetIndex,
  isLocked,
  isQuestionAnswered,
  lessonQuestions,
} from '../../domain/attempts/attempt';
import type { Lesson } from '../../domain/lessons/lesson';

export { lessonQuestions as getAllLessonQuestions } from '../../domain/attempts/attempt';

export const isQuestionIndexAnswered = (globalIndex: number): boolean =>
  isQuestionAnswered(currentSession.currentAnswers, globalIndex);

export const isQuestionLocked = (globalIndex: number): boolean =>
  isLocked(currentSession.lockedAnswers, globalIndex);

/** Questions open one after the other: this one once all before it are set. */
export const isQuestionUnlockedForStudent = (globalIndex: number): boolean =>
  firstUnsetIndex(currentSession.lockedAnswers, globalIndex) === globalIndex;

/**
 * When all answers are set this is the number of questions, one past the last index: 10 for a
 * lesson of 10.
 */
export function getFirstUnsetQuestionIndex(lesson: Lesson | null = currentSession.lesson): number {
  return firstUnsetIndex(currentSession.lockedAnswers, lessonQuestions(lesson).length);
}
