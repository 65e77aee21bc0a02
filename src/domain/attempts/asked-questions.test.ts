/*
 * Checks that answers, locks and keys follow their questions when a teacher changes a lesson after
 * students have answered. Most tests store an attempt with locksWithMarks, which notes the marks
 * of the questions asked, and then pass the row and a changed lesson to alignAnswers. Others go
 * through gradedAnswersOf, or through withKeysOf, which works on two lessons without a row.
 * Questions are recognised by their marks alone, so the small lessons here differ in just the
 * text, choice or key that a test is about.
 */
import { describe, expect, test } from 'vitest';
import type { Lesson } from '../lessons/lesson';
import type { Question } from '../question-format/question';
import { gradedAnswersOf } from '../results/result-summary';
import type { GradedAnswer } from '../results/result-types';
import { alignAnswers, locksWithMarks, withKeysOf } from './asked-questions';
import { lock } from './attempt';
import { studentPages } from './question-sets';

/**
 * The key is a position in the options: 0 stands for "2" and 1 for "3" unless a test passes other
 * options.
 */
const choice = (question: string, correctAnswer = 0, options = ['2', '3']): Question =>
  ({ type: 'multiple-choice', question, options, correctAnswer }) as Question;
const typed = (question: string, answer: string): Question =>
  ({ type: 'identification', question, answer }) as Question;
/**
 * The type must come after the spread, or the one from choice would win. Statements built here
 * share their choices and the key 0, so only their wording tells them apart.
 */
const truth = (question: string): Question => ({
  ...choice(question, 0, ['True', 'False']),
  type: 'true-false',
});
/**
 * Every question gets a page of its own. The code stays the same in all lessons because it helps
 * decide the order of a set; with another code, questions would move for a reason that no test is
 * about.
 */
const lessonOf = (...questions: Question[]) =>
  ({
    id: 7,
    code: 'ABC123',
    questionPages: questions.map((question, index) => ({
      pageNumber: index + 1,
      type: question.type,
      questions: [question],
    })),
  }) as unknown as Lesson;

const half = choice('Half of 4?');
const third = choice('A third of 9?', 1);
const planet = typed('The largest planet?', 'Jupiter');
const sun = truth('The Sun is a star.');
const asked = [half, third, planet, sun];

/** The row of a student who has answered each of these questions with its own text. */
function rowOf(questions: Question[], set: string) {
  // Answers are numbered in the order in which this set shows the questions, not the order of the
  // arguments. Using the question's text as its answer shows later whose answer it was. All
  // positions are locked, so the row holds the marks of all questions.
  const lesson = lessonOf(...questions);
  const texts = studentPages(lesson, set).flatMap(page => page.questions.map(({ question }) => question));
  const answers = Object.fromEntries(texts.map((text, index) => [`question-${index}`, text]));
  const locks = texts.reduce((all, _, index) => lock(all, index), {});
  const lockedAnswers = JSON.stringify(locksWithMarks(lesson, { answers, locks, set }));
  return { answers, lockedAnswers, assignedSet: set };
}

/** What then stands at each question of the changed lesson. */
function answersIn(row: ReturnType<typeof rowOf>, now: Question[]): Record<string, unknown> {
  // Reads the moved answers back by question text, in the order that the set has in the changed
  // lesson. On the way it checks that a position is locked exactly when it has an answer, since
  // the two must move together.
  const lesson = lessonOf(...now);
  const { answers: given, lockedAnswers } = alignAnswers(row, lesson);
  const locks = JSON.parse(lockedAnswers);
  const questions = studentPages(lesson, row.assignedSet).flatMap(page => page.questions);
  for (const index of questions.keys()) expect(Boolean(locks[index])).toBe(`question-${index}` in given);
  return Object.fromEntries(questions.map(({ question }, index) => [question, given[`question-${index}`]]));
}

const kept = (...questions: Question[]) =>
  Object.fromEntries(questions.map(({ question }) => [question, question]));

// Several sets are tried because positions depend on the set: the marks then and now must both be
// taken in the order of the student's own set.
describe.each(['SET 1', 'SET 2', 'SET 7'])('in %s, an answer stays with its question when', set => {
  const added = typed('The smallest planet?', 'Mercury');
  test.each<[string, Question[], Record<string, unknown>]>([
    ['another one is taken out', [half, planet, sun], kept(half, planet, sun)],
    ['it is moved', [sun, planet, third, half], kept(...asked)],
    ['another one is added', [added, ...asked], { ...kept(...asked), [added.question]: undefined }],
    [
      'another one takes the place of one',
      [half, added, planet, sun],
      { ...kept(half, planet, sun), [added.question]: undefined },
    ],
    ['its key is mended', [half, { ...third, correctAnswer: 0 }, planet, sun], kept(...asked)],
    [
      'one of its choices is mended',
      [half, { ...third, options: ['two', '3'] }, planet, sun],
      kept(...asked),
    ],
    [
      'it is reworded',
      [half, third, { ...planet, question: 'Which planet is largest?' }, sun],
      { ...kept(half, third, sun), 'Which planet is largest?': planet.question },
    ],
  ])('%s', (_, now, expected) => {
    // toEqual takes a key with the value undefined for a missing one. The undefined entries
    // therefore say that a new question has no answer, and an answer that strayed there would
    // still fail.
    expect(answersIn(rowOf(asked, set), now)).toEqual(expected);
  });
});

