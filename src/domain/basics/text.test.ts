/*
 * Passes text and term through `searchText`, as `isFound` requires, to show that accents,
 * punctuation variants, unfinished words and word order don't prevent a match.
 */
import { expect, it } from 'vitest';
import { isFound, searchText } from './text';

it.each([
  ['Peña', 'PENA'],
  ['Newton’s Laws', "newton's laws"],
  ["O'Brien", 'O’Brien'],
  ['Week 1 – Planets', 'week 1 - pl'],
  ['Dela Cruz,  Juan M.', 'dela cruz juan'],
  ['Dela Cruz, Juan M.', 'Dela Cruz,'],
  ['Dela Cruz, Juan M.', 'Juan Dela Cruz'],
  ['Juan M. Dela Cruz', 'Dela Cruz, Juan'],
])('a search finds %s by %s', (text, term) => {
  expect(isFound(searchText(text), searchText(term))).toBe(true);
});
