import { changeCount, storage } from '../core/store';

let drawnLists: unknown[] = [];

/**
 * Whether the table of this section shows the lists as they are; from now on it does. Most readings bring nothing
 * new, and a thousand rows need not be looked at to see it.
 */
export function isTableCurrent(section: string): boolean {
  const lists = [section, storage.students, storage.lessons, storage.results, changeCount()];
  const isCurrent = lists.every((value, index) => value === drawnLists[index]);
  drawnLists = lists;
  return isCurrent;
}
