/*
 * Interrupts a timed attempt and checks that its time, answers and result come through: deadlines
 * without a connection, a second tab, hanging requests and clocks set wrong. `beginAttempt` brings
 * a phone with a movable clock to a started lesson, and the tests then cut replies off and shift
 * that clock. Order matters in them: replies that tell the time are stopped before the clock
 * moves, where the phone has to manage by itself.
 */
import type { Page } from 'playwright-core';
import { test } from 'vitest';
import { agree, openSchool } from './school';
import { answerQuestions, enterLesson, startAssessment } from './student';
import { MINUTES, newClassroom } from './submissions/classroom';

const school = openSchool({ empty: true });
const SLOW = { timeout: 40_000 };
/** Every reply names the real time, which the phone's moved clock must not hear of. */
const tellsTime = ({ pathname }: URL) => pathname === '/' || pathname.startsWith('/api/');
const TIME_LIMIT_MS = MINUTES * 60_000;

/** A lesson of six questions, the first `count` of them set, on a phone whose clock the test can move. */
async function beginAttempt(name: string, count: number, time = Date.now()) {
  // Each test passes its own name and gets its own classroom, so concurrent attempts do not meet
  // in the same rows.
  const { code, students, rowsOf } = await newClassroom(school.platform.url, name);
  const phone = await school.newDevice('phone');
  // Has to come before the page loads, so that its scripts get the replaced clock and timers from
  // the start.
  await phone.clock.install({ time });
  const page = await phone.newPage();
  agree(page);
  await page.goto(`${school.platform.url}/student-portal`);
  await enterLesson(page, code, students[0]);
  await startAssessment(page);
  // The answer is the second word of the question's text.
  await answerQuestions(page, text => text.split(' ')[1], count);
  // `row` asks the platform anew at each call and gives undefined until the attempt has arrived
  // there.
  return { phone, page, row: async () => (await rowsOf(students[0]))[0] };
}

const askForLifeline = (page: Page) => page.getByRole('button', { name: 'Change Answer' }).click();
/**
 * Counts the dialog and its backdrop separately: 2 while a dialog is open, 0 when both are gone, 1
 * if one was left behind.
 */
const covers = (page: Page) => page.locator('.modal.active, #modal-overlay.active').count();

test.concurrent('the lifeline dialog closes when time runs out offline', async ({ expect }) => {
  const { phone, page } = await beginAttempt('timeout', 1);
  await askForLifeline(page);
  await phone.setOffline(true);
  await phone.clock.fastForward(TIME_LIMIT_MS);
  await page.getByText('1 out of 6 correct').waitFor();
  expect(await covers(page)).toBe(0);
});

test.concurrent('the lifeline dialog closes when another tab takes the attempt', async ({ expect }) => {
  const { phone, page } = await beginAttempt('othertab', 1);
  await askForLifeline(page);
  // A page of the same context shares its localStorage, which makes it a second tab for the same
  // student.
  await (await phone.newPage()).goto(page.url());
  await page.getByText('This assessment is open in another tab.').waitFor();
  expect(await covers(page)).toBe(0);
});

test.concurrent('a clock that jumps leaves an open dialog its backdrop, and the questions usable', async ({
  expect,
}) => {
  const { phone, page, row } = await beginAttempt('jump', 1);
  await expect.poll(row, SLOW).toBeDefined();
  await askForLifeline(page);
  const timer = () => page.evaluate('currentSession.timerInterval');
  const before = await timer();
  await phone.clock.fastForward(TIME_LIMIT_MS);
  // Waits for a timer that is neither the old one nor null, that is, until the countdown has been
  // stopped and started again. Checking earlier would look at the dialog before the jump was dealt
  // with.
  await expect.poll(async () => [before, null].includes(await timer()), SLOW).toBe(false);
  await page.locator('#loading-overlay').waitFor({ state: 'hidden' });
  expect(await covers(page)).toBe(2);
  await page.getByRole('button', { name: 'Yes, Use Lifeline' }).click();
  await page.getByRole('button', { name: 'Set Answer' }).click();
});

test.concurrent('what is typed after the deadline, while a request hangs, is not handed in', async ({
  expect,
}) => {
  const { phone, page } = await beginAttempt('late', 3);
  await page.getByRole('button', { name: 'Next' }).click();
  await page.getByRole('textbox').fill('in time');
  // A handler that neither answers nor aborts leaves the request hanging, unlike being offline,
  // where it fails at once.
  await phone.route(tellsTime, () => {});
  // What was asked before is still answered.
  await page.waitForTimeout(2000);
  await phone.clock.fastForward(TIME_LIMIT_MS);
  await page.getByText('Checking your attempt...').waitFor();
  await page.keyboard.type(' and late');
  await page.getByText('Waiting for Ovrana Online...').waitFor();
  await phone.setOffline(true);
  await page.locator('#results-title').waitFor();
  // Three questions were answered before, so the text typed here belongs to index 3. ' and late'
  // must not be part of it.
  expect(await page.evaluate('currentSession.completedResult.answers[3].selected')).toBe('in time');
});

