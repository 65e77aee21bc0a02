/*
 * Drives the lesson dialog as a teacher would, through its fields and buttons, and checks what is
 * stored, what is said and where the focus ends up. Before every test a teacher is signed in and
 * the dialog opens for a new lesson. The tests then type into that dialog, wait with `until` for
 * the lines that the editor writes about itself, save by button or by `createLesson`, and read the
 * stored lesson back. Reopening a stored lesson with `editLesson` closes the circle: what goes
 * through the fields a second time has to come out equal.
 */
import { beforeEach, expect, test } from 'vitest';
import { page } from '../../core/page';
import { storage } from '../../core/store';
import type { PageType } from '../../domain/question-format/question';
import { parsePage, QUESTION_TYPES } from '../../domain/question-format/question-types';
import { find, findAll, type, until } from '../../testing/screen';
import {
  asked,
  lastAlert,
  nextYear,
  onlyLesson,
  press,
  saysNext,
  signInTeacher,
  storedLessons,
} from '../testing';
import { keptDrafts } from './kept-drafts';

/**
 * The order of these keys gives the pages of the first test their numbers, so the third key has to
 * be `matching` for its check of page 3 to hold.
 */
const TYPES = Object.keys(QUESTION_TYPES) as PageType[];

/**
 * The id prefix is looked up because it can't be built from the type's name: `matching` on page 2
 * gives `#matching-questions-input-2`, but `multiple-choice` on page 1 gives
 * `#quiz-questions-input-1`.
 */
const inputOf = (pageType: PageType, number: number) => `#${QUESTION_TYPES[pageType].input}-${number}`;

/**
 * Adds one page at most, so pages have to be written in order: asking for page 3 while only page 1
 * exists would add page 2 and then find no type field to fill. A page that is already there is
 * written over.
 */
function writePage(number: number, pageType: PageType, text: string): void {
  if (!find(`#assessment-type-${number}`)) press('#add-page-button');
  // The type comes before the text, because the chosen type decides which box of the page is in
  // use.
  type(`#assessment-type-${number}`, pageType);
  type(inputOf(pageType, number), text);
}

/**
 * Fills what a lesson needs besides questions. The code is left to the dialog, which brings one of
 * its own. The dates lie in the coming year, so that no test runs into the rule against lessons
 * that ended long ago.
 */
function fillBasics(title = 'Ang Halaman'): void {
  type('#lesson-title-input', title);
  type('#lesson-subject-input', 'Agham');
  type('#lesson-start-date', `${nextYear}-06-01T08:00`);
  type('#lesson-end-date', `${nextYear}-06-30T17:00`);
}

// The sign-in has to be finished before the dialog opens, since saving is refused without a
// current teacher.
beforeEach(async () => {
  await signInTeacher();
  page.showAddLessonModal();
});

