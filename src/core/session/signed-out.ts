import { readKey, writeKey } from '../device/browser-storage';
import { KEYS } from '../device/storage-keys';

/** By the teacher's e-mail. A tab of an earlier release writes one time, for whoever it may be. */
type Times = Record<string, number> | number;

function timesIn(text: string | null): Times {
  try {
    return JSON.parse(text ?? '{}');
  } catch {
    return {};
  }
}

/** When this teacher last logged out, in whichever tab; 0 for never. `text` is what the store holds, or held. */
export function teacherSignedOutAt(
  email: string,
  text = readKey('localStorage', KEYS.teacherSignedOutAt),
): number {
  const times = timesIn(text);
  return (typeof times === 'number' ? times : times[email]) || 0;
}

export function noteTeacherSignedOut(email: string): void {
  const times = timesIn(readKey('localStorage', KEYS.teacherSignedOutAt));
  const others = typeof times === 'number' ? {} : times;
  writeKey('localStorage', KEYS.teacherSignedOutAt, JSON.stringify({ ...others, [email]: Date.now() }));
}
