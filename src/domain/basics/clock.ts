const twoDigits = (value: number) => String(Math.floor(value)).padStart(2, '0');

/** "m:ss"; what is no number counts as 0. */
export function formatTime(seconds: unknown): string {
  const total = Math.floor(Number(seconds) || 0);
  return `${Math.floor(total / 60)}:${twoDigits(total % 60)}`;
}

/** "mm:ss"; the minutes are not wrapped at 60. */
export const formatMinutes = (seconds: number): string =>
  [seconds / 60, seconds % 60].map(twoDigits).join(':');

/** "hh:mm:ss"; the hours are not wrapped at 24. */
export const formatHours = (seconds: number): string =>
  `${twoDigits(seconds / 3600)}:${formatMinutes(seconds % 3600)}`;

/** The value of a date field, by the device's calendar. */
export const dateFieldValue = (date: Date): string =>
  [date.getFullYear(), date.getMonth() + 1, date.getDate()].map(twoDigits).join('-');
