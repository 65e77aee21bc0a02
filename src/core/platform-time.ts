import * as dates from '../domain/basics/dates';

/**
 * The platform's clock. Devices are often minutes off, and some are days off, so nothing asks theirs whether a
 * lesson or an attempt has begun, ended or expired.
 *
 * Replies name the time, and two clocks carry it on. The page's own count can't be set, but stands still while a phone
 * sleeps or no page is open: it tells what the time is at least (`leastTime`). The device's clock goes on through a
 * sleep and, by its distance from the platform's, tells what the time is (`serverNow`), until somebody sets it. The next
 * reply puts that right.
 */

/** The time as it was last known, and the page's count at that moment. */
let knownTime = 0;
let knownTimeTicks = 0;
/** Until a reply has told this page the time, it goes by what the page before it knew. */
let isConfirmed = false;
/** The platform's clock less the device's. */
let clockOffset = 0;

/** What the platform's time is at least. */
export const leastTime = (): number => knownTime && knownTime + performance.now() - knownTimeTicks;

/**
 * The platform's time, for what refuses somebody or can't be undone: 0 until this page has been told it, so that
 * nothing has ended and nothing is old.
 */
export const confirmedTime = (): number => (isConfirmed ? leastTime() : 0);

/** False while the platform's time isn't known, too. */
export const isLessonExpired = (lesson: Parameters<typeof dates.isLessonExpired>[0]): boolean =>
  dates.isLessonExpired(lesson, confirmedTime());

/** The platform's time as well as this page knows it: for stamps, and for the seconds that an attempt has left. */
export function serverNow(): number {
  if (isSetRight()) shiftClock(0);
  return Date.now() + clockOffset;
}

/** What devices tell each other and the dashboard of a moment is in the platform's time. */
export const toPlatformTime = (ms: number): number => ms + clockOffset;
export const toDeviceTime = (ms: number): number => ms - clockOffset;

const listeners: ((shiftMs: number) => void)[] = [];

/** Calls when the device's clock turns out to have been set: a moment noted in its time is now `shiftMs` later. */
export function onClockSet(listener: (shiftMs: number) => void): void {
  listeners.push(listener);
}

/** Replies name whole seconds and take a while; a clock that followed each of them would jump. */
const CLOCK_STEP_MS = 2000;

function shiftClock(offset: number): void {
  const shift = clockOffset - offset;
  if (Math.abs(shift) < CLOCK_STEP_MS) return;
  clockOffset = offset;
  for (const listener of listeners) listener(shift);
}

const HALF_HOUR_MS = 1_800_000;

/** Whoever sets a clock by hand reads another one, and takes a while. */
const SET_BY_HAND_MS = 300_000;

/**
 * Phones set a clock that was far off right without a line for data. It is then ahead of the least time by what they have
 * slept. One that was left alone is still behind it, or ahead by all that it was off.
 */
function isSetRight(): boolean {
  const wasOff = Math.abs(clockOffset);
  const ahead = Date.now() - leastTime();
  return wasOff > HALF_HOUR_MS && ahead > -SET_BY_HAND_MS && ahead < wasOff - SET_BY_HAND_MS;
}

function noteTime(time: number): void {
  knownTime = time;
  knownTimeTicks = performance.now();
}

/**
 * A page loaded offline goes by the offset and the least time that the one before it knew as it was saved. Time never
 * runs back: a clock that has been set back since gives nobody more of it.
 */
export function restoreClockOffset(kept: unknown, least: unknown): void {
  if (isConfirmed) return;
  noteTime(Number(least) || 0);
  clockOffset = Number(kept) || 0;
  if (isSetRight()) clockOffset = 0;
  clockOffset = Math.max(clockOffset, knownTime - Date.now());
}

/** A reply names a time that is past by as long as its way took. So what was known before it may tell more. */
const LATE_MS = 15_000;

function setClock(date: number): void {
  const least = leastTime();
  const isLate = date < least && least - date < LATE_MS;
  isConfirmed = true;
  noteTime(isLate ? least : date);
  shiftClock(knownTime - Date.now());
}

const PAGES_LIMIT_MS = 5000;
const RENEW_MS = 60_000;

/** The pages' own server: it always tells the time, and `HEAD` goes past the service worker and its copies. */
async function askPagesServer(): Promise<void> {
  const signal = AbortSignal.timeout(PAGES_LIMIT_MS);
  const reply = await fetch('/', { method: 'HEAD', cache: 'no-store', signal }).catch(() => null);
  const date = Date.parse(reply?.headers.get('Date') ?? '');
  if (date) setClock(date);
}

let asking: Promise<void> | undefined;

function renew(): Promise<void> {
  asking ??= askPagesServer().finally(() => {
    asking = undefined;
  });
  return asking;
}

/** Whether the time was never told, or the device's clock has been set since. After a sleep it looks the same. */
const isInDoubt = (): boolean => Math.abs(serverNow() - confirmedTime()) > 2 * CLOCK_STEP_MS;

/** Waits until the platform's time is known, unless it can't be: for a page that has asked the platform nothing yet. */
export async function confirmTime(): Promise<void> {
  if (isInDoubt()) await renew();
}

/**
 * Takes the time that a reply of the platform names. Browsers hide it (NaN) from pages of another origin unless
 * the platform exposes it; such a reply waits until the pages' server has told the time instead, if it is in doubt.
 */
export async function noteReplyDate(date = 0): Promise<void> {
  if (date) setClock(date);
  else if (Number.isNaN(date) && performance.now() - knownTimeTicks > RENEW_MS) void renew();
  await confirmTime();
}
