/*
 * Changes a lesson while students are in it and checks which questions they get, how much time is
 * left and what is stored. `newLesson` sets up a class of its own for each call, so tests that run
 * at the same time do not meet, and `answerThenMend` builds on it for an attempt begun with the
 * unmended questions. The screen is compared with the stored result, which `row` reads anew at
 * each call. Answers and starts have to be saved before a page is closed or the result is altered,
 * as another device learns of them from the server alone.
 */
import type { BrowserContext } from 'playwright-core';
import { test } from 'vitest';
import { agree, openSchool } from './school';
import { answerQuestions, enterLesson, startAssessment, waitUntilSaved } from './student';
import { newClassroom } from './submissions/classroom';
import { questionPages, unmendedPages } from './submissions/questions';

const school = openSchool({ empty: true });
/**
 * Used both for polls of the stored result and for waits on the page, where a send may take longer
 * than the usual limit.
 */
const SLOW = { timeout: 40_000 };

let lessons = 0;

async function newLesson() {
  // The number is raised before anything is awaited, so two tests that run at once cannot get the
  // same name.
  const name = `mended${++lessons}`;
  const { code, students, rowsOf, changeLesson } = await newClassroom(
    school.platform.url,
    name,
    unmendedPages,
  );
  const [lrn] = students;
  const signIn = async (device: BrowserContext) => {
    const page = await device.newPage();
    agree(page);
    await page.goto(`${school.platform.url}/student-portal`);
    await enterLesson(page, code, lrn);
    return page;
  };
  // `row` is a function so that a poll can ask again. It gives undefined as long as the student
  // has no result.
  return { row: async () => (await rowsOf(lrn))[0], changeLesson, signIn };
}

/** A student who has answered as many questions rightly before the teacher mends the lesson. */
async function answerThenMend(count: number) {
  const { row, changeLesson, signIn } = await newLesson();
  const first = await signIn(await school.newDevice('phone'));
  await startAssessment(first);
  const asked: string[] = [];
  // The question texts carry their answers as the second word: "Write narra" is answered with
  // "narra". The texts are also noted in `asked`, which goes on growing when the same function
  // answers on a second device.
  const answer = (text: string) => {
    asked.push(text);
    return text.split(' ')[1];
  };
  await answerQuestions(first, answer, count);
  // An answer that has arrived before it was set would be asked again on another device.
  await waitUntilSaved(first);
  await changeLesson({ question_pages: questionPages });
  return { first, asked, answer, row, signIn };
}

/** The graded answers of a result: what was given to each question. */
const graded = ({ answers }: { answers?: unknown }) =>
  Object.fromEntries(
    JSON.parse(String(answers)).map((one: { question: string; selected: string }) => [
      one.question,
      one.selected,
    ]),
  );

// Three leaves the attempt half done when the lesson is mended, and six leaves no question of the
// first version open.
test.concurrent.for([3, 6])(
  '%i answers stay with their questions on another device',
  async (count, { expect }) => {
    const { first, asked, answer, row, signIn } = await answerThenMend(count);
    await first.close();
    const second = await signIn(await school.newDevice('phone'));
    await second.locator('.question-card').first().waitFor();
    // A copy, because the second device adds its questions to the same array.
    const before = [...asked];
    await answerQuestions(second, answer);
    // Nothing was asked twice, and nothing was passed over.
    expect(new Set(asked).size).toBe(asked.length);
    // A student who was asked "Write narra" meets seven texts in all, one more than the lesson has
    // questions, so this one is not counted.
    expect(asked.filter(text => text !== 'Write narra')).toHaveLength(6);
    expect(before).toHaveLength(count);
    await second.click('#submit-quiz-btn');
    await second.getByText('6 out of 6 correct').waitFor();
    await expect.poll(row, SLOW).toMatchObject({ status: 'completed', score: 6 });
    // An answer that had slipped to another question would not be the end of that question's text.
    // The poll above has to come first: without stored answers there would be nothing to read
    // here.
    expect(Object.entries(graded(await row())).every(([text, given]) => text.endsWith(String(given)))).toBe(
      true,
    );
  },
);

