import type { LockMap } from '../../domain/attempts/attempt';
import { secondsLeft } from '../../domain/attempts/attempt-clock';
import type { Lesson, LessonVideo } from '../../domain/lessons/lesson';
import { USUAL_FIELDS } from '../../domain/lessons/lesson-fields';
import type { AnswerMap, Result } from '../../domain/results/result-types';
import { Lifetime } from '../lifetime';
import { page } from '../page';
import { isLessonExpired, onClockSet } from '../platform-time';

/** The signed-in student. `lrn` is the roster's, whatever was typed at sign-in. */
export interface SessionStudent {
  id?: number | string;
  lrn: string;
  name?: string;
  teacherId?: number;
  /** the demonstration's student only */
  gradeLevel?: string;
  section?: string;
  email?: string;
  isDemo?: boolean;
}

type Timer = ReturnType<typeof setInterval> | null;

/** A student's session and running attempt. */
export interface Session {
  student: SessionStudent | null;
  lesson: Lesson | null;
  assessmentStarted: boolean;
  /** milliseconds; a stored text until the attempt is restored (see `parseStartTimeMs`) */
  quizStartTime: number | string | null;
  currentAnswers: AnswerMap;
  lockedAnswers: LockMap;
  lifelineCredits: number;
  currentQuizPage: number | null;
  totalQuizPages: number;
  assignedSet: string | null;
  /** the results lock: from then on the student can only log out */
  showingResults: boolean;
  completedResult: Result | null;
  videoCompleted: boolean;
  isRewatching: boolean;
  lessonExpired?: boolean;
  videos?: LessonVideo[];
  currentVideoIndex: number;
  youtubePlayer: { destroy(): void } | null;
  timerInterval: Timer;
  autoSaveInterval: Timer;
  cloudAutoSaveInterval: Timer;
  videoCheckInterval: Timer;
  isSubmitting?: boolean;
  isSavingProgress?: boolean;
  /** brought back by a page load or a sign-in, and nobody has answered since: it may be a classmate who is there */
  isBroughtBack?: boolean;
  deviceSwitchCount?: number;
  /** what the attempt's row holds, as this device last read or wrote it */
  rowAnswers?: AnswerMap;
  isDemo?: boolean;
  startTime?: number;
  noSaveResults?: boolean;
}

export const emptySession = (): Session => ({
  student: null,
  lesson: null,
  assessmentStarted: false,
  quizStartTime: null,
  currentAnswers: {},
  lockedAnswers: {},
  lifelineCredits: USUAL_FIELDS.lifelineCredits,
  currentQuizPage: null,
  totalQuizPages: 1,
  assignedSet: null,
  showingResults: false,
  completedResult: null,
  videoCompleted: false,
  isRewatching: false,
  currentVideoIndex: 0,
  youtubePlayer: null,
  timerInterval: null,
  autoSaveInterval: null,
  cloudAutoSaveInterval: null,
  videoCheckInterval: null,
});

/** Read it by name at the moment of use: it is replaced whole when another session begins. */
export let currentSession: Session = emptySession();

/** Ends when another session takes the place of the current one. */
export const sessionLife = new Lifetime();

export function replaceSession(session: Session): void {
  currentSession = session;
  sessionLife.end();
}

Object.defineProperty(page, 'currentSession', {
  configurable: true,
  get: () => currentSession,
  set: replaceSession,
});

onClockSet(shiftMs => {
  if (typeof currentSession.quizStartTime === 'number') currentSession.quizStartTime += shiftMs;
});

export function isAssessmentInProgress(): boolean {
  const { student, lesson, assessmentStarted, showingResults } = currentSession;
  return Boolean(student && lesson && assessmentStarted === true && !showingResults);
}

/** Whether an attempt is open whose answers count: it is not being handed in. */
export const canAnswer = (): boolean => isAssessmentInProgress() && !currentSession.isSubmitting;

/**
 * Seconds that the open attempt has left; `NO_LIMIT` where the lesson sets none. The start can lie below 0: a phone
 * whose battery was empty counts from 1970.
 */
export const timeLeft = (): number =>
  secondsLeft(currentSession.lesson?.quizTimer, Number(currentSession.quizStartTime));

export const LESSON_ENDED =
  'This lesson has expired. Only students who completed the assessment can view their scores.';
export const SUBMISSIONS_CLOSED = 'This lesson has expired. Assessment submissions are no longer accepted.';

/** An ended lesson stays open to the attempt under way, and to nobody else. */
export const isClosedToStudent = (lesson: Lesson | null): boolean =>
  isLessonExpired(lesson) && !isAssessmentInProgress();

const TIMERS = ['timerInterval', 'autoSaveInterval', 'cloudAutoSaveInterval', 'videoCheckInterval'] as const;

export function stopSessionTimers(...names: (typeof TIMERS)[number][]): void {
  for (const name of names.length ? names : TIMERS) {
    clearInterval(currentSession[name] ?? undefined);
    currentSession[name] = null;
  }
}
