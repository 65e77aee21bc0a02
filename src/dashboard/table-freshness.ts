import { changeCount, storage } from '../core/store';

let drawn: unknown[] = [];

/**
 * Whether the table of this section shows the lists as they are; from now on it does. Most readings bring nothing
 * new, and a thousand rows need not be looked at to see it.
 */
export function isTableCurrent(section: string): boolean {
  const now = [section, storage.students, storage.lessons, storage.results, changeCount()];
  const same = now.every((value, index) => value === drawn[index]);
  drawn = now;
  return same;
}
