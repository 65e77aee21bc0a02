/*
 * Pins down which answers of the platform end a lesson for its signed-in student. Each case feeds
 * one mocked answer to `renewLesson` and then asks whether the lesson held by the session has
 * expired.
 */
import { expect, test, vi } from 'vitest';
import { type Lesson, readLesson } from '../../domain/lessons/lesson';
import { apiClient } from '../api/client';
import { confirmTime, isLessonExpired } from '../platform-time';
import { renewLesson } from './renew-lesson';

const failure = (status?: number) => Promise.reject(Object.assign(new Error('Not now'), { status }));

// A row without an id proves nothing, so only another id or a 404 ends the lesson.
test.each<[string, () => Promise<object>, boolean]>([
  ['to the next lesson that got it', async () => ({ id: 2, status: 'published' }), true],
  ['nowhere any more', () => failure(404), true],
  ['to an answer without a lesson', async () => ({}), false],
  ['to a server in trouble', () => failure(500), false],
  ['to no connection', () => failure(), false],
])('a lesson whose code leads %s', async (_, answer, hasEnded) => {
  vi.spyOn(apiClient, 'getLessonByCode').mockImplementationOnce(answer);
  const lesson: Lesson = readLesson({ id: 1, title: 'Week 1', classroom_code: 'QUIZ1' });
  const session = { student: { lrn: '1' }, lesson };
  await confirmTime();
  await renewLesson(session);
  // Read from the session, since ending replaces the lesson with a copy whose end date lies a
  // minute back.
  expect(isLessonExpired(session.lesson)).toBe(hasEnded);
});

test('the demo is no lesson of the platform, which so can’t end it', async () => {
  // Clearing drops earlier calls, so the check below counts this renewal's alone.
  const ask = vi
    .spyOn(apiClient, 'getLessonByCode')
    .mockClear()
    .mockImplementation(() => failure(404));
  await renewLesson({ student: { lrn: '1' }, lesson: { ...readLesson({ id: 1 }), isDemo: true } });
  expect(ask).not.toHaveBeenCalled();
});
