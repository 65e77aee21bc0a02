/*
 * Follows lesson drafts through closed tabs, killed browsers, full storage, logouts and second
 * tabs. Most tests fill the editor, force a save with `pagehide` or a direct call, and then look
 * at the stored drafts or at the offers in a newly opened dialog. Reopening is simulated within
 * one page: the editor is reset and local storage is carried over. The mocked confirmation shows
 * where the teacher is asked before work is lost.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { userEvent } from 'vitest/browser';
import { loadAllData } from '../../core/class-data/load-data';
import { recoverFromBackup } from '../../core/device/indexed-backup';
import { KEYS, lessonDraftKey } from '../../core/device/storage-keys';
import { page } from '../../core/page';
import { storage } from '../../core/store';
import { DAY_MS } from '../../domain/basics/dates';
import { QUESTION_TYPES } from '../../domain/question-format/question-types';
import { find, type, until } from '../../testing/screen';
import { asked, lastAlert, nextYear, press, signInTeacher, storedLessons } from '../testing';
import { editorDialog } from './editor-form';
import { keepDraft, keptDrafts } from './kept-drafts';

beforeEach(async () => {
  localStorage.clear();
  await signInTeacher();
  page.showAddLessonModal();
});

const offers = () => document.querySelectorAll('#lesson-drafts .notice');

/** A new page of the same browser: nothing is left but what was stored. */
async function reopenLater(ms: number): Promise<void> {
  // Time passes by moving each draft's timestamp back, not by changing the clock. Drafts are
  // offered for 100 days, so 99 days still show one and 100.1 days show none.
  for (const { id, ...draft } of keptDrafts()) {
    keepDraft(id, { ...draft, timestamp: new Date(Date.parse(draft.timestamp!) - ms).toISOString() });
  }
  // Copied before the reset, and put back after the clearing, so that nothing the reset does to
  // stored drafts counts: a closed tab would not have done it either.
  const stored = { ...localStorage };
  const teacher = storage.currentTeacher;
  page.resetLessonEditor();
  localStorage.clear();
  Object.assign(localStorage, stored);
  await signInTeacher();
  // Drafts carry the email of their writer, so the same teacher has to be back before the dialog
  // lists them.
  storage.currentTeacher = teacher;
  await loadAllData(true);
  page.showAddLessonModal();
}

/**
 * Leaves the lesson unfinished in several ways: a video without a link, half an essay question and
 * an empty page 2 between two pages with questions.
 */
function write(): void {
  type('#lesson-title-input', 'Ang Araw');
  type('#lesson-end-date', `${nextYear}-06-30T17:00`);
  press('[data-action=addVideoField]');
  type('#video-title-1', 'No link yet');
  press('[data-action=addDocumentField]');
  type('#document-name-1', 'Notes');
  type('#document-url-1', 'https://drive.google.com/file/d/1/view');
  type('#assessment-type-1', 'essay');
  type('#essay-questions-input-1', 'ESSAY: Half a quest');
  press('#add-page-button');
  press('#add-page-button');
  type('#assessment-type-3', 'matching');
  type('#matching-questions-input-3', QUESTION_TYPES.matching.sample);
}

test('questions stay in the draft when their page gets another type', async () => {
  write();
  // Page 3 now shows another input, but the matching questions typed before must stay in the
  // draft.
  type('#assessment-type-3', 'identification');
  // Stores the draft at once, without the two seconds that follow typing.
  dispatchEvent(new Event('pagehide'));
  await reopenLater(0);
  press('#lesson-drafts .btn');
  expect(find('#matching-questions-input-3').value).toBe(QUESTION_TYPES.matching.sample.trim());
});

test('a tab closed half-way: the draft waits beside a clean dialog and brings every part back', async () => {
  write();
  dispatchEvent(new Event('pagehide'));
  await reopenLater(99 * DAY_MS);
  expect(find('#lesson-title-input').value).toBe('');
  expect(offers()).toHaveLength(1);
  // Gives the new dialog work of its own, which must become a draft when the old one is taken up.
  type('#lesson-title-input', 'Typed meanwhile');

  // Held on to, because the offers are drawn again after the click and this button must then be
  // gone from the page.
  const pressed = find('#lesson-drafts .btn');
  pressed.click();
  expect(find('#lesson-title-input').value).toBe('Ang Araw');
  expect(find('#lesson-end-date').value).toBe(`${nextYear}-06-30T17:00`);
  expect(find('#video-title-1').value).toBe('No link yet');
  expect(find('#video-1 .entry-missing').textContent).toContain('Add a link');
  // The lesson's own list leaves out a video without a link, though the draft and the form keep
  // it.
  expect(page.getVideos()).toEqual([]);
  expect(page.getDocuments()).toMatchObject([{ name: 'Notes' }]);
  expect(find('#essay-questions-input-1').value).toBe('ESSAY: Half a quest');
  expect(find('#matching-questions-input-3').value).toBe(QUESTION_TYPES.matching.sample.trim());
  // The empty page 2 comes back as well.
  expect(document.querySelectorAll('.assessment-page')).toHaveLength(3);
  expect(find('.banner').textContent).toContain('Auto-saved data restored!');
  // What stood in the dialog waits in turn.
  expect(offers()).toHaveLength(1);
  expect(offers()[0].textContent).toContain('Typed meanwhile');
  // A second press must not take that up.
  expect(pressed.isConnected).toBe(false);
});

