/*
 * Holds the current theme in `data-theme` on the root element, where the icon and the toggle read
 * it. Toggling writes it on to browser storage, while a starting or returning page goes from
 * storage to the attribute. Each path redraws the button last, since its icon and label follow
 * from the attribute.
 */
import moon from 'icon:moon';
import sun from 'icon:sun';
import { render } from 'lit-html';
import { readKey, writeKey } from '../core/device/browser-storage';
import { KEYS } from '../core/device/storage-keys';

const root = document.documentElement;

export function updateThemeIcon(): void {
  const button = document.getElementById('theme-toggle');
  if (!button) return;
  const dark = root.dataset.theme === 'dark';
  const icon = document.createDocumentFragment();
  render(dark ? sun : moon, icon);
  button.replaceChildren(icon);
  button.setAttribute('aria-label', dark ? 'Use the light theme' : 'Use the dark theme');
}

export function initializeTheme(): void {
  root.dataset.theme = readKey('localStorage', KEYS.theme) || 'light';
  updateThemeIcon();
}

/** A page that comes back from the browser's cache may have missed the change. */
export function followStoredTheme(): void {
  // With nothing stored, the theme on show stays.
  root.dataset.theme = readKey('localStorage', KEYS.shellTheme) || root.dataset.theme;
  updateThemeIcon();
}

export function toggleTheme(): void {
  const theme = root.dataset.theme === 'dark' ? 'light' : 'dark';
  root.dataset.theme = theme;
  document.body.classList.toggle('dark-mode', theme === 'dark');
  writeKey('localStorage', KEYS.theme, theme);
  // `initializeTheme` reads the other key and `followStoredTheme` this one, so both must change
  // together.
  writeKey('localStorage', KEYS.shellTheme, theme);
  updateThemeIcon();
}
