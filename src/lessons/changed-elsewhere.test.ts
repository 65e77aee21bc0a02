/*
 * Runs the lesson editor against a lesson that a second device or tab changes too, and checks
 * which values end up stored. Before each test, one lesson is saved and opened in the editor. The
 * other side then writes through the API client directly, past the editor, and the test saves its
 * own edit through the page. Changes to different fields must both survive; changes to the same
 * field must wait for a choice.
 */
import { beforeEach, expect, test } from 'vitest';
import { apiClient } from '../core/api/client';
import { sendUnsent } from '../core/outbox/outbox';
import { page } from '../core/page';
import { storage } from '../core/store';
import { type Lesson, lessonPayload } from '../domain/lessons/lesson';
import { find, findAll, type, until } from '../testing/screen';
import { keptDrafts } from './editor/kept-drafts';
import {
  dropRequests,
  lastAlert,
  onlyLesson,
  press,
  saysNext,
  signInTeacher,
  storedLessons,
} from './testing';

const question = (word: string) => `ID: What is ${word}?\nANSWER: ${word}`;

/**
 * The version that both sides start from. Changes made elsewhere are laid over it, so a test that
 * goes on after a merge must read it again.
 */
let lesson: Lesson;

/** What another device saves, which loaded the lesson as it was at first. */
async function saveElsewhere(changes: Partial<Lesson>): Promise<void> {
  // Fixed, so that the displayed time can be checked: 02:30 UTC appears in the dialog as 10:30,
  // eight hours ahead.
  const updatedAt = '2030-06-01T02:30:00.000Z';
  // Fields that `changes` leaves out fall back to those of `lesson`, so a second save must repeat
  // what the first one changed.
  const payload = lessonPayload({ ...lesson, ...changes, updatedAt }, storage.currentTeacher!.id, 'update');
  await apiClient.updateLesson(lesson.code, payload);
}

// The lesson has to be stored before it is opened again: from then on the editor updates it
// instead of creating another.
beforeEach(async () => {
  localStorage.clear();
  await signInTeacher();
  page.showAddLessonModal();
  type('#lesson-title-input', 'Atoms');
  type('#assessment-type-1', 'identification');
  type('#identification-questions-input-1', question('an atom'));
  await page.createLesson('draft');
  lesson = await onlyLesson();
  page.editLesson(lesson.id);
});

test('two tabs change one lesson: a new question and a new subject both stay', async () => {
  const [first] = lesson.questionPages!;
  const added = { ...first, pageNumber: 2, questionsText: question('a molecule') };
  // Title and questions change only there, the subject only here. Without a conflict no dialog
  // opens, so the save below can be awaited directly.
  await saveElsewhere({ questionPages: [first, added], title: 'Atoms and molecules' });
  type('#lesson-subject-input', 'Chemistry');
  await page.createLesson('draft');
  expect(lastAlert()).toContain('✅ Lesson updated');
  expect(lastAlert()).toContain('Kept from there: Title (Atoms and molecules), Questions.');
  expect(await storedLessons()).toMatchObject([
    { title: 'Atoms and molecules', subject: 'Chemistry', question_pages: [first, added] },
  ]);
  expect(storage.lessons).toMatchObject([{ title: 'Atoms and molecules', subject: 'Chemistry' }]);
});

const choose = (label: string) =>
  findAll('#lesson-versions button')
    .find(button => button.textContent === label)!
    .click();

// Each row holds the button, the title that gets stored and the title that goes into the draft.
// The subject was changed only here, so it belongs to both versions.
test.each([
  ['Keep mine', 'Mine', 'Theirs'],
  ['Keep the other', 'Theirs', 'Mine'],
])('both changed the title: "%s", and the other version stays as a draft', async (label, kept, other) => {
  await saveElsewhere({ title: 'Theirs' });
  type('#lesson-title-input', 'Mine');
  type('#lesson-subject-input', 'Chemistry');
  // Not awaited yet: the save stays pending until a button in the dialog is pressed.
  const saving = page.createLesson('draft');
  await until(() => find('#lesson-versions.active'));
  expect(find('#lesson-versions').textContent).toMatch(/tab on Jun 1, 2030, 10:30/);
  choose(label);
  await saving;
  expect(await storedLessons()).toMatchObject([{ title: kept, subject: 'Chemistry' }]);
  expect(keptDrafts()).toMatchObject([{ title: other, subject: 'Chemistry', edited: { title: kept } }]);

  // The draft counts as an edit of the version that was chosen, so taking it up and saving swaps
  // the titles without a second question.
  page.editLesson(lesson.id);
  press('#lesson-drafts .btn');
  await page.createLesson('draft');
  expect(await storedLessons()).toMatchObject([{ title: other }]);
});

