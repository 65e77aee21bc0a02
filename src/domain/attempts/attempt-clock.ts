import { parseStartTimeMs } from '../basics/dates';
import { isRunning } from '../results/result-row';
import type { Result } from '../results/result-types';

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

/** Two heartbeats on a slow line. */
const AT_WORK_MS = 15_000;

/** Some device has written the running attempt a moment ago. */
export function isAtWork({ status, startTime, timeTaken }: Result, now: number): boolean {
  const writtenAt = parseStartTimeMs(startTime) + (timeTaken ?? 0) * 1000;
  return isRunning({ status }) && Boolean(startTime) && now - writtenAt < AT_WORK_MS;
}
