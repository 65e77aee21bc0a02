/*
 * Pins exact hashes and one shuffled order, so that a change to the arithmetic, which would
 * reorder what existing seeds give, fails here.
 */
import { expect, test } from 'vitest';
import { createSeededPRNG, generateHash, hashStringSeed, seededShuffle } from './seeded-random';

test.each([
  [undefined, 0],
  ['', 0],
  ['a', 97],
  ['abc', 96354],
  ['ñ', 241],
  ['DEMO101_SET_2', 995401829],
  ['123456789012_ABC123', -2052289965],
])('%s hashes to %i', (text, hash) => {
  expect(hashStringSeed(text)).toBe(hash);
});

test('a file stamp is hexadecimal, also at the edge of 32 bits', () => {
  // The last text hashes to -2147483648; its absolute value exceeds a signed 32-bit number, yet
  // prints without a sign.
  expect(['', 'abc', 'polygenelubricants'].map(generateHash)).toEqual(['0', '17862', '80000000']);
});

test('a seed always gives the same order and leaves the list alone', () => {
  const list = [0, 1, 2, 3, 4];
  expect(seededShuffle(list, createSeededPRNG(hashStringSeed('DEMO101_SET_2')))).toEqual([3, 4, 2, 1, 0]);
  expect(list).toEqual([0, 1, 2, 3, 4]);
});
