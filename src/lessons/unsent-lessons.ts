import { apiClient, type RestError } from '../core/api/client';
import { completeLessons } from '../core/class-data/store-lists';
import { forgetUnsent, keepUnsent, registerSender, type Unsent, unsentOf } from '../core/outbox/outbox';
import { storage } from '../core/store';
import type { Row } from '../domain/basics/wire';
import { type Lesson, lessonPayload } from '../domain/lessons/lesson';

const KIND = 'lesson';

/** A lesson as its teacher saved it, on its way to the platform. */
interface UnsentLesson {
  lesson: Lesson;
  /** the platform has no lesson under this code yet */
  isNew: boolean;
  /** of a new lesson: the titles under which earlier tries may have arrived, though their replies were lost */
  earlierTitles?: string[];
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

function toUnsent(lesson: Lesson, isNew: boolean): UnsentLesson {
  const kept = waitingLessons().get(lesson.code);
  const mayHaveArrived = isNew && kept?.record.isNew && !kept.refused;
  const earlierTitles = mayHaveArrived ? titlesOf(kept.record) : undefined;
  return { lesson, isNew, earlierTitles, teacher: teacher() };
}

export function keepLesson(lesson: Lesson, isNew: boolean, error: unknown): boolean {
  return keepUnsent(KIND, idOf(lesson.code), toUnsent(lesson, isNew), error as RestError);
}

export function forgetLesson(code: string): void {
  if (waitingLessons().has(code)) forgetUnsent(KIND, idOf(code));
}

/** An edit that the platform refused because the lesson had been deleted there. */
export const isDeletedElsewhere = (kept?: Unsent<unknown>): boolean =>
  Boolean(kept?.refused?.includes('(HTTP 404'));

/** As far as this device knows, the platform doesn't have this lesson. */
export function isOnlyHere(lesson: Lesson): boolean {
  const kept = waitingLessons().get(lesson.code);
  return isDeletedElsewhere(kept) || Boolean(kept?.record.isNew && kept.record.lesson.id === lesson.id);
}

/** The platform itself has said that it doesn't have this lesson, so no student knows its code. */
export const isRefused = (lesson: Lesson): boolean =>
  isOnlyHere(lesson) && Boolean(waitingLessons().get(lesson.code)?.refused);

const titlesOf = ({ lesson, earlierTitles = [] }: UnsentLesson) => [
  ...new Set([...earlierTitles, lesson.title]),
];

/**
 * Whether the platform's lesson is the one that waits. A new lesson is there already when only the reply to
 * its creation was lost; another lesson may just have the same code.
 */
const isSame = (record: UnsentLesson, known: Pick<Lesson, 'code' | 'title'>) =>
  known.code === record.lesson.code && (!record.isNew || titlesOf(record).includes(known.title));

async function findOnPlatform(record: UnsentLesson): Promise<Row | undefined> {
  const rows: Row[] = (await apiClient.getLessons()).lessons;
  return rows.find(({ classroom_code: code, title }) => isSame(record, { code, title }));
}

/** The lesson's id on the platform, if it is there. For one that waits, the platform is asked. */
export async function platformIdOf(lesson: Lesson): Promise<number | undefined> {
  const kept = waitingLessons().get(lesson.code);
  if (!kept) return lesson.id;
  return isRefused(lesson) ? undefined : (await findOnPlatform(kept.record))?.id;
}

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

/** Creates or updates the lesson, and answers the id of one that was new. */
export async function uploadLesson(lesson: Lesson, isNew: boolean): Promise<number | undefined> {
  const record = toUnsent(lesson, isNew);
  let arrived = record.earlierTitles && (await findOnPlatform(record));
  if (isNew && !arrived) {
    try {
      return (await saveLessonToCloud(lesson)).id;
    } catch (error) {
      // When a reply is lost, browsers may repeat the request by themselves, and the second is refused.
      arrived = (error as RestError).status ? await findOnPlatform(record) : undefined;
      if (!arrived) throw error;
    }
  }
  await updateLessonInCloud(lesson);
  return arrived?.id;
}

registerSender<UnsentLesson>(KIND, async record => {
  if (record.teacher !== teacher()) throw new Error('Its teacher is not signed in');
  await uploadLesson(record.lesson, record.isNew);
});
completeLessons(withUnsent);
