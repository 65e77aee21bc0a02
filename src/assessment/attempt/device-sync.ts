import { html } from 'lit-html';
import { removeKey, writeKey } from '../../core/device/browser-storage';
import { KEYS, progressKey } from '../../core/device/storage-keys';
import { page } from '../../core/page';
import { serverNow, toDeviceTime } from '../../core/platform-time';
import { attemptOnDevice, noteRow, takeProgress } from '../../core/session/attempt-on-device';
import { readOwnRows } from '../../core/session/own-rows';
import { saveSession } from '../../core/session/save-session';
import { canAnswer, currentSession, type Session, sessionLife, timeLeft } from '../../core/session/session';
import { stopSession } from '../../core/session/stop-session';
import { wipe } from '../../core/session/wipe';
import { storage } from '../../core/store';
import { hasNewAnswers } from '../../domain/attempts/attempt';
import { isAtWork } from '../../domain/attempts/attempt-clock';
import {
  type Progress,
  reconcileAttempt,
  SAME_START_MS,
  type Verdict,
} from '../../domain/attempts/reconcile';
import { parseStartTimeMs } from '../../domain/basics/dates';
import { answerMapOf } from '../../domain/results/result-row';
import type { AnswerMap, Result } from '../../domain/results/result-types';
import { showToastNotification } from '../../ui/messages';
import { hideLoading, showLoading } from '../../ui/waiting/busy';
import { antiCheat } from '../anti-cheat/monitor';
import { startQuizTimerWithTime } from './countdown';
import { CLAIM_MS, READING_MS } from './intervals';
import { keepOwnRow } from './own-row';

const READINGS_TO_LEAVE = 2;
/** By then, a device that still writes has done so since this page was opened. */
const READINGS_UNTOUCHED = 8;
const RECENT_MS = 30_000;

function showBusy(title: string, ...lines: string[]): void {
  showLoading(
    html`<span class="loading-title">${title}</span>
      ${lines.map(line => html`<div class="loading-subtitle">${line}</div>`)}`,
  );
}

/** Ends the attempt here in favour of a result that the platform has. */
export function lockResult(result: Result): Result {
  storage.results = [result];
  currentSession.assessmentStarted = false;
  currentSession.showingResults = true;
  currentSession.completedResult = result;
  saveSession();
  return result;
}

/**
 * School computers set their clocks once the line is up, and students set them back. The row knows the start by
 * the platform's clock: an attempt neither ends early nor gets longer by it.
 */
function syncTimer({ startTime }: Result): void {
  const session = currentSession;
  const start = startTime ? toDeviceTime(parseStartTimeMs(startTime)) : Number.NaN;
  if (!(Math.abs(start - Number(session.quizStartTime)) > SAME_START_MS)) return;
  session.quizStartTime = start;
  const left = timeLeft();
  if (left) startQuizTimerWithTime(left);
}

function syncViolations({ violationReport }: Result): void {
  if (violationReport && violationReport.totalViolations > antiCheat.violations) {
    antiCheat.takeReport(violationReport);
  }
}

function syncAnswers(merged: Progress): void {
  takeProgress(merged);
  page.restoreAssessment();
}

/**
 * The attempt goes on elsewhere or later. This device forgets it and leaves its row alone. Answers that the row doesn't
 * have stay here, for the student who comes back to them.
 */
export function forgetAttempt(hasMore = false): void {
  const { student, lesson } = currentSession;
  if (hasMore) saveSession();
  else removeKey('localStorage', progressKey(student!.lrn, lesson!.code));
  wipe('leaseLost');
}

function leaveAttempt(hasMore: boolean): void {
  forgetAttempt(hasMore);
  const notice = 'Your assessment was resumed on another device. Only one device is allowed at a time.';
  writeKey('sessionStorage', KEYS.signInNotice, notice);
  showBusy(
    'Assessment Active on Another Device',
    'Your assessment was continued on another device.',
    'This session has been logged out.',
  );
  setTimeout(() => {
    hideLoading();
    page.showPage('student-login-page');
    page.showStudentLoginError(notice, true);
  }, 2500);
}

/**
 * The teacher may have taken the attempt back while its page was closed, or before its time was over. What the student
 * has answered since the page was opened, or the row was last seen, is kept: that attempt goes on.
 */
async function openAfresh(): Promise<void> {
  await page.settleAttempt();
  if (currentSession.assessmentStarted) return;
  stopSession();
  const { title } = currentSession.lesson!;
  // The questions have just been announced as monitored.
  document.querySelector('.banner')?.remove();
  page.loadLessonPage();
  saveSession();
  showToastNotification(`Your teacher has reset your attempt at “${title}”. You can take it again.`, 'info');
}

let opening: Promise<void> | undefined;

/** Heartbeats read the row as well, and wait for the same answer: they would write it anew, or end the next attempt. */
function openAfreshIfReset(): Promise<void> {
  opening ??= openAfresh().finally(() => {
    opening = undefined;
  });
  return opening;
}

/** Begun on another device after a reset, and perhaps with other questions than those on the screen. */
async function takeLaterAttempt(): Promise<void> {
  const takenOverRow = await page.settleAttempt();
  // What could not be read this time is still to be taken over.
  if (!takenOverRow) deviceSync.forgetReading();
  page.loadLessonPage();
}

/** One device holds a running attempt: the one that its row names. This one keeps an eye on the row. */
class DeviceSync {
  isActive = false;
  syncFrequency = READING_MS;
  /** readings in a row that found the attempt on another device */
  conflictCounter = 0;
  lastClaimTime = 0;
  private syncInterval?: ReturnType<typeof setInterval>;
  /** nobody has pressed anything since the page load */
  isUntouched = true;
  /** Times of `performance.now()`: the last press or key, and the last reading that failed. */
  private touchedAt = 0;
  private lineLostAt = 0;
  /** the answers with which the questions came on the screen */
  private firstAnswers: AnswerMap = {};
  /** when the row of a session was last read, since the page load, the sign-in or the start */
  private readAt = new WeakMap<Session, number>();

