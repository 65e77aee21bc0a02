import { page } from '../../core/page';
import { confirmedTime, serverNow } from '../../core/platform-time';
import { storage } from '../../core/store';
import { formatTime } from '../../domain/basics/clock';
import { parseStartTimeMs } from '../../domain/basics/dates';
import type { Lesson } from '../../domain/lessons/lesson';
import { USUAL_FIELDS } from '../../domain/lessons/lesson-fields';
import { isRunning, lessonIdOf } from '../../domain/results/result-row';
import type { Result } from '../../domain/results/result-types';

const SHORT_SECONDS = 300;
const SUBMIT_AFTER_MS = 1000;
/** An attempt that could not be ended is left alone for a while. */
const AGAIN_AFTER_MS = 30_000;

const hasStarted = (startTime: unknown) => Boolean(startTime) && startTime !== 'null';

export const lessonWithIdOf = (result: Result): Lesson | undefined =>
  storage.lessons.find(({ id }) => String(id) === lessonIdOf(result));

/** Minutes of an attempt; 0 means no limit. More time that the teacher gave counts also before its student knows. */
function minutesOf(result: Result, lesson = lessonWithIdOf(result)): number {
  const atStart = result.quizTimer ?? lesson?.quizTimer ?? USUAL_FIELDS.quizTimer;
  const limits = [Number(atStart) || 0, Number(lesson?.quizTimer ?? atStart) || 0];
  return limits.includes(0) ? 0 : Math.max(...limits);
}

/** Whole seconds that an attempt still has. */
function secondsOf(startTime: unknown, minutes: number, now: number): number {
  if (!hasStarted(startTime)) return minutes * 60;
  const elapsed = Math.floor((now - parseStartTimeMs(startTime)) / 1000);
  return Math.max(0, minutes * 60 - elapsed);
}

export const isOver = (result: Result, lesson?: Lesson): boolean => {
  const minutes = minutesOf(result, lesson);
  return (
    minutes > 0 && hasStarted(result.startTime) && secondsOf(result.startTime, minutes, confirmedTime()) === 0
  );
};

function write(timerId: string, text: string, isShort: boolean): void {
  const cell = document.getElementById(timerId);
  if (!cell || cell.textContent === text) return;
  cell.textContent = text;
  cell.classList.toggle('short', isShort);
}

/** When an attempt may be ended again. */
const endAgainAt = new Map<Result['id'], number>();

/**
 * How many attempts are ended at once. Browsers send six requests at a time; with more waiting, a row could change between
 * its reading and its writing.
 */
const AT_ONCE = 3;
let underWay = 0;

/** Ends an attempt whose time is over, once. The others of its class wait for the next ticks. */
function end(id: Result['id']): void {
  if (underWay === AT_ONCE || (endAgainAt.get(id) ?? 0) > Date.now()) return;
  underWay += 1;
  endAgainAt.set(id, Number.POSITIVE_INFINITY);
  setTimeout(async () => {
    await page.autoSubmitExpiredAssessment(id);
    underWay -= 1;
    endAgainAt.set(id, Date.now() + AGAIN_AFTER_MS);
    page.loadInProgressTable();
    page.loadResultsTable();
  }, SUBMIT_AFTER_MS);
}

/** One tick of one attempt's countdown. */
export function updateCountdownTimer(
  resultId: Result['id'],
  timerId: string,
  startTime: unknown,
  minutes: number,
): void {
  const seconds = secondsOf(startTime, minutes, serverNow());
  write(timerId, formatTime(seconds), seconds < SHORT_SECONDS);
  if (hasStarted(startTime) && secondsOf(startTime, minutes, confirmedTime()) === 0) end(resultId);
}

let timer: ReturnType<typeof setInterval> | undefined;

function tick(): void {
  const running = storage.currentTeacher ? storage.results.filter(isRunning) : [];
  for (const result of running) {
    const minutes = minutesOf(result);
    const timerId = `timer-${result.id}`;
    if (minutes > 0) page.updateCountdownTimer(result.id, timerId, result.startTime, minutes);
    else write(timerId, 'No limit', false);
  }
  if (running.length) return;
  clearInterval(timer);
  timer = undefined;
}

/** One clock for all attempts. It follows the records, so that an attempt ends on time in any section. */
export function startCountdowns(): void {
  timer ??= setInterval(tick, 1000);
  tick();
}
