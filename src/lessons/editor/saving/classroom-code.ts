import { storage } from '../../../core/store';
import { CODE_SIGNS } from '../../../domain/basics/code-signs';
import type { Lesson } from '../../../domain/lessons/lesson';
import { withPlainSigns } from '../../../domain/results/grading-rules';
import { field } from '../../../ui/elements';
import { editedLesson } from '../../listed-lessons';

/** Six characters that none of the teacher's lessons has. */
export function generateUniqueClassroomCode(): string {
  const code = Array.from(
    { length: 6 },
    () => CODE_SIGNS[Math.floor(Math.random() * CODE_SIGNS.length)],
  ).join('');
  return storage.lessons.some(lesson => lesson.code === code) ? generateUniqueClassroomCode() : code;
}

/**
 * A code pasted from a chat or Word can hold signs that no student can see or type, and phones put a full stop behind. A
 * stored lesson keeps its own.
 */
export function readCode(): string {
  const { value, readOnly } = field('lesson-code-input');
  return (readOnly ? value : withPlainSigns(value).replace(/\.\s*$/, '')).trim();
}

/** Phones type capitals by themselves, so codes that differ only in these lead students to the wrong lesson. */
export function mayUseCode(code: string): boolean {
  const input = field('lesson-code-input');
  if (input.readOnly) return true;
  const isAlike = (lesson: Lesson) =>
    lesson.code !== code && lesson.code.toLowerCase() === code.toLowerCase() && lesson !== editedLesson();
  const lookalike = storage.lessons.find(isAlike);
  if (!lookalike) return true;
  const isFine = confirm(
    `⚠️ Students could get the wrong lesson.\n\n"${lookalike.title}" has the code "${lookalike.code}", and phones type capitals by themselves.\n\nUse "${code}" all the same?`,
  );
  if (!isFine) input.focus();
  return isFine;
}
