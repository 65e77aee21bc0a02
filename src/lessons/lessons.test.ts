/*
 * Drives the editor, the grid, the outbox and the platform calls together through the page
 * operations, then compares the cards on screen, the list in memory and the lessons the platform
 * has stored. Connection trouble is staged with dropRequests, which returns the function that ends
 * it; sendUnsent then sends what was kept. Awaiting onlyLesson brings the list in memory up to
 * date with the platform. The mock named asked stands in for the teacher's answer to a question
 * and agrees unless a test queues a refusal.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { apiClient } from '../core/api/client';
import { UNSENT_PREFIX } from '../core/device/storage-keys';
import { sendUnsent } from '../core/outbox/outbox';
import { page, publish } from '../core/page';
import { confirmedTime } from '../core/platform-time';
import { storage } from '../core/store';
import { DAY_MS, lessonFieldValue } from '../domain/basics/dates';
import type { Lesson } from '../domain/lessons/lesson';
import type { Question, QuestionPage } from '../domain/question-format/question';
import { aLesson, aResult } from '../testing/records';
import { find, type, until } from '../testing/screen';
import { keptDrafts } from './editor/kept-drafts';
import { lessonStatus } from './lesson-status';
import { asked, dropRequests, lastAlert, onlyLesson, signInTeacher, storedLessons } from './testing';

// Unsent lessons live in localStorage, so it is emptied before the sign-in; otherwise one test's
// leftovers would be sent in the next.
beforeEach(async () => {
  localStorage.clear();
  await signInTeacher();
});

/**
 * Goes through the real dialog. A draft can be saved with nothing but a title, whereas the tests
 * that publish also type a question.
 */
async function saveNew(title: string): Promise<void> {
  page.showAddLessonModal();
  type('#lesson-title-input', title);
  await page.createLesson('draft');
}

/** So many days from now, as the date fields have it. */
const fieldValue = (days: number) => lessonFieldValue(new Date(Date.now() + days * DAY_MS));

const cards = () => [...document.querySelectorAll<HTMLElement>('.lesson-card')];

// The two cases differ in what the platform knows. With false the request does not arrive; with
// true the lesson is stored and only the answer goes missing, so sending it again must not make a
// second one.
test.each([false, true])(
  'a lesson that could not be sent (reply lost: %s) is kept and sent once',
  async replyLost => {
    const lineIsBack = dropRequests('POST', replyLost);
    await saveNew('Offline');
    lineIsBack();
    expect(lastAlert()).toContain('⚠️ Lesson saved locally but failed to upload to cloud.');
    await onlyLesson();
    page.loadLessonsGrid();
    expect(cards()).toHaveLength(1);
    expect(cards()[0].textContent).toContain('Not sent yet');

    page.editLesson(storage.lessons[0].id);
    type('#lesson-subject-input', 'Corrected');
    // After a lost reply the platform already has the lesson, so the correction goes out as a PUT.
    // Otherwise it is still a first POST. The request made to fail has to match.
    const lineIsBackAgain = dropRequests(replyLost ? 'PUT' : 'POST');
    await page.createLesson('draft');
    lineIsBackAgain();
    await sendUnsent();
    // Matching against an array of one also checks the length, so a duplicate would fail here.
    expect(await storedLessons()).toMatchObject([{ title: 'Offline', subject: 'Corrected' }]);
    await onlyLesson();
    page.loadLessonsGrid();
    expect(cards()).toHaveLength(1);
    expect(cards()[0].textContent).not.toContain('Not sent yet');
  },
);

test('a lesson is published once when a reply is lost and the browser repeats the request', async () => {
  // Bound before the spy replaces the method, so that createTwice reaches the real call and not
  // itself.
  const create = apiClient.createLesson.bind(apiClient);
  const createTwice = async (lesson: object) => create(lesson).then(() => create(lesson));
  vi.spyOn(apiClient, 'createLesson').mockImplementationOnce(createTwice);
  await saveNew('Once');
  expect(lastAlert()).toContain('✅');
  expect(await storedLessons()).toMatchObject([{ title: 'Once' }]);
  // The list must hold the id the platform gave, not the local one the lesson would have while
  // unsent.
  expect(storage.lessons).toMatchObject([{ id: (await storedLessons())[0].id }]);
});

