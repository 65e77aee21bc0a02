import { expect, it } from 'vitest';
import { searchText } from './text';

it.each([
  ['Peña', 'PENA'],
  ['Newton’s Laws', "newton's laws"],
  ["O'Brien", 'O’Brien'],
  ['Week 1 – Planets', 'week 1 - pl'],
  ['Dela Cruz,  Juan M.', 'dela cruz juan'],
  ['Dela Cruz, Juan M.', 'Dela Cruz,'],
])('a search finds %s by %s', (text, term) => {
  expect(searchText(text)).toContain(searchText(term));
});
