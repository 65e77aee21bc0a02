/*
 * Opens pages of the platform with prepared localStorage contents and checks which screen comes
 * up, then disturbs running pages and checks what they keep or give up. One set of stored copies
 * is built before the tests; `deviceWith` puts one of them into a fresh browser context, `open`
 * waits until the page has finished restoring, and `shown` reduces the result to one screen name.
 * The later journeys act on a live page through lost connections, held scripts, reloads and
 * results changed over the API, and compare the screen with what the platform has stored.
 */
import type { BrowserContext, Page } from 'playwright-core';
import { beforeAll, expect, test } from 'vitest';
import { delay } from '../src/core/delay';
import { agree, openSchool } from './school';
import { answerQuestions, enterLesson, startAssessment } from './student';
import { newClassroom } from './submissions/classroom';
import { choose } from './teacher';

const school = openSchool();
/**
 * Keyed by the name of a device state, then by localStorage key. It is filled once before the
 * tests and then just read, so the concurrent cases can share it.
 */
let copies: Record<string, Record<string, string>>;

/** What a device may hold when one of its pages opens. */
async function prepareCopies(): Promise<typeof copies> {
  const { student, teacher } = school.platform.signIns!;
  const row = await (await fetch(`${school.platform.url}/api/lessons?code=${student.code}`)).json();
  // The stored lesson needs camelCase names, while the API row has `classroom_code` and
  // `question_pages`. The spread keeps the row's own names beside the added ones.
  const lesson = {
    ...row,
    code: row.classroom_code,
    quizTimer: 30,
    questionPages: row.question_pages,
    videos: [],
    documents: [],
  };
  const session = { student: { lrn: student.username, name: student.name }, lesson };
  // An attempt under way differs from a mere sign-in by these three fields. It starts at the
  // moment of preparation with a `quizTimer` of 30, so it has not run out when the cases open it.
  const running = {
    ...session,
    assessmentStarted: true,
    quizStartTime: Date.now(),
    currentAnswers: { 'question-0': 'B' },
  };
  // It has ended on the platform too, which the page asks before it turns anybody away.
  const code = 'ENDED1';
  // 86,400,000 ms are 24 hours, so the lesson ended a day before the run, whenever that is.
  const endDate = new Date(Date.now() - 86_400_000).toISOString();
  const { id } = await school.api('POST', 'lessons', {
    title: row.title,
    classroom_code: code,
    teacher_id: row.teacher_id,
    questions: row.questions,
    question_pages: row.question_pages,
    end_date: endDate,
  });
  // The id comes from the lesson just created, so the copy on the device and the row on the
  // platform mean the same lesson.
  const ended = { ...session, lesson: { ...lesson, id, code, endDate } };
  const { lrn } = session.student;
  const result = {
    id: 1,
    lessonId: ended.lesson.id,
    lessonCode: code,
    studentLrn: lrn,
    status: 'completed',
  };
  const reviewed = {
    ...ended,
    showingResults: true,
    completedResult: { ...result, answers: [], correct: 1, total: 2 },
  };
  const signedIn = { id: row.teacher_id, email: teacher.email, name: 'Ana Cruz' };
  // `timestamp` tells how fresh a copy is. 'an attempt' passes 1 for the plain session, a moment
  // in 1970, while its backup gets the current time; the table expects 'assessment' there, which
  // is found in the backup alone.
  const copy = (currentSession: object, timestamp = Date.now()) =>
    JSON.stringify({ currentSession, currentTeacher: null, timestamp });
  // Each value is a set of localStorage entries, written as they stand. The damaged ones are JSON
  // cut off in the middle, or no JSON at all, so parsing them throws. 'a damaged copy of an
  // attempt' still has a whole backup to recover from.
  return {
    nothing: {},
    'a teacher': { ovrana_teacher_session: JSON.stringify(signedIn) },
    'a student': { ovrana_session: copy(session) },
    'an attempt': { ovrana_session: copy(session, 1), ovrana_assessment_backup: copy(running) },
    'an attempt after a logout': { ovrana_session: copy(running), ovrana_logged_out: 'true' },
    'a student after a logout': { ovrana_session: copy(session), ovrana_logged_out: 'true' },
    both: { ovrana_session: copy(session), ovrana_teacher_session: JSON.stringify(signedIn) },
    'an ended lesson': { ovrana_session: copy(ended) },
    'the results of an ended lesson': { ovrana_session: copy(reviewed) },
    'damaged text': { ovrana_session: '{"currentSession":{"stu', ovrana_assessment_backup: 'x' },
    'a damaged copy of an attempt': { ovrana_session: '{"curr', ovrana_assessment_backup: copy(running) },
  };
}

