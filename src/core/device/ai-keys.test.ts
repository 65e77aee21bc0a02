/*
 * Checks through `localStorage` itself how a Gemini key is taken over, removed and refused.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { fillStorage } from '../../testing/device';
import { getGeminiKey, migrateGeminiKey, setGeminiKey } from './ai-keys';
import { progressKey } from './storage-keys';
import { TEACHER_KEYS } from './teacher-keys';

beforeEach(() => localStorage.clear());
afterEach(() => vi.restoreAllMocks());

it('takes over an older key, and a removed key stays removed', () => {
  localStorage.setItem(TEACHER_KEYS.pptGeminiKey, ' old ');
  migrateGeminiKey();
  expect(getGeminiKey()).toBe('old');
  expect(setGeminiKey('  ')).toBe(true);
  // If the blank key had not cleared `pptGeminiKey` too, this second migration would bring `old`
  // back.
  migrateGeminiKey();
  expect(getGeminiKey()).toBe('');
});

it('says when a full device refuses the key, and deletes no attempt for it', () => {
  // A progress copy is what `writeKeyMakingRoom` may delete; the key is stored with plain
  // `writeKey` instead.
  localStorage.setItem(progressKey('1', 'ABC'), '{}');
  fillStorage();
  expect(setGeminiKey('new')).toBe(false);
  expect(localStorage.getItem(progressKey('1', 'ABC'))).toBe('{}');
});