test('a refused lesson says why, and its code can be changed', async () => {
  await saveNew('Mine');
  const { code } = await onlyLesson();
  // Signs in as another teacher, while the first one's lesson keeps its code taken.
  await signInTeacher();
  page.showAddLessonModal();
  type('#lesson-title-input', 'Same code');
  type('#lesson-code-input', code);
  await page.createLesson('draft');
  expect(cards()[0].textContent).toContain('Not accepted: A lesson with the code');

  page.editLesson(storage.lessons[0].id);
  // The code must stay editable here, since changing it is how a lesson refused for its code gets
  // through.
  expect(find('#lesson-code-input').readOnly).toBe(false);
  type('#lesson-code-input', `${code}X`);
  await page.createLesson('draft');
  await onlyLesson();
  expect(storage.lessons).toMatchObject([{ title: 'Same code', code: `${code}X` }]);
  expect(await storedLessons()).toHaveLength(1);
});

test('a waiting lesson that another tab has sent or deleted is asked for at once', async () => {
  const lineIsBack = dropRequests('POST');
  await saveNew('Gone');
  lineIsBack();
  const syncAfterDataChange = vi.fn();
  vi.stubGlobal('dashboardSync', { isActive: true, syncAfterDataChange });
  // Browsers raise storage events only in the other tabs, so the test removes the kept entry and
  // raises the event itself. The grid then finds a lesson with a local id and nothing waiting for
  // it, and asks for a sync to learn what became of it.
  const key = Object.keys(localStorage).find(name => name.startsWith(`${UNSENT_PREFIX}lesson`))!;
  localStorage.removeItem(key);
  dispatchEvent(new StorageEvent('storage', { key }));
  expect(syncAfterDataChange).toHaveBeenCalledOnce();
  vi.unstubAllGlobals();
});

test('a lesson that ended before it could be sent is not opened by that', async () => {
  const lineIsBack = dropRequests('POST');
  page.showAddLessonModal();
  type('#lesson-title-input', 'Before Christmas');
  type('#lesson-end-date', fieldValue(2));
  await page.createLesson('draft');
  lineIsBack();
  // Rewrites the kept entry so that its end lies in the past by the time it is sent. The platform
  // must receive that end as it is: dropping or moving it would open a lesson that is over.
  const key = Object.keys(localStorage).find(name => name.startsWith(`${UNSENT_PREFIX}lesson`))!;
  const end_date = '2020-12-18T17:00';
  localStorage.setItem(key, localStorage.getItem(key)!.replaceAll(fieldValue(2), end_date));
  await sendUnsent();
  expect(await storedLessons()).toMatchObject([{ end_date }]);
});

test('a refused lesson is never taken for the one that has its code', async () => {
  await saveNew('Stored');
  const [stored] = storage.lessons;
  // Another tab or device made it, and this one has not heard of it yet.
  storage.lessons = [];
  // With the list emptied, the page cannot tell by itself that the code is taken, so the refusal
  // has to come from the platform.
  page.showAddLessonModal();
  type('#lesson-title-input', 'Refused');
  type('#lesson-code-input', stored.code);
  await page.createLesson('draft');
  await onlyLesson();
  page.loadLessonsGrid();
  expect(cards().map(({ textContent }) => textContent!.includes('Not accepted'))).toEqual([false, true]);

  // Both lessons now share a code. An edit and a deletion aimed at the stored one must find it by
  // more than that code and leave the refused one as it was.
  const lineIsBack = dropRequests('PUT');
  page.editLesson(stored.id);
  type('#lesson-subject-input', 'Corrected');
  await page.createLesson('draft');
  lineIsBack();
  await sendUnsent();
  expect(await storedLessons()).toMatchObject([{ title: 'Stored', subject: 'Corrected' }]);

  await page.deleteLesson(stored.id);
  expect(await storedLessons()).toEqual([]);
  expect(storage.lessons).toMatchObject([{ title: 'Refused' }]);
  await onlyLesson();
  expect(storage.lessons).toMatchObject([{ title: 'Refused' }]);
});

