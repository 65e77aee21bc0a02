import { storage } from '../../../core/store';
import { plain } from '../../../domain/results/grading-rules';
import { field } from '../../../ui/elements';

/** Students copy codes from a board, where O and 0, I and 1 look alike. */
const SIGNS = 'ABCDEFGHJKLMNPQRSTUVWXYZ23456789';

/** Six characters that none of the teacher's lessons has. */
export function generateUniqueClassroomCode(): string {
  const code = Array.from({ length: 6 }, () => SIGNS[Math.floor(Math.random() * SIGNS.length)]).join('');
  return storage.lessons.some(lesson => lesson.code === code) ? generateUniqueClassroomCode() : code;
}

/** A code pasted from a chat or Word can hold signs that no student can see or type. A stored lesson keeps its own. */
export function readCode(): string {
  const { value, readOnly } = field('lesson-code-input');
  return (readOnly ? value : plain(value)).trim();
}
