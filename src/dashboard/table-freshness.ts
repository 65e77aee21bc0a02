import { changeCount, storage } from '../core/store';

let drawnLists: unknown[] = [];

const listsFor = (section: string) => [
  section,
  storage.students,
  storage.lessons,
  storage.results,
  changeCount(),
];

/** To be called whenever this section has been drawn from the lists. */
export function markTableCurrent(section: string): void {
  drawnLists = listsFor(section);
}

/** Most readings bring nothing new, and a thousand rows need not be looked at to see it. */
export const isTableCurrent = (section: string): boolean =>
  listsFor(section).every((value, index) => value === drawnLists[index]);
