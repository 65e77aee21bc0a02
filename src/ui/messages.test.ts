/*
 * Checks where messages are put and how long they stay, on the markup of the real overlays.
 */
import { expect, it, vi } from 'vitest';
import overlays from '../pages/kit/overlays.html?markup';
import { find, showScreen } from '../testing/screen';
import { showBanner, showToastNotification } from './messages';

it('a toast comes into a region that the screen reader knows, and an alert brings its own', () => {
  showScreen(overlays);
  const region = find('#toasts');
  expect(region.getAttribute('role')).toBe('status');
  showToastNotification('Saved', 'success');
  expect([region.textContent, find('.toast').getAttribute('role')]).toEqual(['Saved', null]);
  showToastNotification('Not saved', 'error');
  // The error replaces the first toast and goes to the body, which leaves the region empty.
  expect([region.textContent, find('.toast').getAttribute('role')]).toEqual(['', 'alert']);
});

it('a message that comes while nobody looks has its whole time once somebody does', () => {
  vi.useFakeTimers();
  const hidden = vi.spyOn(document, 'hidden', 'get');
  const look = (isHidden: boolean) => {
    hidden.mockReturnValue(isHidden);
    document.dispatchEvent(new Event('visibilitychange'));
  };
  showScreen(overlays);
  look(true);
  showBanner('4 violations remaining', 'warning', 4000);
  // A minute passes hidden and must use up none of the 4000 ms.
  vi.advanceTimersByTime(60_000);
  look(false);
  vi.advanceTimersByTime(3900);
  expect(find('.banner').classList).not.toContain('leaving');
  // That makes 4400 ms in view: 4000 until it starts to leave and 300 more until it is removed.
  vi.advanceTimersByTime(500);
  expect(document.querySelector('.banner')).toBeNull();
  vi.useRealTimers();
});
