import { expect, it } from 'vitest';
import { isQuotaError, withAdvice } from './ai';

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

it.each([
  ['API key not valid. Please pass a valid API key.', 'Check your API key, or choose another AI engine.'],
  ['API error: 401', 'Check your API key, or choose another AI engine.'],
  ['Request too large', 'Try again with a shorter text or fewer files.'],
  ['Failed to fetch', 'Check your internet connection and try again.'],
  ['The model is overloaded. Please try again later.', 'What you entered is still here.'],
  ['API error: 502', 'What you entered is still here: please try again in a minute.'],
])('after "%s" a teacher reads what to do', (message, advice) => {
  expect(withAdvice(message)).toBe(`${message.replace(/\.$/, '')}. ${advice}`);
});
