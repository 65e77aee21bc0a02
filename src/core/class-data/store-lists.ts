import type { Row } from '../../domain/basics/wire';
import { isSameButForTypos } from '../../domain/documents/typos';
import { type Lesson, readLesson } from '../../domain/lessons/lesson';
import { isSameLearner } from '../../domain/people/learner-names';
import { readStudent, rosterIndex } from '../../domain/people/student';
import { lessonIdIn, readResult } from '../../domain/results/result';
import { isEarlierResult, isRunning, lessonIdOf } from '../../domain/results/result-row';
import type { Result } from '../../domain/results/result-types';
import { apiClient } from '../api/client';
import { type List, readingOf } from '../api/polled-lists';
import { serverNow } from '../platform-time';
import { changeCount, storage } from '../store';
import { type Records, teacherClass } from './teacher-class';

type Lists = Pick<typeof storage, 'students' | 'lessons' | 'results'>;

/** The list as it was last put into the store, unless somebody has changed it or a record in it since. */
function untouchedList(name: keyof Lists) {
  const stored = teacherClass.storedLists.get(name);
  const isSame =
    stored?.changes === changeCount() &&
    stored.list === storage[name] &&
    stored.length === storage[name].length;
  return isSame ? stored : undefined;
}

/** Puts a list into the store, with the rows that its records were read from. */
function put(name: keyof Lists, list: object[], records: Records, reply?: List): void {
  (storage[name] as object[]) = list;
  teacherClass.storedLists.set(name, { reply, list, length: list.length, changes: changeCount(), records });
}

/** The records in a reply. Each row that came again unchanged keeps its record. */
function recordsIn<Item extends object>(rows: Row[], records: Records, read: (row: Row) => Item): Item[] {
  return rows.map(row => {
    const record = (records.get(row) as Item) ?? read(row);
    records.set(row, record);
    return record;
  });
}

/**
 * Takes the rows of a reply into the store. While neither the platform nor the page has anything new, the
 * list stays the very same.
 */
function storeList<Item extends object>(
  name: keyof Lists,
  reply: List,
  read: (row: Row) => Item,
  complete: (list: Item[], records: Records) => Item[] = list => list,
): void {
  const storedList = untouchedList(name);
  if (storedList && storedList.reply === reply) return;
  const records: Records = storedList?.records ?? new WeakMap();
  put(name, complete(recordsIn(reply[name], records, read), records), records, reply);
}

/**
 * Tells a learner's name as the class list has it by now for an LRN, with or without an ending. Any other username may
 * have been somebody else's last year, and while the list was wrong, so may the LRN: only the same name, put right, counts.
 */
export function namesInRoster(): (owner: Pick<Result, 'studentLrn' | 'studentName'>) => string {
  const inRoster = rosterIndex(storage.students);
  const names = new Set(storage.students.map(({ name }) => name));
  return ({ studentLrn, studentName }) => {
    const name = !names.has(studentName) && /^\d{12}\b/.test(studentLrn) && inRoster(studentLrn)?.name;
    const isSame = name && (isSameLearner(name, studentName) || isSameButForTypos(name, studentName));
    return isSame ? name : studentName;
  };
}

export function storeStudents(reply: List): void {
  const studentsBefore = storage.students;
  storeList('students', reply, readStudent);
  if (storage.students === studentsBefore) return;
  const nameOf = namesInRoster();
  for (const result of storage.results) result.studentName = nameOf(result);
}

let addUnsent = (lessons: Lesson[]): Lesson[] => lessons;

/** The lessons folder adds what has not reached the platform yet to every list that is read. */
export function onLessonsRead(add: typeof addUnsent): void {
  addUnsent = add;
}

export function storeLessons(reply: List): void {
  const lessonsBefore = storage.lessons;
  const knownRows = new Set(teacherClass.storedLists.get('lessons')?.reply?.lessons);
  storeList('lessons', reply, readLesson, addUnsent);
  if (storage.lessons !== lessonsBefore) teacherClass.storedLists.delete('results');
  for (const row of reply.lessons) if (!knownRows.has(row)) teacherClass.lessonsToRead.add(String(row.id));
}

