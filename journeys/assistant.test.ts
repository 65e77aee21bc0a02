/*
 * Follows a teacher's questions through the assistant's panel to what its buttons lead to: a
 * section, a lesson form, another engine or another page. All tests share the one `school` and get
 * their pages from it, so a failure that a test needs is planned there before the question that is
 * to meet it. `press` and `ask` drive the panel, and the checks then read the page, the request
 * that was sent or the downloaded file. Pages of one browser context share their storage, on which
 * the tests about a shared device and about keys rest.
 */
import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { screenProblems } from './problems';
import { agree, downloadBy, openSchool } from './school';
import { enterLesson, startAssessment } from './student';
import { ask, openDashboard } from './teacher';

const school = openSchool();

/**
 * A name given as a string matches any part of a label, so several buttons can fit, above all once
 * older answers stand in the conversation. The last one in the page is taken, which also spares
 * the click an error for more than one match.
 */
const press = (page: Page, name: string) => page.getByRole('button', { name }).last().click();

test('a teacher asks, follows the buttons of the answers, and takes the conversation along', async () => {
  const page = await openDashboard(school, 'computer');
  // The list is held from before the first press, so the comparison further down also shows that
  // nothing else was said on the way there.
  const said = agree(page);
  await press(page, 'Open Ovrana Online AI Assistant');
  await press(page, 'How do I interpret item difficulty');
  await press(page, 'Open Item Analysis');
  await page.locator('#item-analysis-section.active').waitFor();

  // One message carries all that the later steps look for: the topic becomes the lesson's title,
  // the 3 stands on the button, the subject stays in the memory list and the name opens the
  // exported text.
  await ask(page, 'My name is Ana. I teach Science. Write 3 questions about volcanoes');
  await press(page, 'Add 3 Items to My Active Lesson');
  await page.locator('#add-lesson-modal.active').waitFor();
  expect(await page.inputValue('#lesson-title-input')).toBe('volcanoes Assessment');
  expect(said).toEqual(['⚡ Opened Lesson Creator for "volcanoes". Your questions can now be attached!']);

  // After the reload, whatever the memory list and the export show must have been kept outside the
  // page's own variables.
  await page.reload();
  await press(page, 'Open Ovrana Online AI Assistant');
  await press(page, 'Teacher Memory Profile');
  await press(page, 'Delete Teacher Name');
  // The whole list is compared, so one entry has to be left: the name is gone and the subject
  // stayed. The conversation is kept apart from this memory, as the export below still holds the
  // sentence with the name.
  expect(await page.locator('#ovrana-ai-memory-list li').allInnerTexts()).toEqual([
    expect.stringContaining('Subject: Science'),
  ]);
  await page.keyboard.press('Escape');
  const { bytes } = await downloadBy(page, 'Export Conversation');
  expect(bytes.toString()).toContain('### Teacher:\nMy name is Ana.');
  await page.context().close();
}, 60_000);

test('on a phone, a used-up quota leads to another engine and the answer to its section', async () => {
  const page = await openDashboard(school, 'phone');
  await press(page, 'Open Ovrana Online AI Assistant');
  // Awaited before the question is asked, so that the request already meets the 429.
  await school.planFault({
    method: 'POST',
    path: '/api/ai-assistant-chat',
    status: 429,
    json: { error: 'Quota exceeded' },
  });
  await ask(page, 'Nasaan ang mga results?');
  await page.getByText('Google Gemini Quota Limit Reached').waitFor();
  expect(await screenProblems(page)).toEqual([]);
  // The wait for the request is set up before the press, as a request sent at once would otherwise
  // be missed. Its body shows that the same question goes out again without being typed, now with
  // `workers` as the provider.
  const [retry] = await Promise.all([
    page.waitForRequest(/ai-assistant-chat/),
    press(page, 'Switch to Workers AI'),
  ]);
  expect(retry.postDataJSON()).toMatchObject({ message: 'Nasaan ang mga results?', provider: 'workers' });
  await page.getByText('Sample made without a language model.').waitFor();
  // The theme is passed on as the message of the check, so a failure names the theme in which the
  // problem showed.
  for (const theme of ['light', 'dark']) {
    await page.evaluate(value => document.documentElement.setAttribute('data-theme', value), theme);
    expect(await screenProblems(page), theme).toEqual([]);
  }
  await press(page, 'Open Results');
  await page.locator('#results-section-teacher.active').waitFor();
  // `isVisible` answers at once without waiting, so the section has to be awaited first.
  expect(await page.isVisible('#ovrana-ai-widget')).toBe(false);
  await page.context().close();
}, 60_000);

