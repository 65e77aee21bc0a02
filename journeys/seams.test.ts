/*
 * Follows people across the borders between pages: from the dashboard to the tools and back, from
 * a lesson plan to a deck, from a form or a lock to the admin console, and through the
 * laboratory's topics. Most tests open the dashboard or the console through a helper and then go
 * on as a user would, by links and buttons. The platform is shared by the whole file, so what one
 * test stores there is still there for the next, while the devices are closed after each.
 */
import type { Page } from 'playwright-core';
import { afterEach, expect, test } from 'vitest';
import { PAGES } from '../build/pages';
import { ZERIN_STEPS } from '../src/domain/laboratory/cycle';
import { TOOL_CARDS } from '../src/domain/tool-cards';
import { signInAsAdmin } from './admin';
import { openSchool } from './school';
import { enterTopic, goToStep, SIMULATE_STEP, SIMULATIONS } from './studios/visit';
import { ask, choose, openDashboard } from './teacher';

const school = openSchool();

afterEach(() => Promise.all(school.browser.contexts().map(device => device.close())));

/**
 * A name matches as a part and in any case, so several buttons may fit. Playwright refuses to
 * click on more than one match, and the last is taken.
 */
const press = (page: Page, name: string) => page.getByRole('button', { name }).last().click();

async function openConsoleAt(section: string): Promise<Page> {
  const page = await school.open('admin');
  await signInAsAdmin(page, school.platform);
  await page.getByRole('navigation', { name: 'Sections' }).getByRole('link', { name: section }).click();
  return page;
}

test('every tool card opens its page and leads back to the signed-in dashboard', async () => {
  const page = await openDashboard(school, 'computer');
  for (const card of TOOL_CARDS) {
    await choose(page, 'Tools');
    await page.getByRole('link', { name: card.title }).click();
    // The `data-page` in the selector makes the click wait for the right page. The next round then
    // needs the dashboard's menu, which shows that the way back kept the sign-in.
    await page.locator(`html[data-page="${card.page}"] .page-bar > a`).click();
  }
  await page.locator('#teacher-dashboard-page.active').waitFor();
}, 90_000);

test('every page takes the chosen theme, and none has a dead link or palette row', async () => {
  // The theme is chosen once, on this page. The others must find it in what the device remembers.
  const page = await school.open('class-timer');
  await page.locator('#theme-toggle').click();
  await page.locator('html[data-theme="dark"]').waitFor();
  const addresses = new Set<string>();
  // The style guide has a theme switch of its own, and the other two only forward.
  for (const name of PAGES.filter(name => !/^(design-preview|assessment|results)$/.test(name))) {
    await page.goto(`${school.platform.url}/${name}`);
    // Read without waiting, so the theme has to be there by the time the page has loaded.
    expect(await page.getAttribute('html', 'data-theme'), name).toBe('dark');
    await page.locator('#ovr-dock').waitFor({ state: 'attached' });
    await page.keyboard.press('Control+k');
    await page.locator('#ovr-command-input').waitFor();
    // Collects the palette's rows along with the links, which is why the palette is opened first.
    // Relative addresses are resolved against the page they stand on.
    const found = await page.$$eval('a[href], [data-address]', links =>
      links.map(link => new URL(link.getAttribute('href') ?? link.dataset.address!, location.href).href),
    );
    for (const address of found) if (address.startsWith(school.platform.url)) addresses.add(address);
  }
  // Guards the loop below, which would pass without checking anything if no address had been
  // found.
  expect(addresses.size).toBeGreaterThan(TOOL_CARDS.length);
  for (const address of addresses) expect((await fetch(address)).status, address).toBe(200);
}, 90_000);

test("the assistant's buttons open each section and each generator", async () => {
  const page = await openDashboard(school, 'computer');
  const destinations = [
    ['results', 'Open Results', '#results-section-teacher.active'],
    ['monitoring', 'Open Live Monitoring', '#in-progress-section.active'],
    ['roster', 'Open Students', '#students-section.active'],
    ['lessons', 'Open Lessons', '#lessons-section.active'],
    ['not taken', 'Open Not Taken', '#not-taken-section.active'],
    ['slides', 'Open Lesson Plan to PPT', 'html[data-page="ppt-generator"]'],
    ['exemplar', 'Open the Lesson Exemplar Generator', 'html[data-page="lesson-exemplar"]'],
    ['sivra', 'Open the SIVRA Lesson Plan Generator', 'html[data-page="sivra-lesson-plan"]'],
  ];
  for (const [message, button, shown] of destinations) {
    // After a section the panel may still be open, and after a change of page it may not. The
    // button is pressed only where the message field cannot be seen.
    if (!(await page.getByLabel('Your message').isVisible())) await page.click('#ovrana-ai-fab');
    // The rounds follow on from each other without a return to the dashboard, so from the second
    // generator on the assistant is asked on a generator's page.
    await ask(page, message);
    await press(page, button);
    await page.locator(shown).waitFor();
  }
}, 90_000);