// Goes the whole way: write, publish, compare, reopen, change the title, compare again. The second
// half proves that the fields can carry everything that the first half stored.
test('a lesson with materials and a page of each type is stored as written, and editing it changes nothing', async () => {
  fillBasics();
  press('[data-action=addVideoField]');
  type('#video-title-1', 'Niño <b>"1"</b>');
  // The time in the link has to survive in `url`, while `embedUrl` holds just the video's id.
  type('#video-url-1', 'https://youtu.be/M7lc1UVf-VE?t=3');
  press('[data-action=addVideoField]');
  type('#video-title-2', 'Drive');
  type('#video-source-2', 'googledrive');
  type('#video-url-drive-2', 'https://drive.google.com/file/d/ABC/view');
  // This entry has a name but no link. It doesn't hold up publishing, and it is missing from the
  // two videos expected below.
  press('[data-action=addVideoField]');
  type('#video-title-3', 'No link');
  press('[data-action=addDocumentField]');
  type('#document-name-1', 'Notes');
  type('#document-url-1', 'https://drive.google.com/open?id=XYZ&authuser=0');
  // Index 0 writes page 1, which the dialog already has. From index 1 on, `writePage` presses the
  // button for a new page first.
  TYPES.forEach((pageType, index) => void writePage(index + 1, pageType, QUESTION_TYPES[pageType].sample));
  // The line about missing parts is brought up to date some time after typing, so the test waits
  // for it before it publishes.
  await until(() => find('#lesson-missing').textContent?.includes('Ready to publish'));
  press('#publish-lesson-button');
  await saysNext('✅ Lesson published successfully');

  const lesson = await onlyLesson();
  expect(lesson).toMatchObject({
    title: 'Ang Halaman',
    startDate: `${nextYear}-06-01T08:00`,
    status: 'published',
  });
  expect(lesson.videos).toEqual([
    {
      title: 'Niño <b>"1"</b>',
      source: 'youtube',
      url: 'https://youtu.be/M7lc1UVf-VE?t=3',
      embedUrl: 'M7lc1UVf-VE',
    },
    {
      title: 'Drive',
      source: 'googledrive',
      url: 'https://drive.google.com/file/d/ABC/view',
      embedUrl: 'https://drive.google.com/file/d/ABC/preview',
    },
  ]);
  expect(lesson.documents).toMatchObject([
    { name: 'Notes', type: 'pdf', embedUrl: 'https://drive.google.com/file/d/XYZ/preview' },
  ]);
  expect(lesson.questionPages).toEqual(
    TYPES.map((pageType, index) => ({
      pageNumber: index + 1,
      type: pageType,
      questionsText: QUESTION_TYPES[pageType].sample.trim(),
      questions: parsePage(pageType, QUESTION_TYPES[pageType].sample),
    })),
  );
  expect(lesson.questions.find(question => question.page === 3)?.type).toBe('matching');

  page.editLesson(lesson.id);
  // Students know a stored lesson by its code, so the field is locked once the platform has the
  // lesson.
  expect(find('#lesson-code-input').readOnly).toBe(true);
  type('#lesson-title-input', 'Ang mga Halaman');
  press('#publish-lesson-button');
  await saysNext('✅ Lesson updated');
  const edited = await onlyLesson();
  // The time of the last change has to differ, so it is blanked on both sides. Apart from it, the
  // title is the one thing that may have changed.
  expect({ ...edited, updatedAt: undefined }).toEqual({
    ...lesson,
    title: 'Ang mga Halaman',
    updatedAt: undefined,
  });
});

// The texts have Windows line ends, curly quotes, a no-break space after `B)` and two empty lines
// between questions. For index 7 the question has to read `7 < 8?`, the second option `Hindi`
// without the space, and the right answer 0, because `[correct]` stands at A.
test('odd texts of real teachers come back from the editor unharmed', async () => {
  fillBasics('Ñandú & "mga" <script>');
  const many = Array.from(
    { length: 200 },
    (_, i) => `Q: ${i} < ${i + 1}?\r\nA) “Oo” [correct]\r\nB)\u00a0Hindi`,
  );
  writePage(1, 'multiple-choice', many.join('\r\n\r\n\r\n'));
  press('#draft-lesson-button');
  await saysNext('✅ Lesson saved as draft');
  const lesson = await onlyLesson();
  expect(lesson.questions).toHaveLength(200);
  expect(lesson.questions[7]).toMatchObject({
    question: '7 < 8?',
    options: ['“Oo”', 'Hindi'],
    correctAnswer: 0,
  });

  // Saves again without touching a field. The pages have to equal the stored ones, so a second
  // trip through the text boxes may not alter line ends or spaces.
  page.editLesson(lesson.id);
  press('#draft-lesson-button');
  await saysNext('✅ Lesson updated');
  expect((await onlyLesson()).questionPages).toEqual(lesson.questionPages);
});

