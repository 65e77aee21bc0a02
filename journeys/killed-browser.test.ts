/*
 * Kills a real Chromium process in the middle of an assessment, starts another on the same profile
 * folder, and checks that the student's work is still there. What passes from the first browser to
 * the second on the student's side is the profile on disk, so a test must go through openPortal,
 * killBrowser and openPortal in that order. The first test loses the browser between two answers,
 * the second just after handing in.
 */
import { type ChildProcess, spawn } from 'node:child_process';
import { once } from 'node:events';
import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { createInterface } from 'node:readline';
import { chromium, type Page } from 'playwright-core';
import { afterEach, expect, test } from 'vitest';
import { chromium as installed } from '../build/chromium';
import { watchForProblems } from './problems';
import { openSchool } from './school';
import { answerQuestions, enterLesson, startAssessment } from './student';
import { newClassroom } from './submissions/classroom';

const school = openSchool();
let browser: ChildProcess;
/**
 * Made once for both tests. The clean-up after the first test deletes the folder, and Chromium
 * creates it again at the same path for the second.
 */
const profile = mkdtempSync(join(tmpdir(), 'ovrana-'));

/** All its processes at once, as when a phone's battery dies. */
async function killBrowser(): Promise<void> {
  // A test and the clean-up after it both call this. For a browser already gone, waiting for
  // another exit event would hang. A killed process has a signalCode while its exitCode stays
  // null, hence both checks.
  if (!browser?.pid || browser.exitCode !== null || browser.signalCode) return;
  const gone = once(browser, 'exit');
  // The minus sign addresses the whole process group, which exists because the browser is spawned
  // detached and so leads a group of its own.
  process.kill(-browser.pid, 'SIGKILL');
  await gone;
}

afterEach(async () => {
  await killBrowser();
  rmSync(profile, { recursive: true, force: true, maxRetries: 5, retryDelay: 200 });
});

/** A browser of our own, since the test driver only lends browsers that it closes in good order. */
async function openPortal(): Promise<Page> {
  const options = ['--headless=new', '--no-sandbox', '--no-first-run', '--remote-debugging-port=0'];
  browser = spawn(installed(), [...options, `--user-data-dir=${profile}`, 'about:blank'], { detached: true });
  // Port 0 lets the browser pick a free port, so its address has to be read from stderr. If the
  // output ends without that line, the loop falls through to the error.
  for await (const line of createInterface(browser.stderr!)) {
    const [, address] = /listening on (ws:\S+)/.exec(line) ?? [];
    if (!address) continue;
    browser.stderr!.resume();
    // The first context is the one that keeps its storage in the profile folder. A newly made
    // context would be forgotten with the process.
    const [context] = (await chromium.connectOverCDP(address)).contexts();
    watchForProblems(context, school.problems);
    const page = await context.newPage();
    await page.setViewportSize({ width: 360, height: 740 });
    await page.goto(`${school.platform.url}/student-portal`);
    return page;
  }
  throw new Error('The browser did not start');
}

test('a browser killed 1 s after a press goes on where the student was', async () => {
  const questions = Array.from({ length: 4 }, (_, n) => ({
    type: 'multiple-choice',
    question: `Question ${n}`,
    options: ['A', 'B', 'C', 'D'],
    correctAnswer: 0,
  }));
  const pages = questions.map((one, n) => ({ pageNumber: n + 1, type: one.type, questions: [one] }));
  const { code, students } = await newClassroom(school.platform.url, 'pressed', pages);
  let page = await openPortal();
  await enterLesson(page, code, students[0]);
  await startAssessment(page);
  // Without a line, only the device can know.
  await page.context().setOffline(true);
  await page.evaluate(() => document.getElementById('connection-lost-overlay')?.remove());
  for (const choice of [1, 2]) {
    await page.getByRole('radio').nth(choice).check();
    await page.getByRole('button', { name: 'Set Answer' }).click();
    await page.getByRole('button', { name: 'Next' }).click();
  }
  // Pages 1 and 2 were confirmed with Set Answer, page 3 is merely ticked. After the restart that
  // means page 3, the fourth option ticked, and 2 answered entries in the palette.
  await page.getByRole('radio').nth(3).check();
  await page.waitForTimeout(1000);
  await killBrowser();

  page = await openPortal();
  await page.locator('.question-card').waitFor();
  expect(await page.locator('#page-indicator').innerText()).toMatch(/^Page 3 of /);
  expect(await page.getByRole('radio').nth(3).isChecked()).toBe(true);
  expect(await page.locator('.palette-answered').count()).toBe(2);
});

test('a browser killed just after Submit, with the platform down, has handed in every answer', async () => {
  const { code, students, rowsOf } = await newClassroom(school.platform.url, 'killed');
  let page = await openPortal();
  await enterLesson(page, code, students[0]);
  await startAssessment(page);
  for (const method of ['GET', 'PUT', 'POST']) {
    await school.planFault({ method, path: '/api/results', status: 503, times: 1000 });
  }
  await answerQuestions(page, question => question.split(' ')[1]);
  // Long enough for the key-value storage to have the running attempt on disk.
  await page.waitForTimeout(6000);
  await page.click('#submit-quiz-btn');
  await page.waitForTimeout(250);
  await killBrowser();

  page = await openPortal();
  await page.getByText('Not sent yet', { exact: true }).waitFor();
  expect(await page.innerText('#score-text')).toBe('6 out of 6 correct');
  // The planned faults live in the platform and outlast the browser. This browser's own connection
  // did not change, so the online event has to be sent by hand.
  await fetch(`${school.platform.url}/test/usual`, { method: 'POST' });
  await page.evaluate(() => dispatchEvent(new Event('online')));
  // The array must match in length too, so handing in twice would fail here.
  await expect.poll(() => rowsOf(students[0]), { timeout: 40_000 }).toMatchObject([{ score: 6 }]);
});
