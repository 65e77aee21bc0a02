import { apiClient, type Reply, type RestError } from '../core/api/client';
import { registerSender, sendUnsent } from '../core/outbox/outbox';
import { UNSENT_RESULT, type UnsentResult } from '../core/outbox/unsent-result';
import { page } from '../core/page';
import { SAME_START_MS } from '../core/session/judge-attempt';
import { currentSession } from '../core/session/session';
import { changed, storage } from '../core/store';
import { withTimeout } from '../core/with-timeout';
import { parseStartTimeMs } from '../domain/dates';
import type { Lesson } from '../domain/lessons/lesson';
import { readOwnResult } from '../domain/results/result';
import { isAttemptOf } from '../domain/results/result-row';
import type { GradedList, Result } from '../domain/results/result-types';
import { listFromJson, type Row } from '../domain/wire';
import { completedRow, recordOf } from './completed-row';
import { forceTeacherDashboardSync, rowsOf } from './dashboard-sync';
import { saveResultToSupabase } from './mirror';

const STEP_LIMIT_MS = 15_000;
const RETRY_MS = 3000;
const LATE_ROWS_MS = 5000;

/** An attempt that the dashboard ended was graded from older answers: the student's own result replaces it. */
function isProvisional(row: Row): boolean {
  const isScored = listFromJson<GradedList[number]>(row.answers).some(answer => answer?.essayScore != null);
  return row.submission_mode === 'timer' && !isScored;
}

const isFinal = (row: Row) => row.status === 'completed' && !isProvisional(row);

/** After a reset by the teacher the student may be taking the assessment anew, on another device. */
function isLaterAttempt(row: Row | undefined, { date }: Result): boolean {
  const start = row?.status === 'in_progress' && (row.start_time || row.startTime);
  return Boolean(start) && parseStartTimeMs(start) > parseStartTimeMs(date) + SAME_START_MS;
}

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

interface Delivery {
  /** the id of the attempt's row */
  id: Result['id'];
  body: Row;
  /** handed in before, from another device or tab: that result is the one that counts */
  earlier?: Row;
}

/**
 * Makes an attempt one completed row on the platform, whatever became of earlier tries. It looks first, writes
 * if need be, and when the writing fails looks again: the reply alone may be lost.
 */
async function deliver(record: UnsentResult, timeTaken: number | null): Promise<Delivery> {
  const { result, lesson } = record;
  const body = completedRow(record, timeTaken);
  const arrived = (row: Row): Delivery => ({
    id: row.id,
    body,
    earlier: row.submitted_at === body.submitted_at ? undefined : row,
  });

  const rows = await rowsOf(result, lesson);
  const final = rows.find(isFinal);
  if (final) return arrived(final);
  const row = rows.find(({ status }) => status === 'completed') ?? rows[0];
  if (isLaterAttempt(row, result)) throw new Error('A later attempt is under way');
  try {
    const reply = await write(row, body);
    return { id: reply.id ?? row?.id, body };
  } catch (error) {
    const now = (await rowsOf(result, lesson).catch(() => [])).find(isFinal);
    if (!now) throw error;
    return arrived(now);
  }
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
    assignedSet: assigned_set,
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

/** The copy in the hosted database, and the word to open dashboards. Neither can undo the save. */
async function follow(record: UnsentResult, body: Row): Promise<void> {
  await withTimeout(STEP_LIMIT_MS, saveResultToSupabase(body)).catch(() => {});
  await withTimeout(STEP_LIMIT_MS, forceTeacherDashboardSync(record.result, record.lesson)).catch(() => {});
}

/**
 * Saves the result of the attempt that ends on this page. Answers nothing when the platform already had another
 * one of the same attempt, which is then on the screen.
 */
export async function saveResultToCloud(result: Result, lesson: Lesson): Promise<Reply> {
  if (page.isDemoSession()) {
    page.showDemoResultsPage(result, lesson);
    return page.saveDemoResults(result);
  }
  const session = currentSession;
  const record = recordOf(result, lesson);
  const { quizStartTime } = session;
  const timeTaken =
    typeof quizStartTime === 'number' ? Math.floor((Date.now() - quizStartTime) / 1000) : null;

  // Progress that lands after the result would open the attempt again.
  await page.progressWritten();
  const delivery = await deliver(record, timeTaken);
  if (delivery.earlier) {
    if (session === currentSession) {
      page.showResults(readOwnResult(delivery.earlier, lesson, result.studentLrn));
    }
    return undefined;
  }
  if (session === currentSession) keepCompleted(result, delivery);
  await follow(record, delivery.body);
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

/** Whether the platform shows the result. Its word that it took it is not enough: writes get lost behind it. */
export async function isStored({ result, lesson }: UnsentResult): Promise<boolean> {
  return (await rowsOf(result, lesson)).some(isFinal);
}

/** What asking again can't change. Anything else, a school's sign-in page for instance, passes. */
const REFUSALS = [400, 413, 422];

/** Sends a result that waited, whoever is signed in by now: nothing of theirs is used or touched. */
async function sendKept(record: UnsentResult, id: string): Promise<void> {
  if (isBeingSaved(id)) throw new Error('It is being submitted');
  const { body } = await deliver(record, null).catch((error: RestError) => {
    throw REFUSALS.includes(error.status ?? 0) ? error : new Error(error.message);
  });
  // Progress that a closed page had sent may land this late. It is set right while the result is still kept.
  await follow(record, body);
  // Only a write can be refused. What can't be read back is sent again.
  const stored = await isStored(record).catch(() => false);
  if (!stored) throw new Error('The platform took it but does not show it');
  for (const row of storage.results.filter(isOwn(record.result))) {
    if (row.cloudSaved !== false) continue;
    row.cloudSaved = true;
    delete row.cloudSaveError;
  }
}

registerSender(UNSENT_RESULT, sendKept);
