/*
 * Sends questions through the quiz tool's parser and text writer, then reads the resulting text
 * back with `readCopiedQuiz`. Each question that gets a `type` is also written as page text and
 * read by that type's page, so both ways of reading must agree. The other tests fix how an answer
 * becomes a position and which texts are refused.
 */
import { expect, test } from 'vitest';
import { parseQuiz, quizText } from '../tools/quiz';
import { readCopiedQuiz } from './copied-quiz';
import type { Question } from './question';
import { QUESTION_TYPES, readPage } from './question-types';

/**
 * Windows line ends are put in, so the reader has to cope with them.
 */
const copied = (questions: object[]) =>
  readCopiedQuiz(
    quizText(parseQuiz(JSON.stringify({ questions })), 'Grade 5 — Science').replace(/\n/g, '\r\n'),
  )!;

/**
 * The list inside the question has its own "1." and "2.", which must not be taken for the starts
 * of questions.
 */
const choices = (answer: string) => ({
  type: 'Multiple Choice',
  question: 'Put in order:\n1. bud\n2. seed',
  options: ['A. first', 'B. second', 'C. third', 'D. none'],
  answer,
});

test('each type of a copied quiz is read by its page', () => {
  const quiz = copied([
    choices('C. third'),
    { type: 'True or False', question: 'The sun is a star.', answer: true },
    { type: 'True or False', question: 'Ang araw ay planeta.', options: ['Tama', 'Mali'], answer: 'Mali' },
    { type: 'Identification', question: 'Green pigment', answer: 'chlorophyll' },
    { type: 'Fill in the Blank', question: 'Leaves need ____ .', answer: 'light' },
    { type: 'Matching Type', question: 'Match.', answer: { 1: 'B' } },
    { type: 'Situation/Problem', question: 'How many?', answer: '12' },
  ]);
  const readings = quiz.map(question => {
    if (!question.type) return question.kind;
    const { questions, problems } = readPage(
      question.type,
      QUESTION_TYPES[question.type].write([question as Question]),
    );
    return [question.type, questions[0].correctAnswer ?? questions[0].answer, problems.length];
  });
  expect(readings).toEqual([
    ['multiple-choice', 2, 0],
    ['true-false', 0, 0],
    ['true-false', 1, 0],
    ['identification', 'CHLOROPHYLL', 0],
    ['fill-blanks', 'light', 0],
    'Matching Type',
    'Situation/Problem',
  ]);
  expect(quiz[0].question).toBe('Put in order: 1. bud 2. seed');
});

// "B. third" gives 1 by letter but 2 by text, so no choice is marked. "E" would be position 4,
// which four options do not have.
test.each([
  ['B', 1],
  ['second', 1],
  ['B. third', undefined],
  ['E', undefined],
])('the answer "%s" marks choice %s', (answer, position) =>
  expect(copied([choices(answer)])[0].correctAnswer).toBe(position),
);

test('no other text is taken for a quiz', () => {
  for (const text of [
    '',
    'Q: So?\nA) x [correct]\nB) y',
    '--- ANSWER KEY ---\n1. x',
    'Notes\n--- ANSWER KEY ---\n',
  ])
    expect(readCopiedQuiz(text)).toBeUndefined();
});
