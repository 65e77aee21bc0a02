/*
 * Puts a teacher and a student on separate devices of one school and checks that the teacher's
 * lists follow the student's attempt. Each test makes a lesson with a code of its own, so attempts
 * from different tests don't mix. The helpers lead each side to its starting point, and the tests
 * then alternate between the two pages. The last two tests also take control of the HEAD requests
 * by which the dashboard learns how long its lists are; they need the unstamped switch, which is
 * reset after each test.
 */
import type { Page, Route } from 'playwright-core';
import { afterEach, expect, test } from 'vitest';
import type { Row } from '../src/domain/basics/wire';
import { agree, openSchool } from './school';
import { answerQuestions, enterLesson, startAssessment, waitUntilSaved } from './student';
import { choose, openDashboard, signIn } from './teacher';

const school = openSchool();

/**
 * Each question has its own answer, so a student who writes ONE everywhere gets exactly one of the
 * three right.
 */
const questions = ['ONE', 'TWO', 'THREE'].map(answer => ({
  type: 'identification',
  question: `Write ${answer}`,
  answer,
}));

/** A short lesson of the sample class. */
async function newLesson(code: string): Promise<number> {
  const { teacher } = await school.api('GET', `teachers?email=${school.platform.signIns!.teacher.email}`);
  const lesson = await school.api('POST', 'lessons', {
    title: `Numbers ${code}`,
    classroom_code: code,
    teacher_id: teacher.id,
    status: 'published',
    quiz_timer: 10,
    question_pages: [{ pageNumber: 1, type: 'identification', questions }],
  });
  return lesson.id;
}

async function teacherAt(section: string): Promise<Page> {
  const page = await openDashboard(school, 'computer');
  await choose(page, section);
  return page;
}

/**
 * Returns with the attempt already begun, so the teacher's list may show it from here on.
 */
async function studentIn(code: string, username: string): Promise<Page> {
  const page = await school.open('student-portal', 'phone');
  agree(page);
  await enterLesson(page, code, username);
  await startAssessment(page);
  return page;
}

test('a teacher sees a student start, move on and finish on another device', async () => {
  await newLesson('LIVE01');
  const { username, name } = school.platform.signIns!.student;
  const teacher = await teacherAt('In Progress');
  const student = await studentIn('LIVE01', username);
  const row = teacher.getByRole('row', { name });
  await row.getByText('Page 1 / 3').waitFor();
  // The lesson allows 10 minutes, so a fresh attempt has 10:00 or nine minutes and some seconds
  // left.
  expect(await row.locator('.time').textContent()).toMatch(/^(9:\d\d|10:00)$/);

  await answerQuestions(student, () => 'nothing', 2);
  await row.getByText('Page 2 / 3').waitFor();
  await answerQuestions(student, () => 'nothing');
  await student.getByRole('button', { name: 'Submit Assessment' }).click();
  await teacher.getByText('✅ 1 student completed their assessment!').waitFor();
  await row.waitFor({ state: 'detached' });
  await choose(teacher, 'Results');
  // A locator searches anew at each use: the same row that has just left In Progress is now found
  // in Results.
  await row.getByText('0% (0/3)').waitFor();
});

test('an attempt whose page is closed ends with its time', async () => {
  const id = await newLesson('LIVE02');
  const { results } = await school.api('GET', 'results?lesson_id=1');
  const { student_username: username, student_name: name } = results[2];
  const student = await studentIn('LIVE02', username);
  await answerQuestions(student, () => 'ONE', 1);
  // The answer must have reached the platform before the page closes, as nobody is left to send it
  // afterwards.
  await waitUntilSaved(student);
  await student.context().close();

  const teacher = await teacherAt('In Progress');
  await teacher.getByRole('row', { name }).getByText('Page 1 / 3').waitFor();
  const rows = async () => (await school.api('GET', `results?lesson_id=${id}`)).results;
  const [row] = await rows();
  // 600,000 ms are the lesson's 10 minutes: moving the start back by that much makes the time run
  // out now, without waiting for it.
  await school.api('PUT', `results?id=${row.id}`, {
    start_time: new Date(Date.now() - 600_000).toISOString(),
  });
  // The saved ONE scores 1, and the two questions never answered still count in the total of 3.
  await expect
    .poll(async () => (await rows())[0])
    .toMatchObject({ status: 'completed', submission_mode: 'timer', score: 1, total_questions: 3 });
});