// Both statements have the same choices and the key 0. Without the statement in the key's share of
// the mark, the rule for reworded questions would hand the answer about the Sun to the Moon.
test('a statement that is as true as the one taken out is another one', () => {
  const moon = truth('The Moon is round.');
  expect(answersIn(rowOf([half, sun], 'SET 1'), [half, moon])).toEqual({
    ...kept(half),
    [moon.question]: undefined,
  });
});

// The two marks differ only in their last two characters, which come from the key.
test('of two questions that read the same, each has its own answer and key', () => {
  const [ina, ama] = ['INA', 'AMA'].map(answer => typed('Isulat ang kasingkahulugan.', answer));
  const progress = { answers: { 'question-0': 'ina', 'question-1': 'ama' }, locks: {}, set: 'SET 1' };
  const row = {
    answers: progress.answers,
    lockedAnswers: JSON.stringify(locksWithMarks(lessonOf(ina, ama), progress)),
  };
  // Whole marks are compared before the shorter part that students read. AMA thus takes the only
  // place in the first pass, and INA finds none left in the second. Comparing the readable part at
  // once would give that place to "ina".
  expect(alignAnswers(row, lessonOf(ama)).answers).toEqual({ 'question-0': 'ama' });
  const { _originalQuestionPages: pages } = withKeysOf(lessonOf(ama), lessonOf(ina, ama));
  expect(pages?.flatMap(page => page.questions)).toEqual([ina, ama]);
});

// Both questions carry the whole list of right items, so mending "rde" changes the choices in both
// marks. They are still found by their text and key, which differ between the pairs.
test('the letters of a matching set stay when the text beside one of them is mended', () => {
  const setOf = (text: string) =>
    lessonOf(
      ...['Mars', 'Venus'].map((leftItem, pairIndex) => ({
        ...typed('Match them.', ''),
        type: 'matching-item' as const,
        leftItem,
        pairIndex,
        rightItems: [
          { letter: 'A', text },
          { letter: 'B', text: 'hot' },
        ],
        correctAnswer: 'AB'[pairIndex],
      })),
    );
  const progress = { answers: { 'question-0': 'A', 'question-1': 'B' }, locks: {}, set: 'SET 1' };
  const row = { ...progress, lockedAnswers: locksWithMarks(setOf('rde'), progress) };
  expect(alignAnswers(row, setOf('red')).answers).toEqual(progress.answers);
});

// toBe asks for the very same object, not an equal copy. In the second case the marks of four
// questions, 28 characters, are the beginning of the 35 that the longer lesson has, so nothing
// needs to move.
test('a row without marks stays as it is, and so does one of the same questions', () => {
  const old = { answers: { 'question-0': '1' }, lockedAnswers: '{"0":true}', assignedSet: 'SET 1' };
  expect(alignAnswers(old, lessonOf(third))).toBe(old);
  const row = rowOf(asked, 'SET 1');
  expect(alignAnswers(row, lessonOf(...asked, typed('One more?', 'no')))).toBe(row);
});

// The answer "0" belonged to a question that is gone, and must not count for the planet now in its
// place. "1" is the position of "3", the right choice for the other question.
test('what the dashboard grades is graded against its own question', () => {
  const lesson = lessonOf(...asked);
  const progress = { answers: { 'question-0': '0', 'question-1': '1' }, locks: {}, set: 'SET 1' };
  const row = { answers: progress.answers, lockedAnswers: locksWithMarks(lesson, progress) };
  const graded = gradedAnswersOf(row, lessonOf(planet, third));
  expect(graded.map(({ question, isCorrect }) => [question, isCorrect])).toEqual([
    [planet.question, false],
    [third.question, true],
  ]);
});

// Here the answers are a list, which is moved by position instead of by key. Locking only the
// second question is enough to store the marks of both, as they run up to the last one locked or
// answered.
test('what the dashboard has graded by the changed lesson goes back to the questions of the student', () => {
  const now = lessonOf(planet, third);
  const locks = locksWithMarks(now, { answers: {}, locks: lock({}, 1), set: 'SET 1' });
  const answers = [{ selected: 'Jupiter' }, { selected: '3' }] as GradedAnswer[];
  const row = alignAnswers({ answers, lockedAnswers: locks }, lessonOf(...asked));
  expect(row.answers).toEqual([undefined, answers[1], answers[0]]);
});

// A question whose choices have changed keeps its old key as well. The new key 1 means "2" among
// the new choices, but would point at "3" among those the student saw.
test('a lesson takes the new keys of its questions, and nothing else', () => {
  const now = lessonOf(
    typed('New?', 'yes'),
    { ...third, correctAnswer: 0 },
    choice(half.question, 1, ['1', '2']),
  );
  const { _originalQuestionPages: pages } = withKeysOf(now, lessonOf(...asked));
  expect(pages?.flatMap(page => page.questions)).toEqual([half, { ...third, correctAnswer: 0 }, planet, sun]);
});
