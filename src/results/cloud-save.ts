import { apiClient, type Reply, type RestError } from '../core/api/client';
import { amendUnsent, keepUnsent, registerSender, sendUnsent } from '../core/outbox/outbox';
import {
  UNSENT_RESULT,
  type UnsentResult,
  unsentResultId,
  unsentResultOf,
} from '../core/outbox/unsent-result';
import { page } from '../core/page';
import { isLessonExpired } from '../core/platform-time';
import { currentSession } from '../core/session/session';
import { changed, storage } from '../core/store';
import { withTimeout } from '../core/with-timeout';
import type { Reconciled } from '../domain/attempts/reconcile';
import { parseStartTimeMs } from '../domain/basics/dates';
import type { Row } from '../domain/basics/wire';
import type { Lesson } from '../domain/lessons/lesson';
import { readOwnResult } from '../domain/results/result';
import { isAttemptOf } from '../domain/results/result-row';
import type { Result } from '../domain/results/result-types';
import { completedRow, recordOf } from './completed-row';
import { forceTeacherDashboardSync, rowsOf } from './dashboard-sync';
import { saveResultToSupabase } from './mirror';
import { mergeRow, readLessonAnew, reconcileResult, takeKeys, updateShownResult } from './reconcile-result';

const STEP_LIMIT_MS = 15_000;
const RETRY_MS = 3000;
const LATE_ROWS_MS = 5000;
const LESSON_PATIENCE_MS = 90_000;

function accepted(reply: Reply): Reply {
  if (!reply?.success && !reply?.id) throw new Error('Failed to update result status to completed');
  return reply;
}

async function write(row: Row | undefined, body: Row): Promise<Reply> {
  if (!row) return accepted(await apiClient.submitResult(body));
  let reply: Reply;
  try {
    reply = await apiClient.updateResult(row.id, body);
  } catch (error) {
    // Without an answer the row may well have been written; a refused one is gone, and a new one takes its place.
    if (!(error as RestError).status) throw error;
    reply = await apiClient.submitResult(body);
  }
  return accepted(reply);
}

/** The result as the platform shows it. A success reply is not enough: the write may still be lost. */
export async function storedResult(record: UnsentResult): Promise<Row | undefined> {
  const { verdict, row } = await reconcileResult(record);
  return verdict === 'completed' ? row : undefined;
}

interface Delivery {
  /** the id of the attempt's row */
  id: Result['id'];
  body: Row;
  /** handed in before, from another device or tab: that result is the one that counts */
  earlier?: Row;
  /** Its row was seen. Some platforms reply with success, and store nothing. */
  isSeen?: boolean;
}

/** Left beside the new result, the old one would be counted and shown as well. */
async function removeOutdated({ outdated = [] }: Reconciled): Promise<void> {
  for (const { id } of outdated) {
    await apiClient.deleteResult(id).catch((error: RestError) => {
      if (error.status !== 404) throw error;
    });
  }
}

/** Writes what the row does not hold yet. When that fails it looks again: the reply alone may be lost. */
async function store(record: UnsentResult, reconciled: Reconciled): Promise<Delivery> {
  const arrived = (row: Row): Delivery => ({
    id: row.id,
    body: completedRow(record),
    earlier: row.submitted_at === record.result.date ? undefined : row,
    isSeen: true,
  });

  const { verdict, row } = reconciled;
  if (verdict === 'completed') return arrived(row!);
  if (verdict === 'laterAttempt') throw new Error('A later attempt is under way');
  if (row) mergeRow(record, row, reconciled);
  const body = completedRow(record);
  try {
    const reply = await write(row, body);
    const id = reply.id ?? row?.id;
    return { id, body, isSeen: Boolean(reply.student_lrn || (row && row.id === id)) };
  } catch (error) {
    const now = await storedResult(record).catch(() => undefined);
    if (!now) throw error;
    return arrived(now);
  }
}

/** When each result, by the time of its hand-in, first waited for nothing but its lesson. */
const missingSince = new Map<string, number>();

/**
 * A slow line, or a platform with a fault, may never bring a lesson and yet take a result. So after a while the result
 * goes with the keys that it was graded by.
 */
