/*
 * Plays out, in real browsers, what happens when a phone that holds an open test gets into someone
 * else's hands, or when one attempt is open on two phones. A test calls newLesson() for helpers
 * tied to its own lesson, then compares three views of the attempt: what the page shows, how many
 * answers have been sent, and the stored row. The order of steps matters: answers are polled until
 * they have arrived before a page is closed or a second device joins, so that both sides start
 * from a known count. Leaving a test goes through the "Not you?" question, which may refuse,
 * release the attempt or find it already finished.
 */
import type { Page } from 'playwright-core';
import { type ExpectStatic, test } from 'vitest';
import { answer, answersSet, attemptsAt, cutConnection, RESULTS, SLOW } from './attempts';
import { openSchool } from './school';
import { startAssessment } from './student';

const school = openSchool({ empty: true });
const { newLesson, openPortal } = attemptsAt(school);

/**
 * Returns right after the second click without waiting for an outcome, so the caller must wait for
 * the text it expects, be it the refusal or "You can sign in now".
 */
async function sayNotYou(page: Page): Promise<void> {
  await page.getByRole('button', { name: 'Not you?' }).click();
  await page.getByRole('button', { name: 'Leave it' }).click();
}

test.concurrent.for(['this phone', 'another one'])(
  'a brother leaves an open test to his sister, who goes on at %s',
  async (where, { expect }) => {
    const { row, sent, signIn, enter, brother } = await newLesson();
    const phone = await school.newDevice('phone');
    const first = await signIn(phone);
    await startAssessment(first);
    await answer(first, 1);
    // The first answer must have arrived before the line is cut. That fixes the split at one
    // answer sent and two known to the phone alone, 1 + 2 = 3.
    await expect.poll(sent, SLOW).toBe(1);
    await cutConnection(phone);
    await answer(first, 2);
    // With the connection cut there is no arrival to poll for, so a fixed pause separates the last
    // answers from the closing of the page.
    await first.waitForTimeout(1200);
    await first.close();

    const shared = await openPortal(phone);
    await sayNotYou(shared);
    await shared.getByText('Not all answers could be sent').waitFor(SLOW);
    expect(await answersSet(shared)).toBe(3);
    await phone.unroute(RESULTS);
    await shared.goto(`${shared.url().split('?')[0]}?code=OTHER1`);
    await shared.getByText('You opened the link of another lesson').waitFor(SLOW);
    await shared.getByRole('button', { name: 'Leave it' }).click();
    await shared.getByText('You can sign in now').waitFor(SLOW);
    // Read once, without polling: the offer to sign in may appear only after the two held answers
    // have got through. Were it shown too early, this could still read 1.
    expect(await sent()).toBe(3);
    const { start_time } = await row();

    await shared.reload();
    await enter(shared, brother);
    await shared.getByRole('button', { name: 'Take Assessment' }).first().click();
    await shared.getByText('This test is for').waitFor();
    await shared.getByRole('button', { name: 'Not you?' }).click();
    await shared.getByLabel('Lesson code').waitFor();
    expect(await shared.getByLabel('Lesson code').inputValue(), 'only the username was wrong').not.toBe('');

    const later = where === 'this phone' ? shared : await openPortal(await school.newDevice('phone'));
    await enter(later);
    await expect.poll(() => answersSet(later), SLOW).toBe(3);
    await answer(later, 1);
    await expect.poll(sent, SLOW).toBe(4);
    expect(await later.getByRole('button', { name: 'Not you?' }).count()).toBe(0);
    // The report is a JSON string, so it is taken out of the row and parsed apart. Leaving the
    // test has to be logged as an entry yet add nothing to the total. An unchanged start_time
    // shows that the sister resumed her attempt and did not begin a new one.
    const { violation_report, ...now } = await row();
    expect(now).toMatchObject({ status: 'in_progress', start_time });
    const { totalViolations, violationLog } = JSON.parse(String(violation_report));
    expect(totalViolations).toBe(0);
    expect(violationLog).toContainEqual(expect.objectContaining({ type: 'Not you?' }));
  },
);

