import type { Lesson } from '../domain/lesson';
import { installSet } from '../domain/question-sets';

/**
 * A lesson under way holds its questions four times, and every key typed stores it: on a cheap phone that
 * would be felt. The authored pages are enough to have the others again.
 */
const SPARED = ['questions', 'questionPages', '_masterPreparedPages'];

/** What the teacher typed has been read into questions long since. */
const withoutSourceText = (name: string, value: unknown) => (name === 'questionsText' ? undefined : value);

const texts = new WeakMap<object, string>();

/** A lesson hardly ever changes, so the text of each of its fields is kept while the field holds the same value. */
export function lessonText(lesson: Lesson): string {
  const isPrepared = Boolean(lesson._originalQuestionPages?.length);
  const fields: string[] = [];
  for (const [name, value] of Object.entries(lesson)) {
    if (isPrepared && SPARED.includes(name)) continue;
    let text: string | undefined;
    if (value && typeof value === 'object') {
      text = texts.get(value) ?? JSON.stringify(value, withoutSourceText);
      texts.set(value, text);
    } else {
      text = JSON.stringify(value);
    }
    if (text !== undefined) fields.push(`${JSON.stringify(name)}:${text}`);
  }
  return `{${fields.join(',')}}`;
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