async function unlessMissing<T>({ result }: UnsentResult, lesson?: Promise<T>): Promise<T | undefined> {
  try {
    return await lesson;
  } catch (error) {
    const since = missingSince.get(result.date) ?? performance.now();
    missingSince.set(result.date, since);
    if (performance.now() - since < LESSON_PATIENCE_MS) throw error;
  }
}

/** What asking again can't change. Anything else, a school's sign-in page for instance, passes. */
const GONE = 410;
const REFUSALS = [400, GONE, 413, 422];

/**
 * Makes an attempt one completed row on the platform, whatever became of earlier tries. Answers nothing if it was one,
 * and the teacher has deleted it since: sent again, it would undo that.
 */
async function deliver(record: UnsentResult): Promise<Delivery | undefined> {
  const reading = record.attempt && readLessonAnew(record.attempt.lesson);
  reading?.catch(() => {});
  const reconciled = await reconcileResult(record);
  const { verdict } = reconciled;
  if (verdict !== 'completed') {
    const lesson = await unlessMissing(record, reading);
    if (verdict === 'missing' && lesson === 'deleted') {
      throw Object.assign(new Error('This lesson was deleted.'), { status: GONE });
    }
    if (verdict === 'missing' && record.isStored) return;
    if (lesson !== 'deleted') takeKeys(record, lesson);
  }
  const delivery = await store(record, reconciled);
  if (delivery.isSeen) {
    const { result, lesson } = record;
    amendUnsent<UnsentResult>(UNSENT_RESULT, unsentResultId(result.studentLrn, lesson.id), {
      isStored: true,
    });
  }
  await removeOutdated(reconciled);
  return delivery;
}

const isOwn = (result: Result) => (row: Result) => isAttemptOf(row, result.studentLrn, result.lessonId);

/** The attempt's one row in the list of this page. */
function keepCompleted(result: Result, { id, body }: Delivery): void {
  const own = isOwn(result);
  const { assigned_set, device_switched, device_switch_count, active_device_id } = body;
  const completed: Result = {
    ...storage.results.find(own),
    ...result,
    id,
    status: 'completed',
    assessmentStarted: false,
    cloudSaved: true,
    assigned_set,
    device_switched,
    device_switch_count,
    active_device_id,
  };
  storage.results = [...storage.results.filter(row => !own(row)), completed];
  changed();
  // A write of progress that was under way may still add its own.
  setTimeout(() => {
    if (!storage.results.some(row => own(row) && row.status === 'completed')) return;
    storage.results = storage.results.filter(row => !own(row) || row.status === 'completed');
  }, LATE_ROWS_MS);
}

/** Copies the result to the hosted database and notifies open dashboards. Neither can undo the save. */
async function mirrorAndAnnounce(record: UnsentResult, body: Row): Promise<void> {
  await withTimeout(STEP_LIMIT_MS, saveResultToSupabase(body)).catch(() => {});
  await withTimeout(STEP_LIMIT_MS, forceTeacherDashboardSync(record.result, record.lesson)).catch(() => {});
}

/**
 * Saves the result of the attempt that ends on this page. Answers nothing when the platform already had another
 * one of the same attempt, which is then on the screen.
 */
export async function saveResultToCloud(
  result: Result,
  lesson: Lesson,
  record = recordOf(result, lesson),
): Promise<Reply> {
  if (page.isDemoSession()) {
    try {
      await page.showDemoResultsPage(result, lesson);
    } catch {
      // The demo's own page could not be fetched; the usual one is here.
      page.showResults(result);
    }
    return page.saveDemoResults(result);
  }
  const session = currentSession;
  // Progress that lands after the result would open the attempt again.
  await page.progressWritten();
  const delivery = await deliver(record);
  if (!delivery) return undefined;
  if (delivery.earlier) {
    if (session === currentSession) {
      page.showResults(readOwnResult(delivery.earlier, lesson, result.studentLrn));
    }
    return undefined;
  }
  if (session === currentSession) keepCompleted(result, delivery);
  await mirrorAndAnnounce(record, delivery.body);
  return { success: true, id: delivery.id };
}

