/*
 * Stores an attempt under a student and a lesson code, then asks `keptAttempt` for it with lessons
 * that share the code but differ in id or title.
 */
import { expect, test } from 'vitest';
import { type Lesson, readLesson } from '../../domain/lessons/lesson';
import { progressKey } from '../device/storage-keys';
import { page } from '../page';
import { keptAttempt } from './attempt-on-device';

// An attempt is dropped only when both id and title differ.
test.each([
  ['goes on', { id: 1, title: 'Week 1' }, true],
  ['goes on in the same lesson, deleted and made anew', { id: 2, title: 'Week 1' }, true],
  ['is none at the next lesson that got the same code', { id: 2, title: 'Week 2' }, false],
])('an attempt that was kept on the device %s', (_, fields, goesOn) => {
  // `restoreFromSnapshot` hands the kept violations to the page's monitor, so one has to exist.
  Object.assign(page, { antiCheat: { takeReport() {} } });
  const lesson = (row: object): Lesson => readLesson({ classroom_code: 'QUIZ1', ...row });
  const student = { lrn: '1' };
  const kept = {
    student,
    lesson: lesson({ id: 1, title: 'Week 1' }),
    assessmentStarted: true,
    quizStartTime: 5,
  };
  localStorage.setItem(progressKey('1', 'QUIZ1'), JSON.stringify({ currentSession: kept }));
  expect(Boolean(keptAttempt(student, lesson(fields)).assessmentStarted)).toBe(goesOn);
});
