import { expect, test } from 'vitest';
import { TEACHER_KEYS } from '../../core/device/teacher-keys';
import { state } from '../state';
import { keepInput } from './kept-input';

test('an empty form leaves the plan that waits for its teacher, and takes back one of its own', () => {
  const keepWith = (manualText: string) => {
    Object.assign(state, { manualText, useManual: true });
    keepInput();
    return sessionStorage[TEACHER_KEYS.pptInput];
  };
  sessionStorage[TEACHER_KEYS.pptInput] = '{"manualText":"Plants"}';
  expect(keepWith('')).toContain('Plants');
  expect(keepWith('Animals')).toContain('Animals');
  expect(keepWith('')).toBeUndefined();
});
