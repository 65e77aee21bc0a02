import { installSet } from '../../domain/attempts/question-sets';
import type { Lesson } from '../../domain/lessons/lesson';

/**
 * A lesson under way holds its questions four times, and every key typed stores it: on a cheap phone that
 * would be felt. The authored pages are enough to have the others again.
 */
const DERIVED_FIELDS = ['questions', 'questionPages', '_masterPreparedPages'];

/** What the teacher typed has been read into questions long since. */
const withoutSourceText = (name: string, value: unknown) => (name === 'questionsText' ? undefined : value);

let last: { lesson: Lesson; values: unknown[]; text: string } | undefined;

/** A lesson hardly ever changes, so its text is kept for as long as its fields hold the same values. */
export function lessonText(lesson: Lesson): string {
  const values = Object.values(lesson);
  const known = last?.lesson === lesson && last.values.length === values.length ? last : undefined;
  if (known && values.every((value, index) => value === known.values[index])) return known.text;

  const isPrepared = Boolean(lesson._originalQuestionPages?.length);
  const fields = Object.entries(lesson).filter(([name]) => !isPrepared || !DERIVED_FIELDS.includes(name));
  const text = JSON.stringify(Object.fromEntries(fields), withoutSourceText);
  last = { lesson, values, text };
  return text;
}

/** A stored lesson with all its questions in place again. */
export function wholeLesson(lesson: Lesson, set: string | null | undefined): Lesson {
  const authored = lesson._originalQuestionPages;
  if (authored?.length && !lesson.questionPages) {
    lesson.questions = authored.flatMap(page => page?.questions ?? []);
    installSet(lesson, set);
  }
  return lesson;
}
