import { expect, test } from 'vitest';
import { screenProblems } from './problems';
import { openSchool } from './school';
import { choose, openDashboard } from './teacher';

const school = openSchool();

const WORD = 'Pinakanakakapagpabagabagdamdamingpagsisinungalingsungalingan';

const send = (path: string, body: object) =>
  fetch(`${school.platform.url}/api/${path}`, {
    method: 'POST',
    body: JSON.stringify({ ...body, teacher_id: 1 }),
  });

test('long unbroken names fit every list of a teacher’s phone', async () => {
  await send('students', { username: WORD, fullName: WORD, gradeLevel: 'Grade 1', section: WORD });
  await send('lessons', { classroom_code: WORD, title: WORD, subject: WORD });
  const page = await openDashboard(school, 'phone');

  await choose(page, 'Students');
  await page.locator('.roster .name', { hasText: WORD }).waitFor();
  expect(await screenProblems(page)).toEqual([]);

  await choose(page, 'Lessons');
  // A card cuts off what is too wide for it, so the page itself would not scroll.
  const card = page.locator('.lesson-card', { hasText: WORD });
  await card.scrollIntoViewIfNeeded();
  expect(await card.evaluate(({ scrollWidth, clientWidth }) => scrollWidth - clientWidth)).toBe(0);

  await choose(page, 'Not Yet Taken');
  await page.locator('.not-taken-lesson .group-title', { hasText: WORD }).click();
  await page.locator('.not-taken-body h5', { hasText: WORD }).waitFor();
  expect(await screenProblems(page)).toEqual([]);
});