  initialize(): void {
    if (this.isActive) return;
    this.isActive = true;
    this.touchedAt = performance.now();
    this.firstAnswers = { ...currentSession.currentAnswers };
    this.claim();
    this.startPeriodicSync();
  }

  /** The other device gets some seconds to notice that the attempt is here now. */
  claim(): void {
    this.lastClaimTime = Date.now();
    this.conflictCounter = 0;
  }

  startPeriodicSync(): void {
    clearInterval(this.syncInterval);
    this.syncInterval = setInterval(() => this.performSync(), this.syncFrequency);
  }

  performSync(): void {
    void this.checkForUpdates();
  }

  stop(): void {
    clearInterval(this.syncInterval);
    this.isActive = false;
    this.conflictCounter = 0;
  }

  noteStudent(forMs = 0): void {
    this.touchedAt = Math.max(this.touchedAt, performance.now() + forMs);
    if (!forMs) this.isUntouched = false;
  }

  /** Nobody has pressed anything since the line came back: the student may be at another device. */
  get isIdle(): boolean {
    return this.lineLostAt > this.touchedAt;
  }

  get hasRead(): boolean {
    return this.readAt.has(currentSession);
  }

  /** Not so after a long sleep or a change of the clock. */
  get hasJustRead(): boolean {
    return Math.abs(Date.now() - (this.readAt.get(currentSession) ?? 0)) < RECENT_MS;
  }

  /** A device that has slept before it took the reply knows only how the row stood when it asked. */
  noteReading(askedAt = Date.now()): void {
    this.readAt.set(currentSession, askedAt);
  }

  /** What was read before may be long past: the next reading counts as the first. */
  forgetReading(): void {
    this.readAt.delete(currentSession);
  }

  /**
   * Reads the attempt's row and does what it asks for: show the result, take the newer answers, or leave.
   * Answers null when no attempt runs any more. Each reading counts as a check, and the next one waits for it.
   */
  async checkForUpdates(): Promise<Verdict | null> {
    if (!canAnswer() || !currentSession.quizStartTime) return null;
    if (this.isActive) this.startPeriodicSync();
    const askedAt = Date.now();
    const rows = await readOwnRows();
    return canAnswer() ? this.checkSubmissionStatus(rows, askedAt) : null;
  }

  private async checkSubmissionStatus(rows: Result[] | null, askedAt: number): Promise<Verdict> {
    const isFirstReading = !this.hasRead;
    // Opening the page is no sign that the student wants to go on here.
    const waitsForPress =
      isFirstReading && this.isUntouched && Boolean(rows?.some(row => isAtWork(row, serverNow())));
    const device = {
      ...attemptOnDevice(),
      isFirstReading,
      isFreshClaim: Math.abs(Date.now() - this.lastClaimTime) < CLAIM_MS,
      isIdle: this.isIdle || waitsForPress,
    };
    const { verdict, row, progress, isAnew } = reconcileAttempt(rows, device);
    if (!rows) this.lineLostAt = performance.now();
    // Until the attempt has been on this device, a press can still bring it here.
    else if (verdict !== 'elsewhere' || this.hasRead) this.noteReading(askedAt);
    if (!row) {
      const { currentAnswers, rowAnswers = {} } = currentSession;
      const knownAnswers = isFirstReading ? this.firstAnswers : rowAnswers;
      const mayBeReset = rows && device.rowId && (isFirstReading || !timeLeft());
      if (opening || (mayBeReset && !hasNewAnswers(currentAnswers, knownAnswers))) await openAfreshIfReset();
      return verdict;
    }

    if (verdict === 'here') this.checkProgressUpdates(row, progress === device.progress ? null : progress);
    if (verdict === 'takeOver') await (isAnew ? takeLaterAttempt() : this.catchUp(row));
    const limit = waitsForPress ? READINGS_UNTOUCHED : READINGS_TO_LEAVE;
    if (verdict === 'elsewhere' && ++this.conflictCounter >= limit) {
      leaveAttempt(hasNewAnswers(progress.answers, answerMapOf(row)));
    }
    if (verdict === 'completed') {
      if (isFirstReading) page.showResults(lockResult(row));
      else this.handleRemoteSubmission(row);
    }
    return verdict;
  }

  /** What a reload has forgotten, the row still knows. */
  private checkProgressUpdates(row: Result, merged: Progress | null): void {
    this.conflictCounter = 0;
    keepOwnRow(row.id);
    noteRow(row);
    syncViolations(row);
    syncTimer(row);
    if (merged) syncAnswers(merged);
  }

  private async catchUp(row: Result): Promise<void> {
    const claiming = sessionLife.during(page.takeCloudRow(row));
    page.restoreAssessment();
    await claiming;
  }

  handleRemoteSubmission(result: Result): void {
    stopSession();
    lockResult(result);
    showBusy('Assessment completed on another device', 'Redirecting to your results...');
    setTimeout(() => page.showResults(result), 1500);
  }
}

export const deviceSync = new DeviceSync();

for (const event of ['pointerdown', 'keydown']) {
  window.addEventListener(
    event,
    ({ target }) => {
      // Whoever presses "Not you?" is somebody else.
      if (!(target instanceof Element && target.closest('.not-you, #not-you-modal')))
        deviceSync.noteStudent();
    },
    { capture: true, passive: true },
  );
}