// Each part of the form remembers the record that filled it. The test touches some parts and
// leaves others alone, to see that an edit in one place costs nothing in another.
test('what the editor can’t show is kept until somebody changes it', async () => {
  const questions = [
    { type: 'identification', question: 'Who?', answer: 'Rizal', hint: 'hero' },
    { type: 'essay', question: 'Why?', points: 5 },
  ];
  const documents = [
    {
      name: 'Plan',
      type: 'word',
      source: 'onedrive',
      url: 'https://1drv.ms/x',
      embedUrl: 'https://e',
      size: 4,
    },
  ];
  const videos = [{ title: 'Clip', source: 'direct', url: 'https://x.ph/a.mp4', embedUrl: 'https://x.ph/e' }];
  // The lesson is sent straight to the server, because the dialog has no fields for a hint or a
  // file size. It also has plain `questions` and no pages, so the editor has to form the pages
  // itself: identification becomes page 1 and essay page 2.
  await fetch('/api/lessons', {
    method: 'POST',
    body: JSON.stringify({
      title: 'Old',
      classroom_code: `OLD${storage.currentTeacher!.id}`,
      teacher_id: storage.currentTeacher!.id,
      start_date: `${nextYear}-06-01`,
      end_date: `${nextYear}-06-30T09:00:00.000Z`,
      quiz_timer: 0,
      questions,
      videos,
      materials: documents,
    }),
  });
  const old = await onlyLesson();
  page.editLesson(old.id);
  // A date without a time is shown as midnight. The end was stored as 09:00 UTC and is shown as
  // 17:00, so the test counts on local time being eight hours ahead of UTC.
  expect(find('#lesson-start-date').value).toBe(`${nextYear}-06-01T00:00`);
  expect(find('#lesson-end-date').value).toBe(`${nextYear}-06-30T17:00`);
  expect(find(inputOf('identification', 1)).value).toBe('ID: Who?\nANSWER: Rizal');
  type('#lesson-subject-input', 'Kasaysayan');
  type('#document-name-1', 'Plano');
  type(inputOf('essay', 2), 'ESSAY: Why not?\nPOINTS: 6');
  press('#draft-lesson-button');
  await saysNext('✅ Lesson updated');

  const edited = await onlyLesson();
  // Both dates come back in the spelling they were stored in, not in that of the fields. The time
  // limit of 0 stays as well, which a new lesson could not have.
  expect(edited).toMatchObject({
    startDate: `${nextYear}-06-01`,
    endDate: `${nextYear}-06-30T09:00:00.000Z`,
    quizTimer: 0,
    videos,
  });
  // Only the name was typed. Size, type, source and the odd `embedUrl` come from the remembered
  // record.
  expect(edited.documents).toEqual([{ ...documents[0], name: 'Plano' }]);
  // Page 1 was left alone and keeps its hint. Page 2 was retyped, so its question is read anew
  // from the text, with 6 points instead of 5.
  expect(edited.questionPages?.map(({ questions }) => questions)).toEqual([
    [questions[0]],
    [{ type: 'essay', question: 'Why not?', points: 6 }],
  ]);
});

// Each row has a name, a step that spoils a lesson which was ready to publish, and words from the
// message that has to follow. In the second row the end equals the start, 08:00 on June 1, so
// equal dates are refused too.
test.each<[string, () => void, string]>([
  ['no title', () => type('#lesson-title-input', '  '), 'Title and Lesson Code are required'],
  [
    'the end before the start',
    () => type('#lesson-end-date', `${nextYear}-06-01T08:00`),
    'End date must be after start date',
  ],
  ['no questions', () => type('#quiz-questions-input-1', ' \n'), '❌ No assessment questions found!'],
  [
    'a page that can’t be read',
    () => writePage(2, 'matching', 'LEFT:'),
    '❌ No valid questions found on Page 2 (matching)!',
  ],
  [
    'an end so long ago that the next load would delete the lesson',
    () => {
      // Both dates move to 2020, so the end still follows the start. Otherwise the check of their
      // order would answer first, and the one meant here would not be reached.
      type('#lesson-start-date', '2020-06-01T08:00');
      type('#lesson-end-date', '2020-06-30T17:00');
    },
    'would be deleted at once',
  ],
  ['nobody signed in', () => Object.assign(storage, { currentTeacher: null }), 'No valid teacher session'],
])('%s: nothing is sent and nothing is lost', async (_, spoil, words) => {
  // The lesson is complete before `spoil` runs, so the refusal can only come from the spoiled
  // part.
  fillBasics();
  writePage(1, 'true-false', QUESTION_TYPES['true-false'].sample);
  spoil();
  await page.createLesson('published');
  expect(lastAlert()).toContain(words);
  expect(storage.lessons).toEqual([]);
  expect(find('#lesson-subject-input').value).toBe('Agham');
});

