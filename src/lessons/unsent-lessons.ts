import { apiClient, type RestError } from '../core/api/client';
import { completeLessons } from '../core/class-data/store-lists';
import { forgetUnsent, keepUnsent, registerSender, type Unsent, unsentOf } from '../core/outbox/outbox';
import { storage } from '../core/store';
import { type Lesson, lessonPayload } from '../domain/lessons/lesson';
import type { Row } from '../domain/wire';

const KIND = 'lesson';

/** A lesson as its teacher saved it, on its way to the platform. */
interface UnsentLesson {
  lesson: Lesson;
  /** the platform has no lesson under this code yet */
  isNew: boolean;
  /** the e-mail of the teacher */
  teacher?: string;
}

const teacher = () => storage.currentTeacher?.email;
const idOf = (code: string) => `${teacher()}_${code}`;

/** What waits, by the lesson's code. */
export function waitingLessons(): Map<string, Unsent<UnsentLesson>> {
  const mine = unsentOf<UnsentLesson>(KIND).filter(({ record }) => record.teacher === teacher());
  return new Map(mine.map(kept => [kept.record.lesson.code, kept]));
}

export function keepLesson(lesson: Lesson, isNew: boolean, error: unknown): boolean {
  return keepUnsent<UnsentLesson>(
    KIND,
    idOf(lesson.code),
    { lesson, isNew, teacher: teacher() },
    error as RestError,
  );
}

export function forgetLesson(code: string): void {
  if (waitingLessons().has(code)) forgetUnsent(KIND, idOf(code));
}

/** The platform never had this lesson: it was refused, or the line was down. */
export function isOnlyHere(lesson: Lesson): boolean {
  const kept = waitingLessons().get(lesson.code)?.record;
  return Boolean(kept?.isNew && kept.lesson.id === lesson.id);
}

/**
 * Whether the platform's lesson is the one that waits. A new lesson is there already when only the reply to
 * its creation was lost; another lesson may just have the same code.
 */
const isSame = ({ lesson, isNew }: UnsentLesson, known: Pick<Lesson, 'code' | 'title'>) =>
  known.code === lesson.code && (!isNew || known.title === lesson.title);

/** The platform's lessons, with what has not reached it yet. */
function withUnsent(lessons: Lesson[]): Lesson[] {
  const list = [...lessons];
  for (const { record } of waitingLessons().values()) {
    const place = list.findIndex(known => isSame(record, known));
    if (place < 0) list.push(record.lesson);
    else list[place] = { ...record.lesson, id: list[place].id };
  }
  return list;
}

/** Without a connection no load brings them back. */
export function showWaitingLessons(): void {
  const isListed = ({ record }: Unsent<UnsentLesson>) => storage.lessons.some(known => isSame(record, known));
  if (![...waitingLessons().values()].every(isListed)) storage.lessons = withUnsent(storage.lessons);
}

export async function saveLessonToCloud(lesson: Lesson): Promise<{ id?: number }> {
  return apiClient.createLesson(lessonPayload(lesson, storage.currentTeacher!.id));
}

export async function updateLessonInCloud(lesson: Lesson): Promise<unknown> {
  return apiClient.updateLesson(lesson.code, lessonPayload(lesson, storage.currentTeacher!.id, 'update'));
}

async function send(record: UnsentLesson): Promise<void> {
  const { lesson, isNew } = record;
  if (record.teacher !== teacher()) throw new Error('Its teacher is not signed in');
  const rows: Row[] = isNew ? (await apiClient.getLessons()).lessons : [];
  const isThere = rows.some(({ classroom_code: code, title }) => isSame(record, { code, title }));
  if (isNew && !isThere) await saveLessonToCloud(lesson);
  else await updateLessonInCloud(lesson);
}

registerSender<UnsentLesson>(KIND, send);
completeLessons(withUnsent);
