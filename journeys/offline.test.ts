/*
 * Drives a phone browser against a web server that the tests can stop, make fail or switch to
 * another build, and checks what the pages and their service worker still do. Every test gets its
 * own server, device and page, while the school platform and the second build are shared by the
 * file. The usual path is to open a page or begin an attempt, wait until the worker controls the
 * page and has stored it, and then cut the line or change the release. That wait has to come
 * first, since a worker can answer with nothing but what it has already stored.
 */
import { rmSync } from 'node:fs';
import type { Page } from 'playwright-core';
import { afterAll, afterEach, beforeAll, beforeEach, expect, test } from 'vitest';
import { agree, openSchool } from './school';
import { enterLesson, startAssessment } from './student';
import { signIn } from './teacher';
import { buildRelease, startWebServer, type WebServer } from './web-server';

const school = openSchool();
/**
 * Path of a whole build folder, which a test assigns to site.release and afterAll removes.
 */
let nextRelease: string;
let site: WebServer;
let page: Page;

beforeAll(async () => {
  // Other settings give other scripts and other pages, as a new release does.
  nextRelease = await buildRelease({
    VITE_API_BASE: './api',
    VITE_ANDROID_APK_URL: 'https://school.example/ovrana-android.apk',
    VITE_CONTACT_EMAIL: 'privacy@school.example',
    VITE_LEGAL_REVIEWED: 'yes',
  });
});
afterAll(() => rmSync(nextRelease, { recursive: true }));

beforeEach(async () => {
  site = await startWebServer(school.platform.url);
  // The caches and the worker live in this device's context and go when afterEach closes it, so no
  // test finds pages that an earlier one stored.
  page = await (await school.newDevice('phone', { serviceWorkers: 'allow' })).newPage();
  agree(page);
});
afterEach(async () => {
  await page.context().close();
  // Several tests end with the server already stopped, so stopping it must bear a second call.
  await site.stop();
});

/**
 * Lists what all caches hold together. An address on the site's own origin is cut to its path,
 * such as /terms, while one from another origin stays whole and so matches none of the patterns
 * that begin with a slash.
 */
const storedPaths = () =>
  page.evaluate(async () => {
    const stored = await Promise.all(
      (await caches.keys()).map(async name => (await caches.open(name)).keys()),
    );
    return stored.flat().map(({ url }) => url.replace(location.origin, ''));
  });

/**
 * The name is the one under which the page is stored, not the address that was opened: the home
 * page is awaited as index, and /privacy.html?from=banner as privacy.
 */
async function waitUntilKept(name: string): Promise<void> {
  await expect.poll(storedPaths, { timeout: 40_000 }).toContain(`/${name}`);
  // A page can be in the store before the worker controls the tab, and the requests of an
  // uncontrolled tab go past the worker.
  await expect.poll(() => page.evaluate(() => Boolean(navigator.serviceWorker.controller))).toBe(true);
}

/** From here on, only the service worker can answer. */
async function cutConnection(): Promise<void> {
  await site.stop();
  // The browser's HTTP cache is separate from the worker's store. Left filled, it could supply a
  // script that the worker had failed to keep, and the test would pass for the wrong reason.
  await (await page.context().newCDPSession(page)).send('Network.clearBrowserCache');
}

/** Looks for a new worker, and answers how its installation ended. */
async function update(): Promise<string> {
  const browser = await page.context().newCDPSession(page);
  // The command to stop the workers, sent below, needs this domain to be enabled on the same
  // session.
  await browser.send('ServiceWorker.enable');
  // While a driver is attached, a busy Chromium may never end an answer of the old worker, for which the new one waits.
  const stuck = setTimeout(() => browser.send('ServiceWorker.stopAllWorkers'), 15_000);
  const state = await page.evaluate(async () => {
    const registration = await navigator.serviceWorker.ready;
    await registration.update();
    // Takes the newest worker there is. If no update was found, that is the active one, whose
    // state is "activated" at once, so a caller that expects a new release must also look at the
    // stored page.
    const worker = registration.installing ?? registration.waiting ?? registration.active!;
    // A failed installation ends as "redundant" and a successful one as "activated". The pattern
    // does not match the passing state "activating".
    while (!/activated|redundant/.test(worker.state)) await new Promise(done => setTimeout(done, 50));
    return worker.state;
  });
  // Otherwise the timer could stop the workers in the middle of a later step.
  clearTimeout(stuck);
  return state;
}