// Pressing a button takes the focus from the field and so fires its `change`. If the hint above
// the button vanished in that moment, the button would move between the start and the end of the
// press, and the click would miss it.
test('leaving a field moves nothing from under the press that left it', async () => {
  press('[data-action=addVideoField]');
  type('#video-title-1', 'No link yet');
  // The hint has to be there first, or its going could move nothing.
  await until(() => find('.entry-missing').textContent?.trim());
  type('#video-url-1', 'M7lc1UVf-VE');
  const top = () => find('[data-action=addVideoField]').getBoundingClientRect().top;
  const before = top();
  find('#video-url-1').dispatchEvent(new Event('change', { bubbles: true }));
  // Measured right after the event, without waiting. The hint may go only later, which the next
  // line waits for.
  expect(top()).toBe(before);
  await until(() => !find('.entry-missing').textContent?.trim());
});

test.each([
  ['Video', '#video-url-1', 'https://youtu.be/M7lc1UVf-VE', '#video-title-1'],
  ['Document', '#document-url-1', 'https://drive.google.com/open?id=XYZ', '#document-name-1'],
])('a %s link without a name is asked about, not left out', async (kind, link, address, name) => {
  fillBasics();
  writePage(1, 'essay', QUESTION_TYPES.essay.sample);
  press(`[data-action=add${kind}Field]`);
  type(link, address);
  await until(() => find('#lesson-missing').textContent?.includes(`Still missing: ${kind}`));
  // Drafts are held back like published lessons here. The focus is put back on the link in each
  // round, because the first press leaves it on the name and the second check would then pass by
  // itself.
  for (const button of ['#publish-lesson-button', '#draft-lesson-button']) {
    find(link).focus();
    press(button);
    expect(document.activeElement).toBe(find(name));
  }
  expect(await storedLessons()).toEqual([]);
  type(name, 'Araw');
  await until(() => find('#lesson-missing').textContent?.includes('Ready to publish'));
  press('#draft-lesson-button');
  await saysNext('✅');
  const { videos, documents } = await onlyLesson();
  // One of the two lists is empty, depending on the row. Joined, they have to hold exactly the one
  // entry with its link.
  expect([...videos!, ...documents!]).toMatchObject([{ url: address }]);
});

// The zero-width spaces and the space at the end go, the en dash becomes a hyphen and the no-break
// space a plain one.
test('a code holds only what students can see and type', async () => {
  fillBasics();
  type('#lesson-code-input', '\u200bSCI–7\u00a0A\u200b ');
  await page.createLesson('draft');
  expect((await onlyLesson()).code).toBe('SCI-7 A');
});

// The counter gives the number in the id of the newest entry, not how many entries there are. With
// video 1 removed, one entry is left, and scripts still have to reach it by that number.
test('page scripts find the video added last by its number, though another was removed', () => {
  press('[data-action=addVideoField]');
  page.removeVideoField(1);
  press('[data-action=addVideoField]');
  const { videoCounter } = page as unknown as { videoCounter: number };
  expect(find(`#video-${videoCounter}`)).toBe(find('.video-field'));
});

// Videos keep their numbers when another is removed. Removing 1 moves the focus to the button of
// 2, removing 2 to that of 3, and after the last one it goes to the button that adds a video.
// Repeated presses from the keyboard thus stay in place.
test('several entries are removed at one place', () => {
  for (let count = 0; count < 3; count++) press('[data-action=addVideoField]');
  for (const focused of ['#video-2 .btn-danger', '#video-3 .btn-danger', '[data-action=addVideoField]']) {
    press('.video-field .btn-danger');
    expect(document.activeElement).toBe(find(focused));
  }
});

test('a link of another source than the chosen one is said to play nothing', async () => {
  press('[data-action=addVideoField]');
  type('#video-title-1', 'Clip');
  const says = (words: string) => until(() => find('#video-1 .entry-missing').textContent!.includes(words));
  type('#video-url-1', 'https://drive.google.com/file/d/ABC/view');
  await says('leads to no YouTube video');
  type('#video-url-1', 'https://youtu.be/M7lc1UVf-VE');
  // Waits until the hint is gone, so that the next wait for the same words can't be met by the old
  // one.
  await until(() => !find('#video-1 .entry-missing').textContent);
  // This id is cut to 7 of its 11 characters, so a link to the right site is not enough.
  type('#video-url-1', 'https://youtu.be/M7lc1UV');
  await says('leads to no YouTube video');
  type('#video-source-1', 'googledrive');
  type('#video-url-drive-1', 'https://youtu.be/M7lc1UVf-VE');
  await says('leads to no Google Drive video');
  type('#video-url-drive-1', 'https://drive.google.com/file/d/ABC/view');
  await until(() => !find('#video-1 .entry-missing').textContent);
});

