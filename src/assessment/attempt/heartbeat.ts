import { apiClient, type RestError } from '../../core/api/client';
import { post } from '../../core/device/channel';
import { page } from '../../core/page';
import { readOwnRows } from '../../core/session/own-rows';
import { saveSessionIfChanged } from '../../core/session/save-session';
import { canAnswer, currentSession, sessionLife } from '../../core/session/session';
import { withTimeout } from '../../core/with-timeout';
import { readResult } from '../../domain/results/result';
import { answerMapOf } from '../../domain/results/result-row';
import type { Result } from '../../domain/results/result-types';
import { progressRecord, type StartRecord, startRecord, withBothSpellings } from './attempt-record';
import { deviceSync } from './device-sync';
import { forgetOwnRow, keepOwnRow, ownRow } from './own-row';
import { getStudentAssignedSet } from './question-sets';
import { beginSending } from './save-state';

const SUBMISSION_WAITS_MS = 15_000;

let writing: Promise<unknown> = Promise.resolve();

/** Waits for a write that is under way: progress that lands after the result would open the attempt again. */
export const waitForProgress = (): Promise<unknown> =>
  withTimeout(SUBMISSION_WAITS_MS, writing).catch(() => {});

/**
 * The new row comes back with the reply. A success without it can name a row that was never stored, which would look
 * like a teacher's reset later; it counts only once it has been read.
 */
async function create(record: StartRecord): Promise<Result['id']> {
  const { id, student_lrn } = await sessionLife.during(apiClient.createResult(record));
  if (id && (student_lrn || (await readOwnRows())?.some(row => row.id === id))) return id;
  throw new Error('The platform took the attempt but does not show it');
}

/** Not every API refuses the update of a deleted row with a 404. */
async function isGone(id: Result['id'], { status }: RestError): Promise<boolean> {
  if (!status || status === 404) return status === 404;
  const rows = await readOwnRows();
  return rows !== null && !rows.some(row => String(row.id) === String(id));
}

/**
 * Writes the attempt's one row: an update where it is known and still there, else a new one. Only updates need field names in
 * both spellings.
 */
async function write(newRow: StartRecord, fullRecord: StartRecord): Promise<void> {
  const knownId = ownRow()?.id;
  let id: Result['id'] | undefined;
  if (knownId) {
    try {
      await sessionLife.during(apiClient.updateResult(knownId, fullRecord));
      id = knownId;
    } catch (error) {
      if (!(await isGone(knownId, error as RestError))) throw error;
      // The teacher has removed it while its questions are on the screen.
      forgetOwnRow();
    }
  }
  id ??= await create(newRow);
  if (id && !currentSession.showingResults) {
    currentSession.rowAnswers = answerMapOf(keepOwnRow(id, readResult({ ...fullRecord, id })));
  }
  // A second copy, in the hosted database.
  void page.saveResultToSupabase(fullRecord);
}

const isRunningHere = () =>
  canAnswer() && typeof currentSession.quizStartTime === 'number' && !page.isDemoSession();

/**
 * Reads the row, does what it asks for (another device's answers, a result, a reset), and answers whether this page may
 * write it now. Fails when it can't be read.
 */
async function mayWrite(): Promise<boolean> {
  const verdict = await deviceSync.checkForUpdates();
  if (verdict === 'unread') throw new Error('The row could not be read, so it is not written');
  const isOurs = verdict === 'missing' || verdict === 'here' || verdict === 'takeOver';
  return isOurs && isRunningHere();
}

function currentRecord() {
  const { student, lesson, assignedSet } = currentSession;
  return progressRecord(assignedSet || getStudentAssignedSet(student, lesson));
}

/**
 * Records that the attempt has begun, after reading its row unless Start has just found none. No heartbeat comes
 * in between, or there would be two rows.
 */
export async function saveAssessmentStartToCloud(isKnownNew = false): Promise<void> {
  const session = currentSession;
  if (!session.student || !session.lesson || typeof session.quizStartTime !== 'number') {
    console.error('❌ Cannot save assessment start: no student, lesson or start time');
    return;
  }
  if (page.isDemoSession()) return;
  session.isSavingProgress = true;
  let reportSaved = beginSending();
  try {
    if (!isKnownNew && !(await mayWrite())) return;
    // What was answered during the reading is in the record too.
    reportSaved = beginSending();
    // Answers mean nothing without their question set, which the record of a start doesn't name.
    const record = Object.keys(session.currentAnswers).length ? currentRecord() : startRecord();
    writing = write(record, withBothSpellings(record));
    await writing;
    reportSaved(true);
  } catch (error) {
    reportSaved(false);
    throw error;
  } finally {
    session.isSavingProgress = false;
    saveSessionIfChanged();
  }
}

/**
 * One heartbeat: the attempt as it stands goes to its row, unless the row says that it has ended or moved on.
 * Never throws; one that comes while another is under way is left out.
 */
export async function saveAssessmentProgress(): Promise<void> {
  const session = currentSession;
  if (!isRunningHere() || session.isSavingProgress) return;
  session.isSavingProgress = true;
  let reportSaved = beginSending();
  try {
    if (!(await mayWrite())) return;
    // What was answered during the reading is in the record too.
    reportSaved = beginSending();
    const record = currentRecord();
    writing = write(record, record);
    await writing;
    reportSaved(true);
    post({
      type: 'assessment_progress',
      studentLrn: record.student_lrn,
      studentName: record.student_name,
      lessonId: record.lesson_id,
      lessonTitle: record.lesson_title,
      lessonCode: record.classroom_code,
      currentPage: record.current_page,
      teacherId: record.teacher_id,
      timestamp: new Date().toISOString(),
    });
  } catch (error) {
    reportSaved(false);
    console.warn('☁️ The progress waits for the next heartbeat:', (error as Error).message);
  } finally {
    session.isSavingProgress = false;
    saveSessionIfChanged();
  }
}
