import { expect, test } from 'vitest';
import { minimumWords } from './minimum-words';

test.each([
  ['Why? (Minimum 150 words)', 150],
  ['Answer in 3 parts, min of 80words', 80],
  ['Answer in 200 words', 200],
  ['Give 3 reasons', null],
])('%s: %s', (question, words) => {
  expect(minimumWords(question)).toBe(words);
});