test("a lesson plan becomes a deck, and the console's usage shows both requests", async () => {
  const page = await openDashboard(school, 'computer');
  await choose(page, 'Tools');
  // The next line calls functions of the page by name, which exist only once its scripts have run.
  await page.waitForLoadState('networkidle');
  await page.evaluate("SharedApiKey.set('AIza-journey'); lpOpenGenerator()");
  const plan = page.locator('#lp-generator-app');
  await plan.getByLabel('Subject', { exact: true }).selectOption('Science');
  await plan.getByLabel('Topic').fill('Bulkang Mayon');
  // Each button belongs to the result of the step before, and the click waits until it appears.
  for (const name of ['Generate SIVRA Lesson Plan', 'Convert to PPT', 'Generate Presentation']) {
    await press(page, name);
  }
  await page.getByText('Presentation saved.').waitFor();
  expect(await page.innerText('#ppt-topic-title')).toContain('Bulkang Mayon');

  const admin = await openConsoleAt('AI & Billing');
  // Polls because the usage may still be loading. Further tools and any order are accepted, as
  // long as both names occur.
  await expect
    .poll(() => admin.locator('#ai-tools-tbody .badge').allTextContents())
    .toEqual(
      expect.arrayContaining([expect.stringContaining('lesson-plan'), expect.stringContaining('ppt')]),
    );
}, 60_000);

test('a problem report arrives in the console', async () => {
  const page = await school.open('');
  await press(page, 'Report Bug');
  await page.getByLabel('Problem Description').fill('Hindi bumubukas ang bidyo.');
  await press(page, 'Submit Problem Report');
  await page.getByText('Problem report submitted successfully').waitFor();
  await (await openConsoleAt('Problem Reports')).getByText('Hindi bumubukas ang bidyo.').waitFor();
});

test('every topic has its studio, and a picture that a phone can show for each step but a missing video', async () => {
  const page = await (await school.newDevice('phone')).newPage();
  for (const simulation of SIMULATIONS) {
    await enterTopic(page, school.platform, simulation);
    const pictures = new Set<string>();
    for (const [step, { key }] of ZERIN_STEPS.entries()) {
      await goToStep(page, step);
      if (key === 'see') {
        await page.getByText('This step has no video').waitFor();
        expect(await page.locator('.mlab-step-anim').count()).toBe(0);
        continue;
      }
      const seen = pictures.size;
      // The set grows only by a picture not seen before in this topic. With two seen, the poll
      // gets 2 while the old picture still stands and 3 when the new one arrives; a repeated
      // picture would time out.
      await expect.poll(async () => pictures.add(await page.innerHTML('.step-svg')).size).toBe(seen + 1);
      const letters = await page.locator('.step-svg').evaluate(picture => {
        const sizes = [...picture.querySelectorAll('text')].map(text =>
          parseFloat(getComputedStyle(text).fontSize),
        );
        // Turns the smallest lettering into screen pixels, for a drawing 400 units wide: size 12
        // in a picture 340 px wide gives 10.2 and passes, at 320 px it gives 9.6 and fails. A
        // picture without text gives Infinity, which passes.
        return (Math.min(...sizes) * picture.getBoundingClientRect().width) / 400;
      });
      expect(letters, `${simulation}, ${key}`).toBeGreaterThanOrEqual(10);
      if (step === SIMULATE_STEP) await page.locator('.studio').waitFor();
    }
  }
}, 120_000);

test("the console's locks hold on the teacher's buttons, cards, generator pages and assistant", async () => {
  const admin = await openConsoleAt('Settings');
  // The text answers the console's prompt, and is what the teacher later reads in the lock's
  // dialog.
  admin.on('dialog', dialog => dialog.accept('Back on Monday'));
  for (const feature of ['Add Student', 'MAPEH Laboratory', 'AI Assistant', 'Lesson Plan to PPT', 'SIVRA']) {
    // Anchored at the start, because a plain name would also match the button that says Unlock.
    await admin.getByRole('button', { name: new RegExp(`^Lock ${feature}`) }).click();
    // Waits for the lock to take hold before the next one is pressed.
    await admin.getByRole('button', { name: `Unlock ${feature}` }).waitFor();
  }

  const page = await openDashboard(school, 'computer');
  async function dismissLock(): Promise<void> {
    await page.getByRole('dialog', { name: 'Feature Locked' }).getByText('Back on Monday').waitFor();
    await press(page, 'Got it');
  }
  await choose(page, 'Tools');
  for (const name of ['ppt-generator', 'sivra-lesson-plan']) {
    // `data-locked` in the selector makes the click wait until the lock has reached the card.
    await page.locator(`.ppt-tool-card[data-page="${name}"][data-locked]`).click();
    await dismissLock();
  }
  await choose(page, 'Laboratory');
  await dismissLock();
  await choose(page, 'Students');
  await page.locator('#students-section').getByRole('button', { name: 'Add Student' }).click();
  await dismissLock();
  await page.locator('#ovrana-ai-fab').waitFor({ state: 'hidden' });

  for (const name of ['ppt-generator', 'sivra-lesson-plan']) {
    // A locked page sends the visitor away by itself, perhaps before it has loaded, so the wait
    // ends as soon as the navigation is committed. The referrer makes the visit look like one from
    // the dashboard.
    await page.goto(`${school.platform.url}/${name}`, { referer: page.url(), waitUntil: 'commit' });
    await page.waitForURL(/teacher-dashboard/);
  }
}, 60_000);