/** A lesson of three questions in the sample class, and its first question on screen. */
async function beginAttempt(code: string): Promise<() => Promise<Record<string, unknown>[]>> {
  const { student } = school.platform.signIns!;
  const { teacher_id } = await school.api('GET', `lessons?code=${student.code}`);
  // The right option stands at index 0, so three calls of answer give a score of 3.
  const questions = [1, 2, 3].map(n => ({
    type: 'multiple-choice',
    question: `Question ${n}`,
    options: ['right', 'wrong'],
    correctAnswer: 0,
  }));
  const lesson = {
    title: 'Offline',
    classroom_code: code,
    teacher_id,
    quiz_timer: 30,
    question_pages: [{ type: 'multiple-choice', questions }],
  };
  const { id } = await school.api('POST', 'lessons', lesson);
  await page.goto(`${site.url}/student-portal`);
  await enterLesson(page, code, student.username);
  await startAssessment(page);
  // Asks the API from the test process, not through the page, and anew at each call, so that
  // expect.poll can repeat it.
  return async () => (await school.api('GET', `results?lesson_id=${id}`)).results;
}

async function answer(then: 'Next' | 'Submit'): Promise<void> {
  await page.locator('.question-card').getByText('right', { exact: true }).click();
  await page.getByRole('button', { name: 'Set Answer' }).click();
  await page.getByRole('button', { name: then }).first().click();
}

/**
 * Passed as a string because currentSession is a global of the page that TypeScript does not know
 * here.
 */
const startTime = () => page.evaluate('currentSession.quizStartTime');

test('a student reloads twice without a server, goes on, and the result arrives once', async () => {
  const rows = await beginAttempt('NOLINE');
  await page.locator('#ovr-dock').waitFor({ state: 'attached' });
  // That something does not happen can't be polled for, so the page gets a fixed time in which it
  // could have asked for the worker.
  await page.waitForTimeout(2500);
  expect(site.requests, 'before the first answer').not.toContain('/sw.js');
  await answer('Next');
  await waitUntilKept('student-portal');
  const started = await startTime();

  await cutConnection();
  await page.reload();
  await answer('Next');
  await page.reload();
  await page.locator('.question-card').waitFor();
  // One answer was given with the server and one without it, and both must survive the second
  // reload.
  expect(await page.locator('.palette-answered').count()).toBe(2);
  expect(await startTime()).toBe(started);
  // Reloads without a server are not held against the student; a later test shows that one
  // answered by the server counts as 1.
  expect(await page.evaluate('antiCheat.violations')).toBe(0);
  await answer('Submit');
  await expect.poll(() => page.locator('body.in-assessment').count(), { timeout: 60_000 }).toBe(0);

  await site.start();
  // Stopping a server does not make the browser offline, so no "online" event comes by itself and
  // the test has to send one.
  await page.evaluate(() => dispatchEvent(new Event('online')));
  // An array must match in length too, so a second row for the same attempt would fail here.
  await expect.poll(rows, { timeout: 60_000 }).toMatchObject([{ status: 'completed', score: 3 }]);
  expect((await storedPaths()).filter(path => /teacher-bundle|spreadsheet/.test(path))).toEqual([]);
});

