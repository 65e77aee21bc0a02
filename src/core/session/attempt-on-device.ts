import { authoredPages } from '../../domain/attempts/question-sets';
import type { AttemptOnDevice, Progress } from '../../domain/attempts/reconcile';
import { readReport } from '../../domain/attempts/violation-report';
import { parseStartTimeMs } from '../../domain/basics/dates';
import type { Lesson } from '../../domain/lessons/lesson';
import { answerMapOf } from '../../domain/results/result-row';
import type { Result } from '../../domain/results/result-types';
import { getUniqueDeviceId } from '../device/browser-storage';
import { page } from '../page';
import { toDeviceTime, toPlatformTime } from '../platform-time';
import { getLocalAssessmentBackup, type SessionSnapshot } from './save-session';
import { currentSession, type Session, type SessionStudent } from './session';
import { wholeLesson } from './stored-lesson';

/** The session's attempt, as `reconcileAttempt` weighs it. */
export function attemptOnDevice(): AttemptOnDevice {
  const { assessmentStarted, quizStartTime, currentAnswers, lockedAnswers, assignedSet } = currentSession;
  return {
    deviceId: getUniqueDeviceId(),
    progress: {
      answers: (assessmentStarted && currentAnswers) || {},
      locks: (assessmentStarted && lockedAnswers) || {},
      set: assignedSet || 'SET 1',
    },
    startedAt: assessmentStarted ? toPlatformTime(parseStartTimeMs(quizStartTime)) : null,
    switchCount: currentSession.deviceSwitchCount ?? 0,
    rowId: currentSession.lesson?._resultId,
    rowAnswers: currentSession.rowAnswers,
    lesson: currentSession.lesson,
  };
}

/** Keeps what the attempt's row tells, for the next time that the two are weighed. */
export function noteRow(row: Result): void {
  const { deviceSwitchCount = 0 } = currentSession;
  currentSession.deviceSwitchCount = Math.max(deviceSwitchCount, row.deviceSwitchCount ?? 0);
  currentSession.rowAnswers = answerMapOf(row);
}

export function takeProgress({ answers, locks, set }: Progress): void {
  currentSession.currentAnswers = answers;
  currentSession.lockedAnswers = locks;
  currentSession.assignedSet = set;
}

/** What every way back into a kept session takes from its copy, the monitor's record included. */
export function restoreFromSnapshot(snapshot: SessionSnapshot['currentSession']): Partial<Session> {
  const { quizStartTime, clockOffset, violations, violationLog } = snapshot;
  page.antiCheat.takeReport(readReport({ violations, violationLog }));
  return {
    // By this device's clock as it goes now.
    quizStartTime:
      typeof quizStartTime === 'number'
        ? toDeviceTime(quizStartTime + (Number(clockOffset) || 0))
        : (quizStartTime ?? null),
    currentAnswers: snapshot.currentAnswers ?? {},
    lockedAnswers: snapshot.lockedAnswers ?? {},
    currentQuizPage: snapshot.currentQuizPage || 1,
    videoCompleted: snapshot.videoCompleted ?? false,
    isRewatching: snapshot.isRewatching ?? false,
    deviceSwitchCount: snapshot.deviceSwitchCount,
    rowAnswers: snapshot.rowAnswers,
  };
}

/** The lesson as it was just read, with the questions that its student has been answering on this device. */
function withKeptQuestions(
  lesson: Lesson,
  keptLesson: Lesson | null | undefined,
  set: string | null | undefined,
) {
  const _resultId = keptLesson?._resultId;
  if (!keptLesson || !authoredPages(keptLesson).length) return { ...lesson, _resultId };
  const { questions, questionPages, _originalQuestionPages } = wholeLesson(keptLesson, set);
  return { ...lesson, _resultId, questions, questionPages, _originalQuestionPages };
}

/**
 * Attempts are kept under their lesson's code, and many a teacher gives each week's quiz the same. A lesson that was
 * deleted and made anew has another id, too, but its title.
 */
const isOfOtherLesson = (keptLesson: Lesson | null | undefined, { id, title }: Lesson): boolean =>
  Boolean(keptLesson) && String(keptLesson!.id) !== String(id) && keptLesson!.title !== title;

/** What this device kept of an attempt under way, from any of its tabs. It goes on after the lesson's end, too. */
export function keptAttempt({ lrn }: SessionStudent, lesson: Lesson): Partial<Session> {
  const backup = getLocalAssessmentBackup(lrn, lesson.code);
  if (!backup?.assessmentStarted || !backup.quizStartTime || isOfOtherLesson(backup.lesson, lesson))
    return {};
  const { lifelineCredits, assignedSet } = backup;
  return {
    ...restoreFromSnapshot(backup),
    lesson: withKeptQuestions(lesson, backup.lesson, assignedSet),
    assessmentStarted: true,
    ...(assignedSet && { assignedSet }),
    ...(typeof lifelineCredits === 'number' && { lifelineCredits }),
  };
}
