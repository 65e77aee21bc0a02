/*
 * Tests what surrounds the pages: the dock with its navigation, the command palette, theme,
 * banners, keyboard shortcuts, connection pill and the notices for in-app browsers. Each test
 * calls open(), which puts a page on a new device into the shared variable `page`, and the hook
 * after each test closes that device's context. Because of this shared variable the tests must run
 * one after another. Where a test presses keys or calls the page's global functions early, it
 * first waits for shellStarted(). Many checks are passed to the browser as strings, since they use
 * globals that TypeScript does not know here.
 */
import type { BrowserContextOptions, Page } from 'playwright-core';
import { afterEach, expect, test } from 'vitest';
import { PAGES } from '../build/pages';
import { screenProblems } from './problems';
import { agree, openSchool } from './school';
import { answerQuestions, enterLesson, startAssessment } from './student';
import { newClassroom } from './submissions/classroom';
import { signIn } from './teacher';

const school = openSchool();
const IPHONE = 'Mozilla/5.0 (iPhone; CPU iPhone OS 17_0 like Mac OS X) Safari/604.1';
let page: Page;

// The optional call covers a test that failed before any page was opened. Closing the whole
// context also drops its storage, so a theme or consent does not reach the next test.
afterEach(() => page?.context().close());

async function open(path: string, kind: 'phone' | 'computer' = 'phone', settings?: BrowserContextOptions) {
  page = await (await school.newDevice(kind, settings)).newPage();
  await page.goto(`${school.platform.url}/${path}`);
}

/**
 * Waits for "attached" because the dock may exist without being visible, as it does during an
 * attempt. The default wait would then time out.
 */
const shellStarted = () => page.locator('#ovr-dock').waitFor({ state: 'attached' });
const theme = () => page.getAttribute('html', 'data-theme');

/** A letter with Ctrl while Caps Lock is on. Answers whether the page took the key from the browser. */
const pressWithCapsLock = (key: string) =>
  page.evaluate(
    key =>
      !document.activeElement!.dispatchEvent(
        new KeyboardEvent('keydown', { key, ctrlKey: true, bubbles: true, cancelable: true }),
      ),
    key,
  );

test('the home page: its widgets work, no link is dead, and a code leads to the sign-in', async () => {
  await open('', 'computer');
  await page.getByText(/^● D1 Online \(\d+ms • Edge\)$/).waitFor();
  await page.getByText('A) Applying').click();
  await page.getByText('Answer Recorded').waitFor();
  expect(await page.locator('.ovr-sim-opt.selected').allInnerTexts()).toEqual(['A) Applying']);
  await page.getByText('Anti-Cheat Active').waitFor();
  await page.getByRole('tab', { name: 'Synchronous', exact: true }).press('ArrowLeft');
  expect(await page.getByRole('tabpanel').getAttribute('id')).toBe('tab-panel-blended');

  await page.getByRole('button', { name: 'Search' }).click();
  await page.getByRole('combobox').waitFor();
  // Takes the raw attribute, falling back to data-address for entries that are not links, and
  // resolves it against the current page below. A redirect is followed, so an address passes if it
  // ends at status 200.
  const addresses = await page.$$eval('#landing-page a, [data-address]', links =>
    links.map(link => link.getAttribute('href') ?? link.dataset.address!),
  );
  for (const address of addresses)
    expect((await fetch(new URL(address, page.url()))).status, address).toBe(200);
  // Scrolls away from the top first, otherwise the later check for 0 would pass even if choosing
  // the entry did not scroll at all.
  await page.evaluate('scrollTo(0, 900)');
  await page.getByRole('option', { name: 'Take Assessment' }).click();
  await expect.poll(() => page.evaluate('scrollY')).toBe(0);

  const field = page.getByPlaceholder('Enter Lesson Code');
  await field.fill('  ');
  await page.getByRole('button', { name: 'Enter Exam' }).click();
  expect(await page.evaluate('document.activeElement.id')).toBe('ovr-quick-code-input');
  // The code is trimmed and put in capitals, so " a&b#1 " becomes "A&B#1". The characters & and #
  // would cut the code short if it went into an address unescaped.
  await field.fill(' a&b#1 ');
  await field.press('Enter');
  await page.locator('#student-lrn:focus').waitFor();
  expect(await page.inputValue('#classroom-code')).toBe('A&B#1');
  // This address carries no code, so the field can be filled only from what the browser
  // remembered.
  await page.goto(`${school.platform.url}/student-portal`);
  await expect.poll(() => page.inputValue('#classroom-code')).toBe('A&B#1');
});