test('a new release’s page is stored although the line dropped requests without going offline', async () => {
  await page.goto(`${site.url}/terms`);
  await waitUntilKept('terms');
  site.release = nextRelease;
  // The new worker script can't be had, so the worker installed from /terms stays in charge while
  // the server already hands out pages of the next release.
  site.fault = { path: /sw\.js/, status: 503 };
  await beginAttempt('DROPPY');
  // Listens before the answer is given, since the message could come before a later listener is in
  // place.
  const refused = page.context().waitForEvent('console', message => message.text().includes('Page not kept'));
  await answer('Next');
  await refused;
  site.fault = undefined;
  // Nothing reloads the page or sends an event after the fault is lifted, so the storing has to be
  // tried again without being told.
  await waitUntilKept('student-portal');
});

test('a reload that the server answers still counts as a violation', async () => {
  await beginAttempt('RELOAD');
  await answer('Next');
  await waitUntilKept('student-portal');
  await page.reload();
  await answer('Next');
  await expect.poll(() => page.evaluate('window.antiCheat?.violations')).toBe(1);
});

test('no reply of the API or the auth service is stored, and a request without a line says so', async () => {
  const { teacher, student } = school.platform.signIns!;
  await page.goto(`${site.url}/teacher-dashboard`);
  await waitUntilKept('teacher-dashboard');
  await signIn(page, teacher.email, teacher.password!);
  await page.locator('#teacher-dashboard-page.active').waitFor();
  // What the three replies say does not matter; they pass through the controlling worker, and the
  // next check is that none of them was stored.
  await page.evaluate(() =>
    Promise.all(['/api/settings', '/mailbox', '/auth/v1/user'].map(path => fetch(path))),
  );
  const ours = /^\/(assets\/|teacher-dashboard$|listed-files|manifest|.*icon)/;
  expect((await storedPaths()).filter(path => !ours.test(path))).toEqual([]);

  await page.goto(`${site.url}/student-portal`);
  await site.stop();
  // Without a worker this fetch would reject. The page gets a readable 503 instead, by which it
  // can tell a missing line from a wrong code.
  const reply = await page.evaluate(() => fetch('/api/settings').then(async r => [r.status, await r.json()]));
  expect(reply).toMatchObject([503, { offline: true }]);
  await enterLesson(page, student.code, student.username);
  await page.getByText('Your code may be right').waitFor();
});

test('a stored page answers for a server that fails or hangs, and the home page for one never opened', async () => {
  await page.goto(site.url);
  await waitUntilKept('index');
  await page.goto(`${site.url}/privacy.html?from=banner`);
  await waitUntilKept('privacy');
  for (const status of [0, 500]) {
    site.fault = { path: /privacy/, status };
    await page.goto(`${site.url}/privacy`);
    expect(await page.title()).toContain('Privacy Policy');
    // These words show that the page came from the store and not from the server.
    await page.getByText('Offline Cache Mode').waitFor();
  }
  site.fault = undefined;
  await page.getByText('D1 & Supabase Live').waitFor();
  await cutConnection();
  // The address was never opened, so the visit ends on the home page. Waiting for no more than the
  // commit keeps goto from depending on a load that this change of address may interrupt.
  await page.goto(`${site.url}/terms`, { waitUntil: 'commit' });
  await page.waitForURL(`${site.url}/`);
  await page.getByText('● Offline').waitFor();
  expect(await page.innerText('#ovr-hud-latency')).toBe('–');
  // decode rejects for an image that could not be loaded, so this proves that the icon is stored
  // as well.
  await page.locator('.home-install img').evaluate((icon: HTMLImageElement) => icon.decode());
  await site.start();
  // No event tells that a server is back.
  await page.locator('#ovr-hud-latency', { hasText: ' ms' }).waitFor();
  expect(await page.getByText('● Offline').count()).toBe(0);
});

test('a teacher who logs out without a line finds the sign-in, though the home page was never opened', async () => {
  const { email, password } = school.platform.signIns!.teacher;
  for (const name of ['class-timer', 'teacher-dashboard']) {
    await page.goto(`${site.url}/${name}`);
    await waitUntilKept(name);
  }
  // As when she has tried her lesson.
  const message = { type: 'KEEP_PAGE', page: 'student-portal' };
  // The page itself is not opened here; the message alone must make the worker fetch and store it.
  await page.evaluate(message => navigator.serviceWorker.controller!.postMessage(message), message);
  await waitUntilKept('student-portal');
  await signIn(page, email, password!);
  await page.locator('#teacher-dashboard-page.active').waitFor();
  await cutConnection();
  await page.getByRole('button', { name: 'Logout' }).click();
  await page.locator('#teacher-login-page.active').waitFor();
});

