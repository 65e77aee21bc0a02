import type { Reply } from '../api/client';
import { readingOf } from '../api/polled-lists';

/** What was read when, and what it took from the line. A teacher often pays for each megabyte. */

/** One of the three whole lists, or the id of a lesson whose results were read by themselves. */
export type ListName = 'students' | 'lessons' | 'results' | (string & {});

interface Look {
  at: number;
  bytes: number;
  reply: Reply;
  /** when it last brought something new */
  newsAt: number;
}

const looks = new Map<ListName, Look>();

/** So many bytes at once, and so many more with each second. */
class Allowance {
  private spent = 0;
  private at = 0;

  constructor(
    private atOnce: number,
    private perSecond: number,
  ) {}

  isLeft(): boolean {
    const now = performance.now();
    this.spent = Math.max(0, this.spent - ((now - this.at) / 1000) * this.perSecond);
    this.at = now;
    return this.spent < this.atOnce;
  }

  spend(bytes: number): void {
    this.spent += bytes;
  }
}

/** Two readings of some 5,000 results, and another every 40 minutes. */
const forAllResults = new Allowance(5_000_000, 1000);
/** For lessons in which nobody is answering yet. Where lists are stamped, each has to be sent only once. */
const forStampedLessons = new Allowance(100_000, 20_000);
const forOtherLessons = new Allowance(100_000, 2000);
/** Where they are not, the polls use up theirs all the time, and a teacher who presses "Refresh" would see nothing. */
const forAskedLessons = new Allowance(300_000, 5000);
const CHEAP_BYTES = 2000;

/** Whether the platform stamps its lists (`ETag`), so that a reading without news is free. */
let isStamped = false;
/** The whole list of results, when it last had to be sent. */
let bytesOfAllResults = 0;

export function noteLook(name: ListName, reply: Reply): void {
  const at = performance.now();
  const last = looks.get(name);
  const { bytes, ...reading } = readingOf(reply);
  const isNew = !last || reply !== last.reply;
  isStamped = reading.isStamped;
  if (name === 'results') {
    forAllResults.spend(bytes);
    bytesOfAllResults = bytes || bytesOfAllResults;
  }
  looks.set(name, { at, bytes, reply, newsAt: isNew ? at : last.newsAt });
}

export const forgetLooks = (): void => looks.clear();
export const forgetLook = (name: ListName): void => void looks.delete(name);

/** Whether a list is to be read again: after `everyMs`, or later if it took more than its share of the line. */
export function isDue(name: ListName, everyMs: number, bytesPerSecond: number): boolean {
  const last = looks.get(name);
  return !last || performance.now() - last.at >= Math.max(everyMs, (last.bytes / bytesPerSecond) * 1000);
}

export const lookedAt = (name: ListName): number => looks.get(name)?.at ?? 0;

/** For how long a list has brought nothing new; 0 before it was read. */
export function quietFor(name: ListName): number {
  const last = looks.get(name);
  return last ? performance.now() - last.newsAt : 0;
}

/**
 * Whether a lesson in which nobody is answering may be looked at now; its `share` is its part of all results. One
 * with few results always may.
 */
export function mayLookAt(lessonId: string, share: number, isAsked: boolean): boolean {
  const last = looks.get(lessonId);
  const bytes = last ? (isStamped ? 0 : last.bytes) : bytesOfAllResults * share;
  const unstamped = isAsked ? forAskedLessons : forOtherLessons;
  const allowance = isStamped ? forStampedLessons : unstamped;
  if (bytes > CHEAP_BYTES && (document.hidden || !allowance.isLeft())) return false;
  allowance.spend(bytes);
  return true;
}

/** Whether it costs next to nothing to ask if any result has changed. */
export const isWatchable = (): boolean => isStamped && forAllResults.isLeft();