test('what is changed elsewhere while she chooses stays too, or is asked about', async () => {
  await saveElsewhere({ title: 'Theirs', quizTimer: 20 });
  type('#lesson-title-input', 'Mine');
  const saving = page.createLesson('draft');
  for (const theirs of ['Theirs', 'Theirs again']) {
    // Waits for the text and not just for an open dialog, since the second question appears in the
    // same one.
    await until(() => find('#lesson-versions.active')?.textContent?.includes(`The other: ${theirs}`));
    // Changes the lesson again while the first question is still open. "Keep mine" answers only
    // for "Theirs", so "Theirs again" has to be asked about too, while the new subject comes in
    // without a question.
    if (theirs === 'Theirs')
      await saveElsewhere({ title: 'Theirs again', quizTimer: 20, subject: 'Chemistry' });
    choose('Keep mine');
  }
  await saving;
  expect(await storedLessons()).toMatchObject([{ title: 'Mine', subject: 'Chemistry', quiz_timer: 20 }]);
  expect(lastAlert()).toMatch(/Kept from there: .*\(20 min.*Subject \(Chemistry\)/);
});

test('whoever does not choose yet goes on editing', async () => {
  await saveElsewhere({ title: 'Theirs' });
  type('#lesson-title-input', 'Mine');
  // Gives the button the focus first, so that its return after "Not now" can be observed.
  find('#draft-lesson-button').focus();
  press('#draft-lesson-button');
  await until(() => find('#lesson-versions.active'));
  choose('Not now');
  await until(() => document.activeElement === find('#draft-lesson-button'));
  expect(await storedLessons()).toMatchObject([{ title: 'Theirs' }]);
  expect(find('#add-lesson-modal.active #lesson-title-input').value).toBe('Mine');
});

test('an edit made offline is put over a newer one, and waits on its card where both changed the same', async () => {
  const saveOffline = async () => {
    // PUT requests fail from here until the returned function is called, so the edit stays behind
    // on the device.
    const lineIsBack = dropRequests('PUT');
    await page.createLesson('draft');
    lineIsBack();
  };
  type('#lesson-subject-input', 'Chemistry');
  await saveOffline();
  await saveElsewhere({ title: 'Theirs' });
  await sendUnsent();
  expect(await storedLessons()).toMatchObject([{ title: 'Theirs', subject: 'Chemistry' }]);

  // Both sides start afresh from the merged lesson. With the old one, the next save elsewhere
  // would put the first subject back.
  lesson = await onlyLesson();
  page.editLesson(lesson.id);
  type('#lesson-title-input', 'Mine');
  await saveOffline();
  await saveElsewhere({ title: 'Theirs again' });
  // Both have changed the title now. Sending in the background can't ask, so the stored title
  // stays and the edit waits on its card.
  await sendUnsent();
  expect(await storedLessons()).toMatchObject([{ title: 'Theirs again' }]);
  page.loadLessonsGrid();
  expect(find('.lesson-card').textContent).toContain('also changed elsewhere on Jun 1, 2030');

  press('.lesson-card .notice .btn');
  await until(() => find('#lesson-versions.active'));
  choose('Keep mine');
  // The press gives no promise to wait for, so the alert marks the end of the save.
  await saysNext('✅ Lesson updated');
  expect(await storedLessons()).toMatchObject([{ title: 'Mine' }]);
  expect(find('.lesson-card .notice')).toBeNull();
});

test('a lesson whose publish reply was lost keeps what was changed elsewhere since', async () => {
  page.showAddLessonModal();
  type('#lesson-title-input', 'Molecules');
  // The lesson does get stored here; only the reply is lost, so the page can't know that it
  // arrived.
  const lineIsBack = dropRequests('POST', true);
  await page.createLesson('draft');
  lineIsBack();
  await onlyLesson();
  // Second in the list, after the "Atoms" that was saved before the test.
  lesson = storage.lessons[1];
  await saveElsewhere({ subject: 'Chemistry' });
  page.editLesson(lesson.id);
  type('#quiz-timer-input', '45');
  await page.createLesson('draft');
  expect((await storedLessons())[1]).toMatchObject({ subject: 'Chemistry', quiz_timer: 45 });
});

test('two tabs edit a lesson without a line: the second adds to what waits of the first', async () => {
  const lineIsBack = dropRequests('PUT');
  type('#lesson-subject-input', 'Chemistry');
  await page.createLesson('draft');
  // The other tab still has the lesson as it was loaded.
  storage.lessons = [lesson];
  // This editor opens the lesson without the subject that waits to be sent. Its save must add the
  // title to that waiting edit, not replace it.
  page.editLesson(lesson.id);
  type('#lesson-title-input', 'Atoms again');
  await page.createLesson('draft');
  lineIsBack();
  await sendUnsent();
  expect(await storedLessons()).toMatchObject([{ title: 'Atoms again', subject: 'Chemistry' }]);
});

test('a list read while a lesson is being saved does not bring the old one back', async () => {
  // Bound, because it is called below without its object.
  const update = apiClient.updateLesson.bind(apiClient);
  apiClient.updateLesson = async (...saved) => {
    // Reads the list just before the update goes out, so it still brings the old title "Atoms".
    await page.loadAllData(true);
    return update(...saved);
  };
  type('#lesson-title-input', 'Saved');
  // Restored even when the save fails, or the following tests would run with the replaced method.
  await page.createLesson('draft').finally(() => {
    apiClient.updateLesson = update;
  });
  expect(storage.lessons).toMatchObject([{ title: 'Saved' }]);
  expect(find('.lesson-card h3').textContent).toBe('Saved');
});

test('a new lesson is in the grid when it is said to be saved', async () => {
  const create = apiClient.createLesson.bind(apiClient);
  apiClient.createLesson = async saved => {
    // This list is read before the lesson exists on the platform, so it comes without it.
    await page.loadAllData(true);
    return create(saved);
  };
  page.showAddLessonModal();
  type('#lesson-title-input', 'New');
  await page.createLesson('draft').finally(() => {
    apiClient.createLesson = create;
  });
  const { id } = (await storedLessons())[1];
  // Arrays must match in length too, so this also rules out a second "New" under a temporary id.
  expect(storage.lessons).toMatchObject([{ title: 'Atoms' }, { title: 'New', id }]);
});
