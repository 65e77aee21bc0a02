import { readKey } from '../device/browser-storage';
import { KEYS } from '../device/storage-keys';

/** When this teacher last logged out, in whichever tab; 0 for never. `text` is what the store holds, or held. */
export function teacherSignedOutAt(
  email: string,
  text = readKey('localStorage', KEYS.teacherSignedOutAt),
): number {
  try {
    return JSON.parse(text || '{}')[email] || 0;
  } catch {
    return 0;
  }
}

/** Whether another tab has just told that this teacher logged out there. */
export const isSignOutOf = (email: string, { key, oldValue, newValue }: StorageEvent): boolean =>
  key === KEYS.teacherSignedOutAt &&
  teacherSignedOutAt(email, newValue) > teacherSignedOutAt(email, oldValue);

/** For the next person. After a reload, Firefox fills the fields again with what the last one typed. */
export const loadAnew = (): void => location.replace(location.pathname + location.search);
