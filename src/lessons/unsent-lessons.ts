import { apiClient, type RestError } from '../core/api/client';
import { unlessGone } from '../core/api/unless-gone';
import { onLessonsRead } from '../core/class-data/store-lists';
import { forgetUnsent, keepUnsent, registerSender, type Unsent, unsentOf } from '../core/outbox/outbox';
import { UNSENT_LESSON } from '../core/outbox/unsent-lesson';
import { noteListChange, storage } from '../core/store';
import { type Lesson, lessonPayload, readLesson } from '../domain/lessons/lesson';
import { type ReconciledLesson, reconcileLesson } from '../domain/lessons/reconcile';
import { isLocalId } from './listed-lessons';

/** A lesson as its teacher saved it, on its way to the platform. */
interface UnsentLesson {
  lesson: Lesson;
  /** the platform has no lesson under this code yet */
  isNew: boolean;
  /** the platform's lesson as it was when this change began; a new lesson itself */
  loaded: Lesson;
  /** an earlier version that was sent: it may have arrived, though its reply was lost */
  earlier?: Lesson;
  /** of a new lesson: the titles under which earlier tries may have arrived, though their replies were lost */
  earlierTitles?: string[];
  /** the e-mail of the teacher */
  teacher?: string;
}

const teacherEmail = () => storage.currentTeacher?.email;

export type WaitingLesson = Unsent<UnsentLesson>;

/** All that waits of the signed-in teacher. */
export const waitingLessons = (): WaitingLesson[] =>
  unsentOf<UnsentLesson>(UNSENT_LESSON).filter(({ record }) => record.teacher === teacherEmail());

/**
 * What waits of this lesson, which the list may hold under another title. A code alone doesn't tell: the platform
 * refuses a new lesson because another one, perhaps of the same teacher, has its code.
 */
export function waitingOf(
  { id, code, title }: Lesson,
  listedTitle = title,
  waiting = waitingLessons(),
): WaitingLesson | undefined {
  const withCode = waiting.filter(({ record }) => record.lesson.code === code);
  return (
    withCode.find(({ record }) => record.lesson.id === id) ??
    withCode.find(({ record }) => isSameAsListed(record, { id, code, title: listedTitle }))
  );
}

/** A lesson on its way. It takes over what is known of the one that waited before it. */
export function toUnsent(lesson: Lesson, isNew: boolean, loaded = lesson): UnsentLesson {
  const unsent = { lesson, isNew, loaded, teacher: teacherEmail() };
  const waiting = waitingOf(lesson, loaded.title);
  if (!waiting) return unsent;
  const { record } = waiting;
  const mayHaveArrived = isNew && record.isNew && !waiting.refused;
  return {
    ...unsent,
    loaded: record.loaded,
    earlier: record.earlier ?? record.lesson,
    earlierTitles: mayHaveArrived ? titlesOf(record) : undefined,
  };
}

function freeId({ id, code }: Lesson): string {
  const usual = `${teacherEmail()}_${code}`;
  return waitingLessons().some(waiting => waiting.id === usual) ? `${usual}_${id}` : usual;
}

/** Keeps a lesson that could not be sent, in place of what waited of it before. */
export function keepLesson(record: UnsentLesson, error: unknown, before = waitingOf(record.lesson)): boolean {
  return keepUnsent(UNSENT_LESSON, before?.id ?? freeId(record.lesson), record, error as RestError);
}

export function forgetWaiting(waiting?: WaitingLesson): void {
  if (waiting) forgetUnsent(UNSENT_LESSON, waiting.id);
}

/** An edit that the platform refused because the lesson had been deleted there. */
export const isDeletedElsewhere = (waiting?: Unsent<unknown>): boolean => waiting?.refusedWith === 404;

/** HTTP's status for a change to what has changed since it was read. Here this page finds that out by itself. */
const CHANGED_SINCE = 412;

/** An edit that changes what somebody has changed elsewhere too. Its teacher has yet to choose. */
export const isConflict = (waiting?: Unsent<unknown>): boolean => waiting?.refusedWith === CHANGED_SINCE;

/** As far as this device knows, the platform doesn't have this lesson. */
export function isOnlyHere(lesson: Lesson): boolean {
  const waiting = waitingOf(lesson);
  if (isConflict(waiting)) return false;
  const isNew = waiting?.record.isNew && waiting.record.lesson.id === lesson.id;
  return isNew || isDeletedElsewhere(waiting);
}

/** The platform itself has said that it doesn't have this lesson, so no student knows its code. */
export const isUnknownToPlatform = (lesson: Lesson): boolean =>
  isOnlyHere(lesson) && Boolean(waitingOf(lesson)?.refused);

const titlesOf = ({ lesson, earlierTitles = [] }: UnsentLesson) => [
  ...new Set([...earlierTitles, lesson.title]),
];

/**
 * Whether the platform's lesson is the one that waits. A new lesson is there already when only the reply to
 * its creation was lost; another lesson may just have the same code.
 */
export function isSameAsListed(record: UnsentLesson, listed: Pick<Lesson, 'id' | 'code' | 'title'>): boolean {
  const { id, code } = record.lesson;
  if (listed.code !== code) return false;
  if (record.isNew) return titlesOf(record).includes(listed.title);
  return [id, listed.id].some(isLocalId) || String(listed.id) === String(id);
}

