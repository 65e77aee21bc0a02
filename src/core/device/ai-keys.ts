import { readKey, removeKey, writeKey } from './browser-storage';
import { TEACHER_KEYS } from './teacher-keys';

/** The teacher's AI keys and engine, shared by every tool. Nothing is held in memory: another page may change them. */

/** A blank key removes the entry. Answers whether the storage now holds what was asked. */
function storeKey(name: string, key: string | null | undefined): boolean {
  const trimmed = (key ?? '').trim();
  if (trimmed) return writeKey('localStorage', name, trimmed);
  removeKey('localStorage', name);
  return !readKey('localStorage', name);
}

export const getGeminiKey = (): string => readKey('localStorage', TEACHER_KEYS.geminiKey) ?? '';

const geminiKeyChecks: (() => void)[] = [];

/** For a tool that shows the key in a field: tells it when any page has replaced or removed the stored key. */
export function onGeminiKeyChange(listener: (key: string) => void): void {
  let known = getGeminiKey();
  const check = () => {
    if (getGeminiKey() === known) return;
    known = getGeminiKey();
    listener(known);
  };
  geminiKeyChecks.push(check);
  addEventListener('storage', check);
  // A page in the back/forward cache misses the storage events.
  addEventListener('pageshow', check);
}

/** The presentation generator's older copy follows, or `migrateGeminiKey` would bring a removed key back. */
export function setGeminiKey(key?: string | null): boolean {
  const isStored = storeKey(TEACHER_KEYS.geminiKey, key);
  if (!isStored) console.warn('⚠️ Failed to save shared API key: the browser refused its storage');
  else if (!storeKey(TEACHER_KEYS.pptGeminiKey, key)) removeKey('localStorage', TEACHER_KEYS.pptGeminiKey);
  for (const check of geminiKeyChecks) check();
  return isStored;
}

export const getGroqKey = (): string => readKey('localStorage', TEACHER_KEYS.groqKey) ?? '';

export function setGroqKey(key?: string | null): boolean {
  const isStored = storeKey(TEACHER_KEYS.groqKey, key);
  if (!isStored) console.warn('⚠️ Failed to save shared Groq API key: the browser refused its storage');
  return isStored;
}

export const getProvider = (fallback = 'google-default'): string =>
  readKey('localStorage', TEACHER_KEYS.aiProvider) || fallback;

export const setProvider = (id: string): boolean => writeKey('localStorage', TEACHER_KEYS.aiProvider, id);

/** Takes over a key that a single tool stored for itself, while the shared entry is empty. */
export function migrateGeminiKey(): void {
  if (getGeminiKey()) return;
  const older =
    readKey('localStorage', TEACHER_KEYS.pptGeminiKey) ||
    readKey('localStorage', TEACHER_KEYS.siblingToolGeminiKey);
  if (older?.trim() && storeKey(TEACHER_KEYS.geminiKey, older)) {
    console.log('🔑 Migrated legacy Gemini API key to shared storage');
  }
}
