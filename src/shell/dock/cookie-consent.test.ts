/*
 * Checks what a stored cookie choice leads to, and that a fresh banner cannot be pressed at once.
 */
import { expect, it, vi } from 'vitest';
import { KEYS } from '../../core/device/storage-keys';
import { showScreen, until } from '../../testing/screen';
import { initCookieConsent } from './cookie-consent';

// Only the boolean `true` of the current version counts as consent: the text "true" is passed on
// as a refusal, while an older version or broken JSON counts as no choice.
it.each([
  ['{"accepted":true,"version":"v2"}', [['update', true]]],
  ['{"accepted":false,"version":"v2"}', [['update', false]]],
  ['{"accepted":"true","version":"v2"}', [['update', false]]],
  ['{"accepted":true,"version":"v1"}', []],
  ['{"accep', []],
])('the stored choice %s is passed on, or else the visitor is asked', (stored, told) => {
  showScreen('');
  localStorage.setItem(KEYS.cookieConsent, stored);
  const tell = vi.fn();
  window.__ovrConsent = tell;
  initCookieConsent();
  expect(tell.mock.calls).toEqual(told);
  expect(Boolean(document.getElementById('cookie-consent-banner'))).toBe(!told.length);
});

it('a press that was aimed before the banner came is no answer to it', async () => {
  showScreen('');
  localStorage.removeItem(KEYS.cookieConsent);
  initCookieConsent();
  const accept = document.getElementById('cookie-accept')!;
  const { x, y } = accept.getBoundingClientRect();
  // Looks 10 pixels inside the button's corner, where a press would land, for what is on top
  // there.
  const isHit = () => document.elementFromPoint(x + 10, y + 10) === accept;
  expect(isHit()).toBe(false);
  await until(isHit);
});
