import { serverNow } from '../../../core/platform-time';
import { storage } from '../../../core/store';
import { parseLessonStartDate, parseStamp } from '../../../domain/basics/dates';
import type { Lesson } from '../../../domain/lessons/lesson';
import { gradeAttempt } from '../../../domain/results/grading';
import { isCompleted, lessonIdOf } from '../../../domain/results/result-row';
import type { Result } from '../../../domain/results/result-types';
import { lessonStatus } from '../../lesson-status';

/** What the state on its card means for its students. */
const ACCESS = {
  DRAFT: '',
  Upcoming: 'Students can access it from its start date.',
  Active: 'Students can now access it.',
  Expired: 'Its end date has passed, so students can’t take it.',
};

const answerKeysOf = (lesson: Lesson) => gradeAttempt(lesson, {}).answers.map(({ correct }) => correct);

const resultsOf = ({ id }: Lesson): Result[] =>
  storage.results.filter(result => isCompleted(result) && lessonIdOf(result) === String(id));

/** A result is a list of graded answers. Whoever mends a wrong key must not believe that it is graded anew. */
function oldScoresNote(lesson: Lesson, loaded?: Lesson | null): string {
  if (!loaded || String(answerKeysOf(loaded)) === String(answerKeysOf(lesson))) return '';
  const { length } = resultsOf(lesson);
  return length ? `Results already handed in: ${length}. Their scores stay as they were graded.` : '';
}

/** Last year's lesson gets new dates, and last year's results shut out who has taken it, or has got such a username. */
function oldResultsNote(lesson: Lesson, loaded?: Lesson | null): string {
  if (!loaded || loaded.startDate === lesson.startDate) return '';
  const start = Number(parseLessonStartDate(lesson.startDate));
  const { length } = resultsOf(lesson).filter(({ date }) => parseStamp(date) < start);
  return length
    ? `Results from before its new start: ${length}. These usernames can’t take it again until you delete their results.`
    : '';
}

/** What a teacher reads once her lesson is stored. `fromThere` names what was kept of changes made elsewhere. */
export function savedMessage(
  { lesson, fromThere }: { lesson: Lesson; fromThere: string[] },
  isEdit: boolean,
  loaded?: Lesson | null,
): string {
  const { label } = lessonStatus(lesson, serverNow());
  if (isEdit) {
    const others = `It was also changed elsewhere meanwhile. Kept from there: ${fromThere.join(', ')}.`;
    return [
      '✅ Lesson updated and saved to cloud successfully!',
      label === 'Active' && loaded?.status !== 'draft' ? '' : ACCESS[label],
      oldScoresNote(lesson, loaded),
      oldResultsNote(lesson, loaded),
      fromThere.length ? others : '',
    ]
      .filter(Boolean)
      .join('\n\n');
  }
  return lesson.status === 'draft'
    ? '✅ Lesson saved as draft and uploaded to cloud! You can finish it later.'
    : `✅ Lesson published successfully and uploaded to cloud! ${ACCESS[label]}`;
}
