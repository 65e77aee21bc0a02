/*
 * Compares what a teacher sees, downloads and uploads on the dashboard with what the platform's
 * API answers for the same lessons, students and results. The tests share one school with sample
 * data and change it as they go. Order matters: the first finds a lesson by its title, which a
 * later one changes to "Half changed".
 */
import { readFile } from 'node:fs/promises';
import { read, utils } from '@e965/xlsx';
import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import type { Row } from '../src/domain/basics/wire';
import { agree, downloadBy, openSchool } from './school';
import { choose, openDashboard, signIn } from './teacher';

const school = openSchool();

const PLANETS = 'The Planets of the Solar System';

/** The rows of each sheet, by its name. */
async function workbookBy(page: Page, button: string): Promise<Record<string, unknown[][]>> {
  const { Sheets } = read((await downloadBy(page, button)).bytes);
  // With header set to 1 each row becomes a plain array, headings included, so the tests reach
  // cells by position and depend on the order of the columns.
  return Object.fromEntries(
    Object.entries(Sheets).map(([name, sheet]) => [name, utils.sheet_to_json(sheet, { header: 1 })]),
  );
}

/**
 * Asks the platform directly, by the teacher and id in a lesson's row, so the expected values
 * don't come from the page under test.
 */
async function resultsOf({ id, teacher_id }: Row): Promise<Row[]> {
  return (await school.api('GET', `results?teacher_id=${teacher_id}&lesson_id=${id}`)).results;
}

const lessonWith = (code: string) => school.api('GET', `lessons?code=${code}`);

test('a teacher takes home the scores, the item analysis and the list of who is missing', async () => {
  const attempts = await resultsOf(await lessonWith('PLANET'));
  const handedIn = attempts.filter(({ status }) => status === 'completed').map(row => row.student_lrn);
  // Comparing two empty lists would prove nothing, so the sample has to hold more than five
  // finished attempts.
  expect(handedIn.length).toBeGreaterThan(5);
  const page = await openDashboard(school, 'computer');
  agree(page);

  await choose(page, 'Results');
  // The rows come after the page itself. Selecting all before they are there could export nothing.
  await page.locator('#results-table-body tr[data-lrn]').first().waitFor();
  await page.getByRole('button', { name: 'By Lesson & Section' }).click();
  await page.getByRole('button', { name: '✓ Select All' }).click();
  const scores = (await workbookBy(page, '📥 Export Selected'))[PLANETS];
  // The username is the first cell and the status the last, so headings and unfinished attempts
  // drop out here.
  const scored = scores.filter(row => row.at(-1) === 'completed').map(([username]) => username);
  // Sorting makes the order irrelevant but keeps duplicates, so a learner exported twice fails the
  // test.
  expect(scored.toSorted()).toEqual(handedIn.toSorted());
  const lines = String((await downloadBy(page, 'Export CSV (Summary)')).bytes).split('\n');
  // The summary has a line for every attempt, finished or not, so it is measured against all
  // attempts and not just those handed in.
  expect(lines.filter(line => line.includes(PLANETS))).toHaveLength(attempts.length);

  await choose(page, 'Item Analysis');
  await page.locator('#ia-lesson-filter').selectOption({ label: PLANETS });
  await page.getByRole('heading', { name: 'Item-by-Item Analysis' }).waitFor();
  // The first row holds the headings and is dropped. On this sheet the username is in the second
  // column.
  const [, ...analysed] = (await workbookBy(page, 'Export Report'))['Student Scores'];
  expect(analysed.map(([, username]) => username).toSorted()).toEqual(handedIn.toSorted());

  await choose(page, 'Not Yet Taken');
  const missing = (await workbookBy(page, 'Export Excel'))['Not Yet Taken']
    .filter(([title]) => title === PLANETS)
    .map(row => row[5]);
  // This also shows that the list has entries for the lesson. The next check alone would pass on
  // an empty one.
  expect(missing).toContain(school.platform.signIns!.student.username);
  expect(missing.filter(username => handedIn.includes(username))).toEqual([]);
});

test('a lesson is edited, exported, and published again from its file', async () => {
  const page = await openDashboard(school, 'computer');
  agree(page);
  const editor = page.locator('#add-lesson-modal');
  // Cards are found by the text they show, so after the edit the same lesson has to be looked up
  // by its new title.
  const card = (title: string) => page.locator('.lesson-card', { hasText: title });

  await choose(page, 'Lessons');
  await card('Ready for an Earthquake').getByRole('button', { name: 'Edit' }).click();
  await editor.getByLabel('Lesson Title').fill('Handa sa Lindol');
  await editor.locator('#publish-lesson-button').click();
  await expect.poll(async () => (await lessonWith('LINDOL')).title).toBe('Handa sa Lindol');

  // The wait for the download starts before the click, since the event could otherwise pass with
  // nobody listening.
  const [file] = await Promise.all([
    page.waitForEvent('download'),
    card('Handa sa Lindol').getByRole('button', { name: 'Export' }).click(),
  ]);
  await page.getByRole('button', { name: 'Create Lesson' }).click();
  await editor.getByLabel('Import Lesson').setInputFiles({
    name: file.suggestedFilename(),
    mimeType: 'application/json',
    buffer: await readFile(await file.path()),
  });
  // The import fills the form in its own time. Typing the new code and dates before it is done
  // could see them overwritten.
  await expect.poll(() => editor.getByLabel('Lesson Title').inputValue()).toContain('Handa sa Lindol');
  // LINDOL still belongs to the lesson the file came from. A second code keeps both on the
  // platform, so their questions can be compared below.
  await editor.getByLabel('Unique Lesson Code').fill('LINDO2');
  await editor.getByLabel('Start Date & Time').fill('2099-06-01T07:00');
  await editor.getByLabel('End Date & Time').fill('2099-06-08T17:00');
  await editor.locator('#publish-lesson-button').click();
  await page.getByText('CODE: LINDO2').waitFor();

  const { question_pages: pages } = await lessonWith('LINDOL');
  expect(pages.length).toBeGreaterThan(0);
  await expect.poll(async () => (await lessonWith('LINDO2')).question_pages).toEqual(pages);
});

