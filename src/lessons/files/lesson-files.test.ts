import { beforeEach, expect, test, vi } from 'vitest';
import { page } from '../../core/page';
import { storage } from '../../core/store';
import { flatLessonFile, wrappedLessonFile } from '../../domain/lessons/lesson-file';
import type { PageType } from '../../domain/question-format/question';
import { parsePage, QUESTION_TYPES } from '../../domain/question-format/question-types';
import { chooseFiles } from '../../testing/device';
import { aLesson } from '../../testing/records';
import { find, type } from '../../testing/screen';
import { lastAlert, nextYear, onlyLesson, press, saysNext, signInTeacher } from '../testing';

/**
 * Built from the samples of the question types, so a type added there is covered here too. The
 * questions come from the real parser, which lets the saved pages be compared with these.
 */
const questionPages = (Object.keys(QUESTION_TYPES) as PageType[]).map((pageType, index) => {
  const questionsText = QUESTION_TYPES[pageType].sample;
  return {
    pageNumber: index + 1,
    type: pageType,
    questionsText,
    questions: parsePage(pageType, questionsText),
  };
});

/**
 * The title holds markup and a letter beyond ASCII, both of which have to arrive as plain text.
 * The code and dates are there to show that an import into the dialog doesn't take them over.
 */
const lesson = aLesson({
  title: '<img src=x> Ñ',
  subject: 'Agham',
  code: 'OLD123',
  startDate: '2030-06-01T08:00',
  endDate: '2030-06-30T17:00',
  quizTimer: 20,
  videos: [{ title: 'V', source: 'youtube', url: 'M7lc1UVf-VE', embedUrl: 'M7lc1UVf-VE' }],
  documents: [
    { name: 'D', type: 'word', source: 'onedrive', url: 'https://1drv.ms/x', embedUrl: 'https://e' },
  ],
  questions: questionPages.flatMap(({ questions }) => questions),
  questionPages,
  status: 'published',
});

const { title, videos, documents } = lesson;

const fileOf = (value: unknown) => new File([JSON.stringify(value)], 'lesson.json');

/**
 * Resolves before the file has been read, so a test has to wait for the alert or the choices
 * before it looks at the form.
 */
async function importIntoEditor(value: unknown): Promise<void> {
  chooseFiles('#import-lesson-input', fileOf(value));
}

/**
 * The dialog leaves out a file's dates, so the tests that publish type their own.
 */
function fillDates(): void {
  type('#lesson-start-date', `${nextYear}-06-01T08:00`);
  type('#lesson-end-date', `${nextYear}-06-30T17:00`);
}

// Saving is refused without a teacher, so each test starts signed in.
beforeEach(signInTeacher);

test.each([
  ['flat', flatLessonFile(lesson)],
  ['wrapped', wrappedLessonFile(lesson, 'ana@school.ph', '2030-01-01')],
])('a %s file imported into the dialog becomes a new lesson of the same content', async (_, file) => {
  page.showAddLessonModal();
  await importIntoEditor(file);
  await saysNext('✅ LESSON DATA IMPORTED!');
  expect(find('#lesson-title-input').value).toBe(title);
  // The input is emptied after use. Otherwise choosing the same file again would fire no change
  // event.
  expect(find('#import-lesson-input').value).toBe('');
  fillDates();
  await page.createLesson('published');
  const imported = await onlyLesson();
  expect(imported).toMatchObject({ title, videos, documents, questionPages, quizTimer: 20 });
  expect(imported.code).not.toBe(lesson.code);
  expect(imported.startDate).toBe(`${nextYear}-06-01T08:00`);
});

test('what is corrected after an import is what is saved', async () => {
  page.showAddLessonModal();
  await importIntoEditor(flatLessonFile(lesson));
  await saysNext('✅ LESSON DATA IMPORTED!');
  fillDates();
  type('#video-title-1', 'Corrected');
  page.removeDocumentField(1);
  // The pages behind the removed one move up: the identification page was number 4 and is now
  // number 3, at index 2. The old fifth page is therefore expected at index 3.
  page.removePage(1);
  type('#identification-questions-input-3', 'ID: Sino?\nANSWER: Rizal');
  await page.createLesson('published');
  const imported = await onlyLesson();
  expect(imported.videos).toEqual([{ ...videos[0], title: 'Corrected' }]);
  expect(imported.documents).toEqual([]);
  expect(imported.questionPages).toHaveLength(6);
  // The parser puts identification answers in capitals, so "Rizal" is stored as "RIZAL".
  expect(imported.questionPages?.[2].questions).toMatchObject([{ question: 'Sino?', answer: 'RIZAL' }]);
  expect(imported.questionPages?.[3].questions).toEqual(questionPages[4].questions);
});

