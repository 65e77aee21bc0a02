import type { Result } from '../../domain/results/result-types';
import { apiClient, type Reply } from '../api/client';
import { readingOf } from '../api/polled-lists';
import { delay } from '../delay';
import { removeKey } from '../device/browser-storage';
import { KEYS } from '../device/storage-keys';
import { currentSession } from '../session/session';
import { changeCount, changed, removeRecords, storage } from '../store';
import { forgetLooks, type ListName, mayCompareLength, noteLook } from './looks';
import { handleSessionError, resetSessionErrorCount } from './session-errors';
import { forgetClassData, leftoversIn, storeAllResults, storeLessons, storeStudents } from './store-lists';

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

let owner: string | undefined;

/** When the platform last told how the classes stand; 0 before all three lists have been read. */
export let listsReadAt = 0;
/** Whether it could not be asked since. */
export let isCutOff = false;

export function noteContact(isReached: boolean): void {
  isCutOff = !isReached;
  if (isReached) listsReadAt = Date.now();
}

function clearForNextTeacher(teacher?: string): void {
  if (!teacher || teacher === owner) return;
  if (owner) forgetClassData();
  owner = teacher;
  listsReadAt = 0;
  forgetLooks();
  changed();
}

/** Removes attempts under way that have a completed twin, here and on the platform. */
export async function cleanupOrphanedInProgressRecords(): Promise<void> {
  const attemptOf = (result: Result) => `${result.studentLrn}_${result.lessonId}`;
  for (const orphan of leftoversIn(storage.results, attemptOf)) {
    try {
      await apiClient.deleteResult(orphan.id);
      removeRecords('results', result => result.id === orphan.id);
    } catch (error) {
      console.warn('⚠️ The leftover of a completed attempt could not be removed', (error as Error).message);
    }
  }
}

/** A list that can't be read stays as it was. Answers whether the session is to be given up. */
function isLost(context: string, error: Error): boolean {
  if (!error.message.includes('No valid teacher session')) {
    console.warn(`⚠️ ${context}: the list stays as it was`, error.message);
    return false;
  }
  const { student, assessmentStarted, showingResults } = currentSession;
  if (student && (assessmentStarted || showingResults)) return false;
  return handleSessionError(context);
}

const LISTS: [name: ListName, context: string, take: (reply: Reply) => void][] = [
  ['students', 'getStudents', storeStudents],
  ['lessons', 'getLessons', storeLessons],
  ['results', 'getResults', storeAllResults],
];

/** A list of which only the length was looked at is older than what this page has changed in it since. */
export function takeSent(reply: Reply, take: (reply: Reply) => void): void {
  if (!readingOf(reply).isLengthOnly) take(reply);
}

/** Reads the three lists and tidies them up. What comes too late, for another teacher, is dropped. */
async function readLists(isLengthOnly: boolean): Promise<'done' | 'overtaken' | 'lost'> {
  const teacher = storage.currentTeacher?.email;
  const changes = changeCount();
  const isFirst = !listsReadAt;
  const replies = await Promise.allSettled([
    apiClient.getStudents(isLengthOnly && mayCompareLength('students')),
    apiClient.getLessons(isLengthOnly && mayCompareLength('lessons')),
    apiClient.getResults(undefined, undefined, isLengthOnly && mayCompareLength('results')),
  ]);
  // A big school's results take minutes. Whom the teacher has added meanwhile is in no list that was read before.
  if (isFirst && changeCount() !== changes) {
    replies.splice(0, 2, ...(await Promise.allSettled([apiClient.getStudents(), apiClient.getLessons()])));
  }
  if (storage.currentTeacher?.email !== teacher) return 'overtaken';
  noteContact(replies.every(({ status }) => status === 'fulfilled'));
  for (const [index, reply] of replies.entries()) {
    if (reply.status === 'fulfilled') noteLook(LISTS[index][0], reply.value);
  }
  // A student deleted on this page meanwhile would come back until the next reading.
  if (!isFirst && changeCount() !== changes) return 'done';
  for (const [index, [, context, take]] of LISTS.entries()) {
    const reply = replies[index];
    if (reply.status === 'fulfilled') takeSent(reply.value, take);
    else if (isLost(context, reply.reason)) return 'lost';
    if (index === 0 && reply.status === 'fulfilled') resetSessionErrorCount();
  }
  // Putting off a lesson's end leaves the list as long as it was, and the lesson must not be deleted.
  if (replies.some(reply => reply.status === 'fulfilled' && readingOf(reply.value).isLengthOnly))
    return 'done';
  // Lessons go with their results, so both must be known.
  if (replies[1].status === 'fulfilled' && replies[2].status === 'fulfilled') {
    await afterLoad();
  }
  await cleanupOrphanedInProgressRecords();
  return 'done';
}

/**
 * Fills the store with the signed-in teacher's students, lessons and results. With `isLengthOnly`, lists that are as long
 * as before are left as they are for a while.
 */
export async function loadAllData(forceReload = false, retryCount = 0, isLengthOnly = false): Promise<void> {
  if (storage.isLoading || (storage.isLoaded && !forceReload)) return;
  const { id, email } = storage.currentTeacher ?? {};
  if (!id && !currentSession.student) return;
  if (id && !(Number.isInteger(id) && id >= 1)) {
    signOut();
    return;
  }

  clearForNextTeacher(email);
  storage.isLoading = true;
  try {
    const outcome = await readLists(isLengthOnly);
    storage.isLoading = false;
    if (outcome === 'lost') signOut();
    if (outcome === 'overtaken' && storage.currentTeacher) return loadAllData(true);
    storage.isLoaded = outcome === 'done' || storage.isLoaded;
  } catch (error) {
    storage.isLoading = false;
    const { message } = error as Error;
    if (retryCount < RETRIES && /^Load failed$|fetch|network/.test(message)) {
      await delay(1000);
      return loadAllData(forceReload, retryCount + 1, isLengthOnly);
    }
    console.error('❌ The data could not be loaded', error);
    if (!forceReload) {
      alert(
        `Failed to load data from cloud database. Error: ${message}\n\nPlease refresh the page or contact support if this persists.`,
      );
    }
  }
  document.dispatchEvent(new Event('class-data-loaded'));
}