test('an edit never reaches the next lesson that got the same code', async () => {
  // Uses code, which is declared further down. That works because write is first called after the
  // declaration.
  const write = async (title: string) => {
    page.showAddLessonModal();
    type('#lesson-title-input', title);
    type('#lesson-code-input', code);
    await page.createLesson('draft');
  };
  // Deletes a lesson behind the page's back and stores another under the same code. The old id is
  // left out of the copied row, so the new lesson gets one of its own.
  const replace = async (old: Lesson) => {
    await apiClient.deleteLesson(old.id);
    const { id, ...row } = (await storedBefore)[0];
    await apiClient.createLesson({ ...row, materials: [], title: 'Week 2' });
  };
  const code = `QUIZ${Date.now()}`;
  await write('Week 1');
  // Reads the rows once, as they were in week 1. Both calls of replace await this same promise and
  // so copy the same row.
  const storedBefore = storedLessons();
  const old = await onlyLesson();
  const lineIsBack = dropRequests('PUT');
  page.editLesson(old.id);
  type('#lesson-subject-input', 'Of week 1');
  await page.createLesson('draft');
  lineIsBack();

  await replace(old);
  // The edit kept for week 1 finds its lesson gone. It must not land on Week 2 merely because the
  // code matches, and it stays visible as a card of its own.
  await sendUnsent();
  expect(await storedLessons()).toMatchObject([{ title: 'Week 2', subject: '' }]);
  await onlyLesson();
  page.loadLessonsGrid();
  expect(cards().map(({ textContent }) => textContent!.includes('was deleted elsewhere'))).toEqual([
    false,
    true,
  ]);

  // The editor was open meanwhile.
  const [next] = storage.lessons;
  page.editLesson(next.id);
  type('#lesson-subject-input', 'Of week 2');
  // This time the replacement happens while the editor is open, so the save has to notice that the
  // lesson it was opened for has left the list.
  await replace(next);
  await onlyLesson();
  await page.createLesson('draft');
  expect(lastAlert()).toContain('no longer in your list');
  expect(await storedLessons()).toMatchObject([{ title: 'Week 2', subject: '' }]);
});

test('deleting asks first, and sends nothing for a lesson that never left this device', async () => {
  await saveNew('Stored');
  const lineIsBack = dropRequests('POST');
  await saveNew('Only here');
  lineIsBack();
  const [stored, local] = storage.lessons;

  asked.mockReturnValueOnce(false);
  await page.deleteLesson(stored.id);
  expect(await storedLessons()).toHaveLength(1);

  // Watches the requests themselves, because a needless DELETE for a lesson the platform does not
  // know would not show in the stored lessons.
  const requests = vi.spyOn(window, 'fetch');
  await page.deleteLesson(local.id);
  expect(lastAlert()).toContain('✅ Lesson "Only here" deleted successfully!\n\n0 student result(s)');
  expect(requests.mock.calls.some(([, init]) => init?.method === 'DELETE')).toBe(false);
  requests.mockRestore();

  // A failed deletion must leave the lesson in place, so that the next press can succeed. A
  // further press finds nothing to delete and says the list is out of sync.
  const fails = dropRequests('DELETE');
  await page.deleteLesson(stored.id);
  expect(lastAlert()).toContain('❌ Failed to delete lesson.\n\nError: Failed to fetch');
  fails();
  await page.deleteLesson(stored.id);
  expect(await storedLessons()).toEqual([]);
  await page.deleteLesson(stored.id);
  expect(lastAlert()).toContain('out of sync');
});

