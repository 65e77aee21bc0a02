import { abortAfter } from '../api/abort-after';
import { apiClient, teacherId } from '../api/client';
import type { List } from '../api/polled-lists';
import { storage } from '../store';
import { teacherClass } from './teacher-class';

/** Always the same object, which `readList` takes for an unchanged list. */
const NONE: List = {};

/**
 * Has the next poll read the lessons in which somebody has begun. The platform puts the newest results first, so the
 * beginning of the list tells, and the rest isn't sent.
 */
export async function findNewStarts(): Promise<List> {
  const url = `${apiClient.baseUrl}/results?teacher_id=${await teacherId()}`;
  const text = await abortAfter(15_000, async signal => {
    const { body } = await fetch(url, { signal, cache: 'no-store' });
    const reader = body!.getReader();
    const { value } = await reader.read();
    await reader.cancel();
    return new TextDecoder().decode(value);
  });
  const knownIds = new Set(storage.results.map(({ id }) => String(id)));
  // The text ends somewhere within a row. Only rows that have both ids count.
  const rows = [...text.matchAll(/"id":"?(\d+)[^{}]*?"lesson_id":"?(\d+)/g)];
  const lessonIds = rows.flatMap(([, id, lessonId]) => (knownIds.has(id) ? [] : lessonId));
  for (const id of lessonIds) teacherClass.lessonsToRead.add(id);
  return lessonIds.length ? {} : NONE;
}
