import type { Lesson } from '../domain/lessons/lesson';
import type { Student } from '../domain/people/student';
import type { Teacher } from '../domain/people/teacher';
import type { Result } from '../domain/results/result-types';
import { Lifetime } from './lifetime';

/** Ends when the signed-in teacher signs out, or another one signs in. */
export const teacherLife = new Lifetime();

let currentTeacher: Teacher | null = null;

/** What the signed-in teacher works with. Other folders change its lists; `noteListChange()` tells the next load. */
export const storage = {
  students: [] as Student[],
  lessons: [] as Lesson[],
  results: [] as Result[],
  teachers: [] as Teacher[],
  teacher: { username: '', password: '', name: 'Teacher' },
  get currentTeacher(): Teacher | null {
    return currentTeacher;
  },
  set currentTeacher(teacher) {
    // Her number may be made up until the platform tells it; her e-mail stays.
    const isOther = teacher?.email !== currentTeacher?.email;
    currentTeacher = teacher;
    if (isOther) teacherLife.end();
  },
  pendingVerification: null,
  isLoaded: false,
  isLoading: false,
};

let changes = 0;

/** To be called after changing a list in memory: the next load then takes the platform's rows anew. */
export function noteListChange(): void {
  changes += 1;
}

export const changeCount = (): number => changes;

type Lists = Pick<typeof storage, 'students' | 'lessons' | 'results'>;

let showRemoval = (_list: keyof Lists): void => {};

/** The dashboard draws a list anew whenever records have left it. */
export function onRecordsRemoved(listener: typeof showRemoval): void {
  showRemoval = listener;
}

/** Takes records off a list in memory. A lesson takes its results along, as it does on the platform. */
export function removeRecords<Name extends keyof Lists>(
  name: Name,
  isRemoved: (record: Lists[Name][number]) => boolean,
): void {
  const lists: Lists = storage;
  const list = lists[name] as Lists[Name][number][];
  const removed = list.filter(isRemoved);
  if (!removed.length) return;
  const gone = new Set(removed);
  lists[name] = list.filter(record => !gone.has(record)) as Lists[Name];
  noteListChange();
  if (name === 'lessons') {
    const ids = new Set((removed as Lesson[]).map(({ id }) => String(id)));
    removeRecords('results', ({ lessonId }) => ids.has(String(lessonId)));
  }
  showRemoval(name);
}