beforeAll(async () => {
  copies = await prepareCopies();
});

/**
 * Each call makes its own context, so cases that run at the same time do not see each other's
 * localStorage. The caller closes it.
 */
async function deviceWith(name: string): Promise<BrowserContext> {
  const context = await school.newDevice('phone');
  const page = await context.newPage();
  // localStorage belongs to an origin, so a page of the platform has to be open before anything
  // can be stored for it.
  await page.goto(`${school.platform.url}/mailbox`);
  // The function runs in the browser and cannot see `copies`, so the entries travel as its
  // argument. For 'nothing' the object is empty and the storage stays untouched.
  await page.evaluate(copy => Object.assign(localStorage, copy), copies[name]);
  await page.close();
  return context;
}

async function open(context: BrowserContext, address: string): Promise<Page> {
  const page = await context.newPage();
  await page.goto(school.platform.url + address);
  // The flag is undefined until restoring is over. Without this wait a test could read the screen
  // that stood there before the stored session was applied.
  await page.waitForFunction(() => (window as { __ovrRestoreDone?: boolean }).__ovrRestoreDone);
  return page;
}

/** The screen that is on, and the part of the lesson page that a student sees. */
const shown = (page: Page) =>
  page.evaluate(() => {
    // `checkVisibility` also notices a hidden ancestor. A section that is missing gives undefined
    // and counts as not visible.
    const part = ['assessment-section', 'results-section'].find(id =>
      document.getElementById(id)?.checkVisibility(),
    );
    const screen = document.querySelector('.page.active')?.id.replace('-page', '');
    // A visible section wins over the page around it: a running attempt gives 'assessment', not
    // 'student-lesson'. With neither a section nor an active page the result is undefined, and a
    // polling caller goes on waiting.
    return part ? part.replace('-section', '') : screen;
  });

