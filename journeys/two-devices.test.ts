/*
 * Plays one learner's attempt across several devices and tabs while reads fail, connections drop
 * or the attempt is deleted, then checks which answers survive on the platform and on the screen.
 * Each test makes its own lesson, so all can run at the same time in one school. They mostly
 * follow one pattern: wait until the platform holds a known number of answers, cut the first
 * device off or close it, let another go on, and bring the first one back.
 */
import type { BrowserContext } from 'playwright-core';
import { test } from 'vitest';
import { answer, answersSet, attemptsAt, cutConnection, RESULTS, SLOW } from './attempts';
import { openSchool } from './school';
import { answerQuestions, startAssessment, waitUntilSaved } from './student';
import { MINUTES } from './submissions/classroom';

const school = openSchool({ empty: true });
const { newLesson, openPortal } = attemptsAt(school);

async function failNextRead(device: BrowserContext): Promise<void> {
  // Only one request is answered with the error; later ones go through. The method isn't looked
  // at, so this must be set up when the next request to that address will be the read.
  await device.route(RESULTS, route => route.fulfill({ status: 500, json: {} }), { times: 1 });
}

// Tests that run at the same time take expect from their own context, so that each assertion
// counts for the right test.
test.concurrent('one failed read does not open a result that another device has handed in', async ({
  expect,
}) => {
  const { row, sent, signIn } = await newLesson();
  const phone = await school.newDevice('phone');
  const first = await signIn(phone);
  await startAssessment(first);
  await answer(first, 2);
  await expect.poll(sent, SLOW).toBe(2);
  await first.close();

  const second = await signIn(await school.newDevice('phone'));
  // Four more answers on top of the two already sent make all six. The first phone's own copy
  // still says two, and unfinished.
  await answer(second, 4);
  await second.click('#submit-quiz-btn');
  await second.getByText('Your teacher has your answers.').waitFor();

  await failNextRead(phone);
  const back = await openPortal(phone);
  await expect.poll(() => back.locator('#score-text').allInnerTexts(), SLOW).toEqual(['6 out of 6 correct']);
  expect(await row()).toMatchObject({ status: 'completed', score: 6 });
});

test.concurrent.for(['answered', 'failed'])(
  'Start in an older tab goes on with what the device holds, when its read is %s',
  async (read, { expect }) => {
    const { sent, signIn } = await newLesson();
    const phone = await school.newDevice('phone');
    const older = await signIn(phone);
    // The older tab has to be loaded before the attempt starts in the newer one, so that what it
    // knows is out of date.
    await older.getByRole('button', { name: 'Take Assessment' }).waitFor();
    const newer = await openPortal(phone);
    await startAssessment(newer);
    await answer(newer, 2);
    await expect.poll(sent, SLOW).toBe(2);
    await cutConnection(phone);
    await answer(newer, 3);
    // With the connection cut there is no change on the platform to wait for, so a fixed pause
    // gives the page time to store the three answers on the device.
    await newer.waitForTimeout(1200);
    await newer.close();
    await phone.unroute(RESULTS);

    // A browser without a window never tells a tab that it is in front again.
    await older.evaluate(() => document.dispatchEvent(new Event('visibilitychange')));
    if (read === 'failed') await failNextRead(phone);
    await startAssessment(older);
    // Two answers reached the platform and three are only on the device. Starting from the
    // platform's copy alone would show 2 and not 5.
    await expect.poll(() => answersSet(older), SLOW).toBe(5);
    await expect.poll(sent, SLOW).toBe(5);
  },
);

test.concurrent('a device that hands in offline keeps what another one has answered since', async ({
  expect,
}) => {
  const { row, sent, signIn } = await newLesson();
  const phone = await school.newDevice('phone');
  // The clock must be replaced before the page opens, or its timers couldn't be moved forward
  // later.
  await phone.clock.install();
  const first = await signIn(phone);
  await startAssessment(first);
  await answer(first, 2);
  await expect.poll(sent, SLOW).toBe(2);
  await cutConnection(phone);

  const second = await signIn(await school.newDevice('phone'));
  await answer(second, 3);
  await expect.poll(sent, SLOW).toBe(5);
  await second.close();

  await phone.setOffline(true);
  // Jumps over the whole time allowed, in milliseconds, so the attempt runs out and is handed in
  // while the phone is offline.
  await phone.clock.fastForward(MINUTES * 60_000);
  await first.getByText('Not sent yet', { exact: true }).waitFor();
  // The block on results is lifted first, so that nothing stands in the way once the phone is
  // online again.
  await phone.unroute(RESULTS);
  await phone.setOffline(false);
  await expect.poll(row, SLOW).toMatchObject({ status: 'completed' });
  // The first phone knows two answers and the second added three. A hand-in that simply replaced
  // the row would score 2.
  expect((await row()).score).toBe(5);
  await expect.poll(() => first.innerText('#score-text'), SLOW).toBe('5 out of 6 correct');
});