// The same code is refused outright, while one that differs only in upper and lower case is left
// to the teacher to decide.
test('a code belongs to one lesson', async () => {
  fillBasics();
  const code = find('#lesson-code-input').value;
  // Six characters, without those that are easily mixed up in handwriting or print, such as 0 and
  // O or 1 and I.
  expect(code).toMatch(/^[^0O1I5S2Z8B]{6}$/);
  await page.createLesson('draft');
  page.showAddLessonModal();
  fillBasics('Another');
  type('#lesson-code-input', code);
  await page.createLesson('draft');
  expect(lastAlert()).toContain(`A lesson with the code "${code}" already exists.`);
  type('#lesson-code-input', code.toLowerCase());
  // Says no to one question only. The last save of this test asks again, gets the usual yes and
  // stores the second lesson.
  asked.mockReturnValueOnce(false);
  await page.createLesson('draft');
  expect(asked.mock.lastCall?.[0]).toContain(`has the code "${code}"`);
  expect(await storedLessons()).toHaveLength(1);
  await page.createLesson('draft');
  expect(await storedLessons()).toHaveLength(2);
});

// The first save is refused, but the text stays in the dialog and among the kept drafts. The
// second one stores it as a new lesson under the old code.
test('an edited lesson that is gone from the list can be saved as a new one', async () => {
  fillBasics();
  await page.createLesson('draft');
  const lesson = await onlyLesson();
  page.editLesson(lesson.id);
  type('#lesson-title-input', 'Kept');
  await fetch(`/api/lessons?id=${lesson.id}`, { method: 'DELETE' });
  // The result is not used. The call brings the list in the page up to date after the deletion,
  // which went past the editor.
  await onlyLesson();
  await page.createLesson('draft');
  expect(lastAlert()).toContain('no longer in your list');
  expect(find('#lesson-title-input').value).toBe('Kept');
  expect(keptDrafts()).toMatchObject([{ title: 'Kept' }]);
  await page.createLesson('draft');
  expect(await storedLessons()).toMatchObject([{ title: 'Kept', classroom_code: lesson.code }]);
});

// Unlike videos, pages are numbered anew. Without page 2 of 3, the old page 3 takes over the
// number 2 in its tab, its fields and their ids, and no id may still end in 3.
test('pages close up when one is removed, with their texts', () => {
  writePage(1, 'multiple-choice', 'first');
  writePage(2, 'essay', 'second');
  writePage(3, 'matching', 'third');
  page.removePage(2);
  expect(find('.page-tab.active').textContent).toContain('Page 2');
  expect(find('#matching-questions-input-2').value).toBe('third');
  expect(find('#assessment-type-2').value).toBe('matching');
  expect(document.querySelectorAll('[id$="-3"]')).toHaveLength(0);
  page.removePage(1);
  expect(find('.assessment-page.active #matching-questions-input-1').value).toBe('third');
  expect(find('.remove-page').hidden).toBe(true);
  // The button is hidden for the last page, but page scripts can still call the function, so it
  // has to refuse by itself.
  page.removePage(1);
  expect(lastAlert()).toBe('You must have at least one assessment page!');
});

