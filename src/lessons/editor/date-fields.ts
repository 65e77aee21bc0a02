/*
 * Moves lesson dates between their stored text and the form's inputs. An input that nobody has
 * touched gives back the stored text itself, so saving doesn't rewrite it in the input's format.
 */
import { lessonFieldValue, parseLessonEndDate, parseLessonStartDate } from '../../domain/basics/dates';
import { field } from '../../ui/elements';
import { forget, remember, untouchedRecord } from './editor-form';

function fillDate(input: HTMLInputElement, stored: string | null, parsed: Date | null): void {
  // Without this, a lesson that has no date could give back the previous one's.
  forget(input);
  input.value = parsed ? lessonFieldValue(parsed) : '';
  if (stored) remember(input, stored);
}

export function fillDates(start: string | null, end: string | null): void {
  fillDate(field('lesson-start-date'), start, parseLessonStartDate(start));
  fillDate(field('lesson-end-date'), end, parseLessonEndDate(end));
}

export function readDate(id: string): string | null {
  const input = field(id);
  return untouchedRecord<string>(input) ?? (input.value || null);
}
