import { readAttemptRows } from '../../core/api/attempt-rows';
import { page } from '../../core/page';
import { confirmedResult } from '../../core/session/confirmed-result';
import { saveSession } from '../../core/session/save-session';
import { currentSession, SUBMISSIONS_CLOSED } from '../../core/session/session';
import { storage } from '../../core/store';
import { withTimeout } from '../../core/with-timeout';
import { isLessonExpired } from '../../domain/dates';
import { readOwnResult } from '../../domain/results/result';
import { busyButton } from '../../ui/submit-button';
import { loadQuiz } from '../questions/question-screen';
import { showQuestionScreen } from '../screen';
import { startAttemptServices } from './attempt-services';
import { deviceSync } from './device-sync';
import { saveAssessmentStartToCloud } from './heartbeat';
import { closeAssessmentInstructions } from './instructions';
import { ownRow } from './own-row';

const READING_MS = 5000;

/** What the sign-in read may be an hour old, and the attempt may run on another device by now. */
async function reloadResults(): Promise<void> {
  const { student, lesson } = currentSession;
  if (!student || !lesson || page.isDemoSession()) return;
  deviceSync.forgetReading();
  try {
    const attempt = { lrn: student.lrn, lessonId: lesson.id, teacherId: student.teacherId };
    const rows = await withTimeout(READING_MS, readAttemptRows(attempt));
    storage.results = rows.map(row => readOwnResult(row, lesson, student.lrn));
    deviceSync.noteReading();
  } catch (error) {
    console.warn('☁️ The start goes by what the sign-in has read:', (error as Error).message);
  }
}

/** Shows what stands in the way of a start. Answers whether something does. */
function isRefused(): boolean {
  const { showingResults, completedResult, lessonExpired, assessmentStarted, lesson } = currentSession;
  if (showingResults || completedResult) {
    if (completedResult) page.showResults(completedResult, lessonExpired);
    return true;
  }
  if (assessmentStarted || !lesson) return true;
  if (!isLessonExpired(lesson)) return false;
  closeAssessmentInstructions();
  page.refuseStudent(SUBMISSIONS_CLOSED);
  return true;
}

/** Goes on with an attempt that the platform holds, or begins one. */
function beginAttempt(): void {
  const session = currentSession;
  const row = ownRow();
  if (row?.startTime) void page.takeCloudRow(row);
  else {
    Object.assign(session, {
      assessmentStarted: true,
      quizStartTime: Date.now(),
      currentAnswers: {},
      currentQuizPage: 1,
    });
  }
  Object.assign(session, { showingResults: false, completedResult: null, isRewatching: false });
  saveSession();
}

let isStarting = false;

export async function startAssessment(): Promise<void> {
  if (isStarting || isRefused()) return;
  const session = currentSession;
  isStarting = true;
  const button = document.getElementById('modal-start-assessment-btn') as HTMLButtonElement | null;
  const dialog = button?.closest('.modal.active');
  const ready = busyButton(button, 'Starting...');
  await reloadResults();
  ready();
  isStarting = false;
  const isCancelled = dialog && !dialog.classList.contains('active');
  if (isCancelled || session !== currentSession || isRefused()) return;

  closeAssessmentInstructions();
  const result = confirmedResult();
  if (result) {
    page.showResults(result);
    return;
  }
  showQuestionScreen();
  beginAttempt();
  // The questions don't wait for the platform. What couldn't be read is left to the first heartbeat: an
  // empty attempt must not be written over one that runs elsewhere.
  if (deviceSync.hasRead || ownRow()) {
    saveAssessmentStartToCloud().catch(error => console.error('❌ Error saving assessment start:', error));
  }
  startAttemptServices();
  history.pushState({ assessmentActive: true }, '', location.href);
  loadQuiz();
  scrollTo(0, 0);
  document.querySelector<HTMLElement>('#quiz-questions .question-card')?.focus({ preventScroll: true });
}

/** Silences the lesson's videos before the questions. */
export function stopAllVideoPlayback(): void {
  const { youtubePlayer, videoCheckInterval } = currentSession;
  const player = youtubePlayer as { stopVideo?(): void } | null;
  try {
    player?.stopVideo?.();
  } catch (error) {
    console.warn('⚠️ The video player could not be stopped', error);
  }
  const video = document.getElementById('lesson-video') as HTMLVideoElement | null;
  if (video) {
    video.pause();
    video.currentTime = 0;
  }
  document.getElementById('video-container')?.replaceChildren();
  clearInterval(videoCheckInterval ?? undefined);
  currentSession.videoCheckInterval = null;
}
