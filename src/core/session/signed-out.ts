import { readKey } from '../device/browser-storage';
import { KEYS } from '../device/storage-keys';

/**
 * When this teacher last logged out, in whichever tab; 0 for never. `text` is what the store holds, or held: times
 * by e-mail. A tab of an earlier release writes one time, for whoever it may be.
 */
export function teacherSignedOutAt(
  email: string,
  text = readKey('localStorage', KEYS.teacherSignedOutAt),
): number {
  try {
    const times = JSON.parse(text || '0') as Record<string, number> | number;
    return (typeof times === 'number' ? times : times[email]) || 0;
  } catch {
    return 0;
  }
}

/** Whether another tab has just told that this teacher logged out there. */
export const isSignOutOf = (email: string, { key, oldValue, newValue }: StorageEvent): boolean =>
  key === KEYS.teacherSignedOutAt &&
  teacherSignedOutAt(email, newValue) > teacherSignedOutAt(email, oldValue);
