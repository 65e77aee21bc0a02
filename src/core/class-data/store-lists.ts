import type { Row } from '../../domain/basics/wire';
import { type Lesson, readLesson } from '../../domain/lessons/lesson';
import { readStudent } from '../../domain/people/student';
import { readResult } from '../../domain/results/result';
import { isEarlierResult } from '../../domain/results/result-row';
import type { Result } from '../../domain/results/result-types';
import { apiClient, type Reply } from '../api/client';
import { serverNow } from '../platform-time';
import { changeCount, storage } from '../store';

type Lists = Pick<typeof storage, 'students' | 'lessons' | 'results'>;

interface Taken {
  reply: Reply;
  /** the list as it was left, to see whether somebody has touched it since */
  list: unknown[];
  length: number;
  changes: number;
  records: WeakMap<Row, object>;
}

const taken = new Map<keyof Lists, Taken>();

interface How<Item> {
  read: (row: Row) => Item;
  select?: (rows: Row[]) => Row[];
  complete?: (list: Item[]) => Item[];
}

/**
 * Takes the rows of a reply into the store. While neither the platform nor the page has anything new, the
 * list stays the very same; otherwise each row that came again unchanged keeps its record.
 */
function storeList<Item extends object>(name: keyof Lists, reply: Reply, how: How<Item>): void {
  const { read, select = rows => rows, complete = list => list } = how;
  const last = taken.get(name);
  const untouched =
    last?.changes === changeCount() && last.list === storage[name] && last.length === storage[name].length;
  if (untouched && last.reply === reply) return;

  const records = untouched ? last.records : new WeakMap<Row, object>();
  const rows: Row[] = Array.isArray(reply?.[name]) ? reply[name] : [];
  const list = complete(
    select(rows).map(row => {
      const record = (records.get(row) as Item) ?? read(row);
      records.set(row, record);
      return record;
    }),
  );
  (storage[name] as object[]) = list;
  taken.set(name, { reply, list, length: list.length, changes: changeCount(), records });
}

export const storeStudents = (reply: Reply): void => storeList('students', reply, { read: readStudent });

let addUnsent = (lessons: Lesson[]): Lesson[] => lessons;

/** The lessons folder adds what has not reached the platform yet to every list that is read. */
export function completeLessons(add: typeof addUnsent): void {
  addUnsent = add;
}

export function storeLessons(reply: Reply): void {
  const before = storage.lessons;
  storeList('lessons', reply, { read: readLesson, complete: addUnsent });
  // Answers are graded against the lesson.
  if (storage.lessons !== before) taken.delete('results');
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

export function storeResults(reply: Reply): void {
  const lessons = new Map(storage.lessons.map(lesson => [String(lesson.id), lesson]));
  function read(row: Row): Result {
    const lesson = lessons.get(String(row.lesson_id || row.lessonId));
    const result = readResult(row, lesson);
    if (result.status === 'in_progress') repairStartTime(result, lesson?.quizTimer);
    return result;
  }
  storeList('results', reply, { read, select: withoutLeftovers });
}