test('a tab closed while it saves leaves no draft to save a second time', async () => {
  type('#lesson-title-input', 'Ang Buwan');
  type('#quiz-questions-input-1', 'Q: Half');
  dispatchEvent(new Event('pagehide'));
  const [{ id, ...draft }] = keptDrafts();
  await page.createLesson('draft');
  // Puts the draft back after the save, as if the page had closed before it could clear it.
  keepDraft(id, draft);
  await reopenLater(0);
  expect(keptDrafts()).toHaveLength(1);
  // Still stored but not offered: a lesson with the same code and title was created after the
  // draft's timestamp.
  expect(offers()).toHaveLength(0);

  // One second later than the save, the same draft counts as newer work and is offered again.
  keepDraft(id, { ...draft, timestamp: new Date(Date.now() + 1000).toISOString() });
  page.showAddLessonModal();
  expect(offers()).toHaveLength(1);
});

test('a killed browser forgets its last minute, but no draft', async () => {
  write();
  page.saveLessonAutoSave();
  const [{ id }] = keptDrafts();
  // The backup is written in the background, so local storage is emptied and recovered again until
  // the draft turns up.
  await until(async () => {
    localStorage.clear();
    await recoverFromBackup();
    return keptDrafts().some(draft => draft.id === id && draft.title === 'Ang Araw');
  });
  // Has to reach the backup too, or a draft that was given up would return with the next recovery.
  page.clearLessonAutoSave();
  localStorage.clear();
  await recoverFromBackup();
  expect(keptDrafts().filter(draft => draft.id === id)).toEqual([]);
});

test('a full device has room for a new draft in place of an older one', () => {
  write();
  page.saveLessonAutoSave();
  const [draft] = keptDrafts();
  const { setItem } = Storage.prototype;
  const full = vi.spyOn(Storage.prototype, 'setItem').mockImplementation(function (this: Storage, key, text) {
    // Takes a write only when nothing else is stored, so the new draft fits only after the older
    // entries have been removed.
    if (this.length) throw new DOMException('full', 'QuotaExceededError');
    setItem.call(this, key, text);
  });
  keepDraft('newer', { ...draft, title: 'Newer' });
  full.mockRestore();
  expect(keptDrafts().map(({ title }) => title)).toContain('Newer');
});

test('after 100 days, or to another teacher, nothing is offered', async () => {
  write();
  page.saveLessonAutoSave();
  await reopenLater(100.1 * DAY_MS);
  expect(offers()).toHaveLength(0);

  write();
  page.closeModal();
  // The draft is recent this time, so only the other email keeps it from being offered.
  storage.currentTeacher = { ...storage.currentTeacher!, email: 'ben@school.ph' };
  page.showAddLessonModal();
  expect(offers()).toHaveLength(0);
});

test('a logout in another tab leaves the draft to its teacher', async () => {
  const teacher = storage.currentTeacher;
  write();
  // Nobody is signed in when the draft is written. It still gets its teacher's email, which the
  // editor noted when the draft began.
  storage.currentTeacher = null;
  dispatchEvent(new Event('pagehide'));
  storage.currentTeacher = teacher;
  await reopenLater(0);
  expect(offers()).toHaveLength(1);
});

test('a logout in another tab makes a draft of the changes to a stored lesson', async () => {
  write();
  await page.createLesson('draft');
  page.editLesson(storage.lessons[0].id);
  type('#lesson-title-input', 'Changed');
  const teacher = storage.currentTeacher;
  storage.currentTeacher = null;
  // `dispatchEvent` returns false if a listener cancels the event, so true means that the browser
  // would leave without asking.
  expect(dispatchEvent(new Event('beforeunload', { cancelable: true })), 'leaves').toBe(true);
  dispatchEvent(new Event('pagehide'));
  storage.currentTeacher = teacher;
  await reopenLater(0);
  expect(offers()[0].textContent).toContain('Unsaved changes to Changed');

  press('#lesson-drafts .btn');
  expect(find('#publish-lesson-button').textContent).toBe('Publish Lesson');
  await page.createLesson('draft');
  // "Updated" shows that the draft went back into its stored lesson instead of creating a second
  // one.
  expect(lastAlert()).toContain('✅ Lesson updated');
  expect(await storedLessons()).toMatchObject([{ title: 'Changed' }]);
  expect(keptDrafts()).toEqual([]);
});

