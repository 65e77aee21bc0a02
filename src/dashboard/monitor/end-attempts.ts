import { changeResult } from '../../core/class-data/change-result';
import { delay } from '../../core/delay';
import { postReset } from '../../core/device/channel';
import { page } from '../../core/page';
import { serverNow } from '../../core/platform-time';
import { lessonOnPlatform } from '../../core/session/renew-lesson';
import { storage, teacherLife } from '../../core/store';
import { alignAnswers } from '../../domain/attempts/asked-questions';
import { isAtWork } from '../../domain/attempts/attempt-clock';
import { parseStartTimeMs } from '../../domain/basics/dates';
import { messageOf } from '../../domain/basics/errors';
import { isMap, type Row } from '../../domain/basics/wire';
import type { Lesson } from '../../domain/lessons/lesson';
import { isAttemptOf, isRunning, NO_ANSWER } from '../../domain/results/result-row';
import { gradedAnswersOf } from '../../domain/results/result-summary';
import type { GradedList, Result } from '../../domain/results/result-types';
import { whileBusy } from '../../ui/waiting/while-busy';
import { showInAppNotification } from '../live/notifications';
import { endedLessonNote, lessonTitles, resultOf } from '../results/loaded-results';
import { isOver, lessonWithIdOf } from './countdowns';

/** An essay that was written counts until the teacher has read it. */
function withEssays(answers: GradedList): GradedList {
  return answers.map(answer =>
    answer.type === 'essay'
      ? { ...answer, correct: 'Manual grading required', isCorrect: answer.selected !== NO_ANSWER }
      : answer,
  );
}

/** What the row of an attempt that ends here holds from now on. */
function gradeRow(row: Result, lesson?: Lesson): Row {
  if (isMap(row.answers) && !lesson) return { score: 0, total_questions: row.total };
  const graded = gradedAnswersOf(row, lesson);
  const answers = isMap(row.answers) ? withEssays(graded) : graded;
  return {
    score: answers.filter(({ isCorrect }) => isCorrect === true).length,
    total_questions: answers.length,
    answers: JSON.stringify(answers),
    // The student may go on from this row. The locks tell to which questions its answers belong.
    locked_answers: alignAnswers(row, lesson).lockedAnswers,
  };
}

/** Completes an attempt whose time is over, unless its student has, still has time, or is just handing in. */
export async function autoSubmitExpiredAssessment(resultId: Result['id']): Promise<void> {
  const result = resultOf(resultId);
  if (!result || isAtWork(result, serverNow())) return;
  try {
    const lessonHere = lessonWithIdOf(result);
    // She may have given more time or mended a key on another device, as the phones know already.
    const answer = lessonHere && (await lessonOnPlatform(lessonHere));
    const lesson = typeof answer === 'object' ? answer : lessonHere;
    await changeResult(resultId, (row, readAt) => {
      if (!row || !isRunning(row) || !isOver(row, lesson) || isAtWork(row, readAt)) return;
      return {
        ...gradeRow(row, lesson),
        status: 'completed',
        submitted_at: new Date(serverNow()).toISOString(),
        submission_mode: 'timer',
      };
    });
  } catch (error) {
    console.warn('⚠️ An attempt whose time is over could not be completed', messageOf(error));
  }
}

const GOES_ON =
  'The attempt goes on with all its answers. To begin anew, the student closes the page first; then press Reset again.';

const EITHER_WAY =
  'If the page is closed by now, the student can take the assessment again. If it is open, the attempt goes on with all its answers, and you will be told so here.';

/** A student's page that is still open keeps its answers, and writes the deleted row anew within this time. */
const BACK_AFTER_MS = 15_000;

/** By username: closes the notice that the student is still answering. */
const closeNotice = new Map<string, () => void>();

/**
 * The row that comes back has the start of the one that was deleted; a new attempt has another. A dark phone writes it
 * only when somebody takes it up again.
 */
async function tellIfItGoesOn(result: Result): Promise<void> {
  const { studentLrn, studentName, lessonId, startTime } = result;
  const isBack = (row: Result) =>
    isRunning(row) &&
    isAttemptOf(row, studentLrn, lessonId) &&
    Math.abs(parseStartTimeMs(row.startTime) - parseStartTimeMs(startTime)) < 2000;
  do {
    await teacherLife.during(delay(BACK_AFTER_MS));
    if (storage.results.some(isBack)) {
      closeNotice.set(
        studentLrn,
        showInAppNotification(`⚠️ ${studentName} is still answering`, GOES_ON, true),
      );
      return;
    }
  } while (!isOver(result));
}

/** Takes an attempt back, so that its student can begin anew. */
export async function resetStudentAttempt(resultId: Result['id']): Promise<void> {
  const result = resultOf(resultId);
  const whose = result ? `${result.studentName} (${lessonTitles()(result)})\n\n` : '';
  const note = endedLessonNote(result);
  const effect = note ? `.\n\n${note}` : ' and able to take the assessment again.';
  const question = `Are you sure you want to reset this student's attempt? They will be automatically logged out${effect}`;
  if (!confirm(whose + question)) return;
  if (result) closeNotice.get(result.studentLrn)?.();
  let isAnswering: boolean | undefined;
  let row: Result | undefined;
  try {
    const reset = changeResult(resultId, (row, readAt) => {
      if (row) isAnswering = isAtWork(row, readAt);
      return row && !isRunning(row) ? undefined : 'delete';
    });
    row = await whileBusy('Resetting the attempt…', reset);
  } catch (error) {
    console.error('❌ The attempt could not be reset', error);
    alert('Failed to reset student attempt. Please try again.');
    return;
  }
  if (row && !isRunning(row)) {
    page.refreshTeacherDashboard();
    alert(
      'This student has already submitted the assessment. The result was kept; you will find it under Results.',
    );
    return;
  }
  postReset({ studentLrn: result?.studentLrn, lessonId: result?.lessonId, resultId });
  const outcome = note ? `.\n\n${note}` : ' and can now take the assessment again.';
  alert(
    isAnswering
      ? `⚠️ ${result!.studentName} was answering a moment ago.\n\n${EITHER_WAY}\n\n${note}`.trim()
      : `Student attempt has been reset. The student will be logged out${outcome}`,
  );
  if (result?.startTime) tellIfItGoesOn(result).catch(error => console.warn('⚠️', messageOf(error)));
}
