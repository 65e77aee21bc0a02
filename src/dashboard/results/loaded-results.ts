import { isLessonExpired } from '../../core/platform-time';
import { storage } from '../../core/store';
import { formatDay, parseStamp } from '../../domain/basics/dates';
import { byAlphabet } from '../../domain/basics/order';
import { isCompleted, lessonIdOf } from '../../domain/results/result-row';
import type { Result } from '../../domain/results/result-types';

/** The result as it is held now: each reading of the lists may bring another record. */
export const resultOf = (id: Result['id']): Result | undefined =>
  storage.results.find(result => result.id === id);

/**
 * Tells the title that a result's lesson has now, so that a class stays together when the title is mended while
 * students answer. A result that outlives its lesson has its own.
 */
export function lessonTitles(): (result: Result) => string {
  const titles = new Map(storage.lessons.map(({ id, title }) => [String(id), title]));
  return result => titles.get(lessonIdOf(result)) || result.lessonTitle || 'Unknown Lesson';
}

export const byStudentName = (a: Result, b: Result): number =>
  byAlphabet(a.studentName || '', b.studentName || '');

export const countOfResults = (count: number): string => `${count} result${count === 1 ? '' : 's'}`;

export const completedResults = (): Result[] => storage.results.filter(isCompleted);

const listedLesson = (result: Result) => storage.lessons.find(({ id }) => String(id) === lessonIdOf(result));

const lessonCodeOf = (result: Result): string => listedLesson(result)?.code || result.lessonCode || 'no code';

/** Said before and after a result or an attempt is deleted: an ended lesson refuses whoever begins anew. */
export const endedLessonNote = (...results: (Result | undefined)[]): string =>
  results.some(result => result && isLessonExpired(listedLesson(result)))
    ? 'This lesson has ended. Before it can be taken again, give it a later end date.'
    : '';

/** Two quarters' lessons may have one title and one code: then only the day tells them apart. */
export function codeAndDay(results: Result[]): string {
  const days = results.map(({ date }) => parseStamp(date)).filter(Boolean);
  return [lessonCodeOf(results[0]), ...(days.length ? [formatDay(Math.min(...days))] : [])].join(', ');
}

/** Tells the title of a result's lesson, after its code where another lesson has the same: long titles are cut short. */
export function lessonNames(): (result: Result) => string {
  const titleOf = lessonTitles();
  const counts = new Map<string, number>();
  for (const { title } of storage.lessons) counts.set(title, (counts.get(title) ?? 0) + 1);
  return result => {
    const title = titleOf(result);
    return (counts.get(title) ?? 0) > 1 ? `${lessonCodeOf(result)}: ${title}` : title;
  };
}