test('a teacher who tries her lesson in a second tab stays signed in, also over a reload', async () => {
  await newLesson('LIVE09');
  const teacher = await teacherAt('Lessons');
  // A tab of the same context shares cookies and storage with the dashboard, which is how a
  // student's logout could sign the teacher out.
  const tab = await teacher.context().newPage();
  agree(tab);
  await tab.goto(`${school.platform.url}/student-portal`);
  await enterLesson(tab, 'LIVE09', school.platform.signIns!.student.username);
  await startAssessment(tab);
  await answerQuestions(tab, () => 'ONE');
  await tab.getByRole('button', { name: 'Submit' }).click();
  await tab.getByRole('button', { name: 'Logout' }).last().click();
  // Logging out may ask for confirmation or go straight to the login page. The click takes
  // whichever is there, and the wait below holds for both.
  await tab
    .locator('#student-logout-modal.active [data-action="confirmStudentLogout"], #student-login-page.active')
    .first()
    .click();
  await tab.locator('#student-login-page.active').waitFor();

  await choose(teacher, 'Results');
  await teacher.reload();
  await teacher.locator('#teacher-dashboard-page.active').waitFor();
});

/** A teacher watches while nobody answers, and her platform tells no more of her lists than their length. */
async function watchByLength(answer: (route: Route) => Promise<void>): Promise<Page> {
  // Attempts left by other tests are removed, so the list begins without anyone in progress.
  const { results } = await school.api('GET', 'results?teacher_id=1');
  for (const { id, status } of results)
    if (status === 'in_progress') await school.api('DELETE', `results?id=${id}`);
  await setSwitches({ unstamped: true });

  const device = await school.newDevice('computer');
  let lengths = 0;
  // Set on the device before its page exists, so the very first HEAD request is counted too. Other
  // methods go through untouched.
  await device.route('**/api/**', route => {
    if (route.request().method() !== 'HEAD') return route.continue();
    lengths += 1;
    return answer(route);
  });
  const teacher = await device.newPage();
  await teacher.goto(`${school.platform.url}/teacher-dashboard`);
  const { email, password } = school.platform.signIns!.teacher;
  await signIn(teacher, email, password!);
  await choose(teacher, 'In Progress');
  // After three requests the dashboard is known to be watching by length, and has lengths from
  // before the student begins.
  await expect.poll(() => lengths, { timeout: 20_000 }).toBeGreaterThan(2);
  return teacher;
}

const setSwitches = (switches: Row) =>
  fetch(`${school.platform.url}/test/switches`, { method: 'POST', body: JSON.stringify(switches) });
// The switch lives in the platform that the tests share, so it is reset after a failed test as
// well.
afterEach(() => setSwitches({ unstamped: false }));

test('a teacher sees who begins, though a proxy remembers how long her lists were', async () => {
  await newLesson('LIVE03');
  // Keeps the promise and not the number, so two requests for one address at the same time share a
  // single fetch. Each address gets its first length for good; only a new address learns the
  // present one.
  const lengths = new Map<string, Promise<string | null>>();
  const teacher = await watchByLength(async route => {
    const url = route.request().url();
    if (!lengths.has(url))
      lengths.set(
        url,
        fetch(url, { method: 'HEAD' }).then(({ headers }) => headers.get('Content-Length')),
      );
    await route.fulfill({ headers: { 'Content-Length': `${await lengths.get(url)}` } });
  });
  const { username, name } = school.platform.signIns!.student;
  const student = await studentIn('LIVE03', username);
  await teacher.getByRole('row', { name }).getByText('Page 1 / 3').waitFor();
  await student.context().close();
});

test('a teacher sees who begins, though nobody tells any more how long her lists are', async () => {
  await newLesson('LIVE04');
  let isTold = true;
  const teacher = await watchByLength(route => (isTold ? route.continue() : route.abort()));
  // From here on each HEAD request is aborted, so the student who begins next can't be noticed by
  // a changed length.
  isTold = false;
  const { username, name } = school.platform.signIns!.student;
  await studentIn('LIVE04', username);
  await teacher.getByRole('row', { name }).getByText('Page 1 / 3').waitFor();
});
