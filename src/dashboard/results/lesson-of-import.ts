import { storage } from '../../core/store';
import { lessonEnd, parseLessonStartDate, parseStamp } from '../../domain/basics/dates';
import { groupBy } from '../../domain/basics/group-by';
import { hashStringSeed } from '../../domain/basics/seeded-random';
import { searchText } from '../../domain/basics/text';
import type { Lesson } from '../../domain/lessons/lesson';
import { gradeAttempt } from '../../domain/results/grading';
import { gradedAnswersOf } from '../../domain/results/result-summary';
import type { GradedList, Result } from '../../domain/results/result-types';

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

const question = (
  entries: Result[],
  { title, code }: Lesson,
  hasSameQuestions: boolean,
) => `📘 ${entries[0].lessonTitle}

${entries.length} result(s) in the file are from a lesson that you no longer have. Your lesson "${title}" (${code}) ${
  hasSameQuestions ? 'has the same questions, but begins after they were made' : 'has other questions'
}. Students with a result in it can't take it any more.

OK: add these results to "${title}".
Cancel: keep them apart from it.`;

/** No platform counts its lessons so far. Results under such a number keep nobody from taking a lesson. */
const APART = 1_000_000_000;

/** The number for results of a lesson that the teacher doesn't have. Each platform's lessons count from 1. */
function numberApart({ lessonId, lessonTitle }: Result): Result['lessonId'] {
  const hasNumber = (id: unknown) => String(id) === String(lessonId);
  // The lesson was deleted here, and other results of it are still there under its number.
  const isKept =
    !storage.lessons.some(({ id }) => hasNumber(id)) &&
    storage.results.some(result => hasNumber(result.lessonId) && result.lessonTitle === lessonTitle);
  if (isKept || !(Number(lessonId) < APART)) return lessonId;
  return APART + (Math.abs(hashStringSeed(`${lessonId} ${lessonTitle}`)) % APART);
}

type Placed = Pick<Result, 'lessonId' | 'lessonCode'>;

/** The lesson for these results of one lesson. `placed` are those that have theirs already. */
function lessonFor(entries: Result[], placed: Placed[]): Result['lessonId'] {
  const [{ lessonId, lessonTitle, lessonCode }] = entries;
  // Who never handed in has no date.
  const times = entries.map(({ date, startTime }) => parseStamp(date || startTime)).filter(Boolean);
  const [firstTime, lastTime] = times.length ? [Math.min(...times), Math.max(...times)] : [];
  const areBefore = (time = 0) => lastTime! < time;
  const startOf = ({ startDate }: Lesson) => parseLessonStartDate(startDate)?.getTime();

  const sameNumber = storage.lessons.find(({ id }) => String(id) === String(lessonId));
  if (sameNumber) {
    const { id, title, code, createdAt } = sameNumber;
    const isNamed = !lessonTitle || title === lessonTitle || code === lessonCode;
    // Another platform, or this one before it was set up anew, has given the same number to another lesson.
    if (isNamed && !areBefore(parseStamp(createdAt))) return id;
  }
  // Teachers give the same quiz again, in another week or to the next year's class. A make-up test has the title, the
  // questions and the week of the test, but a code of its own. So has each section's copy of a quiz. Copies that
  // were deleted and brought back have new codes; there, one that holds results under another code is another section's.
  const fitness = ({ id, code }: Lesson) => {
    const ofLesson = placed.filter(result => String(result.lessonId) === String(id));
    if ([code, ...ofLesson.map(result => result.lessonCode)].includes(lessonCode)) return 2;
    return ofLesson.length ? 0 : 1;
  };
  const candidates = storage.lessons
    .filter(lesson => lesson === sameNumber || lesson.title === lessonTitle)
    .filter(lesson => !(firstTime! > Number(lessonEnd(lesson) ?? Infinity)))
    .sort((a, b) => fitness(b) - fitness(a));
  const withSameQuestions = candidates.filter(lesson => hasQuestionsOf(lesson, entries));
  const openThen = candidates.filter(lesson => !areBefore(startOf(lesson)));
  const sure = withSameQuestions.find(lesson => openThen.includes(lesson));
  if (sure) return sure.id;
  const likely = withSameQuestions[0] ?? openThen[0];
  const isChosen = likely && confirm(question(entries, likely, withSameQuestions.length > 0));
  return isChosen ? likely.id : numberApart(entries[0]);
}

/**
 * Each entry of a file with its lesson. One that was deleted and brought back has another id, but the same title and
 * questions. Where the questions differ, or it begins later, the teacher is asked, once for each lesson.
 */
export function withLessons(entries: Result[]): [Result, Result['lessonId']][] {
  const keyOf = ({ lessonId, lessonTitle }: Result) => `${lessonId} ${lessonTitle}`;
  const placed: Placed[] = [...storage.results];
  const lessonIds = new Map<string, Result['lessonId']>();
  for (const [key, ofLesson] of groupBy(entries, keyOf)) {
    const lessonId = lessonFor(ofLesson, placed);
    lessonIds.set(key, lessonId);
    placed.push({ lessonId, lessonCode: ofLesson[0].lessonCode });
  }
  return entries.map(entry => [entry, lessonIds.get(keyOf(entry))!]);
}