test('mistakes are named by line beside the preview', async () => {
  writePage(1, 'multiple-choice', 'Q: <i>2</i> + 2?\nA) 3\nB) 4 [correct]\n\nQ: Why?\nA) x\nC) y');
  await until(() => find('.problem'));
  expect(find('.problem').textContent).toContain('Question 2, line 7');
  press('.problem');
  const area = find('#quiz-questions-input-1');
  // Pressing the hint selects exactly the line in question, without its line break.
  expect(area.value.slice(area.selectionStart!, area.selectionEnd!)).toBe('C) y');

  page.previewQuestionsForPage(1);
  expect(find('#preview-content-1').textContent).toContain('✅ Found 1 valid question!');
  // The tags are found in the text, so they were shown as typed and not turned into italics.
  expect(find('#preview-content-1').textContent).toContain('Q1: <i>2</i> + 2?');
  expect(find('#preview-content-1 li .preview-answer').textContent).toContain('B) 4 ✓ Correct Answer');
  // The page holds multiple-choice text. The essay preview reads the essay box, which is empty.
  page.previewEssay(1);
  expect(lastAlert()).toBe('Please enter essay questions first!');

  fillBasics();
  asked.mockReturnValueOnce(false);
  await page.createLesson('published');
  expect(asked.mock.lastCall?.[0]).toContain('or its answer wrong:\n\n• Page 1, line 7: C) y');
  expect(await storedLessons()).toEqual([]);
  await page.createLesson('published');
  expect(lastAlert()).toContain('✅');
});

test('questions under another type than their page has are named, and left out only if the teacher says so', async () => {
  fillBasics();
  writePage(1, 'essay', QUESTION_TYPES.essay.sample);
  writePage(2, 'multiple-choice', QUESTION_TYPES['multiple-choice'].sample);
  // Changing the type leaves the text in the box of the old one. The identification box is empty,
  // so the page now shows nothing of what was written.
  type('#assessment-type-2', 'identification');
  const isNamed = () =>
    find('#lesson-missing').textContent?.includes('Page 2 has questions under another type');
  await until(isNamed);
  const check = () => find('.assessment-page.active .active .question-check');
  expect(check().textContent).toContain('written under Multiple Choice');

  asked.mockReturnValueOnce(false);
  await page.createLesson('published');
  expect(asked.mock.lastCall?.[0]).toContain('Page 2: what is written under Multiple Choice');
  expect(await storedLessons()).toEqual([]);
  type(inputOf('identification', 2), QUESTION_TYPES.identification.sample);
  await until(() => check().textContent?.includes('3 questions understood'));
  // With both boxes filled, the hint stays, and the collected lesson has three pages: the
  // questions of the old type follow as a page of their own.
  expect([isNamed(), page.collectLessonFormData()!.questionPages.map(({ type }) => type)]).toEqual([
    true,
    ['essay', 'identification', 'multiple-choice'],
  ]);
  // The button makes that a real page 3. With no text left under another type, publishing has
  // nothing to ask.
  check().querySelector('button')!.click();
  expect(find('.page-tab.active').textContent).toContain('Page 3');
  // Earlier questions have to be forgotten, or the refused one above would count in the check
  // after publishing.
  asked.mockClear();
  await page.createLesson('published');
  expect(asked).not.toHaveBeenCalled();
  expect((await onlyLesson()).questionPages).toHaveLength(3);
});

// The first text has an answer line and no options, so it moves to identification and its `Q:`
// becomes `ID:`. The second has options A and B, so the page goes back to multiple choice and the
// text stays as it is.
test('questions that were pasted before their type was chosen come under it, unless they are of their old one', async () => {
  const adds = async (text: string, pageType: PageType) => {
    writePage(1, 'multiple-choice', text);
    type('#assessment-type-1', pageType);
    await until(() => find('.active .active .question-check button'));
    find('.active .active .question-check button').click();
    // The type is read after the press, because the button may have set it back, and the text is
    // then looked up in that type's box.
    const chosen = find('#assessment-type-1').value as PageType;
    return [chosen, find(inputOf(chosen, 1)).value.trim()];
  };
  expect(await adds('Q: Who?\nANSWER: Rizal', 'identification')).toEqual([
    'identification',
    'ID: Who?\nANSWER: Rizal',
  ]);
  // Clears what the first round left, so that the second starts with an empty identification box.
  type(inputOf('identification', 1), '');
  expect(await adds('Q: Hot?\nA) ice\nB) fire', 'identification')).toEqual([
    'multiple-choice',
    'Q: Hot?\nA) ice\nB) fire',
  ]);
});

