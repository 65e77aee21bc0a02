/*
 * Pins how minimumWords treats wordings of an essay prompt: a lower bound wins over an upper one
 * beside it, a range gives its first number, and an upper bound alone gives null.
 */
import { expect, test } from 'vitest';
import { minimumWords } from './minimum-words';

// 1898 has four digits, so it can't open a range, which takes two or three: 150 is the count.
test.each([
  ['Why? (Minimum 150 words)', 150],
  ['Answer in 3 parts, min of 80words', 80],
  ['Answer in 200 words', 200],
  ['Give 3 reasons', null],
  ['Explain in not more than 100 words', null],
  ['Give at least 3 reasons (maximum of 100 words)', null],
  ['Why? (100 words or less)', null],
  ['Why? (max. 100 words)', null],
  ['Limit your answer to 100 words', null],
  ['Write within 100–150 words', 100],
  ['What happened in 1898 - 150 words', 150],
  ['Do not copy, and write more than 100 words', 100],
  ['Write not less than 100 words', 100],
  ['Write at least 50 words but do not exceed 100 words', 50],
  ['Write at least 100 and at most 150 words', 100],
])('%s: %s', (question, words) => {
  expect(minimumWords(question)).toBe(words);
});
