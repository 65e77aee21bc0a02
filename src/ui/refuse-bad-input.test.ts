/*
 * Types each text key by key, because the check for joined numbers relies on what `beforeinput`
 * events have collected, not on the field's value alone.
 */
import { expect, it } from 'vitest';
import { userEvent } from 'vitest/browser';
import { find, showScreen } from '../testing/screen';
import { isBadInput } from './refuse-bad-input';

it.each([
  ['10', false],
  ['60%', false],
  [' 5', false],
  ['1,000', false],
  ['95/100', true],
  ['2,5', true],
])('"%s" in a number field is bad input: %s', async (typed, isBad) => {
  showScreen('<main><input type="number"></main>');
  await userEvent.type(find('input'), typed);
  expect(isBadInput(find('input'))).toBe(isBad);
});
