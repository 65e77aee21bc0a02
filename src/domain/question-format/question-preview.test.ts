/*
 * Pins down what the five previews show for complete and half-typed text, and which lines they
 * pass over. Each case hands raw text to one function and compares plain values.
 */
import { expect, test } from 'vitest';
import {
  previewEnumerationText,
  previewEssayText,
  previewFillBlanksText,
  previewIdentificationText,
  previewMatchingText,
} from './question-preview';

// The blank line in the second case hides the answer, since just the line directly below a
// question is looked at. A small "id:" starts no question here.
test.each([
  ['ID: Who?\nANSWER: Rizal', [['Who?', 'RIZAL']]],
  ['ID: Who?\n\nANSWER: Rizal', [['Who?', 'ANSWER']]],
  ['id: Who?\nID: When?\nNOTE: ANSWER: 1896', [['When?', 'NOTE: ANSWER: 1896']]],
])('identification %j', (text, expected) => {
  expect(previewIdentificationText(text).map(({ question, answer }) => [question, answer])).toEqual(expected);
});

test('fill in the blanks keeps the case of its answer', () => {
  expect(previewFillBlanksText('FILL: Jose _____ .\nANSWER: Rizal\nFILL: no blank')).toEqual([
    { question: 'Jose _____ .', answer: 'Rizal' },
    { question: 'no blank', answer: 'answer' },
  ]);
});

// 0 is taken at its word, but 1896 is too large for a count, so the one listed answer decides.
test.each([
  ['ENUM: Name 4 seasons\nANSWERS:\n- a\n- b', 4, 2],
  ['ENUM: Name seasons\n- a\n-b', 2, 2],
  ['ENUM: Name seasons', 3, 0],
  ['ENUM: Name 0 seasons\n- a', 0, 1],
  ['ENUM: Heroes of 1896\n- a', 1, 1],
])('enumeration %j has %i boxes', (text, boxes, answers) => {
  const [item] = previewEnumerationText(text);
  expect([item.boxes, item.answers.length]).toEqual([boxes, answers]);
});

test('an essay without its points on the next line counts 10', () => {
  const text = 'essay: Why?\nPOINTS: 15\nESSAY: How?\n\nPOINTS: 20';
  expect(previewEssayText(text)).toEqual([
    { question: 'Why?', points: 15 },
    { question: 'How?', points: 10 },
  ]);
});

// "Q2.", "b." and the spaced "1 - B" are left out, while the second LEFT: adds to the first.
test('matching shows the numbered and lettered lines as written', () => {
  const text =
    'MATCH: x\nLEFT:\n26. one\nQ2. two\nRIGHT:\nA. Ant\nb. Bee\nANSWERS:\n26-a\n1 - B\nLEFT:\n3. three';
  expect(previewMatchingText(text)).toEqual({
    left: ['26. one', '3. three'],
    right: ['A. Ant'],
    answers: { 26: 'A' },
  });
});