/** Submissions that are saving right now. The senders below leave them alone. */
const underWay = new Set<string>();

export const isBeingSaved = (id: string): boolean => underWay.has(id);

export async function whileSaving<T>(id: string, save: () => Promise<T>): Promise<T> {
  underWay.add(id);
  try {
    return await save();
  } finally {
    underWay.delete(id);
  }
}

export function sendSoon(): void {
  setTimeout(sendUnsent, RETRY_MS);
}

/** Nothing of it may come back with a reload: its student can take the lesson again. */
function showReset(shown: Result): void {
  page.markDeviceFreshForNextLogin();
  page.showResults(Object.assign(shown, { isReset: true }));
}

/** Sends a result that waited, whoever is signed in by now: nothing of theirs is used or touched. */
async function sendKept(record: UnsentResult, id: string): Promise<void> {
  if (isBeingSaved(id)) throw new Error('It is being submitted');
  const delivery = await deliver(record).catch((error: RestError) => {
    throw REFUSALS.includes(error.status ?? 0) ? error : new Error(error.message);
  });
  if (!delivery) {
    const { completedResult } = currentSession;
    if (completedResult && isOwn(record.result)(completedResult)) showReset(completedResult);
    return;
  }
  const { body, earlier } = delivery;
  // Progress that a closed page had sent may land this late. It is set right while the result is still kept.
  if (!earlier) await mirrorAndAnnounce(record, body);
  // A failed read-back is no refusal: the result stays in the outbox for the next retry.
  const stored = await storedResult(record).catch(() => undefined);
  if (!stored) throw new Error('The platform took it but does not show it');
  const { lesson, completedResult: shown } = currentSession;
  if (lesson) updateShownResult(readOwnResult(stored, lesson, record.result.studentLrn));
  // The next visit asks the platform: the teacher may have scored an essay by then, or allowed another try.
  if (shown && isOwn(record.result)(shown)) page.markDeviceFreshForNextLogin();
  for (const row of storage.results.filter(isOwn(record.result))) {
    if (row.cloudSaved !== false) continue;
    row.cloudSaved = true;
    delete row.cloudSaveError;
  }
}

registerSender(UNSENT_RESULT, sendKept);

/**
 * The result on the screen may be old: a reload or a phone brings it back as it was last seen, or another tab has sent
 * it, perhaps with a key or an answer that this one has not heard of. Its essays may have been scored since, or the
 * attempt reset.
 */
export async function renewShownResult(): Promise<void> {
  const { completedResult: shown, lesson } = currentSession;
  if (!lesson || lesson.isDemo || !shown || shown.isReset) return;
  if (unsentResultOf(shown.studentLrn, shown.lessonId)) return;
  const rows = await rowsOf(shown, lesson).catch(() => undefined);
  if (!rows || shown !== currentSession.completedResult) return;
  if (!rows.length) {
    // Results also go with their lesson, and in time after its end. Then their students keep what they have.
    const now = await readLessonAnew(lesson).catch(() => undefined);
    const isOpen = now && now !== 'deleted' && !isLessonExpired(now);
    if (isOpen && shown === currentSession.completedResult) showReset(shown);
    return;
  }
  const stored = rows.find(({ status }) => status === 'completed');
  if (stored) {
    shown.cloudSaved = true;
    updateShownResult(readOwnResult(stored, lesson, shown.studentLrn));
  } else if (
    !shown.cloudSaved &&
    rows.every(row => parseStartTimeMs(row.start_time) < parseStartTimeMs(shown.date))
  ) {
    // Its attempt is still open there: a full device has lost what waited to be sent, and only this page has the answers.
    keepUnsent(UNSENT_RESULT, unsentResultId(shown.studentLrn, lesson.id), recordOf(shown, lesson));
    sendSoon();
  }
}

document.addEventListener('unsent-changed', () => {
  if (!currentSession.completedResult?.cloudSaved) void renewShownResult();
});

document.addEventListener('visibilitychange', () => {
  if (!document.hidden) void renewShownResult();
});
