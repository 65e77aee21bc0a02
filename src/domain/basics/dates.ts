import type { Lesson } from '../lessons/lesson';

/** The instant that a stored start time names; what can't be read counts as now. */
export function parseStartTimeMs(startTime: unknown): number {
  if (typeof startTime === 'number' && startTime > 0) return startTime;
  if (typeof startTime !== 'string') return Date.now();
  const text = startTime.trim();
  const time = /^\d{10,13}$/.test(text) ? Number(text) : Date.parse(inUtc(text));
  return time > 0 ? time : Date.now();
}

/** The platform writes start times in UTC, with or without saying so. */
function inUtc(text: string): string {
  if (/^\d{4}-\d\d-\d\d \d\d:\d\d:\d\d/.test(text)) return `${text.replace(' ', 'T')}Z`;
  return /^\d{4}-\d\d-\d\dT\d\d:\d\d:\d\d$/.test(text) ? `${text}Z` : text;
}

type StoredDate = string | number | null | undefined;

/** A lesson's date; a day alone gets the time of day given. */
function parseLessonDate(value: StoredDate, ...timeOfDay: number[]): Date | null {
  if (!value || value === 'null' || value === 'undefined') return null;
  const day = typeof value === 'string' && /^(\d{4})-(\d\d)-(\d\d)$/.exec(value.trim());
  if (day) {
    const date = new Date(Number(day[1]), Number(day[2]) - 1, Number(day[3]));
    date.setHours(timeOfDay[0], timeOfDay[1], timeOfDay[2], timeOfDay[3]);
    return date;
  }
  const date = new Date(value);
  return Number.isNaN(date.getTime()) ? null : date;
}

export const parseLessonStartDate = (value: StoredDate): Date | null => parseLessonDate(value, 0, 0, 0, 0);
export const parseLessonEndDate = (value: StoredDate): Date | null => parseLessonDate(value, 23, 59, 59, 999);

type Dated = Pick<Lesson, 'endDate'> & { end_date?: unknown };

export function lessonEnd(lesson: Dated): Date | null {
  return parseLessonEndDate((lesson.endDate || lesson.end_date) as StoredDate);
}

export function isLessonExpired(lesson: Dated | null | undefined): boolean {
  const end = lesson && lessonEnd(lesson);
  return Boolean(end && Date.now() > end.getTime());
}

export const DAY_MS = 24 * 60 * 60 * 1000;

export const RETENTION_DAYS = 15;

/** Lessons go 15 days after their end. `now` must be the platform's time: a device's clock can be a month off. */
export function isDueForDeletion(lesson: Dated, now: number): boolean {
  const end = lessonEnd(lesson);
  return Boolean(end && now - end.getTime() >= RETENTION_DAYS * DAY_MS);
}

/** "m:ss"; what is no number counts as 0. */
export function formatTime(seconds: unknown): string {
  const total = Math.floor(Number(seconds) || 0);
  return `${Math.floor(total / 60)}:${String(total % 60).padStart(2, '0')}`;
}