test('a new release comes whole or not at all, and is announced only after the attempt', async () => {
  await beginAttempt('NEWREL');
  await answer('Next');
  await waitUntilKept('student-portal');
  const entry = () => page.locator('script[src]').last().getAttribute('src');
  const storedPage = () => page.evaluate(async () => (await caches.match('student-portal'))!.text());
  const oldEntry = (await entry())!;
  // Plants two leftovers: a whole cache under another name, and a script in the current cache that
  // belongs to neither release. Both must be gone after the update.
  await page.evaluate(async () => {
    await caches.open('of an older release');
    await (await caches.open('ovrana-online-2.0-v1')).put('assets/older.js', new Response(''));
  });

  site.release = nextRelease;
  // One missing script must make the whole installation fail, and the stored page must still name
  // the old entry script.
  site.fault = { path: /student-bundle/, status: 503 };
  expect(await update()).toBe('redundant');
  expect(await storedPage()).toContain(oldEntry);

  site.fault = undefined;
  expect(await update()).toBe('activated');
  expect(await storedPage()).not.toContain(oldEntry);
  expect(await page.evaluate(() => caches.keys())).toEqual(['ovrana-online-2.0-v1']);
  // The open attempt still runs on the old release, so its script has to stay. The src begins with
  // a dot, which slice removes to give a path like those in the store.
  expect(await storedPaths()).toContain(oldEntry.slice(1));
  expect(await storedPaths()).not.toContain('/assets/older.js');

  const notice = page.locator('.ovr-toast-update');
  await answer('Next');
  expect([await entry(), await notice.count()]).toEqual([oldEntry, 0]);
  // Once the time is over, the score is shown before the result has been sent.
  await page.evaluate('void autoSubmitAssessment()');
  await notice.waitFor();
  await cutConnection();
  const refreshed = page.waitForEvent('load', { timeout: 15_000 });
  await notice.getByRole('button', { name: 'Refresh' }).click({ noWaitAfter: true });
  // While a driver is attached, a busy Chromium can stop the old worker with its answer still due.
  await refreshed.catch(() => page.reload());
  await expect.poll(() => page.evaluate('window.__ovrRestoreDone')).toBe(true);
  expect(await entry()).not.toBe(oldEntry);
});

test('only a page that still runs the old release asks for a refresh', async () => {
  await page.goto(`${site.url}/terms`);
  await waitUntilKept('terms');
  site.release = nextRelease;
  const newPage = await page.context().newPage();
  await newPage.goto(`${site.url}/terms`);
  await page.locator('.ovr-toast-update').waitFor();
  // Gives the second page time to show a notice wrongly; counted at once, zero would prove
  // nothing.
  await newPage.waitForTimeout(500);
  expect(await newPage.locator('.ovr-toast-update').count()).toBe(0);
});

// Runs once with the default build and once with the one from beforeAll, whose settings name an
// APK address, a contact and a finished legal review. Each text must be present in one run and
// absent in the other.
test.each([false, true])(
  'Android links and claims of compliance need their settings (set: %s)',
  async isSet => {
    if (isSet) site.release = nextRelease;
    await page.goto(site.url);
    expect(/Android|Scan or Download/.test(await page.innerText('#landing-page'))).toBe(isSet);
    expect(await page.locator('.home-qr svg').count()).toBe(Number(isSet));
    await page.goto(`${site.url}/privacy`);
    const text = await page.innerText('main');
    for (const words of ['NPC Compliant', 'privacy@school.example']) expect(text.includes(words)).toBe(isSet);
    for (const words of ['has not reviewed', 'Ask your teacher']) expect(text.includes(words)).toBe(!isSet);
  },
);
