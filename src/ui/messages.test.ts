import { expect, it } from 'vitest';
import overlays from '../pages/kit/overlays.html?markup';
import { find, showScreen } from '../testing/screen';
import { showToastNotification } from './messages';

it('a toast comes into a region that the screen reader knows, and an alert brings its own', () => {
  showScreen(overlays);
  const region = find('#toasts');
  expect(region.getAttribute('role')).toBe('status');
  showToastNotification('Saved', 'success');
  expect([region.textContent, find('.toast').getAttribute('role')]).toEqual(['Saved', null]);
  showToastNotification('Not saved', 'error');
  expect([region.textContent, find('.toast').getAttribute('role')]).toEqual(['', 'alert']);
});
