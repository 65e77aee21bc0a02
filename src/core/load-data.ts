/*
 * Fills the shared storage with a teacher's students, lessons and results. Results come last,
 * since they are read together with their lessons.
 */
import { readLesson } from '../domain/lesson';
import { readResult } from '../domain/result';
import { readStudent } from '../domain/student';
import { apiClient } from './rest';
import { storage } from './store';

export async function loadAllData(forceReload = false): Promise<void> {
  // A call during a load returns at once, before the data is there, even with `forceReload`.
  if (storage.isLoading || (storage.isLoaded && !forceReload) || !storage.currentTeacher) return;
  storage.isLoading = true;
  try {
    storage.students = (await apiClient.getStudents()).students.map(readStudent);
    storage.lessons = (await apiClient.getLessons()).lessons.map(readLesson);
    const { results } = await apiClient.getResults();
    const lessons = new Map(storage.lessons.map(lesson => [lesson.id, lesson]));
    storage.results = results.map((row: { lesson_id: number }) =>
      readResult(row, lessons.get(row.lesson_id)),
    );
    storage.isLoaded = true;
  } finally {
    storage.isLoading = false;
  }
}
