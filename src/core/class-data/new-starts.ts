import { abortAfter } from '../api/abort-after';
import { apiClient, teacherId } from '../api/client';
import { storage } from '../store';
import { teacherClass } from './teacher-class';

const TIME_LIMIT_MS = 15_000;

/** The platform puts the newest results first. Who has begun stands in the list's beginning, and the rest isn't sent. */
async function readBeginning(): Promise<string> {
  const url = `${apiClient.baseUrl}/results?teacher_id=${await teacherId()}`;
  return abortAfter(TIME_LIMIT_MS, async signal => {
    const { body } = await fetch(url, { signal, cache: 'no-store' });
    const reader = body!.getReader();
    const { value } = await reader.read();
    await reader.cancel();
    return new TextDecoder().decode(value);
  });
}

/** Has the next poll read the lessons in which somebody has begun, and answers which these are. */
export async function findNewStarts(): Promise<string> {
  const text = await readBeginning();
  const [ids, lessons] = [/"id":"?(\d+)/g, /"lesson_id":"?(\d+)/g].map(field =>
    [...text.matchAll(field)].map(([, id]) => id),
  );
  const known = new Set(storage.results.map(({ id }) => String(id)));
  const begun = lessons.filter((_, row) => !known.has(ids[row]));
  for (const id of begun) teacherClass.toRead.add(id);
  return begun.join();
}
