import { KEYS, PROGRESS_PREFIX } from './storage-keys';

export type StoreName = 'localStorage' | 'sessionStorage';

/**
 * Stands in for the stores of a browser that blocks site data, until the page is left, and holds what a full one has
 * no room for.
 */
const inMemory = { localStorage: new Map<string, string>(), sessionStorage: new Map<string, string>() };

/** Null where site data is blocked. Naming the store is what throws then, so callers pass its name only. */
function openStore(name: StoreName): Storage | null {
  try {
    return window[name];
  } catch {
    return null;
  }
}

/** True where nothing that the page writes outlasts it. */
export const isStorageBlocked = (): boolean => !openStore('localStorage');

export function readKey(name: StoreName, key: string): string | null {
  try {
    return openStore(name)?.getItem(key) ?? inMemory[name].get(key) ?? null;
  } catch {
    return null;
  }
}

/** For a text that lies elsewhere on the device: this page reads it as if the full store had taken it. */
export function holdKey(key: string, text: string): void {
  inMemory.localStorage.set(key, text);
}

export function removeKey(name: StoreName, key: string): void {
  inMemory[name].delete(key);
  try {
    openStore(name)?.removeItem(key);
  } catch {}
}

export function keysOf(name: StoreName): string[] {
  try {
    return [...new Set([...Object.keys(openStore(name) ?? {}), ...inMemory[name].keys()])];
  } catch {
    return [];
  }
}

/** Progress copies of other attempts are the first to go when the device is full; unsent records never do. */
function oldestProgressCopy(keep: string): string | undefined {
  const savedAt = (key: string) => {
    const [, time] = /"timestamp":(\d+)\}$/.exec(readKey('localStorage', key) ?? '') ?? [];
    return Number(time ?? 0);
  };
  return keysOf('localStorage')
    .filter(key => key.startsWith(PROGRESS_PREFIX) && key !== keep)
    .sort((a, b) => savedAt(a) - savedAt(b))[0];
}

let attemptKey = '';

/** Names the progress copy that must stay when room is made. */
export function keepProgressOf(key: string): void {
  attemptKey = key;
}

/** Writes one key, or throws the reason why the text is not stored. */
export function writeKeyOrThrow(name: StoreName, key: string, text: string): void {
  const store = openStore(name);
  if (!store) {
    inMemory[name].set(key, text);
    throw new Error('This browser blocks site data. It is kept until you close the page.');
  }
  store.setItem(key, text);
  inMemory[name].delete(key);
}

/** Tries to write one key, and answers whether the text is stored: what is only in memory is not. */
export function writeKey(name: StoreName, key: string, text: string): boolean {
  try {
    writeKeyOrThrow(name, key, text);
    return true;
  } catch {
    return false;
  }
}

/**
 * Writes to the device's storage, deleting other attempts' progress copies when it is full. Only the session's
 * save and the outbox may: nothing else is worth a student's answers.
 */
export function writeKeyMakingRoom(key: string, text: string): boolean {
  while (!writeKey('localStorage', key, text)) {
    const old = oldestProgressCopy(attemptKey || key);
    if (!old) return false;
    removeKey('localStorage', old);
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
    writeKey('localStorage', KEYS.deviceId, deviceId);
  }
  return deviceId;
}
