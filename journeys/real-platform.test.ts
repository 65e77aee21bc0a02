/*
 * Runs the built pages from one web server against an API on another origin, and checks what
 * depends on that split. The setup starts both servers first, because the release is built with
 * their addresses in it. The first test lets a teacher and a pupil with wrong clocks share a timed
 * lesson, once for each set of exposed headers. The second makes a deck and a quiz, then looks
 * through the paths that the pages' server was asked for.
 */
import { rmSync } from 'node:fs';
import { jsPDF } from 'jspdf';
import type { Page } from 'playwright-core';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { agree, openSchool } from './school';
import { answerQuestions, enterLesson, startAssessment } from './student';
import { choose, signIn } from './teacher';
import { buildRelease, startWebServer, type WebServer } from './web-server';

// As the README puts the pages before a real platform: files on one server, the API on another.
const school = openSchool();
let api: WebServer;
let site: WebServer;

const HOUR_MS = 3_600_000;
/** As the field for a date and time wants it. */
const inDays = (days: number) => new Date(Date.now() + 24 * days * HOUR_MS).toISOString().slice(0, 16);
const GEMINI = 'https://generativelanguage.googleapis.com/';

beforeAll(async () => {
  // Both servers must run before the next two steps: the API is told the origin of the pages, and
  // the build takes in both addresses.
  [api, site] = [await startWebServer(school.platform.url), await startWebServer()];
  api.pagesOrigin = site.url;
  site.release = await buildRelease({
    VITE_API_BASE: `${api.url}/api/`,
    VITE_SUPABASE_URL: api.url,
    VITE_SUPABASE_ANON_KEY: 'local',
    VITE_SITE_URL: site.url,
  });
});
afterAll(async () => {
  // The setup may have failed halfway, so neither server nor the release folder is taken for
  // granted.
  if (site?.release) rmSync(site.release, { recursive: true });
  await Promise.all([api?.stop(), site?.stop()]);
});

/** A device whose clock is wrong by so many hours. */
async function openWithClock(path: string, kind: 'phone' | 'computer', hoursAhead: number): Promise<Page> {
  // `allow` replaces the `block` that `newDevice` sets by default, because the settings are spread
  // last.
  const page = await (await school.newDevice(kind, { serviceWorkers: 'allow' })).newPage();
  // Installed before the page opens, so that its scripts never see the right time. The clock goes
  // on running from there.
  await page.clock.install({ time: Date.now() + hoursAhead * HOUR_MS });
  agree(page);
  await page.goto(`${site.url}/${path}`);
  return page;
}

async function openTeacher(): Promise<Page> {
  // An hour ahead, while the pupil's phone is an hour behind: the two differ by two hours.
  const page = await openWithClock('teacher-dashboard', 'computer', 1);
  const { email, password } = school.platform.signIns!.teacher;
  await signIn(page, email, password!);
  return page;
}

async function publishLesson(page: Page, code: string): Promise<void> {
  await choose(page, 'Lessons');
  await page.getByRole('button', { name: 'Create Lesson' }).click();
  const editor = page.getByRole('dialog', { name: 'Create New Lesson' });
  await editor.getByLabel('Lesson Title').fill('Rivers');
  await editor.getByLabel('Subject').fill('Science');
  await editor.getByLabel('Unique Lesson Code').fill(code);
  // `inDays` cuts a UTC time to the minute and drops its zone. A field that reads it as Manila
  // time is eight hours off, which the full day before now and the week after it absorb.
  await editor.getByLabel('Start Date & Time').fill(inDays(-1));
  await editor.getByLabel('End Date & Time').fill(inDays(7));
  await editor.getByLabel('Quiz Timer').fill('30');
  const question = (n: number) => `Q: Question ${n}\nA) right [correct]\nB) wrong`;
  await editor.getByLabel('Select Assessment Type').selectOption('Multiple Choice');
  await editor
    .getByRole('textbox', { name: 'Multiple Choice Questions' })
    .fill([1, 2].map(question).join('\n\n'));
  await editor.getByRole('button', { name: 'Publish Lesson' }).click();
  await page.getByText(`CODE: ${code}`).waitFor();
}

