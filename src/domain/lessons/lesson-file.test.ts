/*
 * Checks how a lesson becomes a file and how a file becomes a lesson again. One draft lesson is
 * built at the top and shared by the export and file-name tests, which spread it into a new object
 * for each variation, so it stays unchanged between them. The other tests give small records to
 * the reader and look at what it keeps, drops or reports.
 */
import { expect, test } from 'vitest';
import type { PageType } from '../question-format/question';
import { parsePage, QUESTION_TYPES } from '../question-format/question-types';
import type { Lesson } from './lesson';
import { readLesson } from './lesson';
import {
  flatLessonFile,
  flatLessonFileName,
  lessonsInFile,
  readFileLesson,
  wrappedLessonFile,
  wrappedLessonFileName,
} from './lesson-file';

const text = 'ID: Sino si "Pepe" <b>?\nANSWER: RIZAL';
/**
 * The number 2 on a lone page shows that a file's own page number is kept; without one the page
 * would get its position, here 1.
 */
const page = { pageNumber: 2, type: 'identification' as const, questionsText: text };
const lesson: Lesson = {
  ...readLesson({ id: 7, title: 'Math 101: Intro', classroom_code: 'AB12CD', quiz_timer: 0 }),
  startDate: '2025-06-01T08:00',
  endDate: '2025-06-30T17:00',
  videos: [{ title: 'Niño', url: 'x' }],
  documents: [{ name: 'Notes', url: 'y', source: 'onedrive' }],
  questionPages: [{ ...page, questions: parsePage('identification', text) }],
  status: 'draft',
};

test('both forms are read back as the same content', () => {
  // `questions` is not compared, because the reader fills an empty flat list from the pages, so it
  // can differ from what went in.
  const { title, videos, documents, questionPages, quizTimer, startDate, endDate, status } = lesson;
  const content = { title, videos, documents, questionPages, quizTimer };
  const [flat] = lessonsInFile(JSON.stringify(flatLessonFile(lesson)))!;
  expect(flat).toMatchObject({ ...content, startDate, endDate, status });

  const wrapped = wrappedLessonFile(lesson, 'ana@school.ph', '2025-03-07T00:00:00.000Z');
  const [inside] = lessonsInFile(JSON.stringify(wrapped))!;
  // The envelope carries no dates, which the reader turns into null, and no status, so this draft
  // would come back as published.
  expect(inside).toMatchObject({ ...content, startDate: null, endDate: null });
  for (const own of ['id', 'code', 'status', 'createdAt']) expect(wrapped.lesson).not.toHaveProperty(own);
  // `contentOf` drops the credits, so they reach the envelope through the other lesson fields that
  // are spread before it.
  expect(wrapped.lesson.lifelineCredits).toBe(5);
});

test('file names', () => {
  expect(wrappedLessonFileName(lesson, '2025-03-07')).toBe('Ovrana_Lesson_math_101__intro_2025-03-07.json');
  // The space gives one underscore and the emoji two, being two UTF-16 units; the fourth separates
  // the title from the date.
  expect(wrappedLessonFileName({ ...lesson, title: 'Ulan 🌧' }, 'x')).toBe('Ovrana_Lesson_ulan____x.json');
  expect(wrappedLessonFileName({ ...lesson, title: '' }, 'x')).toBe('Ovrana_Lesson_lesson_x.json');
  expect(flatLessonFileName(lesson)).toBe('AB12CD-lesson.json');
  expect(flatLessonFileName({ ...lesson, code: '' })).toBe('lesson-lesson.json');
});

test('a backup of ended lessons holds several', () => {
  const entries = ['A', 'B'].map(title => ({ lesson: { title, questions: [] } }));
  // The null entry must be dropped before the records are judged, since a single one that is no
  // lesson rejects the whole file.
  const backup = { version: '2.0', lessons: [...entries, null] };
  expect(lessonsInFile(JSON.stringify(backup))?.map(({ title }) => title)).toEqual(['A', 'B']);
});

