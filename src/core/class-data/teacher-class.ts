import type { Row } from '../../domain/basics/wire';
import type { ListName, Look } from '../../domain/next-reads';
import { forgetLists, type List } from '../api/polled-lists';
import { noteListChange, storage, teacherLife } from '../store';

/** What was read from each row. */
export type Records = WeakMap<object, object>;

/** A list as it was put into the store. */
interface StoredList {
  reply?: List;
  /** to see whether somebody has touched it since */
  list: unknown[];
  length: number;
  changes: number;
  records: Records;
}

/** What this page knows of the signed-in teacher's class, beside the lists in `storage`. */
class TeacherClass {
  /** when the platform last told how the class stands; 0 before all three lists have been read */
  readAt = 0;
  /** whether it could not be asked since */
  isCutOff = false;

  looks = new Map<ListName, Look & { reply: List }>();
  /** whether lists are being read one by one */
  isLooking = false;
  /** when the three lists were last asked for together */
  loadAt = 0;
  /** when the teacher last asked for news */
  askedAt = 0;

  storedLists = new Map<string, StoredList>();
  /** each lesson's results as they were last read by themselves */
  resultsByLesson = new Map<string, { order: number; rows: Row[] }>();
  /** the `order` of the reading that last brought all results */
  allResultsOrder = 0;
  /** lessons whose questions have changed, so that their results are graded anew, or in which somebody has begun */
  lessonsToRead = new Set<string>();

  noteContact(isReached: boolean): void {
    this.isCutOff = !isReached;
    if (isReached) this.readAt = Date.now();
  }
}

export let teacherClass = new TeacherClass();

/** What one teacher has loaded is never shown to the next. */
function dropWithTeacher(): void {
  teacherLife.signal.addEventListener('abort', () => {
    dropWithTeacher();
    teacherClass = new TeacherClass();
    Object.assign(storage, { students: [], lessons: [], results: [] });
    noteListChange();
    forgetLists();
  });
}
dropWithTeacher();
