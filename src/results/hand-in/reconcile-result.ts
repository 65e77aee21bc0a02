import { getUniqueDeviceId } from '../../core/device/browser-storage';
import type { UnsentResult } from '../../core/outbox/unsent-result';
import { wholeLesson } from '../../core/session/stored-lesson';
import { withKeysOf } from '../../domain/attempts/asked-questions';
import { type Progress, type Reconciled, reconcileAttempt } from '../../domain/attempts/reconcile';
import { parseStartTimeMs } from '../../domain/basics/dates';
import type { Lesson } from '../../domain/lessons/lesson';
import { scoreEssays } from '../../domain/results/grading';
import { assignedSetOf, violationCount } from '../../domain/results/result-row';
import type { GradedAnswer, Result } from '../../domain/results/result-types';
import { gradesOf } from './attempt-result';
import { readRowsOf } from './verify-completed';

/** Reads the rows of a result that was handed in here, and weighs it against them. Fails without a reading. */
export async function reconcileResult(record: UnsentResult): Promise<Reconciled> {
  const { result, lesson, attempt, deviceSwitchCount } = record;
  const handedInAt = parseStartTimeMs(result.date);
  return reconcileAttempt(await readRowsOf(result, lesson), {
    deviceId: getUniqueDeviceId(),
    progress: attempt?.progress ?? { answers: {}, locks: {}, set: assignedSetOf(result) },
    startedAt: attempt?.startedAt ?? handedInAt,
    switchCount: deviceSwitchCount,
    rowId: attempt?.lesson._resultId,
    rowAnswers: attempt?.rowAnswers,
    lesson: attempt?.lesson,
    handedInAt,
  });
}

function gradeAgain(result: Result, lesson: Lesson, { answers, set }: Progress): void {
  Object.assign(result, gradesOf(wholeLesson({ ...lesson }, set), answers, set));
}

/** The teacher may have scored what the dashboard had handed in. That counts for essays whose text is still the same. */
function essayScoresIn({ answers: scoredAnswers }: Result, { answers }: Result) {
  if (!Array.isArray(scoredAnswers) || !Array.isArray(answers)) return;
  const isSame = (one: GradedAnswer) => (other?: GradedAnswer) =>
    other?.question === one.question && other.selected === one.selected;
  const essays = answers.filter(({ type }) => type === 'essay');
  const scores = essays.map(essay => scoredAnswers.find(isSame(essay))?.essayScore);
  return scores.some(score => score != null) ? scoreEssays(answers, scores) : undefined;
}

/** Puts into the record what the row knows beyond it: later answers, violations and changes of device. */
export function mergeRow(record: UnsentResult, row: Result, { progress }: Reconciled): void {
  const { result, attempt } = record;
  record.deviceSwitchCount = Math.max(record.deviceSwitchCount, row.deviceSwitchCount ?? 0);
  if (violationCount(row) > violationCount(result)) result.violationReport = row.violationReport;
  if (attempt && progress !== attempt.progress) gradeAgain(result, attempt.lesson, progress);
  Object.assign(result, essayScoresIn(row, result));
}

/** The teacher may have put a key right since the attempt began, and a stored result is never graded again. */
export function gradeByCurrentKeys({ result, attempt }: UnsentResult, lesson: Lesson | undefined): void {
  if (!attempt || !lesson) return;
  attempt.lesson = withKeysOf(lesson, attempt.lesson);
  gradeAgain(result, attempt.lesson, attempt.progress);
}
