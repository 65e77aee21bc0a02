import { setTimeout as wait } from 'node:timers/promises';
import type { Browser, Page } from 'playwright-core';
import { median } from '../browser.ts';
import type { Bench, Figure } from '../figure.ts';
import { fill, lrn, type Measured, send } from '../records.ts';
import { weakLine } from '../weak-line.ts';

/** Some two school years. */
const EARLIER_RESULTS = Number(process.env.BENCH_RESULTS ?? 5000);

/** What the platform tells of a list without sending it: its `stamp`, only its `length`, or `nothing`. */
const TOLD = process.env.BENCH_LISTS ?? 'stamp';

const STUDENTS = 40;
const HEARTBEAT_MS = 5000;
const STEPS = 10;

const WATCHED_MS = 900_000;
const COUNTED_MS = 90_000;
const TIMEOUT_MS = 600_000;

const rowOf = (student: number) => `#in-progress-table-body [data-lrn="${lrn(student)}"]`;

/** By then the dashboard has read each lesson once, which costs it next to nothing from there on. */
const SETTLED_MS = 150_000;
/** The whole list is read every 40 minutes or so, for 1 kB a second; the minute that is measured may miss it. */
const ALL_RESULTS = 3.6e6;

/** What a student's page writes with each heartbeat. */
function progress({ teacherId, lessonId }: Measured, student: number, answered: number) {
  const answers = Object.fromEntries(
    Array.from({ length: answered }, (_, n) => [`question-${n}`, `${n % 4}`]),
  );
  return {
    lesson_id: lessonId,
    teacher_id: teacherId,
    student_lrn: lrn(student),
    student_username: lrn(student),
    student_name: `Student ${student}`,
    lesson_title: 'Measured lesson CHOOSE',
    classroom_code: 'CHOOSE',
    status: 'in_progress',
    score: 0,
    total_questions: 50,
    answers: JSON.stringify(answers),
    locked_answers: JSON.stringify(answers),
    assessment_started: true,
    current_page: answered + 1,
    assigned_set: `SET ${(student % 3) + 1}`,
    violation_report: JSON.stringify({ violations: 0, totalViolations: 0, warnings: [], tabSwitches: 0 }),
    quiz_timer: 60,
    lifeline_credits: 5,
    active_device_id: `device_${lrn(student)}`,
  };
}

/** Lets a class answer, each student on a device of their own. */
async function startClass(url: string, measured: Measured) {
  const rows: { id: number; answered: number }[] = [];
  const start_time = new Date().toISOString();
  for (let n = 0; n < STUDENTS; n += 1) {
    const { id } = await send('POST', url, 'results', { ...progress(measured, n, 0), start_time });
    rows.push({ id, answered: 0 });
  }
  const began = Date.now();
  const write = (n: number) =>
    send('PUT', url, `results?id=${rows[n].id}`, {
      ...progress(measured, n, rows[n].answered),
      time_taken: Math.floor((Date.now() - began) / 1000),
    });
  let beat = 0;
  // One after another, as forty phones do that have begun at different moments.
  const timer = setInterval(() => {
    const n = beat++ % STUDENTS;
    if (n && beat % (4 * STUDENTS) < STUDENTS) rows[n].answered = Math.min(49, rows[n].answered + 1);
    void write(n);
  }, HEARTBEAT_MS / STUDENTS);
  return {
    /** the first student goes on to the next question, and answers which page that is */
    async step(): Promise<number> {
      rows[0].answered += 1;
      await write(0);
      return rows[0].answered + 1;
    },
    stop: () => clearInterval(timer),
  };
}

