import { getUniqueDeviceId } from '../core/device/browser-storage';
import type { UnsentResult } from '../core/outbox/unsent-result';
import { page } from '../core/page';
import { attemptOnDevice } from '../core/session/attempt-on-device';
import { currentSession } from '../core/session/session';
import { lessonText, wholeLesson } from '../core/session/stored-lesson';
import { type Reconciled, reconcileAttempt } from '../domain/attempts/reconcile';
import { deviceSwitch, reportOf, violationCount } from '../domain/attempts/violation-report';
import { parseStartTimeMs } from '../domain/basics/dates';
import type { Row } from '../domain/basics/wire';
import type { Lesson } from '../domain/lessons/lesson';
import { assignedSetOf, isAttemptOf } from '../domain/results/result-row';
import type { GradedList, Result } from '../domain/results/result-types';
import { gradesOf } from './attempt-result';
import { rowsOf } from './dashboard-sync';

/** The session's attempt as it ends, for the record that waits to be sent. */
export function endedAttempt(lesson: Lesson): UnsentResult['attempt'] {
  const { progress, startedAt, rowAnswers } = attemptOnDevice();
  return {
    progress: structuredClone(progress),
    startedAt,
    rowAnswers,
    lesson: JSON.parse(lessonText(lesson)),
  };
}

/** Reads the rows of a result that was handed in here, and weighs it against them. Fails without a reading. */
export async function reconcileResult(record: UnsentResult): Promise<Reconciled> {
  const { result, lesson, attempt, deviceSwitchCount } = record;
  const handedInAt = parseStartTimeMs(result.date);
  return reconcileAttempt(await rowsOf(result, lesson), {
    deviceId: getUniqueDeviceId(),
    progress: attempt?.progress ?? { answers: {}, locks: {}, set: assignedSetOf(result) },
    startedAt: attempt?.startedAt ?? handedInAt,
    switchCount: deviceSwitchCount,
    rowId: attempt?.lesson._resultId,
    rowAnswers: attempt?.rowAnswers,
    handedInAt,
  });
}

const given = ({ answers }: Result) =>
  JSON.stringify((answers as GradedList).map(answer => answer?.selected));

/** The student may be looking at a score that was graded from this device's answers alone. */
export function updateShownResult(result: Result): void {
  const shown = currentSession.completedResult;
  if (!shown || !isAttemptOf(shown, result.studentLrn, result.lessonId)) return;
  if (given(shown) !== given(result)) page.showResults(Object.assign(shown, result));
}

/** Puts into the record what the row knows beyond it: later answers, violations and changes of device. */
export function mergeRow(record: UnsentResult, row: Row, { progress }: Reconciled): void {
  const { result, attempt } = record;
  const { switched, count } = deviceSwitch(row);
  record.deviceSwitched ||= switched;
  record.deviceSwitchCount = Math.max(record.deviceSwitchCount, count);
  if (violationCount(reportOf(row)) > violationCount(reportOf(result)))
    result.violationReport = reportOf(row);
  if (!attempt || progress === attempt.progress) return;

  const grades = gradesOf(wholeLesson({ ...attempt.lesson }, progress.set), progress.answers, progress.set);
  updateShownResult({ ...result, ...grades });
  Object.assign(result, grades);
}
