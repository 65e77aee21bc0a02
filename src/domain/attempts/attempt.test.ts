/*
 * Checks the helpers that decide whether a question is answered, which questions are locked and
 * how questions are numbered across pages. The lock cases hand one map on from call to call,
 * because lock and unlock return a new map and leave the one they were given unchanged.
 */
import { expect, test } from 'vitest';
import type { QuestionPage } from '../question-format/question';
import {
  firstUnsetIndex,
  hasAnswer,
  isLocked,
  isQuestionAnswered,
  lessonQuestions,
  lock,
  unlock,
} from './attempt';

// The number 0 must count, since a choice is stored by its position; a plain truthiness test would
// lose the first choice.
test.each([
  ['2', true],
  [0, true],
  ['B||A', true],
  ['||', false],
  [' | ', false],
  ['  ', false],
  [null, false],
  [undefined, false],
])('%j is an answer: %s', (value, answered) => {
  expect(hasAnswer(value)).toBe(answered);
});

test('the boxes of a question answer it, those of question 10 do not answer question 1', () => {
  const answers = {
    'question-1': '',
    'question-10': 'x',
    'question-10-pair-0': 'B',
    'question-2-pair-1': 'C',
  };
  // "question-10-pair-0" starts with "question-1" but not with "question-1-", so the dash in the
  // prefix keeps question 1 unanswered.
  expect([0, 1, 2, 10].map(index => isQuestionAnswered(answers, index))).toEqual([false, false, true, true]);
});

test('questions open one after the other, and a lifeline closes those behind it', () => {
  let locks = lock(lock(lock({}, 0), 1), 2);
  expect(firstUnsetIndex(locks, 5)).toBe(3);
  locks = unlock(locks, 1);
  expect(firstUnsetIndex(locks, 5)).toBe(1);
  expect([0, 1, 2].map(index => isLocked(locks, index))).toEqual([true, false, true]);
  // Index 0 is found under its bare number and index 1 under its answer key, so both count as
  // locked.
  expect(firstUnsetIndex({ 0: true, 'question-1': true }, 2)).toBe(2);
  expect(firstUnsetIndex(null, 0)).toBe(0);
});

test('questions are numbered over all pages', () => {
  const question = { type: 'essay' as const, question: 'Why?' };
  const questionPages: QuestionPage[] = [
    { pageNumber: 1, type: 'essay', questions: [question] },
    { pageNumber: 2, type: 'essay', questions: [question, question] },
  ];
  expect(
    lessonQuestions({ questionPages }).map(ref => [ref.pageNumber, ref.localIndex, ref.globalIndex]),
  ).toEqual([
    [1, 0, 0],
    [2, 0, 1],
    [2, 1, 2],
  ]);
  expect(lessonQuestions({ questionPages: [], questions: [question] })).toHaveLength(1);
  expect(lessonQuestions(null)).toEqual([]);
});