test.concurrent('who stays keeps the questions, and is graded by the mended key', async ({ expect }) => {
  const { first, answer, row } = await answerThenMend(3);
  await answerQuestions(first, answer);
  await first.click('#submit-quiz-btn');
  // The score is that of the mended key: by the key from before, the same answers give 5 of 6, as
  // the test about the tabs shows.
  await first.getByText('6 out of 6 correct').waitFor();
  await expect.poll(row, SLOW).toMatchObject({ status: 'completed', score: 6 });
  expect(graded(await row())).toHaveProperty('Write narra', 'narra');
});

test.concurrent('more time that the teacher gives near the end reaches who is answering', async ({
  expect,
}) => {
  const { row, changeLesson, signIn } = await newLesson();
  await changeLesson({ quiz_timer: 4 });
  const page = await signIn(await school.newDevice('phone'));
  await startAssessment(page);
  await changeLesson({ quiz_timer: 20 });
  const timer = page.locator('#timer-display');
  // Twenty minutes less the seconds since the start read 19: during the first minute. Had the
  // attempt kept its four minutes, the display could show no more than 04:.
  await expect.poll(() => timer.innerText(), { timeout: 80_000 }).toMatch(/^19:/);
  await expect.poll(row, SLOW).toMatchObject({ quiz_timer: 20 });
});

/** As if the attempt had begun 12 minutes before it did. */
async function beganEarlier(row: () => Promise<unknown>): Promise<void> {
  const { id, start_time } = (await row()) as { id: number; start_time: string };
  // 12 times 60,000 milliseconds are taken off the stored start, so the attempt must already have
  // been saved when this is called.
  const earlier = new Date(Date.parse(start_time) - 12 * 60_000).toISOString();
  await school.api('PUT', `results?id=${id}`, { start_time: earlier });
}

test.concurrent.for(['the same', 'another'])(
  'more time than the attempt began with counts when it is opened again on %s device',
  async (device, { expect }) => {
    const { row, changeLesson, signIn } = await newLesson();
    const first = await signIn(await school.newDevice('phone'));
    await startAssessment(first);
    await waitUntilSaved(first);
    // The device's own start is moved by the same 12 minutes as the stored one below, so that both
    // tell the same story. The closing `null` keeps the result of the call from being sent back to
    // the test.
    await first.evaluate('currentSession.quizStartTime -= 12 * 60000; saveSession(); null');
    await first.close();
    await beganEarlier(row);
    await changeLesson({ quiz_timer: 20 });
    // Closing the page left its context open, so a new page there finds the kept session and needs
    // no sign-in.
    const next =
      device === 'another' ? await signIn(await school.newDevice('phone')) : await first.context().newPage();
    if (device !== 'another') await next.goto(`${school.platform.url}/student-portal`);
    // 20 minutes less the 12 that have passed leave 8, and the seconds since the start bring the
    // display to 07:.
    await next.locator('#timer-display', { hasText: /^07:/ }).waitFor();
    await expect.poll(row, SLOW).toMatchObject({ status: 'in_progress', quiz_timer: 20 });
  },
);

test.concurrent('an old phone, whose time seems to be over, takes nothing from the one in use', async ({
  expect,
}) => {
  const { row, changeLesson, signIn } = await newLesson();
  const old = await school.newDevice('phone');
  const first = await signIn(old);
  await startAssessment(first);
  await waitUntilSaved(first);
  await first.evaluate('currentSession.quizStartTime -= 12 * 60000; saveSession(); null');
  await first.close();
  await beganEarlier(row);
  await changeLesson({ quiz_timer: 20 });
  const inUse = await signIn(await school.newDevice('phone'));
  await inUse.locator('#timer-display', { hasText: /^07:/ }).waitFor();
  await waitUntilSaved(inUse);
  // Read after the phone in use has saved, so it names that phone. The last check compares it
  // again once the old one has been opened and reloaded.
  const { active_device_id } = await row();

  const opened = await old.newPage();
  await opened.goto(`${school.platform.url}/student-portal`);
  const reason = opened.getByText('Your assessment was resumed on another device');
  await reason.waitFor(SLOW);
  // The reason has to outlast a reload, so the old phone does not try to take the attempt back on
  // the next visit.
  await opened.reload();
  await reason.waitFor();
  expect(await row()).toMatchObject({ status: 'in_progress', active_device_id });
});

