/*
 * Checks that a set name leads to the same pages and question order on every run, and that the
 * lesson passed in is not altered. The expected orders are fixed strings, so a change to the seed,
 * the shuffle or the order of the draws shows up here. The last test covers lessons that have only
 * a flat list of questions.
 */
import { expect, test } from 'vitest';
import type { Question, QuestionPage, QuestionType } from '../question-format/question';
import {
  generate20AssessmentSets,
  masterPages,
  migrateToMultiPageFormat,
  studentPages,
} from './question-sets';

/** One question for each letter. */
const page = (type: QuestionType, letters: string): QuestionPage => ({
  pageNumber: 1,
  type,
  questionsText: 'as typed',
  questions: [...letters].map(question => ({ type, question })),
});

/**
 * Joins the questions of a page without a gap and puts a space between pages, so "a b c defg" is
 * three pages of one question and one of four.
 */
const read = (pages: QuestionPage[]) =>
  pages.map(({ questions }) => questions.map(({ question }) => question).join('')).join(' ');

const lesson = {
  code: 'SCI10',
  questionPages: [
    page('multiple-choice', 'abc'),
    page('enumeration', 'defg'),
    page('matching', 'hij'),
    page('essay', 'kl'),
    page('multiple-choice', 'mn'),
    page('enumeration', 'opq'),
    page('essay', ''),
  ],
};

// Pages stay grouped by type, in the order in which the types first appear, and "hij" is never
// shuffled because it is a matching page. SET 21 is out of range and falls back to the master
// order, as a missing set does.
test.each([
  ['SET 1', 'a b c defg hij kl m n opq'],
  ['SET 2', 'a n b m c pqo gedf hij lk'],
  ['SET 9', 'b c n a m defg qpo hij kl'],
  ['SET 20', 'c b m a n qop gfde hij lk'],
  ['SET 21', 'a b c defg hij kl m n opq'],
  [undefined, 'a b c defg hij kl m n opq'],
])('%s orders pages and questions the same way everywhere', (set, order) => {
  const before = structuredClone(lesson);
  const pages = studentPages(lesson, set);
  expect(read(pages)).toBe(order);
  // Five multiple-choice questions get a page each, then come two enumeration pages, one matching
  // and one essay page; the empty essay page is dropped.
  expect(pages.map(({ pageNumber }) => pageNumber)).toEqual([1, 2, 3, 4, 5, 6, 7, 8, 9]);
  expect(lesson).toEqual(before);
});

test('a lesson that carries a student’s pages starts from the authored ones', () => {
  const prepared = {
    ...lesson,
    _originalQuestionPages: lesson.questionPages,
    questionPages: studentPages(lesson, 'SET 7'),
  };
  expect(studentPages(prepared, 'SET 2')).toEqual(studentPages(lesson, 'SET 2'));
});

test('all twenty sets at once are the sets built alone', () => {
  const five = { code: 'ABC123', questionPages: [page('true-false', '12345')] };
  const sets = generate20AssessmentSets(five, masterPages(five));
  // Of the indexes 0 to 19 only 0 and 19 are multiples of 19, which picks the first and last set.
  expect(sets.map(set => set.setName).filter((_, i) => i % 19 === 0)).toEqual(['SET 1', 'SET 20']);
  expect(read(sets[1].questionPages)).toBe('5 1 3 4 2');
  for (const set of sets) expect(set.questionPages).toEqual(studentPages(five, set.setName));
  expect(generate20AssessmentSets(five, [])).toEqual([]);
});

test('a flat list becomes one page a type, and items get back the type that says how to answer them', () => {
  const questions: Question[] = [
    { type: 'essay', question: 'e' },
    { type: 'matching', question: 'm', leftItem: '1', correctAnswer: 'A' },
    { type: 'enumeration', question: 'n', itemIndex: 0 },
    { question: 'c' } as Question,
    { type: 'essay', question: 'f' },
  ];
  const pages = migrateToMultiPageFormat(questions);
  expect(pages.map(({ pageNumber, type }) => [pageNumber, type])).toEqual([
    [1, 'multiple-choice'],
    [2, 'matching'],
    [3, 'enumeration'],
    [4, 'essay'],
  ]);
  // The untyped question is grouped as multiple choice but keeps its undefined type here;
  // masterPages fills it in from the page, as the last assertion shows.
  expect(pages.map(({ questions: [first] }) => first.type)).toEqual([
    undefined,
    'matching-item',
    'enumeration-item',
    'essay',
  ]);
  expect(studentPages({ questions }, 'SET 1')[0].questions[0].type).toBe('multiple-choice');
});
