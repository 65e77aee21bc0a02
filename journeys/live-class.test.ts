import { type Browser, chromium, type Page } from 'playwright-core';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { chromium as installed } from '../build/chromium';
import { type Platform, startPlatform } from '../platform/start';

let platform: Platform;
let browser: Browser;

beforeAll(async () => {
  process.env.OVRANA_TEACHER_PASSWORD = 'secret';
  platform = await startPlatform({ test: true, pages: 'built' });
  browser = await chromium.launch({ executablePath: installed() });
});

afterAll(async () => {
  await browser?.close();
  await platform?.close();
});

async function ask(method: string, path: string, body?: object) {
  const headers = { 'Content-Type': 'application/json' };
  const reply = await fetch(`${platform.url}/api/${path}`, { method, headers, body: JSON.stringify(body) });
  return reply.json();
}

const questions = ['ONE', 'TWO', 'THREE'].map(answer => ({
  type: 'identification',
  question: `Write ${answer}`,
  answer,
}));

/** A short lesson of the sample class. */
async function newLesson(code: string): Promise<number> {
  const { teacher } = await ask('GET', `teachers?email=${platform.signIns!.teacher.email}`);
  const lesson = await ask('POST', 'lessons', {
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
  const page = await (await browser.newContext({ viewport: { width: 1280, height: 800 } })).newPage();
  await page.goto(`${platform.url}/teacher-dashboard`);
  await page.fill('#teacher-username', platform.signIns!.teacher.email);
  await page.fill('#teacher-password', 'secret');
  await page.click('#teacher-login-form [type=submit]');
  await page.click(`[data-section="${section}"]`);
  return page;
}

/** A student on a phone of their own, with the first question on screen. */
async function studentIn(code: string, username: string): Promise<Page> {
  const page = await (await browser.newContext({ viewport: { width: 360, height: 740 } })).newPage();
  await page.goto(`${platform.url}/student-portal?code=${code}`);
  await page.fill('#student-lrn', username);
  await page.press('#student-lrn', 'Enter');
  await page.locator('button:visible', { hasText: 'Take Assessment' }).first().click();
  await page.check('#ai-ack-checkbox');
  await page.locator('.modal.active button', { hasText: 'Start Assessment' }).click();
  await page.waitForSelector('#quiz-questions input:visible');
  return page;
}

async function answer(page: Page, text: string): Promise<void> {
  await page.locator('#quiz-questions input:visible').fill(text);
  await page.locator('button:visible', { hasText: 'Set Answer' }).click();
}

const next = (page: Page) =>
  page
    .locator('button:visible', { hasText: /^\s*Next/ })
    .first()
    .click();

test('a teacher sees a student start, move on and finish on another device', async () => {
  await newLesson('LIVE01');
  const { username, name } = platform.signIns!.student;
  const teacher = await teacherAt('in-progress');
  const student = await studentIn('LIVE01', username);
  const row = teacher.locator('#in-progress-table-body tr', { hasText: name });
  await row.getByText('Page 1 / 3').waitFor({ timeout: 10_000 });
  expect(await row.locator('.time').textContent()).toMatch(/^(9:\d\d|10:00)$/);

  await answer(student, 'nothing');
  await next(student);
  await row.getByText('Page 2 / 3').waitFor({ timeout: 12_000 });
  await answer(student, 'nothing');
  await next(student);
  await answer(student, 'nothing');
  student.on('dialog', dialog => dialog.accept());
  await student.click('#submit-quiz-btn');
  await teacher.getByText('✅ 1 student completed their assessment!').waitFor({ timeout: 12_000 });
  expect(await row.count()).toBe(0);
  await teacher.click('[data-section="results"]');
  await teacher.locator('#results-table-body tr', { hasText: name }).getByText('0% (0/3)').waitFor();
});

test('an attempt whose page is closed ends with its time', async () => {
  const id = await newLesson('LIVE02');
  const [, , { student_username: username, student_name: name }] = (await ask('GET', 'results?lesson_id=1'))
    .results;
  const student = await studentIn('LIVE02', username);
  await answer(student, 'ONE');
  const rows = async () => (await ask('GET', `results?lesson_id=${id}`)).results;
  // The answer reaches the platform with the next heartbeat.
  await expect.poll(async () => (await rows())[0]?.answers, { timeout: 15_000 }).toContain('ONE');
  const [row] = await rows();
  await student.context().close();

  const teacher = await teacherAt('in-progress');
  await teacher.locator('#in-progress-table-body tr', { hasText: name }).getByText('Page 1 / 3').waitFor();
  await ask('PUT', `results?id=${row.id}`, { start_time: new Date(Date.now() - 600_000).toISOString() });
  await expect
    .poll(async () => (await rows())[0], { timeout: 15_000 })
    .toMatchObject({ status: 'completed', submission_mode: 'timer', score: 1, total_questions: 3 });
});
