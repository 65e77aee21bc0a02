import type { Row } from '../../domain/basics/wire';
import { type Lesson, readLesson } from '../../domain/lessons/lesson';
import { readStudent } from '../../domain/people/student';
import { readResult } from '../../domain/results/result';
import { isEarlierResult, lessonIdOf } from '../../domain/results/result-row';
import type { Result } from '../../domain/results/result-types';
import { apiClient, type Reply } from '../api/client';
import { readingOf } from '../api/polled-lists';
import { serverNow } from '../platform-time';
import { changeCount, storage } from '../store';
import { teacherClass } from './teacher-class';

type Lists = Pick<typeof storage, 'students' | 'lessons' | 'results'>;

/** What was taken last, unless somebody has changed the list or a record in it since. */
function untouched(name: keyof Lists) {
  const last = teacherClass.taken.get(name);
  const isSame =
    last?.changes === changeCount() && last.list === storage[name] && last.length === storage[name].length;
  return isSame ? last : undefined;
}

/** Puts a list into the store, with the rows that its records were read from. */
function put(name: keyof Lists, list: object[], records: WeakMap<Row, object>, reply?: Reply): void {
  (storage[name] as object[]) = list;
  teacherClass.taken.set(name, { reply, list, length: list.length, changes: changeCount(), records });
}

/** Each row that came again unchanged keeps its record. */
const recordsOf = <Item extends object>(
  rows: Row[],
  records: WeakMap<Row, object>,
  read: (row: Row) => Item,
): Item[] =>
  rows.map(row => {
    const record = (records.get(row) as Item) ?? read(row);
    records.set(row, record);
    return record;
  });

interface How<Item> {
  read: (row: Row) => Item;
  select?: (rows: Row[]) => Row[];
  complete?: (list: Item[]) => Item[];
}

/**
 * Takes the rows of a reply into the store. While neither the platform nor the page has anything new, the
 * list stays the very same.
 */
function storeList<Item extends object>(name: keyof Lists, reply: Reply, how: How<Item>): void {
  const { read, select = rows => rows, complete = list => list } = how;
  const last = untouched(name);
  if (last && last.reply === reply) return;

  const records = last?.records ?? new WeakMap<Row, object>();
  const rows: Row[] = Array.isArray(reply?.[name]) ? reply[name] : [];
  put(name, complete(recordsOf(select(rows), records, read)), records, reply);
}

export const storeStudents = (reply: Reply): void => storeList('students', reply, { read: readStudent });

let addUnsent = (lessons: Lesson[]): Lesson[] => lessons;

/** The lessons folder adds what has not reached the platform yet to every list that is read. */
export function completeLessons(add: typeof addUnsent): void {
  addUnsent = add;
}

export function storeLessons(reply: Reply): void {
  const before = storage.lessons;
  const known = new Set<Row>(teacherClass.taken.get('lessons')?.reply?.lessons);
  storeList('lessons', reply, { read: readLesson, complete: addUnsent });
  if (storage.lessons !== before) teacherClass.taken.delete('results');
  const rows: Row[] = reply?.lessons ?? [];
  for (const row of rows) if (!known.has(row)) teacherClass.toRegrade.add(String(row.id));
}

/** An attempt without a start would have a clock that never runs out. */
function repairStartTime(result: Result, quizTimer?: number): void {
  if (result.startTime && result.startTime !== 'null') return;
  const start_time = new Date(serverNow()).toISOString();
  result.startTime = start_time;
  if (quizTimer === undefined) return;
  result.quizTimer = quizTimer;
  setTimeout(() => {
    apiClient
      .updateResult(result.id, { start_time, quiz_timer: quizTimer })
      .catch(error => console.warn('⚠️ The start of an attempt could not be mended', error.message));
  }, 200);
}

function attemptOf(row: Row): string | undefined {
  const lrn = row.student_lrn || row.studentLrn;
  const lessonId = row.lesson_id || row.lessonId;
  return lrn && lessonId ? `${lrn}_${lessonId}` : undefined;
}

/** Attempts under way that have been completed since. `attemptOf` names the student and the lesson. */
export function leftoversIn<Item extends Row>(
  rows: Item[],
  attemptOf: (row: Item) => string | undefined,
): Set<Item> {
  const open = rows.filter(row => row.status === 'in_progress' && attemptOf(row));
  const attempts = new Set(open.map(attemptOf));
  const results = open.length
    ? rows.filter(row => row.status === 'completed' && attempts.has(attemptOf(row)))
    : [];
  const isOver = (row: Item) =>
    results.some(result => attemptOf(result) === attemptOf(row) && !isEarlierResult(result, row));
  return new Set(open.filter(isOver));
}

function withoutLeftovers(rows: Row[]): Row[] {
  const leftovers = leftoversIn(rows, attemptOf);
  return leftovers.size ? rows.filter(row => !leftovers.has(row)) : rows;
}

function resultReader(): (row: Row) => Result {
  const lessons = new Map(storage.lessons.map(lesson => [String(lesson.id), lesson]));
  return row => {
    const lesson = lessons.get(lessonIdOf(row));
    const result = readResult(row, lesson);
    if (result.status === 'in_progress') repairStartTime(result, lesson?.quizTimer);
    return result;
  };
}

/** The list with one lesson's rows or records in place of those that it held. New ones come first. */
function withLesson<Item extends Row>(all: Item[], lessonId: string, ofLesson: Item[]): Item[] {
  const left = new Map(ofLesson.map(item => [item.id, item]));
  const list = all.flatMap(item => {
    if (lessonIdOf(item) !== lessonId) return [item];
    const next = left.get(item.id);
    left.delete(item.id);
    return next ? [next] : [];
  });
  return [...left.values(), ...list];
}

/** Takes all results of the teacher. Where those of a lesson have been read by themselves later, they stay. */
export function storeAllResults(reply: Reply): void {
  const { order } = readingOf(reply);
  const later = [...teacherClass.ofLessons].filter(([, ofLesson]) => ofLesson.order > order);
  const select = (rows: Row[]) =>
    withoutLeftovers(later.reduce((all, [id, ofLesson]) => withLesson(all, id, ofLesson.rows), rows));
  storeList('results', reply, { read: resultReader(), select });
  teacherClass.wholeOrder = order;
  teacherClass.toRegrade.clear();
}

/** Takes the results of one lesson. Those of all others stay as they are. */
export function storeResultsOfLesson(lessonId: string, reply: Reply): void {
  const { order } = readingOf(reply);
  if (order < teacherClass.wholeOrder) return;
  // A platform that overlooked the filter would have sent all.
  const rows = (reply.results as Row[]).filter(row => lessonIdOf(row) === lessonId);
  teacherClass.ofLessons.set(lessonId, { order, rows });

  teacherClass.toRegrade.delete(lessonId);

  const last = untouched('results');
  const records = last?.records ?? new WeakMap<Row, object>();
  const ofLesson = recordsOf(withoutLeftovers(rows), records, resultReader());
  const list = withLesson(storage.results, lessonId, ofLesson);
  const isSame =
    list.length === storage.results.length && list.every((item, n) => item === storage.results[n]);
  if (last && isSame) return;
  put('results', list, records);
}