test.concurrent('a device that holds the attempt from before a reset leaves the new answers alone', async ({
  expect,
}) => {
  const { row, sent, signIn } = await newLesson();
  const first = await signIn(await school.newDevice('phone'));
  await startAssessment(first);
  // The row must exist before this device closes, since the next one is to take over an attempt
  // and not start its own.
  await expect.poll(row, SLOW).toBeTruthy();
  await first.close();
  // By taking the attempt over, this phone is one device switch ahead of any new row.
  const phone = await school.newDevice('phone');
  const second = await signIn(phone);
  await answerQuestions(second, () => 'none of them', 2);
  await expect.poll(sent, SLOW).toBe(2);
  await second.close();

  // Deleting the row is the reset. The phone keeps its copy with two answers, while the retake
  // below makes a new row with three.
  await fetch(`${school.platform.url}/api/results?id=${(await row()).id}`, { method: 'DELETE' });
  const retake = await signIn(await school.newDevice('phone'));
  await startAssessment(retake);
  await answer(retake, 3);
  await expect.poll(sent, SLOW).toBe(3);
  await retake.close();

  const { answers } = await row();
  const back = await openPortal(phone);
  await expect.poll(() => answersSet(back), SLOW).toBe(3);
  // Anything the phone would send has been sent by now, so the comparison can't pass just because
  // it came too early. The stored text is compared whole, so even a rewrite with the same number
  // of answers shows.
  await waitUntilSaved(back);
  expect((await row()).answers).toBe(answers);
});

test.concurrent('a copy from before a takeover does not bring back what was answered anew', async ({
  expect,
}) => {
  const { row, sent, signIn } = await newLesson();
  const phone = await school.newDevice('phone');
  const first = await signIn(phone);
  await startAssessment(first);
  await expect.poll(row, SLOW).toBeDefined();
  await cutConnection(phone);
  await answer(first, 1);
  await first.evaluate(() => document.dispatchEvent(new Event('visibilitychange')));
  // Copies the storage into a plain object that can leave the page. It holds the phone's state
  // from before the takeover, with an answer that never reached the platform.
  const oldStore = await first.evaluate(() => ({ ...localStorage }));
  await first.close();
  await phone.unroute(RESULTS);

  const second = await signIn(await school.newDevice('phone'));
  await answerQuestions(second, () => 'none of them', 1);
  await expect.poll(sent, SLOW).toBe(1);
  await second.close();
  const later = JSON.parse(String((await row()).answers));

  const back = await openPortal(phone);
  // The stored device id shows when the phone has taken the attempt back. Only then is its storage
  // turned back to the older state.
  await expect.poll(async () => (await row()).active_device_id, SLOW).toBe(oldStore.ovrana_device_id);
  // Killed before the takeover was on the disk.
  await back.goto(`${school.platform.url}/favicon.svg`);
  await back.evaluate(store => {
    localStorage.clear();
    Object.assign(localStorage, store);
    // The copy in the database has to go too, or the page could recover the newer state from it.
    // The promise ends once the deletion has succeeded.
    return new Promise(done =>
      Object.assign(indexedDB.deleteDatabase('ovrana_on_disk'), { onsuccess: done }),
    );
  }, oldStore);
  await back.close();

  const again = await openPortal(phone);
  await waitUntilSaved(again);
  expect(JSON.parse(String((await row()).answers))).toEqual(later);
});

test.concurrent('a choice changed offline outlives a short visit on another device', async ({ expect }) => {
  const { row, signIn } = await newLesson();
  const phone = await school.newDevice('phone');
  const first = await signIn(phone);
  await startAssessment(first);
  await answer(first, 1);
  await first.getByRole('button', { name: 'Next' }).click();
  const choose = (choice: string) => first.getByText(choice, { exact: true }).click();
  const stored = async () => Object.values(JSON.parse(String((await row()).answers)));
  await choose('none of them');
  await expect.poll(stored, SLOW).toHaveLength(2);
  const before = await stored();
  await cutConnection(phone);
  // The heading ends with the right choice, so "Choose four" would give "four".
  const [right] = (await first.getByRole('heading', { name: 'Choose' }).innerText()).split(' ').slice(-1);
  await choose(right);
  // Read from the page before it closes: this is the state with the offline change, which the
  // platform must end up with.
  const given = await first.evaluate('Object.values(currentSession.currentAnswers)');
  await first.waitForTimeout(1200);
  await first.close();

  const second = await signIn(await school.newDevice('phone'));
  await expect.poll(() => answersSet(second), SLOW).toBeGreaterThan(0);
  await waitUntilSaved(second);
  // The second device only opens the attempt. Its visit must leave the stored answers as they
  // were, so the phone's later change has nothing newer to give way to.
  expect(await stored()).toEqual(before);
  await second.close();

  await phone.unroute(RESULTS);
  const back = await openPortal(phone);
  await waitUntilSaved(back);
  await expect.poll(stored, SLOW).toEqual(given);
});