test('a save, or a press in another tab, leaves the draft of an open editor where it says that it is', async () => {
  write();
  page.saveLessonAutoSave();
  const [here] = keptDrafts();
  keepDraft('other-tab', { ...here, title: 'In another tab' });
  const key = lessonDraftKey(here.id);
  localStorage.removeItem(key);
  // Browsers send this event only to other tabs, so it is dispatched by hand. The null value tells
  // the editor that its draft was removed, and it stores it again although the text is the same.
  dispatchEvent(new StorageEvent('storage', { key, newValue: null }));
  expect(find('#lesson-draft-state').textContent).toContain('Draft kept');
  expect(keptDrafts()).toHaveLength(2);

  await page.createLesson('draft');
  // The save drops the draft of this editor by its id, not the one of the other tab.
  expect(keptDrafts()).toMatchObject([{ title: 'In another tab' }]);
});

test('a draft under the key alone is offered', () => {
  const old = { ...page.collectLessonFormData()!, teacher: storage.currentTeacher!.email };
  // Stored under the plain key, without a draft id. Opening the dialog must offer it and empty
  // that key.
  localStorage.setItem(KEYS.lessonDraft, JSON.stringify({ ...old, title: 'Friday' }));
  page.showAddLessonModal();
  expect(offers()).toHaveLength(1);
  expect(localStorage.getItem(KEYS.lessonDraft)).toBeNull();
});

test('two seconds after the last key the draft is stored; a subject alone is none', () => {
  // Switched on before the dialog opens, so that the timers it starts are fake ones too.
  vi.useFakeTimers();
  page.showAddLessonModal();
  type('#lesson-subject-input', 'Agham');
  // Long enough for both the two-second delay and the ten-second interval, so it is the missing
  // content that prevents a draft.
  vi.advanceTimersByTime(11_000);
  expect(keptDrafts()).toEqual([]);
  type('#lesson-title-input', 'A');
  // Brings the clock to 13.1 seconds. The interval is next due at 20, so the draft comes from the
  // typing.
  vi.advanceTimersByTime(2100);
  expect(keptDrafts()).toMatchObject([{ title: 'A' }]);
  vi.useRealTimers();
});

test('opening a stored lesson leaves the draft of the new one alone, and its own changes are not dropped silently', async () => {
  write();
  await page.createLesson('draft');
  expect(keptDrafts()).toEqual([]);
  page.showAddLessonModal();
  type('#lesson-title-input', 'Next');
  // Closes without a question, since a new lesson stays behind as a draft.
  page.leaveLessonEditor();

  const [lesson] = storage.lessons;
  page.editLesson(lesson.id);
  expect(editorDialog().classList).toContain('active');
  asked.mockClear();
  // The matching questions were typed on page 3 but are on page 2 now, as the empty page was not
  // stored. Looking at the preview adds controls to the form, which must not count as a change.
  page.previewMatching(2);
  expect(document.querySelector('#matching-preview-2 :disabled')).not.toBeNull();
  page.leaveLessonEditor();
  expect(asked).not.toHaveBeenCalled();

  page.editLesson(lesson.id);
  // Refuses the first question, so the editor stays open; the second attempt to leave is
  // confirmed.
  asked.mockReturnValueOnce(false);
  type('#lesson-title-input', 'Changed');
  page.leaveLessonEditor();
  expect(asked).toHaveBeenCalledOnce();
  expect(editorDialog().classList).toContain('active');
  page.leaveLessonEditor();
  expect(editorDialog().classList).not.toContain('active');

  page.showAddLessonModal();
  expect(offers()[0].textContent).toContain('Next');
});

test('Back on a phone closes the editor, which asks first as its buttons do', async () => {
  write();
  await page.createLesson('draft');
  // Makes the editor take this browser for a phone, where a request to close is the Back button.
  const browser = vi.spyOn(navigator, 'userAgent', 'get').mockReturnValue('Android 12');
  page.editLesson(storage.lessons[0].id);
  type('#lesson-title-input', 'Changed');
  asked.mockClear().mockReturnValueOnce(false);
  // A desktop browser takes Escape for the same request.
  await userEvent.keyboard('{Escape}');
  // Asked once and still open, as the first answer was no.
  expect([asked.mock.calls.length, editorDialog().classList.contains('active')]).toEqual([1, true]);
  await userEvent.keyboard('{Escape}');
  expect(editorDialog().classList.contains('active')).toBe(false);
  browser.mockRestore();
});

test('asks before closing a new lesson that a full device could not keep', async () => {
  asked.mockClear().mockReturnValueOnce(false);
  // Each write fails, so the draft can't be kept and closing would lose the lesson.
  const full = vi.spyOn(Storage.prototype, 'setItem').mockImplementation(() => {
    throw new DOMException('full', 'QuotaExceededError');
  });
  await until(() => editorDialog().classList.contains('active'));
  write();
  page.saveLessonAutoSave();
  page.leaveLessonEditor();
  full.mockRestore();
  expect(editorDialog().classList.contains('active')).toBe(true);

  // There is room again. Once the draft is stored, the editor closes without a second question.
  page.saveLessonAutoSave();
  page.leaveLessonEditor();
  expect(editorDialog().classList.contains('active')).toBe(false);
  expect(asked).toHaveBeenCalledOnce();
});