test('two tabs that import one class list add each learner once', async () => {
  // Gives pairs such as "tab0" and "Abad, Ana". The names contain commas, which is why the file
  // below is separated by semicolons.
  const learners = ['Abad, Ana', 'Basa, Ben', 'Cruz, Cara', 'Diaz, Dan'].map((name, n) => [`tab${n}`, name]);
  // Their usernames are taken by the students of another teacher.
  const { teacher } = await school.api('POST', 'teachers', { email: 'ben@school.ph' });
  for (const [username, fullName] of learners)
    await school.api('POST', 'students', { teacher_id: teacher.id, username, fullName });
  const page = await openDashboard(school, 'computer');
  const other = await page.context().newPage();
  await other.goto(`${school.platform.url}/teacher-dashboard`);
  const rows = learners.map(([username, name]) => `${username};${name};Grade 7;Narra`);
  const buffer = Buffer.from(['LRN;Name;Grade;Section', ...rows].join('\n'));
  const tabs = [page, other].map(tab => ({ tab, said: agree(tab) }));
  for (const { tab } of tabs) await choose(tab, 'Students');
  // Both read the class list before either has added anybody.
  await school.planFault({ method: 'POST', path: '/api/students', delay: 1500 });
  // The second tab gets its file without waiting for the first import to end, which the delay
  // holds up, so the two overlap.
  for (const { tab } of tabs)
    await tab.locator('#import-excel-input').setInputFiles({ name: 'a.csv', mimeType: 'text/csv', buffer });
  // Both imports must have reported their end before the class list is read, or a late duplicate
  // would be missed.
  for (const { said } of tabs) await expect.poll(() => said.at(-1)).toContain('Import completed!');
  const { teacher_id } = await lessonWith('PLANET');
  const { students } = await school.api('GET', `students?teacher_id=${teacher_id}`);
  const added = students.filter((student: Row) => String(student.username).startsWith('tab'));
  // Four names in the file's order are expected. A learner added by both tabs would make a fifth
  // entry, and the other teacher's students aren't in this list.
  expect(added.map((student: Row) => student.full_name)).toEqual(learners.map(([, name]) => name));
});

test('a logout in another tab ends an edit, whose changes come back as that edit', async () => {
  const page = await openDashboard(school, 'computer');
  agree(page);
  const editor = page.locator('#add-lesson-modal');
  await choose(page, 'Lessons');
  await page.locator('.lesson-card', { hasText: 'PLANET' }).getByRole('button', { name: 'Edit' }).click();
  await editor.getByLabel('Lesson Title').fill('Half changed');
  // A second tab of the same device shares the sign-in, so its logout reaches the first tab, where
  // the new title is typed but not published.
  const other = await page.context().newPage();
  await other.goto(`${school.platform.url}/teacher-dashboard`);
  await other.getByRole('button', { name: 'Logout' }).click();
  await page.waitForURL(`${school.platform.url}/`);

  const { email, password } = school.platform.signIns!.teacher;
  await page.goto(`${school.platform.url}/teacher-dashboard`);
  await signIn(page, email, password!);
  await choose(page, 'Lessons');
  // The draft is offered under Create Lesson, yet it must go on as an edit: the button says Update
  // Lesson, and the lesson with the code PLANET gets the title.
  await page.getByRole('button', { name: 'Create Lesson' }).click();
  await editor.getByText('Unsaved changes to Half changed').waitFor();
  await editor.getByRole('button', { name: 'Continue it' }).click();
  await editor.getByRole('button', { name: 'Update Lesson' }).click();
  await expect.poll(async () => (await lessonWith('PLANET')).title).toBe('Half changed');
});

test('a lesson that ended long ago goes only after its results are in a backup', async () => {
  const lesson = await lessonWith('BAYANI');
  const { length: count } = await resultsOf(lesson);
  expect(count).toBeGreaterThan(0);
  const dates = { start_date: '2020-06-01T07:00', end_date: '2020-06-08T17:00' };
  // The dates move into the past before the dashboard opens, so that it finds an expired lesson
  // when it loads.
  await school.api('PUT', 'lessons?code=BAYANI', { teacher_id: lesson.teacher_id, ...dates });

  const page = await openDashboard(school, 'phone');
  const said = agree(page);
  await page.getByRole('dialog', { name: 'Lessons Expiring Soon' }).getByText(lesson.title).waitFor();
  // Showing the dialog must not delete anything yet; the results go only once the teacher has
  // chosen the download.
  expect(await resultsOf(lesson)).toHaveLength(count);

  const { lessons } = JSON.parse(String((await downloadBy(page, 'Download All & Delete')).bytes));
  // The outer list must have exactly one lesson. For the results only the length is compared,
  // which an array offers like any other property.
  expect(lessons).toMatchObject([{ lesson: { code: 'BAYANI' }, results: { length: count } }]);
  await expect.poll(() => said.join()).toContain(`Results deleted: ${count}`);
  expect(await resultsOf(lesson)).toEqual([]);
});
