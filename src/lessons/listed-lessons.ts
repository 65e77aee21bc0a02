import { storage } from '../core/store';
import type { Lesson } from '../domain/lessons/lesson';
import { editor } from './editor/editor-state';

export const lessonById = (id: unknown): Lesson | undefined =>
  storage.lessons.find(lesson => String(lesson.id) === String(id));

/** The lesson open for editing. It may have got its real id since. */
export const editedLesson = (): Lesson | undefined =>
  editor.editingLessonId === null
    ? undefined
    : (lessonById(editor.editingLessonId) ??
      storage.lessons.find(lesson => lesson.code === editor.currentEditingLesson?.code));

/** A local id, until the platform gives one. */
export function newLessonId(): number {
  let id = Date.now();
  while (lessonById(id)) id += 1;
  return id;
}

export const hasResults = ({ id }: Lesson): boolean =>
  storage.results.some(({ lessonId }) => String(lessonId) === String(id));
