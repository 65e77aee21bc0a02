/*
 * Checks that a lesson under way survives storage: `lessonText` leaves out what can be derived,
 * and `wholeLesson` rebuilds it from the authored pages. The way back gets the same set name that
 * was installed before.
 */
import { expect, test } from 'vitest';
import { installSet } from '../../domain/attempts/question-sets';
import type { Question } from '../../domain/question-format/question';
import { aLesson } from '../../testing/records';
import { lessonText, wholeLesson } from './stored-lesson';

const questions = ['One', 'Two', 'Three', 'Four'].map(
  (question): Question => ({ type: 'multiple-choice', question, options: ['Yes', 'No'], correctAnswer: 1 }),
);

const lesson = () =>
  aLesson({
    id: 7,
    code: 'ABC123',
    quizTimer: 0,
    _resultId: 12,
    questions: [...questions],
    questionPages: [{ pageNumber: 1, type: 'multiple-choice', questionsText: 'Q: Three', questions }],
  });

test('a lesson under way is stored with its questions once and comes back with the same set', () => {
  const running = lesson();
  expect(JSON.parse(lessonText(running)).questionPages[0].questions).toEqual(questions);
  installSet(running, 'SET 2');
  const text = lessonText(running);
  // Splitting gives two parts only if the word occurs once, so both the derived copies and the
  // `questionsText` have been left out.
  expect(text.split('Three')).toHaveLength(2);

  const back = wholeLesson(JSON.parse(text), 'SET 2');
  expect(back.questionPages).toEqual(running.questionPages);
  expect(back._masterPreparedPages).toEqual(running._masterPreparedPages);
  expect(back).toMatchObject({ questions, quizTimer: 0, _resultId: 12 });
});

test('a lesson that was stored by an older release is taken as it is', () => {
  const older = lesson();
  installSet(older, 'SET 3');
  // This copy still has its `questionPages`, so `wholeLesson` installs no set and returns it
  // untouched.
  expect(wholeLesson(structuredClone(older), 'SET 3')).toEqual(older);
});
