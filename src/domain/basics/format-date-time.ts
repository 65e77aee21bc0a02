import { MANILA } from './dates';

/** A stored date as this browser writes day and time, in Manila's time like the lessons' dates beside it. */
export function formatDateTime(value: unknown, missing = 'N/A'): string {
  const date = new Date(value as string);
  return !value || Number.isNaN(date.getTime())
    ? missing
    : date.toLocaleString(undefined, { timeZone: MANILA });
}
