import { numberBehind } from '../../domain/people/in-roster';
import { usernamesAt } from '../../domain/people/username';
import { storage } from '../store';

/**
 * The LRN of a student who signs in with it, though a colleague's class has it too and the import has put an ending behind
 * it. Where a classmate has the same LRN by mistake, only the whole username tells them apart.
 */
export function shownUsername(username: string): string {
  const lrn = numberBehind(username);
  if (lrn === username) return username;
  // Whoever types the LRN at the sign-in may mean this student, and no other of the class.
  const isFoundByLrn =
    usernamesAt(storage.currentTeacher?.id, lrn).includes(username) &&
    !storage.students.some(student => student.lrn === lrn);
  return isFoundByLrn ? lrn : username;
}