test.concurrent('a result has the platform’s date, also after a reload without a reply', async ({
  expect,
}) => {
  // The phone's clock starts three days behind, so a date taken from it would fail the last check
  // by far.
  const { phone, page, row } = await beginAttempt('date', 6, Date.now() - 3 * 86_400_000);
  await phone.route('**/api/**', route => route.abort());
  await page.reload();
  await page.click('#submit-quiz-btn');
  await page.locator('#cloud-save-warning', { hasText: 'Not sent yet' }).waitFor();
  await phone.unrouteAll();
  // The routes failed requests while the browser counted as online, so it sends no such event by
  // itself.
  await page.evaluate(() => dispatchEvent(new Event('online')));
  await expect.poll(row, SLOW).toMatchObject({ status: 'completed', score: 6 });
  // `Date.now()` runs in the test process here and is the real time, not the phone's.
  expect(Math.abs(Date.parse(String((await row()).submitted_at)) - Date.now())).toBeLessThan(TIME_LIMIT_MS);
});

test.concurrent('a result that waits is sent, also from a tab in which a teacher left a new password unfinished', async ({
  expect,
}) => {
  const { phone, page, row } = await beginAttempt('reset', 6);
  await phone.route('**/api/**', route => route.abort());
  await page.click('#submit-quiz-btn');
  await page.locator('#cloud-save-warning', { hasText: 'Not sent yet' }).waitFor();
  await page.close();
  await phone.unrouteAll();
  const next = await phone.newPage();
  // Runs before the page's own scripts, so they find the unfinished password change as they start.
  // sessionStorage belongs to one tab.
  await next.addInitScript(() => sessionStorage.setItem('ovrana_password_reset', '{"access_token":""}'));
  await next.goto(`${school.platform.url}/student-portal`);
  await expect.poll(row, SLOW).toMatchObject({ status: 'completed', score: 6 });
  expect(await next.locator('.modal.active').count()).toBe(0);
});

test.concurrent.for([
  ['back', 9, 'closed'],
  ['forward', -9, 'closed'],
  ['back', 9, 'open'],
  ['forward', -9, 'open'],
] as const)(
  'a clock set %s by hours (%i) while the page was %s changes no time left offline',
  async ([, hours, state], { expect }) => {
    // Adding 10 keeps the minus sign out of the name: 9 and -9 give 'open19' and 'open1'.
    const { phone, page: first } = await beginAttempt(
      state + (hours + 10),
      1,
      Date.now() + hours * 3_600_000,
    );
    await phone.route(tellsTime, route => route.abort());
    await phone.clock.fastForward(2 * 60_000);
    if (state === 'closed') await first.close();
    // The true time plus the two minutes already passed: what a correct clock would show by now.
    // For a phone that began 9 hours ahead this is a step back.
    await phone.clock.setSystemTime(Date.now() + 2 * 60_000);
    if (state === 'open') {
      // Gives the open page some real seconds, so that its countdown ticks under the changed clock
      // before it is read.
      await first.waitForTimeout(2500);
      expect(await first.locator('#timer-display').textContent()).toMatch(/^07:/);
      await first.close();
    }
    const page = await phone.newPage();
    await page.goto(`${school.platform.url}/student-portal`);
    await page.locator('.question-card').first().waitFor();
    await phone.setOffline(true);
    await expect.poll(() => page.locator('#timer-display').textContent()).toMatch(/^07:/);
    await phone.clock.fastForward(TIME_LIMIT_MS);
    await page.getByText('1 out of 6 correct').waitFor();
  },
);

test.concurrent('a clock set back before a reload without a line gives no time back, and takes none once it is right', async ({
  expect,
}) => {
  const { phone, page } = await beginAttempt('setback', 1);
  await phone.route(tellsTime, route => route.abort());
  await phone.clock.fastForward(4 * 60_000);
  // An empty battery takes some phones back by years.
  for (const time of [Date.now() - 60_000, Date.UTC(2010)]) {
    await phone.clock.setSystemTime(time);
    await page.reload();
    await page.locator('.question-card').first().waitFor();
    await expect.poll(() => page.locator('#timer-display').textContent()).toMatch(/^05:/);
  }
  // Now the clock is right again: the true time plus the four minutes moved forward. The leap from
  // 2010 must not be charged as time spent.
  await phone.clock.setSystemTime(Date.now() + 4 * 60_000);
  await page.waitForTimeout(2500);
  expect(await page.locator('#timer-display').textContent()).toMatch(/^05:/);
});
