/*
 * Runs the dock with its real stylesheet in a browser, since what is checked is layout: its width,
 * its height property and when its banners are visible. Several tests set the viewport first,
 * because the rules depend on the room there is.
 */
import { expect, it } from 'vitest';
import { page as browser } from 'vitest/browser';
import './dock.css';
import { find, showScreen, until } from '../../testing/screen';
import { addToDock } from './dock';

it('room for the dock may bring a scroll bar, which narrows the dock, without an error', async () => {
  showScreen('');
  const errors: string[] = [];
  // Collects errors that reach the window, which would not make a call in this test fail.
  addEventListener('error', ({ message }) => errors.push(message));
  const banner = document.createElement('div');
  banner.style.height = '100px';
  addToDock(banner);
  // Stands in for the scroll bar, which the test browser hides.
  const dock = banner.parentElement!;
  // Without a height the dock keeps its full width; once 100px is measured, `min(15px, 100px)`
  // takes 15px off, so the measuring itself changes the dock's size.
  dock.style.right = 'min(15px, var(--dock-height, 0px))';
  await until(() => dock.offsetWidth === innerWidth - 15);
  // Waits one more frame, so that an error raised just after the narrowing is still counted.
  await new Promise(requestAnimationFrame);
  expect(errors).toEqual([]);
});

it('where the keyboard shortens the page, the banner makes way for the field, and takes no press that leaves it', async () => {
  await browser.viewport(360, 320);
  showScreen('<input />');
  const banner = document.createElement('section');
  banner.className = 'cookie-banner';
  addToDock(banner);
  const visibility = () => getComputedStyle(banner).visibility;
  expect(visibility()).toBe('visible');
  find('input').focus();
  expect(visibility()).toBe('hidden');
  find('input').blur();
  // Still hidden right after the blur: a banner that came back at once could catch the very press
  // that left the field.
  expect(visibility()).toBe('hidden');
  await until(() => visibility() === 'visible');
});

it.each(['cookie-banner', 'ios-pwa-banner'])(
  'a %s covers no results, and is there again after them',
  name => {
    showScreen('<div class="page active"><section id="results-section" hidden></section></div>');
    const banner = document.createElement('section');
    banner.className = name;
    addToDock(banner);
    const isShown = () => banner.checkVisibility();
    expect(isShown()).toBe(true);
    find('#results-section').hidden = false;
    expect(isShown()).toBe(false);
    // The results section itself stays unhidden here; leaving its page is enough to bring the
    // banner back.
    find('.page').classList.remove('active');
    expect(isShown()).toBe(true);
  },
);

it('a laptop zoomed in to 400 % scrolls the bars away, and the page keeps no room for them', async () => {
  // A window of 1280 by 720 at 400 % has 320 by 180 CSS pixels left.
  await browser.viewport(320, 180);
  showScreen('<header class="navbar"></header>');
  const banner = document.createElement('section');
  banner.style.height = '60px';
  addToDock(banner);
  // Waits for the dock's height to be written to the page, as a 0px read before that would prove
  // nothing.
  await until(() => document.documentElement.style.getPropertyValue('--dock-height') !== '');
  const bars = [find('.navbar'), banner.parentElement!];
  // A relative bar scrolls along with the page, so it needs no room kept free, though the banner
  // is 60px high.
  expect(bars.map(bar => getComputedStyle(bar).position)).toEqual(['relative', 'relative']);
  expect(getComputedStyle(document.documentElement).getPropertyValue('--dock-height')).toBe('0px');
});
