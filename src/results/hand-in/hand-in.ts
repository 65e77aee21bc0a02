import { resultSaved } from '../../core/device/storage-keys';
import { keepUnsent, sendNow } from '../../core/outbox/outbox';
import {
  UNSENT_RESULT,
  type UnsentResult,
  unsentResultId,
  unsentResultOf,
} from '../../core/outbox/unsent-result';
import { page } from '../../core/page';
import { attemptOnDevice } from '../../core/session/attempt-on-device';
import { saveSession } from '../../core/session/save-session';
import { currentSession } from '../../core/session/session';
import { lessonText } from '../../core/session/stored-lesson';
import { wipe } from '../../core/session/wipe';
import { noteListChange, storage } from '../../core/store';
import type { Lesson } from '../../domain/lessons/lesson';
import { isAttemptOf } from '../../domain/results/result-row';
import type { Result } from '../../domain/results/result-types';
import { timeTaken } from './completed-row';

/** What a result was graded from. Once the attempt has left the screen, the session doesn't know it any more. */
function endedAttempt(lesson: Lesson): UnsentResult['attempt'] {
  if (!currentSession.assessmentStarted) return;
  const { progress, startedAt, rowAnswers } = attemptOnDevice();
  return { progress, startedAt, rowAnswers, lesson: JSON.parse(lessonText(lesson)) };
}

/**
 * Takes from the session all that sending its result will ever need: by the time it is sent, somebody else may
 * be signed in here.
 */
function recordOf(result: Result, lesson: Lesson): UnsentResult {
  const { student, deviceSwitchCount } = currentSession;
  const teacherId = lesson.teacherId ?? student?.teacherId ?? storage.currentTeacher?.id;
  const { id, title, code, quizTimer } = lesson;
  return {
    stage: 'kept',
    result,
    lesson: { id, title, code, quizTimer, teacherId },
    deviceSwitchCount: deviceSwitchCount || result.violationReport?.deviceSwitchCount || 0,
    attempt: endedAttempt(lesson),
  };
}

/**
 * Hands a result in. It is kept before this returns, and from then on the attempt has ended, whatever happens to the
 * connection, the page or the browser. Answers nothing if it has to wait.
 */
export async function saveResultToCloud(result: Result, lesson: Lesson): Promise<object | undefined> {
  if (page.isDemoSession()) {
    try {
      await page.showDemoResultsPage(result, lesson);
    } catch {
      // The demo's own page could not be fetched; the usual one is here.
      page.showResults(result);
    }
    return page.saveDemoResults(result);
  }
  const { studentLrn: lrn, lessonId, lessonCode } = result;
  const id = unsentResultId(lrn, lessonId);
  const record = recordOf(result, lesson);
  result.timeTaken = timeTaken(record);
  // First: saving the ended session replaces the attempt's copy on the disk.
  if (!keepUnsent(UNSENT_RESULT, id, record)) {
    // On a full device the result takes the place of the attempt that it was made of.
    wipe(resultSaved({ lrn, lessonId, lessonCode }));
    keepUnsent(UNSENT_RESULT, id, record);
  }
  currentSession.showingResults = true;
  currentSession.completedResult = result;
  saveSession();
  storage.results = [...storage.results.filter(row => !isAttemptOf(row, lrn, lessonId)), result];
  noteListChange();

  await sendNow(UNSENT_RESULT, id);
  return unsentResultOf(lrn, lessonId) ? undefined : { success: true, id: result.id };
}