test.concurrent('who has typed a classmate’s username can leave her running test to her', async ({
  expect,
}) => {
  const { row, sent, signIn, enter } = await newLesson();
  const hers = await signIn(await school.newDevice('phone'));
  await startAssessment(hers);
  await answer(hers, 1);
  await expect.poll(sent, SLOW).toBe(1);

  const other = await signIn(await school.newDevice('phone'));
  await other.locator('.question-card').first().waitFor();
  // To look the username up.
  await other.evaluate(() => {
    // An own property hides the browser's real value, so the page sees itself go to the
    // background. It must be configurable, or the delete below would fail and the second event
    // would still report a hidden page.
    Object.defineProperty(document, 'hidden', { value: true, configurable: true });
    document.dispatchEvent(new Event('visibilitychange'));
    Reflect.deleteProperty(document, 'hidden');
    document.dispatchEvent(new Event('visibilitychange'));
  });
  await sayNotYou(other);
  await other.getByText('You can sign in now').waitFor(SLOW);
  expect(await other.getByLabel('Lesson code').inputValue()).not.toBe('');
  expect(await other.getByLabel('Student username').inputValue()).toBe('');

  await hers.getByText('resumed on another device').first().waitFor(SLOW);
  await enter(hers);
  await expect.poll(() => answersSet(hers), SLOW).toBe(1);
  expect(JSON.parse(String((await row()).violation_report)).totalViolations).toBe(0);
});

/** The sister has gone on at another phone, and her brother opens the first one. */
async function openOldPhone(expect: ExpectStatic) {
  const { row, sent, signIn } = await newLesson();
  const old = await school.newDevice('phone');
  const first = await signIn(old);
  await startAssessment(first);
  await answer(first, 1);
  await expect.poll(sent, SLOW).toBe(1);
  await first.close();
  const inUse = await signIn(await school.newDevice('phone'));
  // No startAssessment() here, because signing in on the second phone resumes the running attempt.
  // The old phone was closed after answer 1, so it knows nothing of answer 2.
  await answer(inUse, 1);
  await expect.poll(sent, SLOW).toBe(2);
  return { row, sent, inUse, shared: await openPortal(old) };
}

test.concurrent('a brother at the old phone takes nothing from the one that his sister uses', async ({
  expect,
}) => {
  const { row, sent, inUse, shared } = await openOldPhone(expect);
  const { active_device_id } = await row();
  await sayNotYou(shared);
  await shared.getByText('You can sign in now').waitFor(SLOW);
  await answer(inUse, 1);
  await expect.poll(sent, SLOW).toBe(3);
  expect(await row()).toMatchObject({ active_device_id });
});

test.concurrent('a brother can sign in though his sister has handed in elsewhere while he was asked', async ({
  expect,
}) => {
  const { inUse, shared } = await openOldPhone(expect);
  // Only the question is opened here, not answered, so that the sister can hand in while it is
  // still on screen.
  await shared.getByRole('button', { name: 'Not you?' }).click();
  await answer(inUse, 4);
  await inUse.getByRole('button', { name: 'Submit' }).first().click();
  await shared.locator('#results-title').waitFor(SLOW);
  await shared.getByRole('button', { name: 'Leave it' }).click();
  await shared.getByLabel('Lesson code').waitFor();
});

interface StudentPage {
  __ovrRestoreDone: boolean;
  currentSession: { quizStartTime: number };
  saveSession(): void;
}

test.concurrent.for([
  ['is over', '#results-title'],
  ['was reset', '#student-login-form'],
  ['got more time', '#not-you-modal'],
])('the link of the next lesson, when a test %s', async ([end, screen], { expect }) => {
  const { row, sent, signIn, changeLesson } = await newLesson();
  const phone = await school.newDevice('phone');
  const first = await signIn(phone);
  await startAssessment(first);
  await answer(first, 1);
  await expect.poll(sent, SLOW).toBe(1);
  // Eleven minutes back is past the lesson's normal limit, so the first case ends in results. With
  // quiz_timer raised to 30 the same start leaves time over, and the student has to be asked. The
  // device's session and the stored row get the same moment, one in milliseconds and the other as
  // an ISO string.
  const startTime = Date.now() - 11 * 60_000;
  await first.evaluate(time => {
    const page = window as unknown as StudentPage;
    page.currentSession.quizStartTime = time;
    page.saveSession();
  }, startTime);
  await first.close();
  const { id } = await row();
  if (end === 'was reset') await school.api('DELETE', `results?id=${id}`);
  else await school.api('PUT', `results?id=${id}`, { start_time: new Date(startTime).toISOString() });
  if (end === 'got more time') await changeLesson({ quiz_timer: 30 });
  // What the device knows by itself must not decide.
  await phone.route('**/api/**', route => setTimeout(() => route.continue(), 500));

  const later = await phone.newPage();
  await later.goto(`${school.platform.url}/student-portal?code=OTHER1`);
  // isVisible() below answers at once without waiting, so the restore must have finished first.
  await later.waitForFunction(() => (window as unknown as StudentPage).__ovrRestoreDone);
  await later.locator(screen).waitFor(SLOW);
  const isAsked = await later.getByText('You opened the link of another lesson').isVisible();
  expect(isAsked).toBe(end === 'got more time');
  expect(await later.getByLabel('Lesson code').inputValue()).toBe('OTHER1');
});
