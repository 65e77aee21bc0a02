/*
 * Pins down which failures count as a used-up quota: texts in any letter case, or an object's
 * message, with its `error` read when the message is empty.
 */
import { expect, it } from 'vitest';
import { isQuotaError } from './ai';

// "resource exhausted" with a space fails, as the pattern asks for the underscore.
it.each([
  [new Error('You exceeded your current QUOTA'), true],
  [{ message: '', error: 'Rate Limit hit' }, true],
  ['HTTP 429', true],
  ['RESOURCE_EXHAUSTED', true],
  ['resource exhausted', false],
  [{ message: 'Bad key', error: 'quota' }, false],
  [undefined, false],
])('%o is a quota error: %s', (failure, expected) => {
  expect(isQuotaError(failure)).toBe(expected);
});
