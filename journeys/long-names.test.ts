/*
 * Fills the teacher's and student's pages with very long names or enlarged text and measures
 * whether anything is cut off, covered or pushed out of view. Overflow is found by comparing an
 * element's scroll size with its client size, as clipped content doesn't make the page itself
 * scroll. The tests share one school, so the students and lessons they add stay in its lists for
 * the tests that follow.
 */
import { expect, test } from 'vitest';
import { screenProblems } from './problems';
import { openSchool } from './school';
import { enterLesson, startAssessment } from './student';
import { enterTopic } from './studios/visit';
import { choose, openDashboard, signIn } from './teacher';

const school = openSchool();

/**
 * Has no space or hyphen, so a line can't break in it unless the styles allow that.
 */
const WORD = 'Pinakanakakapagpabagabagdamdamingpagsisinungalingsungalingan';

test('long unbroken names fit every list of a teacher’s phone', async () => {
  await school.api('POST', 'students', {
    teacher_id: 1,
    username: WORD,
    fullName: WORD,
    gradeLevel: 'Grade 1',
    section: WORD,
  });
  await school.api('POST', 'lessons', { teacher_id: 1, classroom_code: WORD, title: WORD, subject: WORD });
  const page = await openDashboard(school, 'phone');

  await choose(page, 'Students');
  await page.locator('.roster .name', { hasText: WORD }).waitFor();
  expect(await screenProblems(page)).toEqual([]);

  await choose(page, 'Lessons');
  // A card cuts off what is too wide for it, so the page itself would not scroll.
  const card = page.locator('.lesson-card', { hasText: WORD });
  await card.scrollIntoViewIfNeeded();
  expect(await card.evaluate(({ scrollWidth, clientWidth }) => scrollWidth - clientWidth)).toBe(0);

  await card.getByRole('button', { name: 'Edit' }).click();
  const editor = page.locator('#add-lesson-modal.active');
  // The long title may take a second line, but under 110 pixels the header still leaves the
  // phone's screen to the form.
  expect((await editor.locator('.modal-header').boundingBox())!.height).toBeLessThan(110);
  // The backup holds two lessons, so the editor has to offer a choice between them, with the long
  // title on one of its buttons.
  const lessons = [WORD, 'Short'].map(title => ({ lesson: { title, questions: [] } }));
  const buffer = Buffer.from(JSON.stringify({ lessons }));
  await page.setInputFiles('#import-lesson-input', {
    name: 'backup.json',
    mimeType: 'application/json',
    buffer,
  });
  await editor.getByRole('button', { name: WORD }).waitFor();
  expect(await editor.evaluate(({ scrollWidth, clientWidth }) => scrollWidth - clientWidth)).toBe(0);
  await editor.getByRole('button', { name: 'Close' }).click();

  await choose(page, 'Not Yet Taken');
  await page.locator('.not-taken-lesson .group-title', { hasText: WORD }).click();
  await page.locator('.not-taken-body h5', { hasText: WORD }).waitFor();
  expect(await screenProblems(page)).toEqual([]);
});

test('from tablet to laptop, the buttons of every list are in view', async () => {
  const page = await openDashboard(school, 'computer');
  for (const section of ['Students', 'In Progress', 'Results']) {
    await choose(page, section);
    const box = page.locator('.dashboard-section.active .table-box');
    // An empty table would pass at any width, so a row with buttons has to be there before
    // measuring.
    await box.locator('td.actions').first().waitFor();
    for (const width of [800, 1024, 1100, 1280]) {
      await page.setViewportSize({ width, height: 800 });
      // The pixels one would have to scroll sideways for: a table of 860 in a box of 800 gives 60,
      // and the buttons at its end would be out of sight.
      const hidden = await box.evaluate(({ scrollWidth, clientWidth }) => scrollWidth - clientWidth);
      expect(hidden, `${section} at ${width}`).toBeLessThanOrEqual(0);
    }
  }
});

test('with text at twice its size, a teacher’s phone shows every list and the editor', async () => {
  const device = await school.newDevice('phone');
  const page = await device.newPage();
  const browser = await device.newCDPSession(page);
  // Twice the usual 16. It is set before the page is opened, so the first layout already has the
  // large text.
  await browser.send('Page.setFontSizes', { fontSizes: { standard: 32 } });
  await page.goto(`${school.platform.url}/teacher-dashboard`);
  await page.getByRole('button', { name: 'Essential Only' }).click();
  const { email, password } = school.platform.signIns!.teacher;
  await signIn(page, email, password!);
  for (const section of ['Students', 'In Progress', 'Results', 'Not Yet Taken']) {
    await choose(page, section);
    expect(await screenProblems(page), section).toEqual([]);
  }
  await choose(page, 'Lessons');
  // Scrolled to the very end, the list must stop above the floating button: a grid that ends at
  // 700 with the button at 720 gives -20, while a positive number means that the button lies over
  // the last lesson.
  const covered = await page.evaluate(() => {
    scrollTo(0, document.body.scrollHeight);
    const bottom = document.querySelector('.lessons-grid')!.getBoundingClientRect().bottom;
    return bottom - document.getElementById('ovrana-ai-fab')!.getBoundingClientRect().top;
  });
  expect(covered, 'the last lesson, by the assistant’s button').toBeLessThanOrEqual(0);
  await page.getByRole('button', { name: 'Create Lesson' }).click();
  // A trial does the checks of a click, such as whether something covers the button, without
  // clicking. So the editor stays open for the check that follows.
  await page.locator('#add-lesson-modal').getByRole('button', { name: 'Close' }).click({ trial: true });
  expect(await screenProblems(page), 'the editor').toEqual([]);
});

test('a phone shows whose lesson, attempt and laboratory it is, also after a long family name', async () => {
  const username = '136728110123';
  const fullName = 'PANGANIBAN-DELOS SANTOS, RODRIGO';
  await school.api('POST', 'students', { teacher_id: 1, username, fullName });
  const page = await (await school.newDevice('phone')).newPage();
  // Measures both directions, because a name can be cut at the side on a single line or at the
  // bottom when its lines are limited. The larger excess counts, and zero means that the whole
  // name shows.
  const expectWhole = async (place: string) => {
    const name = page.locator(place, { hasText: fullName });
    await name.waitFor();
    const cut = await name.evaluate(({ scrollWidth, clientWidth, scrollHeight, clientHeight }) =>
      Math.max(scrollWidth - clientWidth, scrollHeight - clientHeight),
    );
    expect(cut, place).toBeLessThanOrEqual(0);
  };
  await enterTopic(page, school.platform, 'pixel-art-studio', username);
  await expectWhole('.mlab-who > span:first-child');
  await page.getByRole('tab', { name: 'Lesson' }).click();
  // The same username goes on into the sample class's lesson, so one student is followed from the
  // laboratory to the attempt.
  await enterLesson(page, school.platform.signIns!.student.code, username);
  await expectWhole('#student-name-display');
  await startAssessment(page);
  await expectWhole('#attempt-student');
});