test('the question before a deletion tells lessons of one title apart', async () => {
  await saveNew('Quarterly Exam');
  await saveNew('Quarterly Exam');
  // Loops over a copy, so a list that changes during a call cannot disturb the loop.
  for (const { id, code } of storage.lessons.slice()) {
    asked.mockReturnValueOnce(false);
    await page.deleteLesson(id);
    expect(asked.mock.lastCall?.[0]).toContain(`delete "${code}: Quarterly Exam"?`);
  }
  // Once one of the two is gone, the title alone is clear again and the question leaves out the
  // code.
  asked.mockReturnValueOnce(true);
  await page.deleteLesson(storage.lessons[0].id);
  await page.deleteLesson(storage.lessons[0].id);
  expect(asked.mock.lastCall?.[0]).toContain('delete "Quarterly Exam"?');
});

/**
 * A date and time without a zone is read as local time, so these cases hold in whatever zone the
 * tests run.
 */
const at = (text: string) => new Date(text).getTime();
const dated = (fields: Partial<Lesson>) =>
  aLesson({ startDate: '2030-06-01T08:00', endDate: '2030-06-30', ...fields });

// An end without a time lasts until the last millisecond of its day. At 23:00 on July 15 that is
// 14 whole days ago, which leaves 15 - 14 = 1; an hour later it is 15 and the countdown gives way
// to the text. Drafts do not expire, nor do lessons without an end.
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
  for (const title of ['Gone', 'With results', 'Open', 'Gone too']) await saveNew(title);
  // Exactly 15 days ago, the first moment at which no days are left.
  const ended = new Date(confirmedTime() - 15 * DAY_MS).toISOString();
  const lessons = storage.lessons.map(lesson => ({
    ...lesson,
    endDate: ended,
    status: 'published' as const,
  }));
  storage.lessons = lessons;
  storage.results = [aResult({ lessonId: lessons[1].id })];
  page.editLesson(lessons[2].id);
  const showInAppNotification = vi.fn();
  publish({ showInAppNotification });
  // While the page is hidden nothing may be deleted, although all four lessons are due.
  const hidden = vi.spyOn(document, 'hidden', 'get').mockReturnValue(true);
  await page.autoDeleteExpiredLessons();
  hidden.mockRestore();
  expect(await storedLessons()).toHaveLength(4);
  page.loadLessonsGrid();
  const waits = cards().filter(card => card.textContent!.includes('Results need a backup'));
  expect(waits.map(card => card.querySelector('h3')!.textContent)).toEqual(['With results']);

  // The platform carries out the deletions but the page does not hear of it. The second run must
  // then clear the lessons from the list without keeping a second draft of each.
  const replies = dropRequests('DELETE', true);
  // Fixes the browser's description of itself, since the notice names the kind of device that
  // holds the drafts.
  const browser = vi.spyOn(navigator, 'userAgent', 'get').mockReturnValue('(Linux; Android 10; K)');
  await page.autoDeleteExpiredLessons();
  replies();
  expect(await storedLessons()).toHaveLength(2);
  const drafts = () => keptDrafts().map(({ title }) => title);
  expect(drafts().sort()).toEqual(['Gone', 'Gone too']);
  await page.autoDeleteExpiredLessons();
  expect(storage.lessons.map(({ title }) => title)).toEqual(['With results', 'Open']);
  browser.mockRestore();
  expect(drafts().sort()).toEqual(['Gone', 'Gone too']);
  expect(showInAppNotification.mock.lastCall).toEqual([
    expect.any(String),
    expect.stringMatching(/^"Gone", "Gone too"\. "Create Lesson" on this device \(Android\) has/),
    true,
  ]);
});