test('Home leads home from every screen of the home page, as after a logout there', async () => {
  await open('');
  await shellStarted();
  // The second round shows that Home still works after it has been used once and the screen has
  // changed again.
  for (const times of [1, 2]) {
    await page.evaluate('showPage("student-login-page")');
    await page.getByRole('navigation', { name: 'Mobile Navigation' }).getByText('Home').click();
    await expect
      .poll(() => page.locator('#landing-page.active').count(), { message: `press ${times}` })
      .toBe(1);
    await shellStarted();
  }
});

test('every name of the problem report is offered before its dialog is fetched', async () => {
  await open('');
  await shellStarted();
  const names = [
    'clearBugScreenshot',
    'submitBugReport',
    'submitProblemReport',
    'closeBugReportModal',
    'closeProblemReportModal',
  ];
  expect(await page.evaluate(names => names.filter(name => !(name in window)), names)).toEqual([]);
  await page.getByRole('button', { name: 'Report Bug' }).click();
  await page.getByRole('dialog', { name: 'Report a Problem' }).waitFor();
  await page.evaluate('closeProblemReportModal()');
  expect(await page.getByRole('dialog').count()).toBe(0);
});

test('every page that people work on gets the shell, and the app’s pages can be installed', async () => {
  await open('');
  const manifest = await (await fetch(`${school.platform.url}/manifest.json`)).json();
  // Icons have a src and shortcuts a url, so one loop checks both kinds by taking whichever is
  // present.
  for (const { url, src } of [...manifest.icons, ...manifest.shortcuts]) {
    expect((await fetch(school.platform.url + (url ?? src))).status, url ?? src).toBe(200);
  }
  // Two of the names left out, assessment and results, merely forward to the main page, which a
  // test further down covers.
  for (const name of PAGES.filter(name => !/^(assessment|results|design-preview)$/.test(name))) {
    await page.goto(`${school.platform.url}/${name}`);
    await page.getByRole('navigation', { name: 'Mobile Navigation' }).waitFor();
    expect(await page.locator('link[rel=manifest]').count(), name).toBe(
      /^(admin|privacy|terms)$/.test(name) ? 0 : 1,
    );
  }
});

test('the palette finds, moves and runs by keys and by touch; its theme holds on other pages', async () => {
  await open('terms');
  // Must be set up before the palette is used, as it gathers what the page says from then on. The
  // exact list of one message below also proves that Enter on an empty result ran nothing.
  const said = agree(page);
  await page.getByRole('button', { name: 'Search' }).click();
  const field = page.getByRole('combobox');
  await field.fill('no such thing');
  await page.getByText('No matching commands or pages found.').waitFor();
  await field.press('Enter');
  // Capitals and a trailing space must not keep the search from finding its entries.
  await field.fill('PREFER ');
  expect(await screenProblems(page)).toEqual([]);
  await field.press('ArrowUp');
  await field.press('Enter');
  await expect.poll(() => said).toEqual(['🔇 Audio FX Muted']);

  await page.keyboard.press('Control+k');
  expect(await screenProblems(page)).toEqual([]);
  await page.getByRole('option', { name: 'Theme' }).click();
  await page.keyboard.press('Control+k');
  await field.fill('student portal');
  await field.press('Enter');
  await page.waitForURL(/student-portal/);
  expect(await theme()).toBe('dark');
  await page.goto(`${school.platform.url}/privacy`);
  expect(await theme()).toBe('dark');
  await shellStarted();
  await page.evaluate('executeCommand(1)');
  await page.waitForURL(/teacher-dashboard/);
  // This page ignores the stored theme, so the attribute is missing and reads as null. Its own
  // buttons switch the look without overwriting the saved "dark".
  await page.goto(`${school.platform.url}/design-preview`);
  expect(await theme()).toBeNull();
  await page.getByRole('button', { name: 'Dark Mode' }).click();
  await page.getByRole('button', { name: 'Light Mode' }).click();
  expect(await page.evaluate('localStorage.theme')).toBe('dark');
});

