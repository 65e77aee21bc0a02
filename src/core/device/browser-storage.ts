import { placeOf } from './places';
import { KEYS, lessonDraftKey, PROGRESS_PREFIX, UNSAVED_PREFIX } from './storage-keys';
import { holdKey, keysOf, readText, removeText, type StoreName, storeText, tryToStore } from './stores';

export { holdKey, isStorageBlocked, keysOf, type StoreName } from './stores';

/** The browser may refuse its storage altogether (private windows, policies): reading then finds nothing. */
export const readKey = (name: StoreName, key: string): string | null => readText(name, placeOf(key));

export const removeKey = (name: StoreName, key: string): void => removeText(name, placeOf(key));

function oldestWith(prefix: string, keep: string): string | undefined {
  const savedAt = (key: string) => {
    const [, time] = /"(?:timestamp|keptAt)":(\d+)\}$/.exec(readKey('localStorage', key) ?? '') ?? [];
    return Number(time ?? 0);
  };
  return keysOf('localStorage')
    .filter(key => key.startsWith(prefix) && key !== keep)
    .sort((a, b) => savedAt(a) - savedAt(b))[0];
}

let attemptKey = '';

/** Names the progress copy that must stay when room is made. */
export function keepProgressOf(key: string): void {
  attemptKey = key;
}

/** Writes one key, or throws the reason why the text is not stored. */
export const writeKeyOrThrow = (name: StoreName, key: string, text: string): void =>
  storeText(name, placeOf(key), text);

/** Tries to write one key, and answers whether the text is stored: what is only in memory is not. */
export const writeKey = (name: StoreName, key: string, text: string): boolean =>
  tryToStore(name, placeOf(key), text);

/**
 * Writes to the device's storage. When it is full, the copies for a phone that ends its browser go, then the oldest lesson
 * drafts, and then other attempts' progress copies; unsent records never do. A draft takes the place of no progress: it is
 * not worth a student's answers.
 */
export function writeKeyMakingRoom(key: string, text: string): boolean {
  const drafts = lessonDraftKey();
  while (!writeKey('localStorage', key, text)) {
    const old =
      oldestWith(UNSAVED_PREFIX, key) ??
      oldestWith(drafts, key) ??
      (key.startsWith(drafts) ? undefined : oldestWith(PROGRESS_PREFIX, attemptKey || key));
    if (!old) return false;
    removeText('localStorage', old);
  }
  return true;
}

export function readJson<T>(name: StoreName, key: string): T | null {
  try {
    return JSON.parse(readKey(name, key) ?? 'null') as T | null;
  } catch {
    return null;
  }
}

let deviceId = '';

/** This browser, for the rule that one device holds an attempt. Kept in memory where it can't be stored. */
export function getUniqueDeviceId(): string {
  deviceId = readKey('localStorage', KEYS.deviceId) || deviceId;
  if (!deviceId) {
    const piece = () => Math.random().toString(36).slice(2, 11);
    deviceId = `device_${piece()}${piece()}`;
    // On a full device the attempt's backup takes it from memory.
    if (!writeKey('localStorage', KEYS.deviceId, deviceId)) holdKey(KEYS.deviceId, deviceId);
  }
  return deviceId;
}
