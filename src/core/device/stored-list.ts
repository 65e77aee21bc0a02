import { rowsIn } from '../../domain/basics/wire';
import { readJson, writeKey } from './browser-storage';
import { placeOf } from './places';
import { TEACHER_KEYS } from './teacher-keys';

/** The records saved under a key. Anything but a JSON list counts as empty, and the next write replaces it. */
export function readStoredList<Entry>(key: string): Entry[] {
  return rowsIn(readJson('localStorage', key)) as Entry[];
}

/** Answers whether the list is stored; after a refusal the earlier list is still there. */
export function writeStoredList(key: string, list: unknown[]): boolean {
  try {
    return writeKey('localStorage', key, JSON.stringify(list));
  } catch {
    // A reply can be nested too deeply to be written out again.
    return false;
  }
}

/** What tools say of records that no later tab will find; empty where they stay in this browser. */
export const guestNote = (): string =>
  placeOf(TEACHER_KEYS.exemplars).includes('@guest-') ? 'Kept until you close this tab' : '';

/** What a tool says when it has saved something. */
export const savedMessage = (text: string): string => (guestNote() ? `${text} ${guestNote()}.` : text);
