import { storage } from '../../core/store';
import { lessonEnd, parseLessonStartDate, parseStamp } from '../../domain/basics/dates';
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
  asksSame: boolean,
) => `📘 ${entries[0].lessonTitle}

${entries.length} result(s) in the file are from a lesson that you no longer have. Your lesson "${title}" (${code}) ${
  asksSame ? 'has the same questions, but begins after they were made' : 'has other questions'
}. Students with a result in it can't take it any more.

OK: add these results to "${title}".
Cancel: keep them apart from it.`;

/** No platform counts its lessons so far. Results under such a number keep nobody from taking a lesson. */
const APART = 1_000_000_000;

/** The number for results of a lesson that the teacher doesn't have: another lesson may have theirs by now. */
function numberApart({ lessonId, lessonTitle }: Result): Result['lessonId'] {
  const number = Number(lessonId);
  // Others of them have outlived their lesson here.
  const isKept = storage.results.some(
    known => Number(known.lessonId) === number && known.lessonTitle === lessonTitle,
  );
  return isKept || !(number < APART) ? lessonId : APART + number;
}

/** The lesson for these results of one lesson. */
function decide(entries: Result[]): Result['lessonId'] {
  const [{ lessonId, lessonTitle, lessonCode }] = entries;
  const times = entries.map(({ date }) => parseStamp(date));
  const areBefore = (time = 0) => times.every(made => made < time);
  const startOf = ({ startDate }: Lesson) => parseLessonStartDate(startDate)?.getTime();

  const sameNumber = storage.lessons.find(({ id }) => String(id) === String(lessonId));
  if (sameNumber) {
    const { id, title, code, createdAt } = sameNumber;
    const isNamed = !lessonTitle || title === lessonTitle || code === lessonCode;
    // Another platform, or this one before it was set up anew, has given the same number to another lesson.
    if (isNamed && !areBefore(createdAt ? parseStamp(createdAt) : startOf(sameNumber))) return id;
  }
  // Teachers give the same quiz again, in another week or to the next year's class. A make-up test has the title, the
  // questions and the week of the test, but a code of its own.
  const alike = storage.lessons
    .filter(lesson => lesson === sameNumber || lesson.title === lessonTitle)
    .filter(lesson => !times.every(made => made > (lessonEnd(lesson)?.getTime() ?? Infinity)))
    .sort((a, b) => Number(b.code === lessonCode) - Number(a.code === lessonCode));
  const asking = alike.filter(lesson => hasQuestionsOf(lesson, entries));
  const open = alike.filter(lesson => !areBefore(startOf(lesson)));
  const same = asking.find(lesson => open.includes(lesson));
  if (same) return same.id;
  const other = asking[0] ?? open[0];
  return other && confirm(question(entries, other, asking.length > 0)) ? other.id : numberApart(entries[0]);
}

/**
 * Finds the lesson for each entry of a file. One that was deleted and brought back has another id, but the same title
 * and questions. Where the questions differ, or it begins later, the teacher is asked, once for each lesson.
 */
export function lessonOfImport(entries: Result[]): (entry: Result) => Result['lessonId'] {
  const decided = new Map<string, Result['lessonId']>();
  const keyOf = ({ lessonId, lessonTitle }: Result) => `${lessonId} ${lessonTitle}`;
  return entry => {
    const key = keyOf(entry);
    if (!decided.has(key)) decided.set(key, decide(entries.filter(other => keyOf(other) === key)));
    return decided.get(key)!;
  };
}