test('a poll that brings nothing new leaves the cards, the focus and their texts alone', async () => {
  // The title looks like markup on purpose: it must appear on the card as typed.
  await saveNew('<b>Bold</b> & "quoted"');
  await saveNew('Second');
  page.loadLessonsGrid();
  const before = cards();
  expect(before[0].querySelector('h3')?.textContent).toBe('<b>Bold</b> & "quoted"');
  before[1].querySelector('button')!.focus();
  const changes: MutationRecord[] = [];
  const observer = new MutationObserver(records => void changes.push(...records));
  observer.observe(find('#lessons-grid'), {
    subtree: true,
    childList: true,
    attributes: true,
    characterData: true,
  });
  await onlyLesson();
  page.loadLessonsGrid();
  // Observers get their records later, in a batch, so those not yet handed over are fetched here
  // too. Even a rewritten attribute would count as a change.
  expect([...changes, ...observer.takeRecords()]).toEqual([]);
  storage.lessons = [storage.lessons[1]];
  page.loadLessonsGrid();
  // Cards are keyed by lesson id, so removing the first lesson must keep the second one's element
  // instead of rewriting the first.
  expect(cards()[0]).toBe(before[1]);
});

test('a lesson whose publish reply was lost is one lesson, also under a new title, and stays deleted', async () => {
  const lineIsBack = dropRequests('POST', true);
  await saveNew('First title');
  lineIsBack();
  const [{ id }] = storage.lessons;
  page.editLesson(id);
  type('#lesson-title-input', 'Second title');
  const lineIsBackAgain = dropRequests('PUT');
  await page.createLesson('draft');
  lineIsBackAgain();
  await onlyLesson();
  expect(storage.lessons).toMatchObject([{ title: 'Second title' }]);

  // The reload before a deletion is skipped while a poll is under way, so the card may still have its local id.
  Object.assign(storage, { isLoading: true, lessons: [{ ...storage.lessons[0], id }] });
  // The deletion is asked for under the local id, yet it must reach the lesson the platform stored
  // under its own. Sending afterwards proves that nothing left in the outbox creates it again.
  await page.deleteLesson(id);
  storage.isLoading = false;
  expect(lastAlert()).toContain('deleted successfully');
  await sendUnsent();
  expect(await storedLessons()).toEqual([]);
});

test('a lesson whose publish reply was lost is deleted at the first press', async () => {
  const lineIsBack = dropRequests('POST', true);
  await saveNew('Lost reply');
  lineIsBack();
  await page.deleteLesson(storage.lessons[0].id);
  expect(lastAlert()).toContain('deleted successfully');
  await sendUnsent();
  expect(await storedLessons()).toEqual([]);
});

test.each(['saved anew', 'deleted'])('an offline edit of a lesson deleted elsewhere can be %s', async way => {
  await saveNew('Gone');
  const { id } = await onlyLesson();
  page.editLesson(id);
  const lineIsBack = dropRequests('PUT');
  await page.createLesson('draft');
  lineIsBack();
  // Deletes through the client directly, so the page learns of it only when its kept edit is sent.
  await apiClient.deleteLesson(id);
  await sendUnsent();
  await onlyLesson();
  page.loadLessonsGrid();
  expect(cards()[0].textContent).toContain('was deleted elsewhere');

  if (way === 'deleted') await page.deleteLesson(id);
  else {
    page.editLesson(id);
    await page.createLesson('draft');
  }
  await onlyLesson();
  expect(lastAlert()).toContain('✅');
  expect(storage.lessons).toHaveLength(way === 'deleted' ? 0 : 1);
  // Whichever way the teacher chose, the list and the platform must agree: no lesson after
  // deleting, one after saving anew.
  expect(await storedLessons()).toHaveLength(storage.lessons.length);
});

