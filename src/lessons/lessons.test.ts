import { beforeEach, expect, test, vi } from 'vitest';
import { sendUnsent } from '../core/outbox/outbox';
import { page } from '../core/page';
import { storage } from '../core/store';
import type { Lesson } from '../domain/lessons/lesson';
import { lessonStatus } from './lesson-status';
import {
  asked,
  element,
  lastWords,
  loseLine,
  onlyLesson,
  signInTeacher,
  storedLessons,
  type,
} from './testing';

beforeEach(async () => {
  localStorage.clear();
  await signInTeacher();
});

async function saveNew(title: string): Promise<void> {
  page.showAddLessonModal();
  type('#lesson-title-input', title);
  await page.createLesson('draft');
}

const cards = () => [...document.querySelectorAll<HTMLElement>('.lesson-card')];

test.each([false, true])(
  'a lesson that could not be sent (reply lost: %s) is kept and sent once',
  async replyLost => {
    const lineIsBack = loseLine('POST', replyLost);
    await saveNew('Offline');
    lineIsBack();
    expect(lastWords()).toContain('⚠️ Lesson saved locally but failed to upload to cloud.');
    await onlyLesson();
    page.loadLessonsGrid();
    expect(cards()).toHaveLength(1);
    expect(cards()[0].textContent).toContain('Not sent yet');

    page.editLesson(storage.lessons[0].id);
    type('#lesson-subject-input', 'Corrected');
    const lineIsBackAgain = loseLine(replyLost ? 'PUT' : 'POST');
    await page.createLesson('draft');
    lineIsBackAgain();
    await sendUnsent();
    expect(await storedLessons()).toMatchObject([{ title: 'Offline', subject: 'Corrected' }]);
    await onlyLesson();
    page.loadLessonsGrid();
    expect(cards()).toHaveLength(1);
    expect(cards()[0].textContent).not.toContain('Not sent yet');
  },
);

test('a refused lesson says why, and its code can be changed', async () => {
  await saveNew('Mine');
  const { code } = await onlyLesson();
  await signInTeacher();
  page.showAddLessonModal();
  type('#lesson-title-input', 'Same code');
  type('#lesson-code-input', code);
  await page.createLesson('draft');
  expect(cards()[0].textContent).toContain('Not accepted: A lesson with the code');

  page.editLesson(storage.lessons[0].id);
  expect(element('#lesson-code-input').readOnly).toBe(false);
  type('#lesson-code-input', `${code}X`);
  await page.createLesson('draft');
  await onlyLesson();
  expect(storage.lessons).toMatchObject([{ title: 'Same code', code: `${code}X` }]);
  expect(await storedLessons()).toHaveLength(1);
});

test('deleting asks first, and sends nothing for a lesson that never left this device', async () => {
  await saveNew('Stored');
  const lineIsBack = loseLine('POST');
  await saveNew('Only here');
  lineIsBack();
  const [stored, local] = storage.lessons;

  asked.mockReturnValueOnce(false);
  await page.deleteLesson(stored.id);
  expect(await storedLessons()).toHaveLength(1);

  const requests = vi.spyOn(window, 'fetch');
  await page.deleteLesson(local.id);
  expect(lastWords()).toContain('✅ Lesson "Only here" deleted successfully!\n\n0 student result(s)');
  expect(requests.mock.calls.some(([, init]) => init?.method === 'DELETE')).toBe(false);
  requests.mockRestore();

  const fails = loseLine('DELETE');
  await page.deleteLesson(stored.id);
  expect(lastWords()).toContain('❌ Failed to delete lesson.\n\nError: Failed to fetch');
  fails();
  await page.deleteLesson(stored.id);
  expect(await storedLessons()).toEqual([]);
  await page.deleteLesson(stored.id);
  expect(lastWords()).toContain('out of sync');
});

const at = (text: string) => new Date(text).getTime();
const dated = (fields: Partial<Lesson>) =>
  ({ startDate: '2030-06-01T08:00', endDate: '2030-06-30', ...fields }) as Lesson;

test.each<[string, Partial<Lesson>, string, string | undefined]>([
  ['2030-06-01T07:59', {}, 'Upcoming', undefined],
  ['2030-06-01T08:00', {}, 'Active', undefined],
  ['2030-06-30T23:59:59.999', {}, 'Active', undefined],
  ['2030-07-01T00:00', {}, 'Expired', '15 days until auto-delete'],
  ['2030-07-15T23:00', {}, 'Expired', '1 days until auto-delete'],
  ['2030-07-16T00:00', {}, 'Expired', 'Deleting soon...'],
  ['2040-01-01T00:00', { status: 'draft' }, 'DRAFT', undefined],
  ['2040-01-01T00:00', { endDate: null }, 'Active', undefined],
])('at %s a lesson %j is %s', (now, fields, label, countdown) => {
  expect(lessonStatus(dated(fields), at(now))).toEqual(countdown ? { label, countdown } : { label });
});

test('lessons go 15 days after their end, unless they hold results or somebody edits them', async () => {
  const ended = new Date(Date.now() - 15 * 24 * 60 * 60 * 1000).toISOString();
  for (const title of ['Gone', 'With results', 'Open']) await saveNew(title);
  const lessons = storage.lessons.map(lesson => ({ ...lesson, endDate: ended }));
  storage.lessons = lessons;
  storage.results = [{ lessonId: lessons[1].id }] as typeof storage.results;
  page.editLesson(lessons[2].id);
  await page.autoDeleteExpiredLessons();
  expect(storage.lessons.map(({ title }) => title)).toEqual(['With results', 'Open']);
  expect(await storedLessons()).toHaveLength(2);
});

test('a poll that brings nothing new leaves the cards, the focus and their texts alone', async () => {
  await saveNew('<b>Bold</b> & "quoted"');
  await saveNew('Second');
  page.loadLessonsGrid();
  const before = cards();
  expect(before[0].querySelector('h3')?.textContent).toBe('<b>Bold</b> & "quoted"');
  before[1].querySelector('button')!.focus();
  const changes: MutationRecord[] = [];
  const observer = new MutationObserver(records => void changes.push(...records));
  observer.observe(element('#lessons-grid'), {
    subtree: true,
    childList: true,
    attributes: true,
    characterData: true,
  });
  await onlyLesson();
  page.loadLessonsGrid();
  expect([...changes, ...observer.takeRecords()]).toEqual([]);
  storage.lessons = [storage.lessons[1]];
  page.loadLessonsGrid();
  expect(cards()[0]).toBe(before[1]);
});
