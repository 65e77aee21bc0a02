/*
 * Pins how stored dates become instants and how they are shown again. Start times go through
 * `parseStamp`, which takes a full stamp without a zone as UTC, while lesson dates without a zone
 * are Manila's time. The lesson cases therefore repeat under several device zones, and expiry is
 * checked against a fixed `now`.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { formatTime } from './clock';
import {
  isLessonExpired,
  lessonFieldValue,
  parseLessonEndDate,
  parseLessonStartDate,
  parseStartTimeMs,
} from './dates';

// Schools run on Manila time, eight hours ahead of UTC.
const now = Date.parse('2024-06-01T00:00:00Z');

// Unreadable starts fall back to `Date.now()`, so the clock must stand still for them to equal
// `now` exactly.
beforeEach(() => vi.useFakeTimers({ now }));
afterEach(() => vi.useRealTimers());

// Without seconds, "2024-03-01T08:00" misses the UTC pattern and is read in the zone of the
// process: this case holds only where that is Manila's. Ten digits count as milliseconds too,
// hence January 1970.
it.each([
  ['2024-03-01 08:00:00', '2024-03-01T08:00:00Z'],
  ['2024-03-01T08:00:00', '2024-03-01T08:00:00Z'],
  ['2024-03-01 08:00:00.5', '2024-03-01T08:00:00.5Z'],
  ['2024-03-01 08:00:00+08:00', '2024-03-01T00:00:00Z'],
  ['2024-03-01T08:00:00+08:00', '2024-03-01T00:00:00Z'],
  ['2024-03-01T08:00', '2024-03-01T00:00:00Z'],
  [' 1709280000000 ', '2024-03-01T08:00:00Z'],
  [1709280000000, '2024-03-01T08:00:00Z'],
  ['1709280000', '1970-01-20T18:48:00Z'],
  ['soon', now],
  [-5, now],
  ['', now],
  [{}, now],
])('a stored start of %j is %s', (stored, instant) => {
  expect(parseStartTimeMs(stored)).toBe(new Date(instant).getTime());
});

// A day alone ends at 23:59:59.999 in Manila, which is 15:59:59.999 UTC, and starts at 16:00 UTC
// the day before. February 31 rolls over to March 2.
it.each([
  ['2024-05-31', '2024-05-31T15:59:59.999Z', '2024-05-30T16:00:00Z'],
  ['2024-02-31', '2024-03-02T15:59:59.999Z', '2024-03-01T16:00:00Z'],
  ['2024-05-31T17:00', '2024-05-31T09:00:00Z', '2024-05-31T09:00:00Z'],
  ['2024-05-31 17:00:30', '2024-05-31T09:00:30Z', '2024-05-31T09:00:30Z'],
  ['May 31, 2024 5:00 PM', '2024-05-31T09:00:00Z', '2024-05-31T09:00:00Z'],
  ['2024-05-31T17:00:00Z', '2024-05-31T17:00:00Z', '2024-05-31T17:00:00Z'],
  ['2024-05-31T17:00-05:00', '2024-05-31T22:00:00Z', '2024-05-31T22:00:00Z'],
  [1717146000000, '2024-05-31T09:00:00Z', '2024-05-31T09:00:00Z'],
  ['null', null, null],
  ['someday', null, null],
])(
  'a lesson date of %s ends at %s and starts at %s, whatever the zone of the device',
  (stored, end, start) => {
    for (const zone of ['Asia/Manila', 'America/Los_Angeles', 'UTC']) {
      vi.stubEnv('TZ', zone);
      expect(parseLessonEndDate(stored)).toEqual(end && new Date(end));
      expect(parseLessonStartDate(stored)).toEqual(start && new Date(start));
    }
    vi.unstubAllEnvs();
  },
);

it('the editor shows a lesson’s date in Manila’s time', () => {
  vi.stubEnv('TZ', 'America/Los_Angeles');
  expect(lessonFieldValue(new Date('2024-05-31T09:00:00Z'))).toBe('2024-05-31T17:00');
  vi.unstubAllEnvs();
});

it('a lesson is open through its last millisecond', () => {
  // The second case ends exactly at `now`, 08:00 in Manila being 00:00 UTC, and the comparison is
  // strict.
  expect(isLessonExpired({ endDate: '2024-06-01' }, now)).toBe(false);
  expect(isLessonExpired({ endDate: '2024-06-01T08:00' }, now)).toBe(false);
  expect(isLessonExpired({ endDate: '2024-05-31' }, now)).toBe(true);
  expect(isLessonExpired({ endDate: null }, now)).toBe(false);
});

it.each([
  [undefined, '0:00'],
  ['90', '1:30'],
  [599, '9:59'],
  [3600, '60:00'],
  [12.7, '0:12'],
])('%s seconds read %s', (seconds, text) => {
  expect(formatTime(seconds)).toBe(text);
});