// Each row is address, stored state and expected screen. Neighbouring rows show which rule wins:
// `?page=` beats the path, so '/student-portal?page=teacher-dashboard' asks for a teacher. A link
// with another code turns a signed-in student back to the login, yet leaves a running attempt on
// screen. The cases take `expect` from their own context because they run concurrently.
test.concurrent.for([
  ['/', 'nothing', 'landing'],
  ['/', 'a teacher', 'teacher-dashboard'],
  ['/', 'a student', 'student-lesson'],
  ['/', 'an attempt', 'assessment'],
  ['/', 'a student after a logout', 'landing'],
  ['/', 'damaged text', 'landing'],
  ['/', 'a damaged copy of an attempt', 'assessment'],
  ['/?page=nowhere', 'nothing', 'landing'],
  ['/?page=students', 'nothing', 'teacher-login'],
  ['/?page=teacher-dashboard', 'nothing', 'teacher-login'],
  ['/?page=teacher-dashboard', 'an attempt', 'teacher-login'],
  ['/?page=assessment', 'an attempt', 'assessment'],
  ['/?page=assessment', 'the results of an ended lesson', 'student-login'],
  ['/?page=results', 'the results of an ended lesson', 'results'],
  ['/?page=results', 'a student', 'student-login'],
  ['/?page=results', 'an attempt', 'assessment'],
  ['/student-portal', 'nothing', 'student-login'],
  ['/student-portal', 'a teacher', 'student-login'],
  ['/student-portal', 'both', 'student-lesson'],
  ['/student-portal', 'an attempt after a logout', 'assessment'],
  ['/student-portal', 'an ended lesson', 'student-login'],
  ['/student-portal', 'damaged text', 'student-login'],
  ['/student-portal?code=OTHER1', 'a student', 'student-login'],
  ['/student-portal?code=OTHER1', 'an attempt', 'assessment'],
  ['/student-portal?page=teacher-dashboard', 'nothing', 'teacher-login'],
  ['/student-portal?page=teacher-dashboard', 'a teacher', 'teacher-dashboard'],
  ['/teacher-dashboard', 'nothing', 'teacher-login'],
  ['/teacher-dashboard', 'a teacher', 'teacher-dashboard'],
  ['/teacher-dashboard', 'a student', 'teacher-login'],
  ['/teacher-dashboard?page=student-portal', 'a student', 'student-login'],
])('%s with %s on the device opens: %s', async ([address, name, screen], { expect }) => {
  const device = await deviceWith(name);
  const page = await open(device, address);
  await expect.poll(() => shown(page)).toBe(screen);
  await device.close();
});

test('the address keeps the lesson code that a link brought along', async () => {
  const device = await deviceWith('nothing');
  const page = await open(device, '/student-portal?code=PLANET#top');
  // The page adds its own `page` parameter; the code before it and the fragment after it have to
  // survive that.
  expect(page.url()).toBe(`${school.platform.url}/student-portal?code=PLANET&page=student-portal#top`);
  await device.close();
});

test('a link’s code leaves the username to type, but not to who is typing another code', async () => {
  const device = await deviceWith('nothing');
  const page = await open(device, '/student-portal?code=OTHER1');
  const username = page.getByLabel('Student username');
  // The link has already filled in the code, so the focus belongs in the next field.
  await expect.poll(() => username.evaluate(field => field === document.activeElement)).toBe(true);

  // On a slow phone the field is there before the code.
  await page.route('**/*.js', async route => {
    await delay(500);
    await route.continue();
  });
  // 'commit' returns as soon as the response begins. Waiting for the load event would let the
  // delayed scripts finish first, and the early click below would no longer be early.
  await page.reload({ waitUntil: 'commit' });
  const code = page.getByLabel('Lesson code');
  await code.click();
  await expect.poll(() => code.inputValue()).toBe('OTHER1');
  // The code arrives while the field has the focus. Typing must replace it: were it not selected,
  // the field would end up with both codes in it.
  await page.keyboard.type('PLANET', { delay: 50 });
  expect(await code.inputValue()).toBe('PLANET');
  // Text in the username would mean that the focus jumped there while the student was typing.
  expect(await username.inputValue()).toBe('');

  for (const button of ['left', 'right'] as const) {
    await code.fill('OTHER1');
    // Takes the focus away, so that the next click enters the code field anew instead of landing
    // in a field already in use.
    await username.click();
    await code.click({ button });
    // `insertText` puts the whole text in at once without key presses, much as pasting does.
    await page.keyboard.insertText('PLANET');
    expect(await code.inputValue(), `next week, by the ${button} button`).toBe('PLANET');
  }
  await device.close();
});

test('the address names the lesson of a link, also after a reload, until a student enters another one', async () => {
  const device = await deviceWith('a student');
  const page = await open(device, '/student-portal?code=OTHER1');
  // The stored session belongs to another lesson. The reload shows that the link's code is still
  // in the address and still outranks that session.
  await page.reload();
  await expect.poll(() => shown(page)).toBe('student-login');
  const { code, username } = school.platform.signIns!.student;
  await enterLesson(page, code, username);
  await expect.poll(() => new URL(page.url()).searchParams.get('code')).toBe(code);
  await device.close();
});

