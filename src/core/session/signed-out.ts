import { readJson, readKey, writeKey } from '../device/browser-storage';
import { nextSaveTime, noteSaveTime } from '../device/save-time';
import { KEYS } from '../device/storage-keys';

/** Stands for every student: a username on the device would let the next one in. */
export const STUDENT = 'student';

/**
 * When this teacher, by email, or a student last logged out, in whichever tab; 0 for never. `text` is what the store
 * holds, or held.
 */
export function signedOutAt(who: string, text = readKey('localStorage', KEYS.signedOutAt)): number {
  try {
    const time = JSON.parse(text || '{}')[who] || 0;
    // Where the clock has been set back since, what is saved from now on still counts as later.
    noteSaveTime(time);
    return time;
  } catch {
    return 0;
  }
}

export function noteSignOut(who: string): void {
  const times = readJson<object>('localStorage', KEYS.signedOutAt);
  writeKey('localStorage', KEYS.signedOutAt, JSON.stringify({ ...times, [who]: nextSaveTime() }));
}

/** Whether another tab has just told that they logged out there. */
export const isSignOutOf = (who: string, { key, oldValue, newValue }: StorageEvent): boolean =>
  key === KEYS.signedOutAt && signedOutAt(who, newValue) > signedOutAt(who, oldValue);

/** For the next person. After a reload, Firefox fills the fields again with what the last one typed. */
export function loadAnew(): void {
  // Chromium keeps the history entry's state over this load, and with it the name of the last person.
  history.replaceState(null, '');
  location.replace(location.pathname + location.search);
}
