import { page } from '../../core/page';
import { isLessonExpired } from '../../core/platform-time';
import { attemptOnDevice, keptAttempt } from '../../core/session/attempt-on-device';
import { handedInResult } from '../../core/session/handed-in-result';
import { readOwnRows } from '../../core/session/own-rows';
import { mayHaveChanged, renewLesson } from '../../core/session/renew-lesson';
import { getLocalAssessmentBackup, saveSession } from '../../core/session/save-session';
import {
  currentSession,
  SUBMISSIONS_CLOSED,
  sessionLife,
  stopSessionTimers,
} from '../../core/session/session';
import { withTimeout } from '../../core/with-timeout';
import { reconcileAttempt } from '../../domain/attempts/reconcile';
import type { Lesson } from '../../domain/lessons/lesson';
import type { Result } from '../../domain/results/result-types';
import { busyButton } from '../../ui/waiting/submit-button';
import { loadQuiz } from '../questions/question-screen';
import { showQuestionScreen } from '../screen';
import { startAttemptServices } from './attempt-services';
import { deviceSync, lockResult } from './device-sync';
import { saveAssessmentStartToCloud } from './heartbeat';
import { closeAssessmentInstructions } from './instructions';

const READING_MS = 5000;

/**
 * What the sign-in read may be an hour old, and the attempt may run on another device by now. After a recent
 * reading the questions don't wait for the next: it is then made before the start is written.
 */
async function readBeforeStart(): Promise<Result[] | null> {
  const isKnown = deviceSync.hasJustRead;
  if (page.isDemoSession() || (isKnown && !mayHaveChanged(currentSession))) return null;
  const button = document.getElementById('modal-start-assessment-btn') as HTMLButtonElement | null;
  const endBusy = busyButton(button, 'Starting...');
  const rows = isKnown ? null : withTimeout(READING_MS, readOwnRows()).catch(() => null);
  return sessionLife.during(renewLesson(currentSession).then(() => rows)).finally(endBusy);
}

/** Whether Start would go on with an attempt that another tab or device has begun since this page's sign-in. */
export async function hasBegunAttempt(): Promise<boolean> {
  const { student, lesson } = currentSession;
  if (!student || !lesson) return false;
  if (getLocalAssessmentBackup(student.lrn, lesson.code)?.assessmentStarted) return true;
  deviceSync.forgetReading();
  return Boolean((await readBeforeStart())?.length);
}

/** Shows the result that stands in the way of a start. Answers whether anything does. */
function isRefused(): boolean {
  const { showingResults, completedResult, lessonExpired, assessmentStarted, student, lesson } =
    currentSession;
  if (showingResults || completedResult) {
    if (completedResult) page.showResults(completedResult, lessonExpired);
    return true;
  }
  return assessmentStarted || !student || !lesson;
}

/** Why nobody can begin now. The platform has let the student in, but the teacher may have changed the lesson since. */
function whyClosed(lesson: Lesson): string | undefined {
  if (isLessonExpired(lesson)) return SUBMISSIONS_CLOSED;
  if (lesson.status === 'draft') return 'Your teacher is changing this lesson. Please enter it again later.';
}

/** Goes on with the attempt that this device or the platform holds, or begins one. Not so once it is handed in. */
function beginAttempt(rows: Result[] | null): boolean {
  const session = currentSession;
  deviceSync.forgetReading();
  // Another tab may have begun it since this one was opened.
  Object.assign(session, keptAttempt(session.student!, session.lesson!));
  const { verdict, row } = reconcileAttempt(rows, { ...attemptOnDevice(), isFirstReading: true });
  const result = verdict === 'completed' ? lockResult(row!) : handedInResult();
  if (result) {
    page.showResults(result);
    return false;
  }
  const hasBegun = session.assessmentStarted || verdict === 'takeOver';
  const refusal = hasBegun ? undefined : whyClosed(session.lesson!);
  if (refusal) {
    page.refuseStudent(refusal);
    return false;
  }
  showQuestionScreen();
  if (verdict === 'missing') deviceSync.noteReading();
  if (verdict === 'takeOver') void page.takeCloudRow(row!);
  if (!session.assessmentStarted) {
    session.assessmentStarted = true;
    session.quizStartTime = Date.now();
    session.currentAnswers = {};
    session.currentQuizPage = 1;
  }
  session.isRewatching = false;
  saveSession();
  // The questions don't wait for the platform.
  saveAssessmentStartToCloud(verdict === 'missing').catch(error =>
    console.error('❌ Error saving assessment start:', error),
  );
  return true;
}

let isStarting = false;

export async function startAssessment(): Promise<void> {
  if (isStarting || isRefused()) return;
  const dialog = document.querySelector('#assessment-instructions-modal.active');
  isStarting = true;
  const rows = await readBeforeStart().finally(() => {
    isStarting = false;
  });
  const isCancelled = dialog && !dialog.classList.contains('active');
  if (isCancelled || isRefused()) return;

  closeAssessmentInstructions();
  if (!beginAttempt(rows)) return;
  startAttemptServices();
  history.pushState({ assessmentActive: true }, '', location.href);
  loadQuiz();
  scrollTo(0, 0);
  document.querySelector<HTMLElement>('#quiz-questions .question-card')?.focus({ preventScroll: true });
}

/** Silences the lesson's videos before the questions. */
export function stopAllVideoPlayback(): void {
  const player = currentSession.youtubePlayer as { stopVideo?(): void } | null;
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
  stopSessionTimers('videoCheckInterval');
}
