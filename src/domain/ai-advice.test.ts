/*
 * Checks that a failure's message is followed by advice that fits its cause, whether the cause is
 * read from the words or from the status.
 */
import { expect, it } from 'vitest';
import { refusedRequest, withAdvice } from './ai-advice';

// "API key quota exceeded" speaks of a key and of a quota, and the quota must win: a new look at
// the key wouldn't help. A message that already says "try again" gets the shorter closing, without
// a second request to do so.
it.each([
  ['API key not valid. Please pass a valid API key.', 'Check your API key, or choose another AI engine.'],
  ['Request had invalid authentication credentials.', 'Check your API key, or choose another AI engine.'],
  ['API error: 401', 'Check your API key, or choose another AI engine.'],
  [
    'API key quota exceeded',
    'The quota of this AI engine is used up. Try again later, or choose another engine where there is a choice.',
  ],
  ['Request too large', 'Try again with a shorter text or fewer files.'],
  [
    'Request payload size exceeds the limit: 20971520 bytes.',
    'Try again with a shorter text or fewer files.',
  ],
  ['API error: 504', 'The AI took too long: give it less to read, or choose another AI engine.'],
  ['Failed to fetch', 'Check your internet connection and try again.'],
  ['The model is overloaded. Please try again later.', 'What you entered is still here.'],
  ['API error: 502', 'What you entered is still here: please try again in a minute.'],
])('after "%s" a teacher reads what to do', (message, advice) => {
  // The full stop is taken off and put back, so messages with and without one both end in exactly
  // one.
  expect(withAdvice(message)).toBe(`${message.replace(/\.$/, '')}. ${advice}`);
});

// An empty reason makes refusedRequest attach the status to the error, and the advice is found
// through that number, as the words name no cause.
it.each([
  [401, 'Check your API key'],
  [413, 'Try again with a shorter text'],
  [429, 'The quota of this AI engine is used up'],
  [504, 'The AI took too long'],
])('a refusal without a reason is explained by its status %i, however it is worded', (status, advice) => {
  expect(withAdvice(refusedRequest('', status, 'The server refused'))).toContain(
    `The server refused. ${advice}`,
  );
});
