import { formatDay, MANILA, parseStamp } from './dates';

function format(value: unknown, missing: string, write: (date: Date) => string): string {
  const date = new Date(parseStamp(value));
  return !value || Number.isNaN(date.getTime()) ? missing : write(date);
}

/** A stored date as this browser writes day and time, in Manila's time like the lessons' dates beside it. */
export const formatDateTime = (value: unknown, missing = 'N/A'): string =>
  format(value, missing, date => date.toLocaleString(undefined, { timeZone: MANILA }));

/** The same without the time of day. */
export const formatStoredDay = (value: unknown, missing: string): string => format(value, missing, formatDay);
