import { storage } from '../core/store';
import type { Lesson } from '../domain/lessons/lesson';
import { editor } from './editor/editor-state';

export const lessonById = (id: unknown): Lesson | undefined =>
  storage.lessons.find(lesson => String(lesson.id) === String(id));

/** A lesson has its time in milliseconds as id until the platform gives it a number of its own. */
export const isLocalId = (id: number): boolean => id > 1e12;

/**
 * The lesson open for editing. It may have got its real id since. One with a real id is not to be found by its code:
 * many a teacher gives each week's quiz the same.
 */
export function editedLesson(): Lesson | undefined {
  const { editingLessonId: id, currentEditingLesson } = editor;
  if (id === null) return undefined;
  const sameCode = ({ code }: Lesson) => isLocalId(id) && code === currentEditingLesson?.code;
  return lessonById(id) ?? storage.lessons.find(sameCode);
}

/** A local id, until the platform gives one. */
export function newLessonId(): number {
  let id = Date.now();
  while (lessonById(id)) id += 1;
  return id;
}

export const hasResults = ({ id }: Lesson): boolean =>
  storage.results.some(({ lessonId }) => String(lessonId) === String(id));
