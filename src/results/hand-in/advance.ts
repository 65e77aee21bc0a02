import { apiClient, type RestError, type Written } from '../../core/api/client';
import { amendUnsent, registerSender } from '../../core/outbox/outbox';
import {
  type Stage,
  UNSENT_RESULT,
  type UnsentResult,
  unsentResultId,
} from '../../core/outbox/unsent-result';
import { page } from '../../core/page';
import { isRowDeleted } from '../../core/session/own-rows';
import { lessonOnPlatform } from '../../core/session/renew-lesson';
import { withTimeout } from '../../core/with-timeout';
import { hasNewAnswers } from '../../domain/attempts/attempt';
import { secondsLeft } from '../../domain/attempts/attempt-clock';
import type { Reconciled } from '../../domain/attempts/reconcile';
import { parseStartTimeMs } from '../../domain/basics/dates';
import type { Result } from '../../domain/results/result-types';
import { followResult, noteFailure } from '../page/shown-result';
import { type CompletedRow, completedRow } from './completed-row';
import { saveResultToSupabase } from './mirror';
import { gradeByCurrentKeys, mergeRow, reconcileResult } from './reconcile-result';
import { forceTeacherDashboardSync } from './verify-completed';

const STEP_LIMIT_MS = 15_000;
const LESSON_PATIENCE_MS = 90_000;

async function write(row: Result | undefined, body: CompletedRow): Promise<Written> {
  let reply: Written;
  try {
    reply = row ? await apiClient.updateResult(row.id, body) : await apiClient.submitResult(body);
  } catch (error) {
    // Without an answer the row may well have been written; a refused one is gone, and a new one takes its place.
    if (!row || !(error as RestError).status) throw error;
    reply = await apiClient.submitResult(body);
  }
  if (!reply?.success && !reply?.id) throw new Error('Failed to update result status to completed');
  return reply;
}

/** The result as the platform shows it. A success reply is not enough: the write may still be lost. */
async function storedResult(record: UnsentResult): Promise<Result | undefined> {
  const { verdict, row } = await reconcileResult(record);
  return verdict === 'completed' ? row : undefined;
}

/** Writes the result. Answers whether its row was seen: some platforms reply with success, and store nothing. */
async function store(record: UnsentResult, row: Result | undefined): Promise<boolean> {
  try {
    const reply = await write(row, completedRow(record));
    return Boolean(reply.student_lrn || (row && row.id === (reply.id ?? row.id)));
  } catch (error) {
    // The reply alone may be lost.
    if (await storedResult(record).catch(() => undefined)) return true;
    throw error;
  }
}

/** Left beside the new result, the old one would be counted and shown as well. */
async function removeOutdated({ outdated = [] }: Reconciled): Promise<void> {
  for (const { id } of outdated) await apiClient.deleteResult(id);
}

/** When each result, by the time of its hand-in, first waited for nothing but its lesson. */
const lessonAwaitedSince = new Map<string, number>();

/**
 * A slow line, or a platform with a fault, may never bring a lesson and yet take a result. So after a while the result
 * goes with the keys that it was graded by.
 */
async function awaitLesson<T>({ result }: UnsentResult, lesson?: Promise<T>): Promise<T | undefined> {
  try {
    return await lesson;
  } catch (error) {
    const waitingSince = lessonAwaitedSince.get(result.date) ?? performance.now();
    lessonAwaitedSince.set(result.date, waitingSince);
    if (performance.now() - waitingSince < LESSON_PATIENCE_MS) throw error;
  }
}

/** What asking again can't change. Anything else, a school's sign-in page for instance, passes. */
const GONE = 410;
const REFUSALS = [400, GONE, 413, 422];

/**
 * Whether time has ended the attempt on a phone without a line, and the teacher, who could see all of its answers, has
 * deleted its row since to allow another try.
 */
async function wasReset({ result, lesson, attempt }: UnsentResult): Promise<boolean> {
  const id = attempt?.lesson._resultId;
  if (!id || hasNewAnswers(attempt.progress.answers, attempt.rowAnswers)) return false;
  if (secondsLeft(lesson.quizTimer, Number(attempt.startedAt), parseStartTimeMs(result.date))) return false;
  const isDeleted = await isRowDeleted(id, attempt.lesson);
  if (isDeleted === undefined) throw new Error('The row of the attempt could not be looked up');
  return isDeleted;
}

/** Notes the stage for the next try, should this one be cut off, and for the screen. */
function noteStage(stage: Stage, record: UnsentResult, row?: Result): void {
  record.stage = stage;
  const { result, lesson } = record;
  amendUnsent<UnsentResult>(UNSENT_RESULT, unsentResultId(result.studentLrn, lesson.id), { stage });
  followResult(record, row);
}

/**
 * Takes a handed-in result from the stage that it has reached to `confirmed`, or to `deleted`. Fails where it has to
 * wait; the outbox calls it again. Whoever is signed in by then, nothing of theirs is used or touched.
 */
async function advance(record: UnsentResult): Promise<void> {
  const wasStored = record.stage !== 'kept';
  // Progress that lands after the result would open the attempt again.
  await page.waitForProgress();
  const lessonReading = record.attempt && lessonOnPlatform(record.attempt.lesson);
  lessonReading?.catch(() => {});
  const reconciled = await reconcileResult(record);
  const { verdict, row } = reconciled;
  const isOnPlatform = verdict === 'completed';
  if (!isOnPlatform) {
    const lesson = await awaitLesson(record, lessonReading);
    if (verdict === 'missing' && lesson === 'deleted') {
      throw Object.assign(new Error('This lesson was deleted.'), { status: GONE });
    }
    if (verdict === 'missing' && (wasStored || (await wasReset(record)))) return noteStage('deleted', record);
    if (verdict === 'laterAttempt') throw new Error('A later attempt is under way');
    if (lesson !== 'deleted') gradeByCurrentKeys(record, lesson);
    if (row) mergeRow(record, row, reconciled);
  }
  if (isOnPlatform || (await store(record, row))) noteStage('stored', record);
  await removeOutdated(reconciled);
  // One that was handed in before, from another device or tab, is the one that counts.
  if (!isOnPlatform || row!.date === record.result.date) {
    // Neither the copy nor the check, which waits 3 s for a late write, can undo the save.
    await withTimeout(STEP_LIMIT_MS, saveResultToSupabase(completedRow(record))).catch(() => {});
    await withTimeout(STEP_LIMIT_MS, forceTeacherDashboardSync(record.result, record.lesson)).catch(() => {});
  }
  // Progress that a closed page had sent may land this late. A failed reading is no refusal.
  const storedRow = await storedResult(record).catch(() => undefined);
  if (!storedRow) throw new Error('The platform took it but does not show it');
  noteStage('confirmed', record, storedRow);
}

registerSender<UnsentResult>(UNSENT_RESULT, record =>
  advance(record).catch((error: RestError) => {
    noteFailure(record, error);
    throw REFUSALS.includes(error.status ?? 0) ? error : new Error(error.message);
  }),
);