test('on an iPhone the banners ask once, one after the other, and leave the end of the page in view', async () => {
  await open('privacy', 'phone', { userAgent: IPHONE });
  // Each entry holds a command's arguments by position, so a default that denies analytics becomes
  // "default,denied". After the reload the list must show that default first and then
  // "update,granted", which means that the earlier consent was applied again without asking.
  const consent = () =>
    page.evaluate('dataLayer.map(entry => [entry[1], entry[2].analytics_storage].join())');
  for (const button of ['Accept All', 'Got it']) {
    await page.getByRole('button', { name: button }).waitFor();
    expect(await screenProblems(page)).toEqual([]);
    const gap = await page.evaluate(() => {
      // The huge offset is clamped to the end of the page. The gap is the dock's top minus the
      // footer's bottom: 600 - 600 gives 0, while a footer reaching down to 640 gives -40 and
      // fails. The bound of -2 leaves room for rounding.
      scrollTo(0, 1e6);
      const [dock, footer] = ['#ovr-dock', 'footer'].map(it =>
        document.querySelector(it)!.getBoundingClientRect(),
      );
      return dock.top - footer.bottom;
    });
    expect(gap).toBeGreaterThan(-2);
    await page.getByRole('button', { name: button }).click();
    // The pressed button disappears with its banner, so focus has to move to the heading and not
    // get lost.
    expect(await page.locator('h1:focus').count()).toBe(1);
  }
  // Waiting for the network to fall idle gives a banner that wrongly came back the time to show
  // before the dock's children are counted.
  await page.goto(school.platform.url, { waitUntil: 'networkidle' });
  await shellStarted();
  expect(await page.locator('#ovr-dock > *').count()).toBe(1);
  expect(await consent()).toEqual(['default,denied', 'update,granted']);
});

test('teachers’ shortcuts act on the dashboard only, and never behind a dialog', async () => {
  const { email, password } = school.platform.signIns!.teacher;
  await open('teacher-dashboard', 'computer');
  await shellStarted();
  // False means that the key was left to the browser: before the teacher has signed in, the
  // shortcuts must do nothing.
  expect(await pressWithCapsLock('L')).toBe(false);
  await signIn(page, email, password!);
  await page.locator('#teacher-dashboard-page.active').waitFor();
  await page.locator('#loading-overlay').waitFor({ state: 'hidden' });
  await page.keyboard.press('Control+3');
  await page.locator('#lessons-section.active').waitFor();
  await page.keyboard.press('Control+/');
  await page.getByText('showDashboardSection:overview').waitFor();
  expect(await screenProblems(page)).toEqual([]);
  await page.keyboard.press('Escape');

  await pressWithCapsLock('N');
  const dialog = page.locator('#add-student-modal.active');
  const name = dialog.getByRole('textbox').first();
  await name.fill('Ana');
  // Focus goes to a button on purpose. In a text field the shortcuts might be held back just
  // because someone is typing, and the test would not show that the open dialog blocks them.
  await dialog.locator('form button').first().focus();
  expect(await pressWithCapsLock('T')).toBe(false);
  await pressWithCapsLock('R');
  expect(await name.inputValue()).toBe('Ana');
  await page.keyboard.press('Control+k');
  await page.getByRole('combobox', { name: 'Search pages' }).press('Escape');
  // Escape may close the palette alone. After the resize one animation frame is awaited so that
  // the page can react, and then the dialog must still be open with the page behind it locked
  // against scrolling.
  await page.setViewportSize({ width: 1100, height: 700 });
  await page.evaluate(() => new Promise(requestAnimationFrame));
  expect([await dialog.count(), await page.evaluate('document.body.style.overflow')]).toEqual([1, 'hidden']);
});