async function openDashboard(browser: Browser, url: string, { email, teacherId }: Measured): Promise<Page> {
  const context = await browser.newContext({ viewport: { width: 1280, height: 800 } });
  const page = await context.newPage();
  const teacher = JSON.stringify({ id: teacherId, email, name: 'Bench Teacher' });
  await page.addInitScript(text => localStorage.setItem('ovrana_teacher_session', text), teacher);
  await page.goto(`${url}/teacher-dashboard`);
  await page.waitForFunction(
    count => Number(document.getElementById('total-results')?.textContent) >= count,
    EARLIER_RESULTS,
    { timeout: TIMEOUT_MS },
  );
  await page.click('[data-section="in-progress"]');
  return page;
}

const setSwitches = (url: string, told: string) =>
  fetch(`${url}/test/switches`, {
    method: 'POST',
    body: JSON.stringify({ unstamped: told !== 'stamp', unmeasured: told === 'nothing' }),
  });

/** A teacher who has only watched for a quarter of an hour, with a platform that tells nothing of a list. */
async function measureWatching(browser: Browser, url: string, measured: Measured): Promise<Figure[]> {
  await setSwitches(url, 'nothing');
  const line = await weakLine(url);
  const page = await openDashboard(browser, line.url, measured);
  await wait(10_000);
  await page.clock.install();
  await page.clock.fastForward(WATCHED_MS);
  // What has become due meanwhile is read first.
  await wait(30_000);
  const before = line.bytes();
  await wait(COUNTED_MS);
  const perMs = (line.bytes() - before) / COUNTED_MS;

  const began = performance.now();
  const start = { ...progress(measured, STUDENTS, 0), start_time: new Date().toISOString() };
  const { id } = await send('POST', url, 'results', start);
  await page.waitForSelector(rowOf(STUDENTS), { timeout: TIMEOUT_MS });
  const seconds = (performance.now() - began) / 1000;
  await fetch(`${url}/api/results?id=${id}`, { method: 'DELETE' });
  await page.context().close();
  line.close();
  return [
    [
      'seconds until she sees a first start who has only watched, where lists have no stamp or length',
      seconds,
      60,
    ],
    ['MB an hour over the line until then', (perMs * 3_600_000) / 1e6, 20],
  ];
}

/** What a teacher pays for watching a class, and how soon she sees what it does. */
export async function measure({ browser, platform: { url } }: Bench): Promise<Figure[]> {
  const measured = await fill(url, EARLIER_RESULTS);
  const watching = await measureWatching(browser, url, measured);
  await setSwitches(url, TOLD);
  const line = await weakLine(url);
  const page = await openDashboard(browser, line.url, measured);
  await wait(20_000);
  const idleBytes = line.bytes();
  await wait(30_000);
  const idle = (line.bytes() - idleBytes) * 120;

  const row = rowOf(0);
  const first = line.bytes();
  const began = performance.now();
  const students = await startClass(url, measured);
  try {
    await page.waitForSelector(row, { timeout: TIMEOUT_MS });
    const start = (performance.now() - began) / 1000;
    await wait(SETTLED_MS);

    const from = { bytes: line.bytes(), at: performance.now() };
    const seconds: number[] = [];
    for (let n = 0; n < STEPS; n += 1) {
      await wait(2000 + Math.random() * 3000);
      const at = performance.now();
      const next = await students.step();
      await page.waitForFunction(
        ([selector, text]) => document.querySelector(selector)?.textContent?.includes(text),
        [row, `Page ${next} /`],
        { timeout: TIMEOUT_MS, polling: 50 },
      );
      seconds.push((performance.now() - at) / 1000);
    }
    const perMs = (line.bytes() - from.bytes) / (performance.now() - from.at);
    const hour = from.bytes - first + perMs * (3_600_000 - (from.at - began)) + ALL_RESULTS;
    return [
      ...watching,
      ['MB an hour over the line while 40 students answer', hour / 1e6, 60, 15],
      ['seconds until a student’s next step is seen', median(seconds), 6, 4],
      ['the longest of them', Math.max(...seconds)],
      ['seconds until the first start in a lesson is seen', start, 15, 15],
      ['MB an hour while nobody answers', idle / 1e6],
    ];
  } finally {
    students.stop();
    await page.context().close();
    line.close();
  }
}
