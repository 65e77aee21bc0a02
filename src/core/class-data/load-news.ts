import { nextReads, type Read } from '../../domain/next-reads';
import type { RestError } from '../api/client';
import { isComparable } from '../api/polled-lists';
import { confirmedTime } from '../platform-time';
import { changeCount, storage, teacherLife } from '../store';
import { loadAllData, readList, storeReply } from './load-data';
import { teacherClass } from './teacher-class';

/** Reads a list by itself. Answers whether the platform could be asked. */
async function readOne(read: Read): Promise<boolean> {
  const changes = changeCount();
  const reply = await readList(read).catch((error: RestError) => error);
  // A lesson may have been deleted on another device; the next reading of the lessons tells.
  if (reply instanceof Error) return (reply as RestError).status === 404;
  // What was deleted on this page meanwhile would come back until the next reading.
  if (changeCount() === changes) storeReply(read.list, reply);
  return true;
}

/** Brings the store up to date for a fraction of what `loadAllData` reads. A teacher who has `asked` waits for it. */
export async function loadNews(asked = false, isWatched = false): Promise<void> {
  if (!storage.currentTeacher) return;
  if (!teacherClass.readAt) return loadAllData(true);
  const now = performance.now();
  if (asked) teacherClass.askedAt = now;
  const facts = { isComparable, isWatched, isHidden: document.hidden, date: confirmedTime() };
  const reads = nextReads({ ...storage, ...teacherClass, ...facts }, now);
  if (reads.some(({ list }) => list === 'results')) return loadAllData(true, 0, reads);
  const current = teacherClass;
  if (current.isLooking || !reads.length) return;
  current.isLooking = true;
  const looking = Promise.all(reads.map(readOne)).finally(() => {
    current.isLooking = false;
  });
  current.noteContact((await teacherLife.during(looking)).every(Boolean));
}