test.each([
  ['{"title":"A","questions":[]}', true],
  ['{"title":"A","question_pages":[]}', false],
  ['{"title":"","questions":[]}', false],
  ['{"title":"A","questions":"x"}', false],
  ['[1]', false],
  ['5', false],
])('%s is a lesson: %s', (file, expected) => {
  expect(Boolean(lessonsInFile(file))).toBe(expected);
});

test('what a file garbles or leaves out does no harm', () => {
  const read = readFileLesson({
    title: 'A',
    quizTimer: 'x',
    videos: [null, 'x', { title: 'V', url: 'u' }],
    documents: [{ name: 'D', url: 'd' }],
    materials: [{ name: 'M', url: 'm' }],
    questions: [],
    questionPages: [{ type: 'identification', questionsText: text }],
    status: 'gone',
  });
  expect(read).toMatchObject({ quizTimer: 30, videos: [{ title: 'V' }], status: 'published' });
  expect(read.documents).toMatchObject([{ name: 'D' }]);
  expect(read.questions).toMatchObject([{ question: 'Sino si "Pepe" <b>?', answer: 'RIZAL' }]);
  // The empty `documents` array still wins over `materials`, as the first array is taken whatever
  // its length. Only reading for the dialog prefers `materials` and looks at `videoUrl`.
  const single = { title: 'A', documents: [], materials: [{ name: 'M' }], videoUrl: 'u' };
  expect(readFileLesson(single)).toMatchObject({ videos: [], documents: [] });
  expect(readFileLesson(single, true)).toMatchObject({
    videos: [{ title: 'Imported Video', source: 'youtube', url: 'u', embedUrl: '' }],
    documents: [{ name: 'M' }],
  });
});

test.each([
  [{ options: ['a', 'b'] }, 'Question 2 of page 1 has no right answer'],
  [{ options: ['a', 'b'], correctAnswer: 2 }, 'Question 2 of page 1 has no right answer'],
  [{ options: 'abc', correctAnswer: 0 }, 'Question 2 of page 1 has "options" that is not a list'],
  [{ type: 'identification', answer: ' ' }, 'Question 2 of page 1 has no right answer'],
  [{ type: 'crossword' }, 'Question 2 of page 1 has the unknown type "crossword"'],
])('a damaged question %j is left out and named, and the lesson is a draft', (fields, reason) => {
  const sound = { question: 'Sound?', options: ['a', 'b'], correctAnswer: 0 };
  // The damaged question stands both in the flat list and on page 1, yet is reported once: when
  // the pages have lost something, the flat list is not checked but rebuilt from them.
  const questions = [sound, { question: 'Damaged?', ...fields }];
  const questionPages = [
    { type: 'multiple-choice', questions },
    { type: 'drawing', questions: [sound] },
  ];
  expect(readFileLesson({ title: 'T', questions, questionPages })).toMatchObject({
    leftOut: [reason, 'Page 2 has the unknown type "drawing"'],
    questions: [sound],
    questionPages: [{ questions: [sound] }],
    status: 'draft',
  });
});

test.each([{ correctAnswer: 'B' }, { correctAnswer: 'Mars' }, { answer: 'b' }, { correctAnswer: '1' }])(
  'a right answer written as %j is one',
  key => {
    // Each key points to position 1, and the reader must keep it as it was written.
    const questions = [{ question: 'Red?', options: ['Venus', 'Mars'], ...key }];
    expect(readFileLesson({ title: 'T', questions })).toMatchObject({ questions, leftOut: [] });
  },
);

test.each(Object.entries(QUESTION_TYPES))('what the editor writes for %s is sound', (type, { sample }) => {
  const questions = parsePage(type as PageType, sample);
  expect(readFileLesson({ title: 'T', questionPages: [{ type, questions }] }).leftOut).toEqual([]);
});