test('a code that another teacher holds is promised no sync and no green badge', async () => {
  await saveNew('Mine');
  const { code } = await onlyLesson();
  await signInTeacher();
  page.showAddLessonModal();
  type('#lesson-title-input', 'Theirs');
  type('#lesson-code-input', code);
  await page.createLesson('draft');
  expect(lastAlert()).toContain('The platform did not accept it');
  // Waiting does not help when the code belongs to somebody else, so the message must not promise
  // a later sync.
  expect(lastAlert()).not.toContain('will sync');
  expect(cards()[0].querySelector('.badge')?.textContent).toBe('Only on this device');
});

test('a device clock a month ahead deletes no lesson', async () => {
  await saveNew('Next week');
  const lesson = await onlyLesson();
  await page.updateLessonInCloud({ ...lesson, endDate: new Date(Date.now() + 7 * DAY_MS).toISOString() });
  await onlyLesson();
  // Moves only this device's clock, to well past the lesson's end and its retention. Expiry has to
  // go by the platform's time.
  vi.setSystemTime(Date.now() + 31 * DAY_MS);
  // Restores the clock even if the refresh fails, so that later tests do not run a month ahead.
  await onlyLesson().finally(() => vi.useRealTimers());
  expect(await storedLessons()).toHaveLength(1);
});

test('changing the questions under running attempts asks first; other changes do not', async () => {
  page.showAddLessonModal();
  type('#lesson-title-input', 'Running');
  type('#quiz-questions-input-1', 'Q: One?\nA) yes [correct]\nB) no');
  await page.createLesson('published');
  const { id, questionPages, ...lesson } = await onlyLesson();
  // Databases give the fields of a question back in an order of their own.
  const turned = ({ questions }: QuestionPage) =>
    questions.map(question => Object.fromEntries(Object.entries(question).reverse()) as unknown as Question);
  // Stores the same questions with their fields in reverse order. The next save must compare
  // contents, or a mere change of subject would be taken for changed questions.
  await page.updateLessonInCloud({
    ...lesson,
    id,
    questions: turned(questionPages![0]),
    questionPages: questionPages!.map(each => ({ ...each, questions: turned(each) })),
  });
  await onlyLesson();
  await apiClient.createResult({ lesson_id: id, student_lrn: 'ana', status: 'in_progress' });
  asked.mockClear();
  page.editLesson(id);
  type('#lesson-subject-input', 'Science');
  await page.createLesson('published');
  expect(asked).not.toHaveBeenCalled();

  page.editLesson(id);
  // Puts a new question in front, which shifts the one the student is answering. Refusing leaves
  // the stored lesson with one question; agreeing stores two.
  type('#quiz-questions-input-1', 'Q: Zero?\nA) yes [correct]\nB) no\n\nQ: One?\nA) yes [correct]\nB) no');
  asked.mockReturnValueOnce(false);
  await page.createLesson('published');
  expect(asked.mock.lastCall?.[0]).toContain('1 student is taking this assessment right now');
  expect((await storedLessons())[0].questions).toHaveLength(1);
  await page.createLesson('published');
  expect((await storedLessons())[0].questions).toHaveLength(2);

  const read = apiClient.getResults.bind(apiClient);
  // A second student starts while the teacher is still reading the question: the next read of the
  // results first adds that attempt. The count of 1 the teacher agreed to is then out of date, so
  // the deletion must ask again with 2, and this time it is refused.
  asked.mockImplementationOnce(question => {
    expect(question).toContain('• 1 student is taking this assessment right now');
    vi.spyOn(apiClient, 'getResults').mockImplementationOnce(async (...which) => {
      await apiClient.createResult({ lesson_id: id, student_lrn: 'ben', status: 'in_progress' });
      return read(...which);
    });
    return true;
  });
  asked.mockReturnValueOnce(false);
  await page.deleteLesson(id);
  expect(asked.mock.lastCall?.[0]).toContain('• 2 students are taking');
  expect(await storedLessons()).toHaveLength(1);
});

