/** Counts as more time than any attempt takes, so "is the time over" needs no special case for it. */
export const NO_LIMIT = Number.POSITIVE_INFINITY;

/**
 * Whole seconds left of an attempt that began at `start` (milliseconds) on a lesson of `minutes`.
 * A device whose clock is behind never shows more than the full time.
 */
export function secondsLeft(minutes: unknown, start: number, now = Date.now()): number {
  const total = Number(minutes) * 60;
  if (!(total > 0)) return NO_LIMIT;
  return Math.min(total, Math.max(0, total - Math.floor((now - start) / 1000)));
}