test('an attempt stays on screen through Back, a lost connection and a wish to leave', async () => {
  const device = await deviceWith('an attempt');
  const page = await open(device, '/student-portal');
  await expect.poll(() => shown(page)).toBe('assessment');
  const lost = page.getByRole('heading', { name: 'Connection Lost' });

  await device.setOffline(true);
  await lost.waitFor();
  // The countdown has to stay visible behind the notice while the device is offline.
  await page.getByText(/^Time left: \d+:\d\d$/).waitFor();
  await device.setOffline(false);
  await lost.waitFor({ state: 'hidden' });

  // Adds a history entry within the same document, so that going back stays in this page and
  // reaches its own handler instead of loading another address.
  await page.evaluate(() => history.pushState(null, ''));
  await page.evaluate(() => history.back());
  await page.getByText('Navigating back is disabled during the assessment.').waitFor();
  expect(await shown(page)).toBe('assessment');

  // Chromium asks before leaving only if the user has interacted with the page, so a click must
  // come before the reload.
  await page.click('#quiz-form');
  const asked = page.waitForEvent('dialog');
  // Not awaited, because the reload stands still until the dialog is answered. Dismissing it
  // cancels the navigation, and the `catch` swallows the rejection that may follow.
  page.reload().catch(() => {});
  const dialog = await asked;
  expect(dialog.type()).toBe('beforeunload');
  await dialog.dismiss();
  expect(await shown(page)).toBe('assessment');
  await device.close();
});

test('a page from the browser’s cache forgets who has logged out in another tab', async () => {
  const device = await deviceWith('a teacher');
  const page = await open(device, '/teacher-dashboard');
  await expect.poll(() => shown(page)).toBe('teacher-dashboard');

  // A tab gets no storage event for its own writes, so the page learns of this logout through the
  // `pageshow` event alone. Listeners run synchronously inside `dispatchEvent`, so the returned
  // values show what is left right after them.
  const left = await page.evaluate(() => {
    localStorage.setItem('ovrana_logged_out', 'true');
    const { storage } = window as unknown as {
      storage: { currentTeacher: { email: string }; lessons: unknown[] };
    };
    // Sign-out times are kept by email in milliseconds. One is added so that the logout lies after
    // everything that has happened so far, even within the same millisecond.
    const times = { [storage.currentTeacher.email]: Date.now() + 1 };
    localStorage.setItem('ovrana_teacher_signed_out_at', JSON.stringify(times));
    // `persisted: true` is how a browser marks a page that it brings back from its back/forward
    // cache.
    dispatchEvent(new PageTransitionEvent('pageshow', { persisted: true }));
    return [storage.currentTeacher, storage.lessons.length];
  });
  expect(await shown(page)).toBe('landing');
  expect(left).toEqual([null, 0]);
  await device.close();
});

test('who presses a button before the scripts have arrived is not forgotten', async () => {
  const device = await deviceWith('nothing');
  const page = await device.newPage();
  let arrive = () => {};
  // The executor runs at once, so `arrive` already resolves the promise when the route below
  // begins to hold scripts.
  const arrived = new Promise<void>(done => {
    arrive = done;
  });
  await page.route('**/*.js', async route => {
    await arrived;
    await route.continue();
  });
  // Waiting for the load event here would never end, since the scripts it depends on are released
  // further down.
  await page.goto(`${school.platform.url}/student-portal`, { waitUntil: 'commit' });
  const { student } = school.platform.signIns!;
  await enterLesson(page, student.code, student.username);
  arrive();
  await page.waitForSelector('#student-lesson-page.active');
  await device.close();
});