test('the right file brings back what the wrong ones before it had replaced', async () => {
  page.showAddLessonModal();
  type('#quiz-questions-input-1', 'Q: Hers?\nA) Yes [correct]\nB) No');
  for (const [number, name] of ['Typed', 'Half typed'].entries()) {
    page.addVideoField();
    type(`#video-title-${number + 1}`, name);
  }
  // The second video gets no address. It has to survive the imports as typed, but is left out of
  // the saved lesson.
  type('#video-url-1', 'M7lc1UVf-VE');
  // Two wrong files in a row: the second import must first bring back the typed entries, or it
  // would remember those of the first file as the teacher's own.
  for (const name of ['Wrong', 'Wrong again']) {
    await importIntoEditor({ ...flatLessonFile(lesson), title: name });
    await saysNext(`Title: ${name}`);
  }
  // This file brings no lists, so what was typed before the wrong files stands in the dialog
  // again.
  await importIntoEditor({ title: 'Right', questions: [] });
  await saysNext('Title: Right');
  expect(find('#quiz-questions-input-1').value).toContain('Hers?');
  expect(find('#video-title-2').value).toBe('Half typed');
  const questions = [{ type: 'identification', question: 'Of the file', answer: 'A' }];
  await importIntoEditor({ title: 'Quiz', questions });
  await saysNext('Title: Quiz');
  // The page from the file is now changed by hand, so the next import must leave it and not bring
  // back the "Hers?" page.
  type('#identification-questions-input-1', 'ID: Typed?\nANSWER: Yes');
  await importIntoEditor({ title: 'Right again', questions: [] });
  await saysNext('Title: Right again');
  await page.createLesson('draft');
  const right = await onlyLesson();
  expect(right).toMatchObject({ videos: [{ title: 'Typed' }], documents: [] });
  expect(right.questions).toMatchObject([{ question: 'Typed?' }]);
});

test('a file that an older editor has saved keeps its ñ', async () => {
  const answer = 'EL NIÑO';
  const file = { title: 'Panahon', questions: [{ type: 'identification', question: 'Ano?', answer }] };
  // Writes each character as one byte. Ñ becomes the single byte 209, which is not valid UTF-8
  // before an O, so the reader has to recognise the older encoding.
  const oneByteEach = Uint8Array.from(JSON.stringify(file), sign => sign.charCodeAt(0));
  page.showAddLessonModal();
  chooseFiles('#import-lesson-input', new File([oneByteEach], 'lesson.json'));
  await saysNext('✅ LESSON DATA IMPORTED!');
  await page.createLesson('draft');
  expect((await onlyLesson()).questionPages?.[0].questions).toMatchObject([{ answer }]);
});

test('an import into an edited lesson keeps the code that its students know', async () => {
  page.showAddLessonModal();
  type('#lesson-title-input', 'First');
  await page.createLesson('draft');
  const first = await onlyLesson();
  page.editLesson(first.id);
  // The file has no code, and the dialog makes a fresh one just for a new lesson. The stored id
  // and code must stay while the title changes.
  await importIntoEditor({ title: 'Second', questions: [] });
  await saysNext('✅ LESSON DATA IMPORTED!');
  expect(lastAlert()).toContain('click "Publish Lesson" to save');
  await page.createLesson('draft');
  expect(await onlyLesson()).toMatchObject({ id: first.id, code: first.code, title: 'Second' });
});

/** Chooses the file when the page asks for one. */
function answerFilePicker(value: unknown): void {
  // Replaces the next click on an input and no later one, so it must be called before the import
  // starts. A plain function is needed, as an arrow function would not get the input as its this.
  vi.spyOn(HTMLInputElement.prototype, 'click').mockImplementationOnce(function (this: HTMLInputElement) {
    // The browser's own files property can't be given an array, so one defined on the element
    // covers it. A string goes in unchanged, which allows broken JSON; other values are
    // serialised.
    Object.defineProperty(this, 'files', {
      value: [typeof value === 'string' ? new File([value], 'x') : fileOf(value)],
    });
    // Fires during the click itself, so the code under test must be listening before it clicks.
    this.dispatchEvent(new Event('change'));
  });
}

test('a backup of ended lessons comes back: all at once, or one into the dialog', async () => {
  const ended = { ...lesson, endDate: '2020-06-30T17:00', startDate: '2020-06-01T08:00' };
  const backup = { lessons: [{ lesson: { ...ended, title: 'A' } }, { lesson: { ...ended, title: 'B' } }] };
  answerFilePicker(backup);
  await page.importLessonJSON();
  expect(lastAlert()).toContain('✅ LESSON IMPORTED AND SAVED SUCCESSFULLY!');
  await onlyLesson();
  // Lessons that ended so long ago are deleted with every load.
  expect(storage.lessons).toMatchObject([
    { title: 'A', endDate: null, questionPages },
    { title: 'B', endDate: null },
  ]);

  page.showAddLessonModal();
  await importIntoEditor(backup);
  // Several lessons bring up buttons and no alert, so the test waits for the first button.
  await vi.waitUntil(() => find('#lesson-choices .btn'));
  // The button shows the old start date, because the dates are dropped later, when a lesson is put
  // into the dialog.
  expect(find('#lesson-choices .btn').textContent).toBe('A · OLD123 · 6/1/2020');
  // The second button belongs to lesson B. Its handler fills the form at once, so the title can be
  // checked without waiting.
  press('#lesson-choices .btn + .btn');
  expect(find('#lesson-title-input').value).toBe('B');

  await importIntoEditor(backup);
  await vi.waitUntil(() => find('#lesson-choices .btn'));
  // Choices left open must not show up when the dialog is opened for the next lesson.
  page.closeModal();
  page.showAddLessonModal();
  expect(find('#lesson-choices .btn')).toBeNull();
});

// The first text is broken JSON. The second is valid JSON but fails while it is read, so it gets
// the same message. The third can be read but has neither questions nor pages.
test.each([
  ['{', 'Failed to parse JSON file.'],
  ['null', 'Failed to parse JSON file.'],
  ['{"title":"A"}', 'Invalid lesson JSON file.'],
])('the file %s changes nothing', async (text, words) => {
  answerFilePicker(text);
  await page.importLessonJSON();
  expect(lastAlert()).toContain(words);
  expect(storage.lessons).toEqual([]);
});