async function findOnPlatform(record: UnsentLesson): Promise<Lesson | undefined> {
  const lessons: Lesson[] = (await apiClient.getLessons()).lessons.map(readLesson);
  const withCode = lessons.find(({ code }) => code === record.lesson.code);
  if (!withCode || isSameAsListed(record, withCode)) return withCode;
  if (record.isNew) return undefined;
  // The platform updates by code, and would write this lesson over the other one.
  const reason = 'The lesson was deleted, and another one has its code';
  throw Object.assign(new Error(reason), { status: 404 });
}

/** The lesson's id on the platform, if it is there. For one that waits, the platform is asked. */
export async function platformIdOf(lesson: Lesson): Promise<number | undefined> {
  const waiting = waitingOf(lesson);
  if (!waiting) return lesson.id;
  return isUnknownToPlatform(lesson)
    ? undefined
    : (await findOnPlatform(waiting.record).catch(unlessGone))?.id;
}

/** The platform's lessons, with what has not reached it yet. */
function withUnsent(lessons: Lesson[]): Lesson[] {
  const list = [...lessons];
  for (const { record } of waitingLessons()) {
    const place = list.findIndex(lesson => isSameAsListed(record, lesson));
    if (place < 0) list.push(record.lesson);
    else list[place] = { ...record.lesson, id: list[place].id };
  }
  return list;
}

/** Puts unsent lessons on the list. Loads do that too, but offline there are none. */
export function showWaitingLessons(): void {
  const isListed = ({ record }: Unsent<UnsentLesson>) =>
    storage.lessons.some(lesson => isSameAsListed(record, lesson));
  if (!waitingLessons().every(isListed)) storage.lessons = withUnsent(storage.lessons);
}

export async function saveLessonToCloud(lesson: Lesson): Promise<{ id?: number }> {
  return apiClient.createLesson(lessonPayload(lesson, storage.currentTeacher!.id));
}

export async function updateLessonInCloud(lesson: Lesson): Promise<unknown> {
  return apiClient.updateLesson(lesson.code, lessonPayload(lesson, storage.currentTeacher!.id, 'update'));
}

/** Puts this change over another one of the same lesson. Undefined when its teacher has to think about it. */
export type Merge = (loaded: Lesson, here: Lesson, other: Lesson) => Promise<ReconciledLesson | undefined>;

/** When the lesson was last changed, to end a sentence with: " on May 5, 2:00 PM". */
export const changeTime = ({ updatedAt, createdAt }: Lesson): string => {
  const time = new Date(updatedAt || createdAt || '');
  return Number.isNaN(time.getTime())
    ? ''
    : ` on ${time.toLocaleString([], { dateStyle: 'medium', timeStyle: 'short' })}`;
};

/** While nobody is there to choose, a conflict stays on this device. */
const mergeAlone: Merge = async (loaded, here, other) => {
  const merged = reconcileLesson(loaded, here, other);
  if (!merged.conflicts.length) return merged;
  const reason = `This lesson was also changed elsewhere${changeTime(other)}.`;
  throw Object.assign(new Error(reason), { status: CHANGED_SINCE });
};

/** The version from which both the change and the platform's lesson come, so that the two can be compared with it. */
const commonVersionOf = ({ isNew, loaded, earlier }: UnsentLesson, onPlatform: Lesson): Lesson =>
  earlier && (isNew || earlier.updatedAt === onPlatform.updatedAt) ? earlier : loaded;

/**
 * Creates or updates the lesson, and answers it as it stands on the platform then. An update first reads what
 * stands there: somebody may have changed it on another device or in another tab. The record then goes on from
 * that, should the update itself fail.
 */
export async function uploadLesson(
  record: UnsentLesson,
  merge: Merge = mergeAlone,
): Promise<ReconciledLesson | undefined> {
  const { lesson, isNew } = record;
  const unmerged = { lesson, conflicts: [], fromThere: [] };
  let onPlatform = !isNew || record.earlierTitles ? await findOnPlatform(record) : undefined;
  if (isNew && !onPlatform) {
    try {
      const { id = lesson.id } = await saveLessonToCloud(lesson);
      return { ...unmerged, lesson: { ...lesson, id } };
    } catch (error) {
      // When a reply is lost, browsers may repeat the request by themselves, and the second is refused.
      onPlatform = (error as RestError).status ? await findOnPlatform(record) : undefined;
      if (!onPlatform) throw error;
    }
  }
  const merged = onPlatform ? await merge(commonVersionOf(record, onPlatform), lesson, onPlatform) : unmerged;
  if (!merged) return undefined;
  if (onPlatform)
    Object.assign(record, { lesson: merged.lesson, isNew: false, loaded: onPlatform, earlier: undefined });
  if (merged.conflicts.length) {
    // The teacher has chosen between them, and meanwhile the lesson may have been changed elsewhere again.
    const sent = await uploadLesson(record, merge);
    return sent && { ...sent, fromThere: [...merged.fromThere, ...sent.fromThere] };
  }
  await updateLessonInCloud(merged.lesson);
  return merged;
}

/** Puts a lesson on the list, in place of its earlier versions: one may have been read while this one was on its way. */
export function putOnList(lesson: Lesson): void {
  const isSameLesson = ({ id, code }: Lesson) => id === lesson.id || code === lesson.code;
  const place = storage.lessons.findIndex(isSameLesson);
  const lessons = storage.lessons.filter((listed, index) => index === place || !isSameLesson(listed));
  lessons[place < 0 ? lessons.length : place] = lesson;
  storage.lessons = lessons;
  noteListChange();
}

registerSender<UnsentLesson>(UNSENT_LESSON, async record => {
  if (record.teacher !== teacherEmail()) throw new Error('Its teacher is not signed in');
  const sent = await uploadLesson(record);
  if (sent) putOnList(sent.lesson);
});
onLessonsRead(withUnsent);
