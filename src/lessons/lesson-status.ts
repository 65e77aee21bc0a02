/*
 * Sorts a lesson, for a given moment, into draft, expired, upcoming or active, and tells how long
 * an ended one stays.
 */
import { DAY_MS, lessonEnd, parseLessonStartDate, RETENTION_DAYS } from '../domain/basics/dates';
import type { Lesson } from '../domain/lessons/lesson';
import { hasResults } from './listed-lessons';

export interface LessonStatus {
  label: 'DRAFT' | 'Expired' | 'Upcoming' | 'Active';
  /** how long an ended lesson stays */
  countdown?: string;
}

export function lessonStatus(lesson: Lesson, now: number): LessonStatus {
  if (lesson.status === 'draft') return { label: 'DRAFT' };
  const end = lessonEnd(lesson)?.getTime();
  if (end !== undefined && now > end) {
    // Only whole days since the end count: with 15 days of retention, 23 hours after the end still
    // gives 15, and 14 days and 23 hours gives 1.
    const days = RETENTION_DAYS - Math.floor((now - end) / DAY_MS);
    // Those with results go only once their teacher has a backup.
    const afterwards = hasResults(lesson) ? 'Results need a backup' : 'Deleting soon...';
    return { label: 'Expired', countdown: days > 0 ? `${days} days until auto-delete` : afterwards };
  }
  const start = parseLessonStartDate(lesson.startDate);
  return { label: start && now < start.getTime() ? 'Upcoming' : 'Active' };
}
