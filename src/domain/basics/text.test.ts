import { expect, it } from 'vitest';
import { searchText } from './text';

it.each([
  ['Peña', 'PENA'],
  ['Newton’s Laws', "newton's laws"],
  ["O'Brien", 'O’Brien'],
])('a search finds %s by %s', (text, term) => {
  expect(searchText(text)).toBe(searchText(term));
});
