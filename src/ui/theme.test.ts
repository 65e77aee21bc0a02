/*
 * Exercises the theme in a real document, going through `page` for the button and through a
 * dispatched `copy` event for the light colors. Both tests read `data-theme` on the root element
 * as the outcome.
 */
import { expect, it } from 'vitest';
import markup from '../shell/landing/short.html?markup';
import '.';
import { page } from '../core/page';
import { showScreen } from '../testing/screen';
import { copyInLightColors } from './copy-in-light-colors';

it('the theme’s button offers the other theme each time, and the choice outlasts a reload', () => {
  localStorage.clear();
  showScreen(markup);
  const button = document.getElementById('theme-toggle')!;
  const state = () => [document.documentElement.dataset.theme, button.ariaLabel, button.innerHTML];
  page.initializeTheme();
  const light = state();
  expect(light.slice(0, 2)).toEqual(['light', 'Use the dark theme']);
  page.toggleTheme();
  const dark = state();
  expect(dark.slice(0, 2)).toEqual(['dark', 'Use the light theme']);
  expect(dark[2]).not.toBe(light[2]);
  // Stands in for the reload: the theme is read from storage again, and must come out dark.
  page.initializeTheme();
  expect(state()).toEqual(dark);
  page.toggleTheme();
  expect(state()).toEqual(light);
});

it('a dark page is copied in its light colors, and is dark again before anybody sees it', async () => {
  const { dataset } = document.documentElement;
  dataset.theme = 'dark';
  copyInLightColors();
  // Ctrl+C held down
  for (let press = 0; press < 2; press++) {
    // The second press finds the page already light, so taking that as the theme to return to
    // would leave it light.
    document.dispatchEvent(new ClipboardEvent('copy'));
    expect(dataset.theme).toBe('light');
  }
  await new Promise(requestAnimationFrame);
  expect(dataset.theme).toBe('dark');
});
