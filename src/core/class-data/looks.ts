import type { Reply } from '../api/client';
import { isComparable, readingOf } from '../api/polled-lists';

/** What was read when, and what it took from the line. A teacher often pays for each megabyte. */

/** One of the three whole lists, or the id of a lesson whose results were read by themselves. */
export type ListName = 'students' | 'lessons' | 'results' | (string & {});

interface Look {
  at: number;
  bytes: number;
  reply: Reply;
  /** when it last brought something new */
  newsAt: number;
  /** when it last had to be sent, and how long it was */
  sentAt: number;
  size: number;
}

const looks = new Map<ListName, Look>();

/** When something last happened: a list has changed, or the teacher has asked. */
let activeAt = 0;

export function noteActivity(): void {
  activeAt = performance.now();
}

const ACTIVE_MS = 60_000;
const LEAST_PACE = 1 / 20;

/** A part of the usual share of the line: the longer nothing has happened, the less is read to see whether it has. */
const pace = (): number => Math.max(LEAST_PACE, Math.min(1, ACTIVE_MS / (performance.now() - activeAt)));

/** What each of the whole lists may take from the line. */
const BYTES_PER_SECOND = 1000;
/** How often a list is sent at most where its length says that it is the same. */
const EXACT_MS = 60_000;

/** So many bytes at once, and so many more with each second. */
class Allowance {
  private spent = 0;
  private at = 0;

  constructor(
    private atOnce: number,
    private perSecond: number,
  ) {}

  isLeft(pace = 1): boolean {
    const now = performance.now();
    this.spent = Math.max(0, this.spent - ((now - this.at) / 1000) * this.perSecond * pace);
    this.at = now;
    return this.spent < this.atOnce;
  }

  spend(bytes: number): void {
    this.spent += bytes;
  }
}

/** Two readings of some 5,000 results, and another every 40 minutes. */
const forAllResults = new Allowance(5_000_000, 1000);
/** For lessons in which nobody is answering yet. Where lists can be compared, each has to be sent only once. */
const forComparableLessons = new Allowance(100_000, 20_000);
const forOtherLessons = new Allowance(100_000, 2000);
/** Where they can't, the polls use up theirs all the time, and a teacher who presses "Refresh" would see nothing. */
const forAskedLessons = new Allowance(300_000, 5000);
const CHEAP_BYTES = 2000;

export function noteLook(name: ListName, reply: Reply): void {
  const at = performance.now();
  const last = looks.get(name);
  const { bytes } = readingOf(reply);
  const isNew = !last || reply !== last.reply;
  if (name === 'results') forAllResults.spend(bytes);
  if (isNew && last) noteActivity();
  const newsAt = isNew ? at : last.newsAt;
  const sent = last && !bytes ? { sentAt: last.sentAt, size: last.size } : { sentAt: at, size: bytes };
  looks.set(name, { at, bytes, reply, newsAt, ...sent });
}

export const forgetLooks = (): void => looks.clear();
export const forgetLook = (name: ListName): void => void looks.delete(name);

/** Whether a list is to be read again: after `everyMs`, or later if it took more than its share of the line. */
export function isDue(name: ListName, everyMs: number, bytesPerSecond: number): boolean {
  const last = looks.get(name);
  return !last || performance.now() - last.at >= Math.max(everyMs, (last.bytes / bytesPerSecond) * 1000);
}

/** The same for one of the whole lists, where nobody waits for it. */
export const isListDue = (name: ListName, everyMs: number): boolean =>
  isDue(name, everyMs, BYTES_PER_SECOND * pace());

/** Whether it is enough to see that a list is as long as before. A corrected score can leave it so. */
export function mayCompareLength(name: ListName): boolean {
  const { sentAt = 0, size = 0 } = looks.get(name) ?? {};
  const everyMs = Math.max(EXACT_MS, (size / BYTES_PER_SECOND) * 1000) / pace();
  return document.hidden || performance.now() - sentAt < everyMs;
}

/** Otherwise a teacher who has corrected a score on her phone would press in vain. */
const ASKED_MS = 5000;
const ASKED_BYTES_PER_SECOND = 20_000;

/** Whether a teacher who asks gets all results anew, if they take no more than so many bytes. */
export function areResultsDue(most = Number.POSITIVE_INFINITY): boolean {
  const { sentAt = 0, size = 0 } = looks.get('results') ?? {};
  return (
    size <= most && performance.now() - sentAt >= Math.max(ASKED_MS, (size / ASKED_BYTES_PER_SECOND) * 1000)
  );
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
  const bytes = last ? (isComparable ? 0 : last.bytes) : (looks.get('results')?.size ?? 0) * share;
  const incomparable = isAsked ? forAskedLessons : forOtherLessons;
  const isLeft = isComparable ? forComparableLessons.isLeft() : incomparable.isLeft(pace());
  if (bytes > CHEAP_BYTES && (document.hidden || !isLeft)) return false;
  (isComparable ? forComparableLessons : incomparable).spend(bytes);
  return true;
}

/** Whether it costs next to nothing to ask if any result has changed. */
export const isWatchable = (): boolean => isComparable && forAllResults.isLeft();