test('during an attempt the shell shows nothing and takes no key but Ctrl+S at its end', async () => {
  const { code, students } = await newClassroom(school.platform.url, 'shell');
  await open('student-portal');
  await enterLesson(page, code, students[0]);
  await shellStarted();
  await startAssessment(page);
  // Replaces the browser's sound source with a class that records its own creation, so a sound
  // leaves a trace that can be read. It has to be in place before the keys are pressed.
  await page.evaluate('window.OscillatorNode = class { constructor() { window.played = true } }');
  // The right choice is the second word of the question, so "Pick beta now" would give "beta".
  const answer = (question: string) => question.split(' ')[1];
  await answerQuestions(page, answer, 1);
  await page.getByRole('button', { name: 'Next' }).focus();
  // True means that the browser's own action was cancelled. The page swallows these keys during an
  // attempt, and the checks below show that nothing opened or sounded in return.
  for (const key of ['k', 'K', '/', 'L', 'T', 'R', '2', 'S'])
    expect(await pressWithCapsLock(key), key).toBe(true);
  await page.evaluate('ovrOpenCommandPalette()');
  expect(await page.locator('#ovr-dock:visible, dialog[open], .modal.active').count()).toBe(0);
  expect(await page.evaluate('window.played')).toBeUndefined();

  await answerQuestions(page, answer, 4);
  await page.getByRole('button', { name: 'Next' }).click();
  await page.locator('.question-card').last().focus();
  await pressWithCapsLock('S');
  // With one answer missing, Ctrl+S must not hand in. The same key from the same card does so once
  // the last question is answered.
  expect(await page.evaluate('currentSession.isSubmitting'), 'with one answer left').toBeFalsy();
  await answerQuestions(page, answer);
  await page.locator('.question-card').last().focus();
  await pressWithCapsLock('S');
  await page.getByRole('navigation', { name: 'Mobile Navigation' }).waitFor();
  expect(await page.evaluate('currentSession.showingResults')).toBe(true);
  // The same sound call works after the attempt. This also proves that the replaced class does
  // record, so the undefined result above meant silence.
  await page.evaluate('ovrPlaySound("success")');
  await expect.poll(() => page.evaluate('window.played')).toBe(true);
});

test('the pill tells of a lost line, also on a page that starts without one', async () => {
  await open('privacy', 'computer');
  await page.getByText('D1 & Supabase Synced').waitFor();
  // An init script runs before the page's own scripts, so the reloaded page finds itself offline
  // from its first moment. The network itself keeps working.
  await page.addInitScript(() => Object.defineProperty(navigator, 'onLine', { value: false }));
  await page.reload();
  await page.getByText('Offline Cache Mode').waitFor();
  // navigator.onLine still says false here, so the pill has to follow the event and not that
  // value.
  await page.evaluate(() => dispatchEvent(new Event('online')));
  await page.getByText('D1 & Supabase Live').waitFor();
});

test.each(['assessment', 'results.html'])('%s forwards to the main page', async path => {
  await open(path);
  await page.waitForURL(`${school.platform.url}/?page=${path.replace('.html', '')}`);
  await page.locator('#student-login-page.active').waitFor();
});

test('in Messenger, the portal asks for a real browser and leaves the sign-in in reach', async () => {
  await open('student-portal', 'phone', { userAgent: `${IPHONE} FBAN/Messenger` });
  await page.getByText('built-in browser').waitFor();
  expect(await screenProblems(page)).toEqual([]);
  const { code, username } = school.platform.signIns!.student;
  await enterLesson(page, code, username);
  // Another test may have begun the attempt.
  await page.locator('#student-lesson-page.active').waitFor();
});

test('on an iPhone, generators say how long their work is kept, and in Messenger that no file can be saved', async () => {
  await open('lesson-exemplar', 'computer', { userAgent: IPHONE });
  const note = page.getByText('Kept for 7 days after each visit');
  await expect.poll(() => note.count()).toBe(2);
  // Opens a second device, which replaces `page`. Here the notice about files is expected.
  await open('lesson-exemplar', 'phone', { userAgent: `${IPHONE} FBAN/Messenger` });
  await page.getByText('which saves no files').waitFor();
  expect(await screenProblems(page)).toEqual([]);
});

test.each(['index', 'admin'])(
  'in Messenger, %s asks for a real browser and shows the address that it could not copy',
  async name => {
    await open(`${name}?from=chat`, 'phone', { userAgent: `${IPHONE} FBAN/Messenger` });
    await page.evaluate(() => {
      // Both ways of copying are made to fail, the modern one by rejecting and the old one by
      // returning false, so the page has to fall back to showing the address. That address must
      // keep its query, "?from=chat".
      navigator.clipboard.writeText = () => Promise.reject(new Error('Refused'));
      document.execCommand = () => false;
    });
    await page.getByRole('button', { name: 'Copy Link' }).click();
    await page.getByText('could not be copied').waitFor();
    expect(await page.innerText('#copy-address')).toBe(page.url());
    expect(await page.getByText('Link copied!').isVisible()).toBe(false);
  },
);
