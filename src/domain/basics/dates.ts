import type { Lesson } from '../lessons/lesson';

export const DAY_MS = 24 * 60 * 60 * 1000;

/** The instant that a stored start time names; what can't be read counts as now. */
export function parseStartTimeMs(startTime: unknown): number {
  if (typeof startTime === 'number' && startTime > 0) return startTime;
  if (typeof startTime !== 'string') return Date.now();
  const text = startTime.trim();
  const time = /^\d{10,13}$/.test(text) ? Number(text) : parseStamp(text);
  return time > 0 ? time : Date.now();
}

/** A moment as the platform stamps its records: in UTC, with or without saying so. NaN for what can't be read. */
export const parseStamp = (stamp: unknown): number =>
  typeof stamp === 'number'
    ? stamp
    : Date.parse(String(stamp).replace(/^(\d{4}-\d\d-\d\d)[ T](\d\d:\d\d:\d\d(\.\d+)?)$/, '$1T$2Z'));

type StoredDate = string | number | null | undefined;

export const MANILA = 'Asia/Manila';

/** Schools run on Manila's time, which has known no summer time since 1990. */
export const MANILA_MS = 8 * 60 * 60 * 1000;

const hasZone = (text: string) => /:\d\d.*(z|gmt|utc|[+-]\d\d:?\d\d)/i.test(text);

/**
 * A lesson's date; a day alone gets the time of day given. What names no zone is Manila's time: many a school
 * computer stands on the zone that it was sold with.
 */
function parseLessonDate(value: StoredDate, timeOfDay: number): Date | null {
  if (!value || value === 'null' || value === 'undefined') return null;
  const text = String(value).trim();
  const day = /^(\d{4})-(\d\d)-(\d\d)$/.exec(text);
  if (day) {
    return new Date(Date.UTC(Number(day[1]), Number(day[2]) - 1, Number(day[3])) + timeOfDay - MANILA_MS);
  }
  const date = new Date(value);
  if (Number.isNaN(date.getTime())) return null;
  if (typeof value === 'number' || hasZone(text)) return date;
  return new Date(date.getTime() - date.getTimezoneOffset() * 60_000 - MANILA_MS);
}

export const parseLessonStartDate = (value: StoredDate): Date | null => parseLessonDate(value, 0);
export const parseLessonEndDate = (value: StoredDate): Date | null => parseLessonDate(value, DAY_MS - 1);

type Dated = Pick<Lesson, 'endDate'>;

export function lessonEnd(lesson: Dated): Date | null {
  return parseLessonEndDate(lesson.endDate);
}

/** `now` must be the platform's time, as everywhere here: a device's clock can be a month off. */
export function isLessonExpired(lesson: Dated | null | undefined, now: number): boolean {
  const end = lesson && lessonEnd(lesson);
  return Boolean(end && now > end.getTime());
}

export const RETENTION_DAYS = 15;

/** Lessons go 15 days after their end. */
export function isDueForDeletion(lesson: Dated, now: number): boolean {
  const end = lessonEnd(lesson);
  return Boolean(end && now - end.getTime() >= RETENTION_DAYS * DAY_MS);
}

/** The value of a date-and-time field for a lesson: Manila's time to the minute. */
export const lessonFieldValue = (date: Date): string =>
  new Date(date.getTime() + MANILA_MS).toISOString().slice(0, 16);

/** "2026-2027" for 2026-06-01: Philippine school years begin in June. */
export function schoolYearOf(date: string): string {
  const [year, month] = date.split('-').map(Number);
  const start = month >= 6 ? year : year - 1;
  return `${start}-${start + 1}`;
}

let dayFormat: Intl.DateTimeFormat | undefined;

/** A day in Manila, as this browser writes days. */
export function formatDay(date: Date | number): string {
  // Made when it is needed: the first one of a visit costs a slow phone a tenth of a second.
  dayFormat ??= new Intl.DateTimeFormat(undefined, { timeZone: MANILA });
  return dayFormat.format(date);
}