// The answers `5 cm` and `June 12, 1898` lead to notes that are folded away. The third question
// has no answer, and that problem has to stand outside the fold, where it is seen.
test('spellings that get no point hide no line that was not understood', async () => {
  writePage(1, 'identification', 'ID: How long?\nANSWER: 5 cm\nID: When?\nANSWER: June 12, 1898\nID: Who?');
  await until(() => find('.question-check details'));
  const check = find('.question-check details');
  expect(find('.question-check summary').textContent).toContain('2 answers');
  expect(findAll('.problem').filter(problem => !check.contains(problem))).toHaveLength(1);
});

test('the preview shows which answers will be right', () => {
  const group = (left: string, answers: string) =>
    `MATCH: x\nLEFT:\n${left}\nRIGHT:\nA. Ant\nB. Bee\nANSWERS:\n${answers}\n`;
  // Two groups on one page. The second numbers its item 7 although it is the first there, so the
  // key `7-B` has to be matched by the written number and not by position.
  writePage(1, 'matching', group('1. one', '1-A') + group('7. two', '7-B'));
  page.previewMatching(1);
  const answers = () =>
    findAll('.question-preview:not([hidden]) .preview-answer').map(({ textContent }) => textContent?.trim());
  expect(answers()).toEqual(['✓ Correct: A', '✓ Correct: B']);
  writePage(
    1,
    'fill-blanks',
    'FILL: 60 _____\nANSWER: km/h\nFILL: _____\nANSWER: 1/2\nFILL: _____\nANSWER: x',
  );
  page.previewFillBlanks(1);
  // The two matching answers still come first in the list and are skipped. `km/h` is also accepted
  // as either part, while `1/2` has a slash too but is not split, as half a fraction would be
  // another answer.
  expect(answers().slice(2)).toEqual([
    '✓ Correct Answer: km/h',
    'Accepts: km/h, km, h',
    '✓ Correct Answer: 1/2',
    'Accepts: 1/2',
    '✓ Correct Answer: x',
  ]);
});

// The rows mix upper and lower case in labels and put empty lines before answers. Questions
// without an answer or a blank show no key. In the last row 26-B and 27-A go by the written
// numbers, which gives B, then A.
test.each<[PageType, string, string[]]>([
  ['identification', 'id: Who?\n\nAnswer: Rizal\nID: When?', ['✓ Correct Answer: RIZAL']],
  ['fill-blanks', 'FILL: no blank\nANSWER: x\nFILL: _____\n\nANSWER: y', ['✓ Correct Answer: y']],
  [
    'matching',
    'MATCH: x\nLeft:\nQ26. one\nQ27. two\nRight:\na. Ant\nb. Bee\nAnswers:\n26-B\n27-A',
    ['✓ Correct: B', '✓ Correct: A'],
  ],
])('the preview of %s shows the key that will be graded', (pageType, text, expected) => {
  writePage(1, pageType, text);
  page.previewPage(1);
  const answers = findAll('.question-preview:not([hidden]) .preview-answer');
  expect(answers.map(({ textContent }) => textContent?.trim())).toEqual(expected);
});

// For each type, one text has something that has to stay visible or drop out: a second blank
// without an answer, a list without its `ANSWERS:` line, and an essay without points.
test('the preview shows sentences whole, and leaves out what will not be asked', () => {
  writePage(1, 'fill-blanks', 'FILL: Ice is __________ water that _____ floats.\nANSWER: frozen');
  page.previewFillBlanks(1);
  expect(find('#fill-blanks-preview-content-1 li').textContent).toContain('water that _____ floats.');
  writePage(1, 'enumeration', 'ENUM: Name H2O parts\n- a\nENUM: Name H2O parts\nANSWERS:\n* b\nc');
  page.previewEnumeration(1);
  expect(find('#enumeration-preview-content-1').textContent).toContain('✅ Found 1 enumeration question!');
  // The two boxes are for `b` and `c`, one with a bullet and one without. The `a` belongs to the
  // question that was left out.
  expect(findAll('#enumeration-preview-content-1 .preview-boxes li')).toHaveLength(2);
  writePage(1, 'essay', 'ESSAY: Why?\nESSAY: How?\n\nPOINTS: 20');
  page.previewEssay(1);
  const essays = find('#essay-preview-content-1').textContent;
  expect(essays).toContain('✅ Found 1 essay question!');
  expect(essays).toContain('POINTS: 20');
});
