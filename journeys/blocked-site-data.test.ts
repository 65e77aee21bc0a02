/*
 * Takes a student and a teacher through their work in a browser in which storage, databases,
 * channels, locks and caches all refuse. `openBlocked` puts the refusals in place before the
 * page's own scripts run and hands back a page that already shows its notice. Since the device
 * keeps nothing, the student signs in again after a reload and the set answer has to come back
 * from the server.
 */
import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { screenProblems } from './problems';
import { agree, openSchool } from './school';
import { enterLesson, startAssessment, waitUntilSaved } from './student';
import { choose, signIn } from './teacher';

const school = openSchool();

/**
 * What Chromium does with "Don't allow sites to save data on your device"; its windowless kind lacks the setting.
 * Firefox refuses channels, too.
 */
async function openBlocked(path: string, kind: 'phone' | 'computer'): Promise<Page> {
  const page = await (await school.newDevice(kind)).newPage();
  // An init script runs again at each navigation, so the reload in the student's test is blocked
  // too.
  await page.addInitScript(() => {
    const denied = () => new DOMException('The request was denied.', 'SecurityError');
    const refuse = () => Promise.reject(denied());
    for (const name of ['localStorage', 'sessionStorage']) {
      // Reading the property itself throws, so even a test whether `localStorage` exists fails
      // unless it is caught.
      Object.defineProperty(window, name, {
        get() {
          throw denied();
        },
      });
    }
    IDBFactory.prototype.open = () => {
      const request = { error: denied() } as unknown as IDBOpenDBRequest;
      // The caller can set `onerror` only once it holds the request, so the error has to come
      // later than the return.
      setTimeout(() => request.onerror?.(new Event('error')));
      return request;
    };
    Object.assign(window, {
      BroadcastChannel: class {
        constructor() {
          throw denied();
        }
      },
    });
    Object.assign(LockManager.prototype, { request: refuse });
    Object.assign(CacheStorage.prototype, { keys: refuse, match: refuse, open: refuse });
  });
  agree(page);
  await page.goto(`${school.platform.url}/${path}`);
  await page.getByText('This browser blocks site data.').waitFor();
  expect(await screenProblems(page)).toEqual([]);
  return page;
}

test('without site data a student answers, reloads, goes on, and hands in over a line that was lost', async () => {
  const { code, username } = school.platform.signIns!.student;
  const page = await openBlocked('student-portal', 'phone');
  await enterLesson(page, code, username);
  await startAssessment(page);
  await page.locator('.answer-option').first().click();
  await page.getByRole('button', { name: 'Set Answer' }).first().click();
  await waitUntilSaved(page);

  await page.reload();
  await enterLesson(page, code, username);
  await page.locator('.palette-answered').waitFor();
  await page.context().route('**/api/**', route => route.abort());
  await page.evaluate('submitQuiz()');
  await page.getByText('could not store your answers').waitFor();
  // The line must be back before the event, or the new attempt would be lost as well. The event is
  // sent by hand because aborted requests do not make the browser go offline.
  await page.context().unroute('**/api/**');
  await page.evaluate(() => dispatchEvent(new Event('online')));
  await page.getByText('Your teacher can now view your results.').waitFor();
});

test('without site data a teacher signs in and works', async () => {
  const { email, password } = school.platform.signIns!.teacher;
  const page = await openBlocked('teacher-dashboard', 'computer');
  await signIn(page, email, password!);
  await choose(page, 'Students');
  await page.getByRole('row', { name: 'Abad' }).waitFor();
  await page.getByRole('button', { name: 'Logout' }).click();
  await page.waitForURL(`${school.platform.url}/`);
});
