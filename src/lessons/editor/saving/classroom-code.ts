import { storage } from '../../../core/store';

const SIGNS = 'ABCDEFGHIJKLMNOPQRSTUVWXYZ0123456789';

/** Six characters that none of the teacher's lessons has. */
export function generateUniqueClassroomCode(): string {
  const code = Array.from({ length: 6 }, () => SIGNS[Math.floor(Math.random() * SIGNS.length)]).join('');
  return storage.lessons.some(lesson => lesson.code === code) ? generateUniqueClassroomCode() : code;
}
