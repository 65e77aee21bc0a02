/*
 * Opens the pages in `PAGES` on a phone and checks their policy, layout, accessibility, controls
 * and missing files, then walks through the dashboard's lists with enlarged text. The last test
 * causes two problems on purpose, to show that `school.problems` notices them.
 */
import { expect, test } from 'vitest';
import { PAGES } from '../build/pages';
import { screenProblems } from './problems';
import { openSchool } from './school';
import { choose, openDashboard } from './teacher';

const school = openSchool();

test.each(PAGES)('%s opens under the policy, fits a phone and passes axe, light and dark', async name => {
  const device = await school.newDevice('phone', { serviceWorkers: 'allow' });
  const page = await device.newPage();
  const missing: string[] = [];
  // Registered before the page opens, so that files missing during the first load are counted as
  // well.
  page.on('response', response => response.status() === 404 && missing.push(response.url()));
  await page.goto(`${school.platform.url}/${name}`, { waitUntil: 'networkidle' });
  // Matches either a `noindex` or a description that is not empty. The count must be 1: a page
  // with neither gives 0, a page with both gives 2.
  const listing = page.locator(
    'meta[name=robots][content*=noindex], meta[name=description]:not([content=""])',
  );
  expect(await listing.count(), 'left out by search engines, or described for them').toBe(1);
  const controls = page.locator('[data-action]');
  // `data-action` holds the name of a global function. A name without one on `window` would leave
  // a control that does nothing.
  const dead = await controls.evaluateAll(all =>
    all.map(({ dataset }) => dataset.action!).filter(action => typeof window[action as never] !== 'function'),
  );
  expect(dead, 'controls whose action is not on this page').toEqual([]);
  for (const theme of ['light', 'dark']) {
    await page.evaluate(value => document.documentElement.setAttribute('data-theme', value), theme);
    expect(await screenProblems(page), theme).toEqual([]);
  }
  const browser = await device.newCDPSession(page);
  // Enlarges the browser's default text size from the usual 16 pixels to 32, as a user's own
  // setting would. Sizes fixed in pixels do not follow it.
  await browser.send('Page.setFontSizes', { fontSizes: { standard: 32 } });
  expect(await screenProblems(page), 'text at twice its size').toEqual([]);
  expect(missing).toEqual([]);
  await device.close();
});

test('every list of the dashboard fits a phone with text at twice its size', async () => {
  const page = await openDashboard(school, 'phone');
  const browser = await page.context().newCDPSession(page);
  await browser.send('Page.setFontSizes', { fontSizes: { standard: 32 } });
  for (const entry of ['Students', 'Lessons', 'In Progress', 'Results', 'Not Yet Taken', 'Item Analysis']) {
    await choose(page, entry);
    expect(await screenProblems(page), entry).toEqual([]);
  }
});

test('a policy violation and an uncaught error are noticed', async () => {
  const page = await (await school.newDevice('phone')).newPage();
  await page.goto(school.platform.url);
  // The style attribute is for the policy to refuse. The parse error is thrown from a timer,
  // because thrown directly it would reject `evaluate` instead of going uncaught in the page.
  await page.evaluate(() => {
    document.body.setAttribute('style', 'color: red');
    setTimeout(() => JSON.parse('{'));
  });
  await expect.poll(() => school.problems).toHaveLength(2);
  // The list is shared by the whole `school`, so the two expected entries are taken out again.
  school.problems.length = 0;
});