test.concurrent('who was given more time keeps it on another device once the next class has less again', async ({
  expect,
}) => {
  const { row, changeLesson, signIn } = await newLesson();
  await changeLesson({ quiz_timer: 20 });
  const first = await signIn(await school.newDevice('phone'));
  await startAssessment(first);
  await waitUntilSaved(first);
  await first.close();
  await beganEarlier(row);
  // With 12 minutes gone, a limit of 10 would already be over. The 07: below can come only from
  // the 20 that the attempt was given.
  await changeLesson({ quiz_timer: 10 });
  const second = await signIn(await school.newDevice('phone'));
  await second.locator('#timer-display', { hasText: /^07:/ }).waitFor();
  await waitUntilSaved(second);
  expect(await row()).toMatchObject({ status: 'in_progress', quiz_timer: 20 });
});

test.concurrent.for([
  ['postponed', { start_date: '2099-06-01T07:30', end_date: '2099-06-02T17:00' }],
  ['taken back', { status: 'draft' }],
] as const)('nobody begins a test that was %s after the page was opened', async ([, change], { expect }) => {
  const { row, changeLesson, signIn } = await newLesson();
  const page = await signIn(await school.newDevice('phone'));
  await page.getByRole('button', { name: 'Take Assessment' }).first().click();
  // The rules are accepted before the lesson changes, so it is left to the start itself to notice
  // the change.
  await page.getByLabel('I have read and understood all rules').check();
  await changeLesson(change);
  // What the rules' dialog has just read is taken as current for a moment.
  await page.waitForTimeout(6000);
  await page.getByRole('button', { name: 'Start Assessment' }).click();
  await page.getByText('Your teacher is changing this lesson. Please enter it again later.').waitFor();
  // Not even an unfinished attempt may be stored, or it would count as begun.
  expect(await row()).toBeUndefined();
});

test.concurrent('a device from before a reset asks the questions of the new attempt', async ({ expect }) => {
  const { first, row, signIn } = await answerThenMend(2);
  const phone = first.context();
  await first.close();
  // Deleting the result is the reset. The first phone still keeps its session with two answers,
  // which now belongs to an attempt that no longer exists.
  await school.api('DELETE', `results?id=${(await row()).id}`);
  const second = await signIn(await school.newDevice('phone'));
  await startAssessment(second);
  await answerQuestions(second, text => text.split(' ')[1]);
  await waitUntilSaved(second);
  await second.close();
  // Two starts within a minute pass for one.
  const start_time = new Date(Date.now() - 180_000).toISOString();
  await school.api('PUT', `results?id=${(await row()).id}`, { start_time });

  const back = await phone.newPage();
  await back.goto(`${school.platform.url}/student-portal`);
  // This phone had set two answers itself, so six can only come from the new attempt on the other
  // device.
  await expect.poll(() => back.locator('.palette-answered').count(), SLOW).toBe(6);
  const asked = await back.evaluate(
    'currentSession.lesson.questionPages.map(page => page.questions[0].question)',
  );
  expect(asked).toContain('Write guava');
});

test.concurrent('every tab shows the score that was sent', async ({ expect }) => {
  const { first, answer, row } = await answerThenMend(3);
  const phone = first.context();
  // The route is set on the context and so holds for the second tab, too. Until something is sent,
  // both tabs show the score reckoned on the device.
  await phone.route('**/api/*', route => route.abort());
  await answerQuestions(first, answer);
  await first.click('#submit-quiz-btn');
  await first.getByText('Not sent yet', { exact: true }).waitFor();
  const second = await phone.newPage();
  await second.goto(`${school.platform.url}/student-portal`);
  const scores = () => Promise.all([first, second].map(tab => tab.innerText('#score-text')));
  expect(await scores()).toEqual(Array(2).fill('5 out of 6 correct'));

  await phone.unroute('**/api/*');
  // Going offline and back makes the browser tell its tabs that it is online again. The route is
  // lifted first, or the sending would fail once more.
  await phone.setOffline(true);
  await phone.setOffline(false);
  await expect.poll(row, SLOW).toMatchObject({ status: 'completed', score: 6 });
  await expect.poll(scores, SLOW).toEqual(Array(2).fill('6 out of 6 correct'));
});