test('a lesson saved on a broken line arrives once, after the browser was opened again', async () => {
  const device = await deviceWith('a teacher');
  const cut = await open(device, '/teacher-dashboard');
  agree(cut);
  // The pattern has to match the whole URL, so '/api/lessons' is cut while
  // '/api/lessons?teacher_id=1' still gets through. The route belongs to this page, and the one
  // opened later sends freely.
  await cut.route('**/api/lessons', route => route.abort());
  await choose(cut, 'Lessons');
  await cut.getByRole('button', { name: 'Create Lesson' }).click();
  await cut.fill('#lesson-title-input', 'Written on the bus');
  await cut.getByRole('button', { name: 'Save as Draft' }).click();
  await cut.locator('.lesson-card', { hasText: 'Written on the bus' }).getByText('Not sent yet').waitFor();
  await cut.close();

  // Asks the platform from the test process, past the browser and its routes, so it counts what
  // has really arrived.
  const sent = async () => {
    const { lessons } = await (await fetch(`${school.platform.url}/api/lessons?teacher_id=1`)).json();
    return lessons.filter(({ title }: { title: string }) => title === 'Written on the bus').length;
  };
  expect(await sent()).toBe(0);
  const back = await open(device, '/teacher-dashboard');
  await expect.poll(sent).toBe(1);
  // Prompts another round of sending after the lesson has arrived. A queue that kept the lesson
  // would now create a second row.
  await back.evaluate(() => dispatchEvent(new Event('online')));
  await choose(back, 'Lessons');
  const card = back.locator('.lesson-card', { hasText: 'Written on the bus' });
  await card.waitFor();
  await expect.poll(() => card.getByText('Not sent yet').count()).toBe(0);
  // One card and one row: neither the dashboard nor the platform holds the lesson twice.
  expect([await card.count(), await sent()]).toEqual([1, 1]);
  await device.close();
});

test('a student who checks back finds the essay scored, or the attempt reset', async () => {
  const questions = [{ type: 'essay', question: 'Why?', points: 10 }];
  const { code, students, rowsOf } = await newClassroom(school.platform.url, 'essay', [
    { pageNumber: 1, type: 'essay', questions },
  ]);
  const page = await school.open('student-portal', 'phone');
  agree(page);
  await enterLesson(page, code, students[0]);
  await startAssessment(page);
  await answerQuestions(page, () => 'Because.');
  await page.click('#submit-quiz-btn');
  await page.getByText('Your teacher has your answers.').waitFor();
  await page.reload();
  await enterLesson(page, code, students[0]);
  await page.getByText('0 out of 1 correct (essay pending review)').waitFor();

  const [{ id, answers }] = await rowsOf(students[0]);
  // `answers` is stored as JSON text, so it is parsed, changed and written back as text. An essay
  // score of 8 out of 10 points makes 0.8 of the one question.
  const scored = JSON.parse(String(answers)).map((answer: object) => ({ ...answer, essayScore: 8 }));
  await school.api('PUT', `results?id=${id}`, { answers: JSON.stringify(scored), score: 0.8 });
  const later = await page.context().newPage();
  await later.goto(page.url());
  // `exact` compares the whole text, so a line still ending in '(essay pending review)' does not
  // pass.
  await later.getByText('0.8 out of 1 correct', { exact: true }).waitFor();

  // Many a phone keeps the page as it was.
  const better = scored.map((answer: object) => ({ ...answer, essayScore: 9 }));
  await school.api('PUT', `results?id=${id}`, { answers: JSON.stringify(better), score: 0.9 });
  // No reload here: the page has to fetch the new score on this event alone, and 9 of 10 points
  // turn 0.8 into 0.9.
  await later.evaluate(() => document.dispatchEvent(new Event('visibilitychange')));
  await later.getByText('0.9 out of 1 correct', { exact: true }).waitFor();

  // Without its row the attempt counts as reset, and the stored copy on the phone must not bring
  // the old result back.
  await school.api('DELETE', `results?id=${id}`);
  await later.reload();
  await later.getByText('Your teacher has reset this attempt.').waitFor();
});