test.each([
  ['RIVERS', 'Date, ETag'],
  // Then only the pages' own server can tell the time.
  ['LAKES7', 'ETag'],
])(
  'devices whose clocks are wrong by an hour build, take and watch a timed lesson (%s, %s)',
  async (code, exposed) => {
    // Script on another origin can read a header such as `Date` only if the server exposes it.
    // This is set before either device opens a page.
    api.exposedHeaders = exposed;
    const teacher = await openTeacher();
    await publishLesson(teacher, code);
    await choose(teacher, 'In Progress');

    const student = await openWithClock('student-portal', 'phone', -1);
    await enterLesson(student, code, school.platform.signIns!.student.username);
    await startAssessment(student);
    await answerQuestions(student, () => 'right', 1);
    const row = teacher.getByRole('row', { name: 'Abad' });
    await row.waitFor();
    // Long enough for several of the dashboard's polls, each of which ends what has run out of time.
    await teacher.waitForTimeout(12_000);
    // The row is still there, so none of the polls took the pupil's test for one that had run out.
    expect(await row.count()).toBe(1);
    // The timer began at 30 minutes, and some twelve seconds have passed. An hour's error on
    // either side would show something far from 29 minutes.
    expect(await student.innerText('body')).toMatch(/29:\d\d/);
    await answerQuestions(student, () => 'right');
    await student.getByRole('button', { name: 'Submit Assessment' }).click();
    await student.getByText('2 out of 2 correct').waitFor();
  },
);

test('a deck is made from a PDF, and a quiz with the teacher’s key, which no server of ours sees', async () => {
  const page = await openTeacher();
  await page.goto(site.url);
  await page.getByText(/^● D1 Online/).waitFor();

  await page.goto(`${site.url}/ppt-generator`);
  const pdf = new jsPDF().text(['The Water Cycle', 'Evaporation', 'The sun heats rivers and seas.'], 10, 10);
  // Playwright takes the content of a file as a `Buffer`, while jsPDF gives an `ArrayBuffer`.
  const buffer = Buffer.from(pdf.output('arraybuffer'));
  await page
    .locator('#ppt-file-input')
    .setInputFiles({ name: 'plan.pdf', mimeType: 'application/pdf', buffer });
  await page.getByLabel('Choose Lesson Session').selectOption('Session 2');
  await page.getByRole('button', { name: 'Generate Presentation', exact: true }).click();
  await page.getByText('Presentation saved.').waitFor();

  const quiz = {
    title: 'Plants',
    questions: [{ number: 1, question: 'What do plants need?', answer: 'Light' }],
  };
  // The quiz is JSON inside the JSON reply: the page has to parse `text` a second time.
  const reply = { candidates: [{ content: { parts: [{ text: JSON.stringify(quiz) }] } }] };
  // Set before the page opens. The request is answered here and never leaves the browser.
  await page.route(`${GEMINI}**`, route => route.fulfill({ json: reply }));
  await page.goto(`${site.url}/quiz-generator`);
  await page.getByPlaceholder('Paste your Gemini API key').fill('secret');
  await page.getByLabel('Subject').selectOption('Science');
  await page.getByLabel('Grade Level').selectOption('Grade 5');
  await page.getByLabel('Topic / Learning Competency').fill('Plants');
  await page.getByRole('button', { name: 'Generate Quiz' }).click();
  await page.getByText('What do plants need?').waitFor();
  // `\b` ends the first part of the path: `/api/x` would be caught, `/apiary` would not.
  expect(site.requests.filter(path => /^\/(api|v1beta|image-service|auth|rest)\b/.test(path))).toEqual([]);
});
