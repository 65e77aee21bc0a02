/*
 * One instant in three spellings, 17:00 UTC, must read as 1:00 the next day in Manila; unreadable
 * or missing values give the fallback.
 */
import { expect, it } from 'vitest';
import { formatDateTime, formatStoredDay } from './format-date-time';

it('shows a stamp of the platform in Manila’s time, whether or not it names its zone', () => {
  for (const stamp of ['2024-03-01 17:00:00', '2024-03-01T17:00:00.000Z', Date.UTC(2024, 2, 1, 17)]) {
    expect(formatDateTime(stamp)).toBe('3/2/2024, 1:00:00 AM');
    expect(formatStoredDay(stamp, '-')).toBe('3/2/2024');
  }
  expect([formatDateTime('soon'), formatStoredDay(null, '-')]).toEqual(['N/A', '-']);
});
