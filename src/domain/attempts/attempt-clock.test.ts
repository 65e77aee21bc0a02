/*
 * Checks secondsLeft against a fixed start: 30 minutes are 1800 seconds, and after 1,999 ms only
 * one whole second has gone, leaving 1799.
 */
import { expect, test } from 'vitest';
import { NO_LIMIT, secondsLeft } from './attempt-clock';

const start = Date.UTC(2026, 0, 5, 8);

test.each([
  [30, 10 * 60_000, 1200],
  ['30', 1_999, 1799],
  [1, 60_000, 0],
  [1, 3_600_000, 0],
  [1, -5_000, 60],
  [0, 3_600_000, NO_LIMIT],
  [undefined, 0, NO_LIMIT],
])('%s minutes, %i ms after the start: %i seconds', (minutes, passed, left) => {
  expect(secondsLeft(minutes, start, start + passed)).toBe(left);
});
