import { parseLessonEndDate, parseLessonStartDate } from '../../domain/basics/dates';
import { field } from '../../ui/elements';
import { forget, remember, untouchedRecord } from './editor-form';

const two = (number: number) => String(number).padStart(2, '0');

/** The form of a date-and-time field: local time to the minute. */
function fieldText(date: Date | null): string {
  if (!date) return '';
  const day = `${date.getFullYear()}-${two(date.getMonth() + 1)}-${two(date.getDate())}`;
  return `${day}T${two(date.getHours())}:${two(date.getMinutes())}`;
}

function fillDate(input: HTMLInputElement, stored: string | null, parsed: Date | null): void {
  forget(input);
  input.value = fieldText(parsed);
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
