import type { Lesson } from '../domain/lessons/lesson';
import type { Student } from '../domain/people/student';
import type { Teacher } from '../domain/people/teacher';
import type { Result } from '../domain/results/result-types';

/** What the signed-in teacher works with. Other folders change its lists; `changed()` tells the next load. */
export const storage = {
  students: [] as Student[],
  lessons: [] as Lesson[],
  results: [] as Result[],
  teachers: [] as Teacher[],
  teacher: { username: '', password: '', name: 'Teacher' },
  currentTeacher: null as Teacher | null,
  pendingVerification: null,
  isLoaded: false,
  isLoading: false,
};

let changes = 0;

/** To be called after changing a list in memory: the next load then takes the platform's rows anew. */
export function changed(): void {
  changes += 1;
}

export const changeCount = (): number => changes;
