/*
 * Checks the way of a lesson between a platform row and memory: reading it for the teacher,
 * reading it for a student, and writing the body that saves it. The lists at the top are shared by
 * the tests and serve both as input and as the expected result.
 */
import { expect, test } from 'vitest';
import { lessonPayload, readLesson, readLessonForStudent } from './lesson';

const videos = [{ title: 'Cells', url: 'https://youtu.be/abc' }];
const documents = [{ name: 'Notes', url: 'https://drive.google.com/file/d/1/view' }];
const questions = [{ type: 'identification', question: 'Q', answer: 'A' }];
const pages = [{ pageNumber: 1, type: 'identification', questions }];

test('a row is read from either spelling, and lists from JSON text', () => {
  const lesson = readLesson({
    id: 7,
    title: 'Cells',
    subject: 'Science',
    classroom_code: 'SCI10',
    start_date: '2025-06-01T08:00',
    endDate: '2025-06-30T17:00',
    materials: JSON.stringify({ videos, documents }),
    questions: JSON.stringify(questions),
    question_pages: JSON.stringify(pages),
    quiz_timer: 0,
    lifeline_credits: 0,
    ai_assessment_enabled: 1,
    teacher_id: 3,
  });
  expect(lesson).toMatchObject({
    id: 7,
    code: 'SCI10',
    startDate: '2025-06-01T08:00',
    endDate: '2025-06-30T17:00',
    videos,
    documents,
    questions,
    questionPages: pages,
    quizTimer: 0,
    lifelineCredits: 0,
    aiAssessmentEnabled: true,
    status: 'published',
  });
  // The lesson is built from named fields, so a column that `readLesson` doesn't name is not
  // carried along.
  expect(lesson).not.toHaveProperty('teacher_id');
});

test('what a row lacks or garbles gets its default', () => {
  // Three kinds of damage end alike: text that doesn't parse, JSON that is no list, and materials
  // of no usable form.
  const bare = readLesson({ id: 1, questions: '[', question_pages: '{}', materials: 'x' });
  const empty = { videos: [], documents: [], questions: [], questionPages: [] };
  expect(bare).toMatchObject({ ...empty, quizTimer: 30, lifelineCredits: 5, startDate: null, title: '' });
});

// A plain list counts as documents. An object needs both keys, or both lists come out empty: `{
// videos }` gives 0 and 0, while an empty `documents` beside it is enough to keep the video.
test.each([
  [documents, 0, 1],
  [{ videos }, 0, 0],
  [{ videos, documents: [] }, 1, 0],
  [{ videos: 'x', documents }, 0, 1],
])('materials %j', (materials, videoCount, documentCount) => {
  const lesson = readLesson({ materials });
  expect([lesson.videos.length, lesson.documents.length]).toEqual([videoCount, documentCount]);
});

test('a student gets the pages of a flat lesson, no invented time limit, and the code as it seeds the sets', () => {
  // The row names no timer, for which `readLesson` gives 30; the student's reading goes back to
  // the row and makes it 0.
  const lesson = readLessonForStudent({ id: 7, classroom_code: 'sci10', questions, teacher_id: 3 });
  expect(lesson).toMatchObject({ code: 'SCI10', classroom_code: 'sci10', quizTimer: 0, teacherId: 3 });
  expect(lesson.questionPages).toMatchObject([{ type: 'identification', questions: [{ answer: 'A' }] }]);
});

test('a lesson read from its own payload is the same lesson', () => {
  const lesson = readLesson({
    id: 7,
    title: 'Cells',
    classroom_code: 'SCI10',
    questions,
    question_pages: pages,
  });
  // Documents are written as a plain list under `materials`, the form that `readLesson` takes for
  // documents alone.
  const payload = lessonPayload({ ...lesson, documents, quizTimer: 0 }, 3);
  expect(payload).toMatchObject({
    materials: documents,
    question_pages: pages,
    quiz_timer: 0,
    teacher_id: 3,
  });
  expect(readLesson({ ...payload, id: 7 })).toMatchObject({ code: 'SCI10', documents, questionPages: pages });

  const draft = {
    ...lesson,
    questionPages: null,
    status: 'draft' as const,
    updatedAt: '2025-06-01T00:00:00.000Z',
  };
  // An update keeps the lesson's own `updatedAt` where it has one, and null pages are sent as an
  // empty list.
  const update = lessonPayload(draft, 3, 'update');
  expect(update).toMatchObject({ question_pages: [], status: 'draft', updated_at: draft.updatedAt });
  expect(update).not.toHaveProperty('created_at');
});
