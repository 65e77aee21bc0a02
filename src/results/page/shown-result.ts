import { resultSaved } from '../../core/device/storage-keys';
import { type UnsentResult, unsentResultOf } from '../../core/outbox/unsent-result';
import { page } from '../../core/page';
import { isLessonExpired } from '../../core/platform-time';
import { lessonOnPlatform } from '../../core/session/renew-lesson';
import { currentSession } from '../../core/session/session';
import { wipe } from '../../core/session/wipe';
import { parseStartTimeMs } from '../../domain/basics/dates';
import { isAttemptOf, isRunning } from '../../domain/results/result-row';
import { gradedAnswersOf } from '../../domain/results/result-summary';
import type { Result } from '../../domain/results/result-types';
import { saveResultToCloud } from '../hand-in/hand-in';
import { readRowsOf } from '../hand-in/verify-completed';
import { showSaveNotice } from './save-notice';

function answersText(result: Result): string {
  const answers = gradedAnswersOf(result, currentSession.lesson);
  return JSON.stringify(answers.map(answer => [answer?.selected, answer?.isCorrect, answer?.essayScore]));
}

/** The student may be looking at a score that was graded from what this device alone knows. */
function update(shown: Result, latest: Result): void {
  if (answersText(shown) !== answersText(latest)) page.showResults(Object.assign(shown, latest));
}

/** Nothing of it may come back with a reload: its student can take the lesson again. */
function showReset(shown: Result): void {
  page.markDeviceFreshForNextLogin();
  page.showResults(Object.assign(shown, { isReset: true }));
}

/** The session's result, if it is this one. By the time it is sent, somebody else may be signed in here. */
function shownResult({ result }: UnsentResult): Result | undefined {
  const { completedResult: shown, lesson } = currentSession;
  return lesson && shown && isAttemptOf(shown, result.studentLrn, result.lessonId) ? shown : undefined;
}

/** Shows what a result has come to on its way. `row` is the platform's, once it is `confirmed`. */
export function followResult(record: UnsentResult, row?: Result): void {
  const shown = shownResult(record);
  if (!shown) return;
  if (record.stage === 'deleted') showReset(shown);
  else if (!row) update(shown, record.result);
  else {
    update(shown, row);
    Object.assign(shown, { id: row.id, cloudSaved: true });
    delete shown.cloudSaveError;
    // The next visit asks the platform: the teacher may have scored an essay by then, or allowed another try.
    const { studentLrn: lrn, lessonId, lessonCode } = shown;
    wipe(resultSaved({ lrn, lessonId, lessonCode }));
    page.markDeviceFreshForNextLogin();
  }
}

export function noteFailure(record: UnsentResult, { message }: Error): void {
  const shown = shownResult(record);
  if (!shown) return;
  const cloudSaveAttempts = Number(shown.cloudSaveAttempts ?? 0) + 1;
  Object.assign(shown, { cloudSaved: false, cloudSaveError: message, cloudSaveAttempts });
  showSaveNotice();
}

/**
 * The result on the screen may be old: a reload or a phone brings it back as it was last seen, or another tab has sent
 * it, perhaps with a key or an answer that this one has not heard of. Its essays may have been scored since, or the
 * attempt reset.
 */
export async function renewShownResult(): Promise<void> {
  const { completedResult: shown, lesson } = currentSession;
  if (!lesson || lesson.isDemo || !shown || shown.isReset) return;
  if (unsentResultOf(shown.studentLrn, shown.lessonId)) return;
  const rows = await readRowsOf(shown, lesson).catch(() => undefined);
  if (!rows || shown !== currentSession.completedResult) return;
  if (!rows.length) {
    // Results also go with their lesson, and in time after its end. Then their students keep what they have.
    const lessonNow = await lessonOnPlatform(lesson).catch(() => undefined);
    const isOpen = lessonNow && lessonNow !== 'deleted' && !isLessonExpired(lessonNow);
    if (isOpen && shown === currentSession.completedResult) showReset(shown);
    return;
  }
  const storedResult = rows.find(row => !isRunning(row));
  if (storedResult) {
    shown.cloudSaved = true;
    update(shown, storedResult);
  } else if (
    !shown.cloudSaved &&
    rows.every(row => parseStartTimeMs(row.startTime) < parseStartTimeMs(shown.date))
  ) {
    // Its attempt is still open there: a full device has lost what waited to be sent, and only this page has the answers.
    void saveResultToCloud(shown, lesson);
  }
}

document.addEventListener('unsent-changed', () => {
  if (!currentSession.completedResult?.cloudSaved) void renewShownResult();
});

document.addEventListener('visibilitychange', () => {
  if (!document.hidden) void renewShownResult();
});
