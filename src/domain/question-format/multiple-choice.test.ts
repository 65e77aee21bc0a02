/*
 * Runs small texts through the read method of two page formats and checks what comes back: the
 * questions, shown as short strings, and the problems, by line number. A refused question is
 * missing from the questions and leaves a problem that says why, while an unread or doubtful line
 * leaves a problem only. The multiple choice cases come first; the last table shows what the
 * true-or-false format makes of the same kind of text.
 */
import { expect, test } from 'vitest';
import { multipleChoice } from './multiple-choice';
import { trueFalse } from './true-false';

/** Each choice in brackets, the right one with a star. */
const show = (format: typeof multipleChoice, text: string) =>
  format.read(text).questions.map(({ question, options, correctAnswer }) => {
    // The star goes inside the bracket, before the text, so "A) x [correct]" above "B) y" shows as
    // "[*x][y]".
    return `${question} ${options?.map((option, i) => `[${i === correctAnswer ? '*' : ''}${option}]`).join('')}`;
  });

// "A) w   C) y" above "B) x   D) z" is split into four parts and sorted by letter, hence
// [w][x][y][z]. The indented "Q: 2" opens no question, and the choices below it must not reach
// question 1.
test.each([
  [
    'lower case, blanks and a mark without a blank',
    'q:  Two? \n\n  a)one\n\tb)  two[CORRECT]\r\n',
    ['Two? [one][*two]'],
  ],
  [
    'no blank line between questions',
    'Q: 1\nA) x [correct]\nB) y\nQ: 2\nA) x\nB) y [correct]',
    ['1 [*x][y]', '2 [x][*y]'],
  ],
  ['a mark at the beginning is text', 'Q: 1\nA) [correct] x\nB) y [correct]', ['1 [[correct] x][*y]']],
  ['a refused question leaves the others', 'Q: 1\nA) x\nB) y\n\nQ: 2\nA) x [correct]\nB) y', ['2 [*x][y]']],
  [
    'an indented question is lost with its choices',
    'Q: 1\nA) x [correct]\nB) y\n Q: 2\nA) x\nB) y [correct]',
    ['1 [*x][y]'],
  ],
  ['two choices on a line, across', 'Q: 1\nA) w\tB) x\nC) y\t\tD) z [correct]', ['1 [w][x][y][*z]']],
  ['a point and a bracket', 'Q: 1\nA.) w   C.) y\nB.) x [correct]', ['1 [w][*x][y]']],
  ['two choices on a line, down', 'Q: 1\nA) w [correct]   C) y\nB) x   D) z', ['1 [*w][x][y][z]']],
  ['text before the first question', 'Quiz 1\nQ: 1\nA) x [correct]\nB) y', ['1 [*x][y]']],
  ['no text', '', []],
])('%s', (_, text, questions) => {
  expect(show(multipleChoice, text)).toEqual(questions);
});

test.each([
  ['a letter left out', 'Q: 1\nA) x [correct]\nB) y\nD) z', 4, 'The next choice must begin with "C)".'],
  [
    'two marks',
    'Q: 1\nA) x [correct]\nB) y [correct]',
    3,
    'Only one choice of a question can be marked [correct].',
  ],
  ['no mark', '\nQ: 1\nA) x\nB) y', 2, 'Write [correct] after the right choice of this question.'],
  [
    'one choice',
    'Q: 1\nA) x [correct]',
    1,
    'This question needs at least two choices below it: "A) …" and "B) …".',
  ],
  [
    'no question',
    'Q:\nA) x [correct]\nB) y',
    1,
    'Begin each question with "Q:" and write it on the same line.',
  ],
])('%s refuses the question and says why', (_, text, line, expected) => {
  const { questions, problems } = multipleChoice.read(text);
  expect(questions).toEqual([]);
  expect(problems).toMatchObject([{ line, question: 1, text: text.split('\n')[line - 1], expected }]);
});

test('a line that is not read is named, and the question stands', () => {
  const { questions, problems } = multipleChoice.read('Q: 1\nA) x [correct]\nB) y\nBecause of z');
  expect(questions).toHaveLength(1);
  expect(problems.map(({ line, text }) => [line, text])).toEqual([[4, 'Because of z']]);
  // The second "4" is reported but kept as a choice.
  const twice = multipleChoice.read('Q: 1\nA) 4 [correct]\nB) 5\nC) 4');
  expect(twice.problems.map(({ line }) => line)).toEqual([4]);
  // Single blanks don't split a line, so " E)" stays within the text of D and is found there.
  const behind = multipleChoice.read('Q: 1\nA) v\nB) w\nC) x\nD) y E) z [correct]');
  expect(behind.problems.map(({ line }) => line)).toEqual([5]);
  const together = multipleChoice.read('Q: 1\nA) 5 N [correct]\nB) 10 NC. 50 N D. 100 N');
  expect(together.problems.map(({ line }) => line)).toEqual([3]);
});

test('a fifth choice in columns is named, and its mark goes to no other', () => {
  const { questions, problems } = multipleChoice.read('Q: 1\nA) v\tC) x\tE) z [correct]\nB) w\tD) y');
  expect(questions).toEqual([]);
  expect(problems.map(({ line }) => line)).toEqual([1, 2]);
});

// A pair that says true and false is cut down to True and False in that order, and the star moves
// along with its choice. Other pairs, such as "Not true" and "True", and sets of three keep their
// wording, yet the type is still true-false.
test.each([
  ['Q: 1\nA) It is true [correct]\nB) false', '1 [*True][False]'],
  ['Q: 1\nA) True\nB) False [correct]', '1 [True][*False]'],
  ['Q: 1\nA) False [correct]\nB) True', '1 [True][*False]'],
  ['Q: 1\nA) False\nB) True, not false [correct]', '1 [*True][False]'],
  ['Q: 1\nA) Not true\nB) True [correct]', '1 [Not true][*True]'],
  ['Q: 1\nA) Yes\nB) No [correct]', '1 [Yes][*No]'],
  ['Q: 1\nA) True\nB) False [correct]\nC) Maybe', '1 [True][*False][Maybe]'],
])('true or false: %j', (text, question) => {
  expect(show(trueFalse, text)).toEqual([question]);
  expect(trueFalse.read(text).questions[0].type).toBe('true-false');
});