/** Without a start time, the countdown of an attempt would never end. */
function repairStartTime(result: Result): void {
  if (!isRunning(result) || result.startTime) return;
  const start_time = new Date(serverNow()).toISOString();
  result.startTime = start_time;
  const lesson = storage.lessons.find(({ id }) => String(id) === lessonIdOf(result));
  if (!lesson) return;
  result.quizTimer = lesson.quizTimer;
  setTimeout(() => {
    apiClient
      .updateResult(result.id, { start_time, quiz_timer: lesson.quizTimer })
      .catch(error => console.warn('⚠️ The start of an attempt could not be mended', error.message));
  }, 200);
}

/** Attempts under way that have been completed since. */
export function leftoversIn(results: Result[]): Set<Result> {
  const attemptOf = ({ studentLrn, lessonId }: Result) => `${studentLrn}_${lessonId}`;
  const running = results.filter(result => isRunning(result) && result.studentLrn && result.lessonId);
  const attempts = new Set(running.map(attemptOf));
  const completed = running.length
    ? results.filter(result => !isRunning(result) && attempts.has(attemptOf(result)))
    : [];
  const isOver = (attempt: Result) =>
    completed.some(result => attemptOf(result) === attemptOf(attempt) && !isEarlierResult(result, attempt));
  return new Set(running.filter(isOver));
}

/** What the teacher sees of the results that were read. */
function complete(results: Result[]): Result[] {
  const leftovers = leftoversIn(results);
  const list = leftovers.size ? results.filter(result => !leftovers.has(result)) : results;
  list.forEach(repairStartTime);
  return list;
}

export function resultReader(): (row: Row) => Result {
  const lessons = new Map(storage.lessons.map(lesson => [String(lesson.id), lesson]));
  const nameOf = namesInRoster();
  return row => {
    const result = readResult(row, lessons.get(lessonIdIn(row)));
    result.studentName = nameOf(result);
    return result;
  };
}

/** The list with one lesson's results in place of those that it held. New ones come first. */
function withLesson(all: Result[], lessonId: string, ofLesson: Result[]): Result[] {
  const unplaced = new Map(ofLesson.map(result => [result.id, result]));
  const list = all.flatMap(result => {
    if (lessonIdOf(result) !== lessonId) return [result];
    const replacement = unplaced.get(result.id);
    unplaced.delete(result.id);
    return replacement ? [replacement] : [];
  });
  return [...unplaced.values(), ...list];
}

/** Takes all results of the teacher. Where those of a lesson have been read by themselves later, they stay. */
export function storeAllResults(reply: List): void {
  const { order } = readingOf(reply);
  const readLater = [...teacherClass.resultsByLesson].filter(([, ofLesson]) => ofLesson.order > order);
  const readRow = resultReader();
  storeList('results', reply, readRow, (results, records) =>
    complete(
      readLater.reduce(
        (all, [id, { rows }]) => withLesson(all, id, recordsIn(rows, records, readRow)),
        results,
      ),
    ),
  );
  teacherClass.allResultsOrder = order;
  teacherClass.lessonsToRead.clear();
}

/** Takes the results of one lesson. Those of all others stay as they are. */
export function storeResultsOfLesson(lessonId: string, reply: List): void {
  const { order } = readingOf(reply);
  if (order < teacherClass.allResultsOrder) return;
  // A platform that overlooked the filter would have sent all.
  const rows = reply.results.filter(row => lessonIdIn(row) === lessonId);
  teacherClass.resultsByLesson.set(lessonId, { order, rows });
  teacherClass.lessonsToRead.delete(lessonId);

  const storedList = untouchedList('results');
  const records: Records = storedList?.records ?? new WeakMap();
  const ofLesson = complete(recordsIn(rows, records, resultReader()));
  const list = withLesson(storage.results, lessonId, ofLesson);
  const isSame =
    list.length === storage.results.length && list.every((item, n) => item === storage.results[n]);
  if (storedList && isSame) return;
  put('results', list, records);
}
