import { installSet } from '../../domain/attempts/question-sets';
import type { Lesson } from '../../domain/lessons/lesson';

/**
 * A lesson under way holds its questions four times, and every key typed stores it: on a cheap phone that
 * would be felt. The authored pages are enough to have the others again.
 */
const DERIVED_FIELDS = ['questions', 'questionPages', '_masterPreparedPages'];

/** What the teacher typed has been read into questions long since. */
const withoutSourceText = (name: string, value: unknown) => (name === 'questionsText' ? undefined : value);

let lastStored: { lesson: Lesson; values: unknown[]; text: string } | undefined;

/** A lesson hardly ever changes, so its text is kept for as long as its fields hold the same values. */
export function lessonText(lesson: Lesson): string {
  const values = Object.values(lesson);
  const cached =
    lastStored?.lesson === lesson && lastStored.values.length === values.length ? lastStored : undefined;
  if (cached && values.every((value, index) => value === cached.values[index])) return cached.text;

  const isPrepared = Boolean(lesson._originalQuestionPages?.length);
  const fields = Object.entries(lesson).filter(([name]) => !isPrepared || !DERIVED_FIELDS.includes(name));
  const text = JSON.stringify(Object.fromEntries(fields), withoutSourceText);
  lastStored = { lesson, values, text };
  return text;
}

/** A stored lesson with all its questions in place again. */
export function wholeLesson(lesson: Lesson, set: string | null | undefined): Lesson {
  const authoredPages = lesson._originalQuestionPages;
  if (authoredPages?.length && !lesson.questionPages) {
    lesson.questions = authoredPages.flatMap(page => page?.questions ?? []);
    installSet(lesson, set);
  }
  return lesson;
}
