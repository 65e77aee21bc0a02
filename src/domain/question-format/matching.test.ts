/*
 * Builds small matching pages and checks the items, the problems with their line numbers, and the
 * way back from questions to text. `page` fixes the layout that the expected line numbers count
 * on, and `items` shortens each question to its place, text and letter. Where a page is partly
 * wrong, the tests look at what is still read as well as at what is reported.
 */
import { expect, test } from 'vitest';
import { matching } from './matching';

const page = (left: string, answers: string, right = 'A. Ant\nB. Bee\nC. Cat') =>
  `MATCH: Match them.\n\nLEFT:\n${left}\n\nRIGHT:\n${right}\n\nANSWERS:\n${answers}`;

/** Each item with its place and letter. */
const items = (text: string) =>
  matching.read(text).questions.map(item => `${item.pairIndex} ${item.leftItem}=${item.correctAnswer}`);

// `pairIndex` counts from 0 while `allAnswers` has the typed numbers as keys, so item "2." has
// index 1. The note below the answers must cause no problem.
test('every item carries the whole group', () => {
  const { questions, problems } = matching.read(page('1. one\n2. two', '1-B\n2-a\n\nNOTE: well done'));
  expect(problems).toEqual([]);
  expect(questions).toHaveLength(2);
  expect(questions[1]).toEqual({
    type: 'matching-item',
    question: 'Match them.',
    leftItem: 'two',
    rightItems: [
      { letter: 'A', text: 'Ant' },
      { letter: 'B', text: 'Bee' },
      { letter: 'C', text: 'Cat' },
    ],
    correctAnswer: 'A',
    pairIndex: 1,
    totalPairs: 2,
    allLeftItems: ['one', 'two'],
    allAnswers: { 1: 'B', 2: 'A' },
  });
});

// "three" has no number and takes its place, 3, so "3-A" belongs to it. "01" and "1" are different
// keys, so that item gets no answer, yet the next one keeps index 1. `slice(6)` cuts off "MATCH:".
test.each([
  [
    'any numbers and dashes',
    page('Q11. one\n26.two\nthree', 'a note\n11–B\n26—C\n3-A'),
    ['0 one=B', '1 two=C', '2 three=A'],
  ],
  ['a line for the letter', page('____6. one\n___ 7. two', '6-A\n7-C'), ['0 one=A', '1 two=C']],
  ['a point and a bracket', page('1.) one', '1-A', 'A.) Ant'), ['0 one=A']],
  ['the last answer of a number counts', page('1. one', '1-A\n1-C'), ['0 one=C']],
  ['numbers are compared as text', page('01. one\n2. two', '1-A\n2-B'), ['1 two=B']],
  ['lower-case words', page('1. one', '1-A').toLowerCase(), ['0 one=A']],
  ['no match line', page('1. one', '1-A').slice(6), []],
  ['no answers', page('1. one', ''), []],
  ['choices behind blanks', page('1. one', '1-A', 'x\n A. Ant'), []],
])('%s', (_, text, expected) => {
  expect(items(text)).toEqual(expected);
});

// "1 - B" costs two reports: one for the line itself and one for item 1, which is left without an
// answer. The latter is found last but expected first, as problems come in the order of lines.
test('tells the lines that cost an item or an answer', () => {
  const text = page('1. one\n2. two', '1 - B\n2-D\n3-A', 'A. Ant\nB) Bee');
  expect(matching.read(text).problems).toEqual([
    {
      line: 4,
      text: '1. one',
      expected: 'This item has no answer. Add "1-" and its letter below "ANSWERS:".',
    },
    { line: 9, text: 'B) Bee', expected: 'Choices look like "A. Text", without blanks in front.' },
    {
      line: 12,
      text: '1 - B',
      expected: 'Answers look like "1-B": a number, a dash and a letter, without blanks.',
    },
    { line: 13, text: '2-D', expected: 'No choice below "RIGHT:" has this letter.' },
    { line: 14, text: '3-A', expected: 'No item below "LEFT:" has this number.' },
  ]);
  // The words of the parts are found in any case and anywhere in a line, and the report quotes
  // them as typed.
  const [problem] = matching.read(page('1. one', '1-A').replace('them.', 'those on the left: now')).problems;
  expect(problem.expected).toBe('"left:" begins a part of the page. Use another word in this line.');
});

test('every "MATCH:" begins a group with answers of its own', () => {
  const second = page('1. three\n2. four', '1-C\n2-A').replace('them', 'these');
  const text = `${page('1. one\n2. two', '1-A\n2-B')}\n\n${second}`;
  expect(items(text)).toEqual(['0 one=A', '1 two=B', '0 three=C', '1 four=A']);
  const { questions, problems } = matching.read(text);
  expect(problems).toEqual([]);
  expect(questions[2]).toMatchObject({
    question: 'Match these.',
    totalPairs: 2,
    allLeftItems: ['three', 'four'],
  });
  // Writing and reading again must give equal questions, with both groups still apart.
  expect(matching.read(matching.write(questions)).questions).toEqual(questions);

  const unclear = matching.read(text.replace('2-A', '2 A'));
  expect(unclear.problems.map(({ line, text }) => [line, text])).toEqual([
    [20, '2. four'],
    [29, '2 A'],
  ]);
});

// A second "LEFT:" without "MATCH:" ends the answers, so its "1-B" cannot replace "1-A". A
// repeated number or letter is reported at its second place.
test('no answer is replaced without a word', () => {
  const again = page('1. one', '1-A\n\nLEFT:\n1. two\nRIGHT:\nA. Ant\nB. Bee\nANSWERS:\n1-B');
  expect(items(again)).toEqual(['0 one=A']);
  expect(matching.read(again).problems.map(({ text }) => text)).toEqual(['LEFT:']);
  expect(matching.read(page('1. one\n1. two', '1-A\n1-B')).problems.map(({ text }) => text)).toEqual([
    '1. two',
    '1-B',
  ]);
  const twoAs = matching.read(page('1. one', '1-A', 'A. Ant\nA. Bee'));
  expect(twoAs.problems.map(({ text }) => text)).toEqual(['A. Bee']);
});

// Neither record has `leftItem`. In the second, the sorted texts make Ant "A" and Bee "B", so both
// records give the same items.
test.each([
  {
    leftItems: ['one', 'two'],
    rightItems: [
      { letter: 'A', text: 'Ant' },
      { letter: 'B', text: 'Bee' },
    ],
    answers: { 2: 'a', 1: 'B' },
  },
  {
    pairs: [
      { left: 'one', right: 'Bee' },
      { left: 'two', right: 'Ant' },
    ],
  },
])('a grouped question of an older record becomes text', record => {
  const text = matching.write([{ type: 'matching', question: '', ...record }]);
  expect(items(text)).toEqual(['0 one=B', '1 two=A']);
});