test('whoever mends a wrong key or gives the lesson anew hears what becomes of earlier results', async () => {
  page.showAddLessonModal();
  type('#lesson-title-input', 'Handed in');
  type('#quiz-questions-input-1', 'Q: One?\nA) yes [correct]\nB) no');
  await page.createLesson('published');
  const { id } = await onlyLesson();
  const submitted_at = new Date().toISOString();
  await apiClient.createResult({ lesson_id: id, student_lrn: 'ana', status: 'completed', submitted_at });
  await onlyLesson();
  page.editLesson(id);
  type('#lesson-subject-input', 'Science');
  await page.createLesson('published');
  expect(lastAlert()).not.toContain('scores stay');
  page.editLesson(id);
  // Same question, other correct answer. Only such a change brings up the scores already given;
  // the new subject above did not.
  type('#quiz-questions-input-1', 'Q: One?\nA) yes\nB) no [correct]');
  await page.createLesson('published');
  expect(lastAlert()).toContain('Results already handed in: 1. Their scores stay as they were graded.');
  expect(lastAlert()).not.toContain('new start');
  page.editLesson(id);
  // Tomorrow's start lies after the result handed in today, so that result now counts as from
  // before the new start.
  type('#lesson-start-date', fieldValue(1));
  type('#lesson-end-date', fieldValue(2));
  await page.createLesson('published');
  expect(lastAlert()).toContain('Results from before its new start: 1.');
});

test('an ended lesson is said to have ended, and a published one becomes a draft only if the teacher says so', async () => {
  page.showAddLessonModal();
  type('#lesson-title-input', 'Yesterday');
  type('#lesson-subject-input', 'Science');
  type('#lesson-start-date', fieldValue(-2));
  type('#lesson-end-date', fieldValue(-1));
  type('#quiz-questions-input-1', 'Q: One?\nA) yes [correct]\nB) no');
  // The hint appears while typing but does not block: the lesson is published all the same, and
  // the message repeats that its end has passed.
  await until(() => find('#lesson-missing').textContent?.includes('its end date has passed'));
  await page.createLesson('published');
  expect(lastAlert()).toContain('✅ Lesson published');
  expect(lastAlert()).toContain('Its end date has passed');
  expect(cards()[0].textContent).toContain('1 question');
  expect(cards()[0].textContent).not.toContain('1 questions');

  page.editLesson((await onlyLesson()).id);
  // Turning a published lesson into a draft needs consent, so a refusal must leave the stored
  // status alone.
  asked.mockReturnValueOnce(false);
  await page.createLesson('draft');
  expect(asked.mock.lastCall?.[0]).toContain('This lesson is published.');
  expect(await storedLessons()).toMatchObject([{ status: 'published' }]);
  await page.createLesson('draft');
  expect(await storedLessons()).toMatchObject([{ status: 'draft' }]);

  // The same button publishes it, and must say so.
  page.editLesson((await onlyLesson()).id);
  expect(find('#publish-lesson-button').textContent).toBe('Publish Lesson');
  // With the start two days ago and the end now tomorrow, the lesson is open, and the message
  // changes accordingly.
  type('#lesson-end-date', fieldValue(1));
  await page.createLesson('published');
  expect(lastAlert()).toContain('Students can now access it.');
  page.showAddLessonModal();
  type('#lesson-title-input', 'Tomorrow');
  type('#lesson-start-date', fieldValue(1));
  type('#quiz-questions-input-1', 'Q: One?\nA) yes [correct]\nB) no');
  await page.createLesson('published');
  expect(lastAlert()).toContain('Students can access it from its start date.');
});

test('a timer of 0 that was typed into a draft is still refused once the draft is taken up', () => {
  page.showAddLessonModal();
  type('#quiz-timer-input', '0');
  // Collects the form and puts it straight back. The 0 must survive as a typed value; if it were
  // treated as empty, the field's own minimum would have nothing to refuse.
  page.restoreLessonFormData(page.collectLessonFormData()!);
  expect(find('#quiz-timer-input').validity.rangeUnderflow).toBe(true);
});
