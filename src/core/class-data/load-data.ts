import { noteLook, type Read, WHOLE_LISTS } from '../../domain/next-reads';
import { lessonIdIn } from '../../domain/results/result';
import { apiClient } from '../api/client';
import { type List, readingOf } from '../api/polled-lists';
import { delay } from '../delay';
import { removeKey } from '../device/browser-storage';
import { KEYS } from '../device/storage-keys';
import { currentSession } from '../session/session';
import { changeCount, removeRecords, storage, teacherLife } from '../store';
import { findNewStarts } from './new-starts';
import { handleSessionError, resetSessionErrorCount } from './session-errors';
import {
  leftoversIn,
  storeAllResults,
  storeLessons,
  storeResultsOfLesson,
  storeStudents,
} from './store-lists';
import { teacherClass } from './teacher-class';

const RETRIES = 2;

let afterLoad = async (): Promise<void> => {};
let afterSessionLost = (): void => {};

/** Runs inside each load that brought both lessons and results. */
export function onLessonsAndResultsLoaded(listener: typeof afterLoad): void {
  afterLoad = listener;
}

/** Runs when a load finds the teacher's session unusable and has ended it. */
export function onSessionLost(listener: typeof afterSessionLost): void {
  afterSessionLost = listener;
}

function signOut(): void {
  storage.currentTeacher = null;
  removeKey('sessionStorage', KEYS.session);
  afterSessionLost();
}

/** Removes attempts under way that have a completed twin, here and on the platform. */
export async function cleanupOrphanedInProgressRecords(): Promise<void> {
  for (const orphan of leftoversIn(storage.results)) {
    try {
      await apiClient.deleteResult(orphan.id);
      removeRecords('results', result => result.id === orphan.id);
    } catch (error) {
      console.warn('⚠️ The leftover of a completed attempt could not be removed', (error as Error).message);
    }
  }
}

/** A list that can't be read stays as it was. Answers whether the session is to be given up. */
function isLost(list: string, error: Error): boolean {
  if (storage.currentTeacher?.id) {
    console.warn(`⚠️ The ${list} stay as they were`, error.message);
    return false;
  }
  const { student, assessmentStarted, showingResults } = currentSession;
  if (student && (assessmentStarted || showingResults)) return false;
  return handleSessionError(`get${list[0].toUpperCase()}${list.slice(1)}`);
}

function request({ list, isLengthEnough }: Read): Promise<List> {
  if (list === 'students') return apiClient.getStudents(isLengthEnough);
  if (list === 'lessons') return apiClient.getLessons(isLengthEnough);
  if (list === 'starts') return findNewStarts();
  return apiClient.getResults(undefined, list === 'results' ? undefined : list, isLengthEnough);
}

/** Reads a list, and notes how many bytes it took and whether it had changed: `nextReads` goes by that. */
export async function readList(read: Read): Promise<List> {
  const reply = await request(read);
  const now = performance.now();
  const { looks } = teacherClass;
  const lastLook = looks.get(read.list);
  const isNew = lastLook?.reply !== reply;
  looks.set(read.list, { ...noteLook(lastLook, now, readingOf(reply).bytes, isNew), reply });
  if (read.list === 'results' && lastLook && isNew) {
    // A changed row is news of its lesson, also where nobody has answered for long: it is read more often again.
    const unchangedRows = new Set(lastLook.reply.results);
    for (const row of reply.results) {
      const lookAtLesson = unchangedRows.has(row) ? undefined : looks.get(lessonIdIn(row));
      if (lookAtLesson) lookAtLesson.newsAt = now;
    }
  }
  return reply;
}

/** Puts the reply to a reading into the store. */
export function storeReply(list: string, reply: List): void {
  // Where only the length was compared, the list is an earlier one. It would undo what this page has changed since.
  if (readingOf(reply).isLengthOnly || list === 'starts') return;
  if (list === 'students') storeStudents(reply);
  else if (list === 'lessons') storeLessons(reply);
  else if (list === 'results') storeAllResults(reply);
  else storeResultsOfLesson(list, reply);
}

/** Reads the three lists and tidies them up. Answers false when no teacher is signed in for the platform any more. */
async function readWhole(reads: Read[]): Promise<boolean> {
  const changes = changeCount();
  const isFirst = !teacherClass.readAt;
  const replies = await teacherLife.during(Promise.allSettled(reads.map(readList)));
  // A big school's results take minutes. Whom the teacher has added meanwhile is in no list that was read before.
  if (isFirst && changeCount() !== changes) {
    replies.splice(0, 2, ...(await teacherLife.during(Promise.allSettled(reads.slice(0, 2).map(readList)))));
  }
  teacherClass.noteContact(replies.every(({ status }) => status === 'fulfilled'));
  // A student deleted on this page meanwhile would come back until the next reading.
  if (!isFirst && changeCount() !== changes) return true;
  for (const [index, reply] of replies.entries()) {
    const { list } = reads[index];
    if (reply.status === 'rejected') {
      if (isLost(list, reply.reason)) return false;
      continue;
    }
    storeReply(list, reply.value);
    if (list === 'students') resetSessionErrorCount();
  }
  // `afterLoad` deletes ended lessons. Where only lengths were compared, a lesson may have got a later end unnoticed.
  if (replies.some(reply => reply.status === 'fulfilled' && readingOf(reply.value).isLengthOnly)) return true;
  // `afterLoad` keeps ended lessons that have results, so both lists must have been read.
  if (replies[1].status === 'fulfilled' && replies[2].status === 'fulfilled') await afterLoad();
  await cleanupOrphanedInProgressRecords();
  return true;
}

/** Fills the store with the signed-in teacher's students, lessons and results. */
export async function loadAllData(
  forceReload = false,
  retryCount = 0,
  reads: Read[] = WHOLE_LISTS.map(list => ({ list, isLengthEnough: false })),
): Promise<void> {
  if (storage.isLoading || (storage.isLoaded && !forceReload)) return;
  const { id } = storage.currentTeacher ?? {};
  if (!id && !currentSession.student) return;
  if (id && !(Number.isInteger(id) && id >= 1)) {
    signOut();
    return;
  }

  const { signal } = teacherLife;
  storage.isLoading = true;
  teacherClass.loadAt = performance.now();
  const outcome = await readWhole(reads).catch((error: Error) => error);
  storage.isLoading = false;
  // Another teacher has signed in. Her own load did nothing because this one was running.
  if (signal.aborted) return storage.currentTeacher ? loadAllData(true) : undefined;
  if (outcome instanceof Error) {
    const { message } = outcome;
    if (retryCount < RETRIES && /^Load failed$|fetch|network/.test(message)) {
      await delay(1000);
      return loadAllData(forceReload, retryCount + 1, reads);
    }
    console.error('❌ The data could not be loaded', outcome);
    if (!forceReload) {
      alert(
        `Failed to load data from cloud database. Error: ${message}\n\nPlease refresh the page or contact support if this persists.`,
      );
    }
  } else if (outcome) storage.isLoaded = true;
  else signOut();
  document.dispatchEvent(new Event('class-data-loaded'));
}
