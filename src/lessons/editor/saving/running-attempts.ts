import { apiClient } from '../../../core/api/client';
import { type Lesson, questionItems } from '../../../domain/lessons/lesson';
import { textOf } from '../../../domain/lessons/reconcile';
import { readResult } from '../../../domain/results/result';
import { isRunning } from '../../../domain/results/result-row';

const CONSEQUENCE = `They go on with the questions as they were, and are graded by the new answer key. Whoever changes to another device gets the changed questions there: each answer stays with its question, and what is new or reads differently has to be answered again.

Save the changed questions anyway?`;

/** The sets are shuffled page by page, so moving a question to another page changes them too. */
const questionsOf = (lesson: Lesson) =>
  textOf([lesson.questionPages?.map(({ questions }) => questions.length) ?? [], questionItems(lesson)]);

/** Read now: somebody may have started since the last poll. Empty when nobody is taking the lesson. */
export async function whoIsTaking({ id }: Lesson): Promise<string> {
  try {
    const { results } = await apiClient.getResults(undefined, id);
    const count = results.map(row => readResult(row)).filter(isRunning).length;
    if (!count) return '';
    return `${count} ${count === 1 ? 'student is' : 'students are'} taking this assessment right now`;
  } catch {
    return 'It could not be checked whether students are taking this assessment';
  }
}

/** Asks the teacher before a change to the questions can scramble attempts that are running. */
export async function mayChangeQuestions(stored: Lesson, changed: Lesson): Promise<boolean> {
  if (questionsOf(stored) === questionsOf(changed)) return true;
  const who = await whoIsTaking(stored);
  return !who || confirm(`⚠️ ${who}, and you have changed its questions.\n\n${CONSEQUENCE}`);
}
