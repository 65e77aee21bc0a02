/*
 * Checks that keepInput clears a stored plan only once the page has held one itself. The order
 * counts, as restoreInput between the two calls makes "Animals" the page's own.
 */
import { expect, test } from 'vitest';
import { TEACHER_KEYS } from '../../core/device/teacher-keys';
import { state } from '../state';
import { keepInput, restoreInput } from './kept-input';

test('an empty form leaves the plan that waits for its teacher, but none that the page began with', () => {
  const kept = () => sessionStorage[TEACHER_KEYS.pptInput];
  sessionStorage[TEACHER_KEYS.pptInput] = '{"manualText":"Plants"}';
  keepInput();
  expect(kept()).toContain('Plants');
  Object.assign(state, { manualText: 'Animals', useManual: true });
  restoreInput();
  state.manualText = '';
  keepInput();
  expect(kept()).toBeUndefined();
});
