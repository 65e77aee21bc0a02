import { apiClient } from '../../core/api/client';
import { unlessGone } from '../../core/api/unless-gone';
import { storage } from '../../core/store';
import { lessonEnd, parseLessonStartDate, parseStamp } from '../../domain/basics/dates';
import { searchText } from '../../domain/basics/text';
import type { Lesson } from '../../domain/lessons/lesson';
import { gradeAttempt } from '../../domain/results/grading';
import { gradedAnswersOf } from '../../domain/results/result-summary';
import type { GradedList, Result } from '../../domain/results/result-types';

/** Why results can't be imported: another lesson has their number, or their lesson is another teacher's. */
export type Refused = 'unwanted' | 'foreign';

type Decision =
  { lessonId: Result['lessonId']; refused?: undefined } | { lessonId?: undefined; refused: Refused };

/** Every set asks the same questions in another order. */
const questionsIn = (answers: GradedList): string =>
  answers
    .map(answer => searchText(answer?.question).replace(/\s+/g, ' ').trim())
    .sort()
    .join('\n');

function hasQuestionsOf(lesson: Lesson, entries: Result[]): boolean {
  const questions = questionsIn(gradeAttempt(lesson, {}).answers);
  return entries.some(entry => questionsIn(gradedAnswersOf(entry)) === questions);
}

/** Teachers give the same quiz again, in another week or to the next year's class. */
function wasOpenFor(entries: Result[], lesson: Lesson): boolean {
  const [start, end] = [parseLessonStartDate(lesson.startDate), lessonEnd(lesson)].map(date =>
    date?.getTime(),
  );
  return entries.some(({ date }) => {
    const time = parseStamp(date);
    return !(time < start! || time > end!);
  });
}

const question = (from: Result, count: number, { title, code }: Lesson) => `📘 ${from.lessonTitle}

${count} result(s) in the file are from a lesson that you no longer have. Your lesson "${title}" (${code}) has other questions. Students with a result in it can't take it any more.

OK: add these results to "${title}".
Cancel: keep them apart from it.`;

/**
 * The platform takes no new attempt beside a result, whoever has imported that: its students could not take the lesson
 * again.
 */
export async function isOfOtherTeacher({ lessonId, lessonCode }: Result): Promise<boolean> {
  if (!lessonCode || lessonCode === 'N/A') return false;
  const lesson = await apiClient.getLessonByCode(lessonCode).catch(unlessGone);
  return String(lesson.id) === String(lessonId) && Number(lesson.teacher_id) !== storage.currentTeacher?.id;
}

/** The lesson for these results of one lesson. */
async function decide(entries: Result[]): Promise<Decision> {
  const [{ lessonId, lessonTitle, lessonCode }] = entries;
  const { lessons } = storage;
  const sameId = lessons.find(({ id }) => String(id) === String(lessonId));
  // Another platform has given the same number to another lesson.
  const isSame = !lessonTitle || sameId?.title === lessonTitle || sameId?.code === lessonCode;
  if (sameId && isSame) return { lessonId };

  const hasCode = ({ code }: Lesson) => Number(code === lessonCode);
  // A make-up test has the title, the questions and the week of the test, but a code of its own.
  const alike = lessons
    .filter(lesson => lesson === sameId || (lesson.title === lessonTitle && wasOpenFor(entries, lesson)))
    .sort((a, b) => hasCode(b) - hasCode(a));
  const same = alike.find(lesson => hasQuestionsOf(lesson, entries));
  if (same) return { lessonId: same.id };
  const [other] = alike;
  if (other && confirm(question(entries[0], entries.length, other))) return { lessonId: other.id };
  if (sameId) return { refused: 'unwanted' };
  return (await isOfOtherTeacher(entries[0])) ? { refused: 'foreign' } : { lessonId };
}

/**
 * Finds the lesson for each entry of a file. One that was deleted and brought back has another id, but the same title
 * and questions. Where the questions differ the teacher is asked, once for each lesson.
 */
export function lessonOfImport(entries: Result[]): (entry: Result) => Promise<Decision> {
  const decided = new Map<string, Promise<Decision>>();
  const keyOf = ({ lessonId, lessonTitle }: Result) => `${lessonId} ${lessonTitle}`;
  return entry => {
    const key = keyOf(entry);
    if (!decided.has(key)) decided.set(key, decide(entries.filter(other => keyOf(other) === key)));
    return decided.get(key)!;
  };
}
