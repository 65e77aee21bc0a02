import { parseLessonStartDate } from '../../domain/basics/dates';
import { exactCode, type Lesson, readLesson, readLessonForStudent } from '../../domain/lessons/lesson';
import { apiClient, type RestError } from '../api/client';
import { isRefusal } from '../outbox/outbox';
import { confirmedTime, serverNow } from '../platform-time';
import { withTimeout } from '../with-timeout';
import { type Session, sessionLife } from './session';

/** Long enough for the press that follows a reading, and too short for a teacher who mends a key meanwhile. */
const FRESH_MS = 5000;
const READING_MS = 5000;
const LESSON_MS = 15_000;
const MINUTE_MS = 60_000;

/** when each lesson was read, by `performance.now()` */
const readAt = new WeakMap<Lesson, number>();

export function noteLessonRead(lesson: Lesson): void {
  readAt.set(lesson, performance.now());
}

type Study = Partial<Session>;

/** Once an attempt has begun, its questions stay as they are. */
export function mayHaveChanged({ student, lesson, assessmentStarted, showingResults }: Study): boolean {
  if (!student || !lesson || lesson.isDemo || assessmentStarted || showingResults) return false;
  return performance.now() - (readAt.get(lesson) ?? Number.NEGATIVE_INFINITY) > FRESH_MS;
}

/**
 * The lesson was deleted, and its code leads nowhere or to next week's quiz: an attempt would count for nothing. To its
 * student it has ended, so the way on leads over the code.
 */
function endLesson(session: Study, lesson: Lesson): void {
  if (session.lesson !== lesson || !mayHaveChanged(session)) return;
  session.lesson = { ...lesson, endDate: new Date(serverNow() - MINUTE_MS).toISOString() };
  noteLessonRead(session.lesson);
}

/**
 * Whether a lesson opens later than when its student was let in. Only the platform can tell what its dates mean, so one
 * that has not changed closes no lesson.
 */
function isPostponed(lessonNow: Lesson, knownLesson: Lesson): boolean {
  const [start, knownStart] = [lessonNow, knownLesson].map(({ startDate }) =>
    Number(parseLessonStartDate(startDate)),
  );
  return start > knownStart && start > (confirmedTime() || Number.POSITIVE_INFINITY);
}

async function replaceLesson(session: Study): Promise<void> {
  const { lesson } = session;
  if (!lesson || !mayHaveChanged(session)) return;
  try {
    const row = await withTimeout(READING_MS, apiClient.getLessonByCode(exactCode(lesson)));
    const isSame = String(row?.id) === String(lesson.id);
    if (row?.id && !isSame) endLesson(session, lesson);
    if (!isSame || session.lesson !== lesson || !mayHaveChanged(session)) return;
    const { code, teacherId, _resultId } = lesson;
    const renewedLesson: Lesson = { ...readLessonForStudent(row, code), teacherId, _resultId };
    if (renewedLesson.status === 'draft' || isPostponed(renewedLesson, lesson)) {
      // Start turns away from both as from a draft. What the teacher is still writing is not for students.
      session.lesson = { ...lesson, status: 'draft', endDate: renewedLesson.endDate };
      noteLessonRead(session.lesson);
      return;
    }
    noteLessonRead(renewedLesson);
    session.lesson = renewedLesson;
    session.totalQuizPages = renewedLesson.questionPages?.length || 1;
    session.lifelineCredits = renewedLesson.lifelineCredits;
  } catch (error) {
    if ((error as RestError).status === 404) endLesson(session, lesson);
    console.warn('⚠️ The lesson could not be read anew:', (error as Error).message);
  }
}

/**
 * Reads a session's lesson anew. The teacher may have mended a key, given more time or extended the lesson since the
 * student signed in. Without an answer the lesson stays as it is.
 */
export const renewLesson = (session: Study): Promise<void> => sessionLife.during(replaceLesson(session));

/**
 * The lesson of an attempt as the platform has it now; `deleted` once its code leads nowhere or to another one, and
 * undefined where the attempt goes by the lesson as it is known here. Fails without an answer.
 */
export async function lessonOnPlatform(lesson: Lesson): Promise<Lesson | 'deleted' | undefined> {
  try {
    const row = await withTimeout(LESSON_MS, apiClient.getLessonByCode(exactCode(lesson)));
    if (String(row?.id) === String(lesson.id)) return readLesson(row);
    // One that was made anew keeps its title, and dashboards put the results of both together.
    return row?.id && row.title !== lesson.title ? 'deleted' : undefined;
  } catch (error) {
    const { status } = error as RestError;
    if (status === 404) return 'deleted';
    // The sign-in page of a school network answers for the platform.
    if (!isRefusal(error as RestError) || status === 401) throw error;
  }
}