test("an address opens a kept teacher's section; a student on that device fetches nothing of the assistant", async () => {
  const { url, signIns } = school.platform;
  const teacher = await openDashboard(school, 'computer');
  await teacher.goto(`${url}/index?page=results`);
  await teacher.locator('#results-section-teacher.active').waitFor();

  // The student's page comes from the teacher's own context and so shares its cookies and storage.
  // It is opened before the teacher's page closes, as the context is reached through that page.
  const student = await teacher.context().newPage();
  await teacher.close();
  await student.goto(`${url}/student-portal`);
  await enterLesson(student, signIns!.student.code, signIns!.student.username);
  await startAssessment(student);
  // The names that exist as globals are sent back, so a failure would show which of the two was
  // loaded.
  expect(await student.evaluate(() => ['OvranaAI', 'SharedApiKey'].filter(name => name in window))).toEqual(
    [],
  );
  await student.context().close();

  // A new device holds no sign-in, so the same kind of address has to end at a login: `students`
  // at the teacher's, `results` at the student's.
  const visitor = await (await school.newDevice('phone')).newPage();
  for (const [section, side] of [
    ['students', 'teacher'],
    ['results', 'student'],
  ]) {
    await visitor.goto(`${url}/index?page=${section}`);
    await visitor.locator(`#${side}-login-page.active`).waitFor();
  }
}, 60_000);

test('a key that is replaced or removed in one open tool is so in all the others', async () => {
  // All four tools are opened in one context, since a storage event reaches other pages of the
  // same context and not those of another device.
  const device = await school.newDevice('computer');
  const fields = {
    'sivra-lesson-plan': '#api-key-input',
    'lesson-exemplar': '#api-key-input',
    'ppt-generator': '#ppt-google-api-key',
    'quiz-generator': '#qg-api-key',
  };
  const keyFields = [];
  for (const [name, field] of Object.entries(fields)) {
    const page = await device.newPage();
    await page.goto(`${school.platform.url}/${name}`, { waitUntil: 'networkidle' });
    keyFields.push(page.locator(field));
  }
  // The empty key stands between two others, so removal is tried as well as setting anew
  // afterwards. Each round also has to arrive everywhere before the next begins, or a late event
  // could be taken for the new one.
  for (const key of ['first', '', 'second']) {
    await keyFields[0].fill(key);
    for (const field of keyFields) await expect.poll(() => field.inputValue()).toBe(key);
  }

  // On one page no storage event tells the generator of the assistant's new key.
  const slides = keyFields[2].page();
  await press(slides, 'Open Ovrana Online AI Assistant');
  // The refused question is what brings up the field for a new key that is filled below.
  await school.planFault({
    method: 'POST',
    path: '/api/ai-assistant-chat',
    status: 429,
    json: { error: 'Quota exceeded' },
  });
  await ask(slides, 'Hello');
  await slides.fill('#quota-new-gemini-key', 'third');
  await slides.keyboard.press('Enter');
  for (const field of keyFields) await expect.poll(() => field.inputValue()).toBe('third');
  await device.close();
}, 60_000);

test("a generator's assistant leads to other pages, and its button for this one keeps the form", async () => {
  const page = await openDashboard(school, 'computer');
  await page.goto(`${school.platform.url}/ppt-generator`, { waitUntil: 'networkidle' });
  await page.getByLabel('Direct Lesson Text').fill('My plan');
  await press(page, 'Open Ovrana Online AI Assistant');
  await ask(page, 'Slides about my results');
  // This button names the page that is already open, so the panel has to go while the typed text
  // stays.
  await press(page, 'Open Lesson Plan to PPT');
  await page.locator('#ovrana-ai-widget').waitFor({ state: 'hidden' });
  expect(await page.getByLabel('Direct Lesson Text').inputValue()).toBe('My plan');

  // No new question is asked: the button pressed next comes from the answer given before the panel
  // was closed.
  await press(page, 'Open Ovrana Online AI Assistant');
  await press(page, 'Open Results');
  await page.locator('#results-section-teacher.active').waitFor();
  await page.context().close();
}, 60_000);

test('the panel closes when Tab reaches a control beneath it, and keeps what was typed', async () => {
  const page = await openDashboard(school, 'computer');
  await press(page, 'Open Ovrana Online AI Assistant');
  await page.getByLabel('Your message').fill('Half a question');
  // `press` focuses the Results button first, and Tab then moves on from there to the next
  // control.
  await page
    .getByRole('navigation', { name: 'Dashboard' })
    .getByRole('button', { name: 'Results' })
    .press('Tab');
  await page.locator('#ovrana-ai-widget').waitFor({ state: 'hidden' });
  // The value of a hidden field can still be read, so the panel need not be opened again.
  expect(await page.inputValue('#ovrana-ai-input')).toBe('Half a question');
  await page.context().close();
}, 60_000);
