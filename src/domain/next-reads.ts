import { DAY_MS, isLessonExpired } from './basics/dates';
import { groupBy } from './basics/group-by';
import type { Lesson } from './lessons/lesson';
import { isRunning, lessonIdOf } from './results/result-row';
import type { Result } from './results/result-types';

/** One of the three whole lists, only the new `starts` of attempts, or the id of a lesson whose results are read by themselves. */
export type ListName = 'students' | 'lessons' | 'results' | 'starts' | (string & {});

export const WHOLE_LISTS: ListName[] = ['students', 'lessons', 'results'];

export interface Read {
  list: ListName;
  /** whether a list of the same length will do for the same, where the platform tells no more */
  isLengthEnough: boolean;
}

/** When a list was last read. */
export interface Look {
  at: number;
  /** when it last brought something new */
  newsAt: number;
  /** when it last had to be sent, and how many bytes that took */
  sentAt: number;
  size: number;
  /** when all that it took so far will have kept to `WHOLE_RATE` */
  paidAt: number;
}

export interface Facts {
  lessons: Lesson[];
  results: Result[];
  /** of the whole lists at least */
  looks: Map<ListName, Look>;
  /** lessons that have changed since their results were read, or in which somebody has begun */
  lessonsToRead: Iterable<string>;
  /** whether the platform tells that a list is the same, so that it needn't be sent */
  isComparable: boolean;
  /** when a teacher last asked for news: now, if she waits for them */
  askedAt: number;
  /** when the whole lists were last asked for, and whether they are still on their way */
  loadAt: number;
  isLoading: boolean;
  /** whether the page shows who is answering */
  isWatched: boolean;
  /** whether nobody sees the page */
  isHidden: boolean;
  /** the platform's time */
  date: number;
}

/** Each somewhat below a multiple of the poll's 3 s, so that no poll is missed by a few milliseconds. */
const LIVE_MS = 2000;
const COMPARE_MS = 5000;
const OPEN_MS = 11_000;
const STARTS_MS = 44_000;
const WHOLE_MS = 59_000;

/** A student's page writes every 5 s. An attempt that has been silent for so long was left. */
const LEFT_MS = 120_000;

/** What lists may take from the line, in bytes a second. A teacher often pays for each megabyte. */
const LIVE_RATE = 10_000;
const OPEN_RATE = 2000;
const ASKED_RATE = 25_000;
const WHOLE_RATE = 1000;
const FREE_BYTES = 2000;

/** All results of a big school may be sent twice in a row, and from then on at their rate. */
const AHEAD_MS = 5_000_000;
/** With each poll, of lessons in which nobody is answering: more would hold up what students do. */
const POLL_BYTES = 60_000;

/** A reading just now, which took so many bytes from the line: none where the platform could tell that nothing is new. */
export function noteLook(last: Look | undefined, now: number, bytes: number, isNew: boolean): Look {
  const sent = last && !bytes ? last : { sentAt: now, size: bytes };
  const paidAt = Math.max(now, last?.paidAt ?? 0) + (bytes / WHOLE_RATE) * 1000;
  return { ...sent, at: now, newsAt: last && !isNew ? last.newsAt : now, paidAt };
}

/** A phone that was offline may hand in a day after the end, and an end can be put off on another device. */
const isInUse = (lesson: Lesson, date: number) =>
  lesson.status !== 'draft' && !isLessonExpired(lesson, date - DAY_MS);

/**
 * What a dashboard reads at a poll, every 3 s:
 *
 * | results of                     | lessons with students at work | other lessons in use | all lessons         |
 * |--------------------------------|-------------------------------|----------------------|---------------------|
 * | while students answer          | each time                     | every 12 s           | once a minute       |
 * | while nobody does              |                               |                      | compared every 6 s  |
 * | where nothing can be compared  |                               | every 12 s, by turns | once a minute       |
 *
 * There, until somebody answers, a page that would show it looks for new starts every 45 s.
 *
 * The lists of students and lessons are read as often as the results of other lessons, and with those of all lessons.
 *
 * When the teacher asks, all is due at once. But what has to be sent waits until it has kept to its rate, which falls
 * the longer nothing happens; and while nobody sees the page, only what is short is sent.
 */
export function nextReads(facts: Facts, now: number): Read[] {
  const { looks, askedAt, loadAt, isLoading, isComparable, isWatched, isHidden } = facts;
  const isAsked = askedAt === now;
  const lookAtAll = looks.get('results')!;
  const resultsByLesson = groupBy(facts.results, lessonIdOf);
  /** One that was never read by itself is known from all results. */
  const lookOf = (list: ListName): Look => {
    const share = (resultsByLesson.get(list)?.length ?? 0) / (facts.results.length || 1);
    return looks.get(list) ?? { ...lookAtAll, at: 0, size: lookAtAll.size * share };
  };
  const runningLessons = [...resultsByLesson]
    .filter(([, results]) => results.some(isRunning))
    .map(([id]) => id);
  const liveLessons = runningLessons.filter(id => now - lookOf(id).newsAt < LEFT_MS);

  const activeAt = Math.max(askedAt, ...[...looks.values()].map(({ newsAt }) => newsAt));
  /** 1 within a minute of any news, and less from then on: at least 1/20 */
  const pace = Math.max(1 / 20, Math.min(1, 60_000 / (now - activeAt)));
  /** Whether it is so long since a list was sent that it has kept to its share of the line. */
  const keepsTo = ({ sentAt, size }: Look, rate: number, leastMs = 0) =>
    now - sentAt >= Math.max(leastMs, ((size - FREE_BYTES) / rate) * 1000);
  const isDue = (look: Look, everyMs: number, rate: number) =>
    now - look.at >= everyMs && keepsTo(look, rate);

  // The whole lists. Their length is often enough, but a corrected score can leave it as it was.
  const isAffordable = lookAtAll.paidAt - now < AHEAD_MS;
  const askedRate = isAffordable && !liveLessons.length ? ASKED_RATE : OPEN_RATE;
  const isExactDue = (look: Look) =>
    !isHidden &&
    (isAsked ? keepsTo(look, askedRate, 5000) : keepsTo(look, WHOLE_RATE * pace, WHOLE_MS / pace));
  const readWhole = (list: ListName): Read => ({ list, isLengthEnough: !isExactDue(lookOf(list)) });
  const isComparingAll = isComparable && isAffordable && !liveLessons.length;
  const wholeMs = isAsked ? 0 : isComparingAll ? COMPARE_MS : WHOLE_MS;
  if (!isLoading && now - lookAtAll.at >= wholeMs && (isComparingAll || isExactDue(lookAtAll))) {
    return WHOLE_LISTS.map(readWhole);
  }

  // Lessons in which students are answering.
  const dueLessons = liveLessons.filter(id => isDue(lookOf(id), LIVE_MS, LIVE_RATE / liveLessons.length));
  const readNow = new Set([...dueLessons, ...facts.lessonsToRead]);
  const reads: Read[] = [...readNow].map(list => ({ list, isLengthEnough: false }));
  if (isComparingAll && !isLoading) return reads;

  // The others by turns. Whole lists that are still on their way have changed, and it isn't known yet in which lesson.
  const alarmedAt = Math.max(askedAt, isLoading ? loadAt : 0);
  const isTurn = (look: Look, rate: number) => isDue(look, look.at < alarmedAt ? LIVE_MS : OPEN_MS, rate);
  const lessonsInUse = facts.lessons
    .filter(lesson => isInUse(lesson, facts.date))
    .map(({ id }) => String(id));
  const otherLessons = new Set([...runningLessons, ...lessonsInUse]);
  for (const id of [...liveLessons, ...readNow]) otherLessons.delete(id);
  const otherRate = isComparable ? Number.POSITIVE_INFINITY : (OPEN_RATE * pace) / otherLessons.size;
  let bytesLeft = isHidden ? 0 : POLL_BYTES;
  // The newest results come first, and so do their lessons: the one used last is often given again.
  for (const id of new Set([...resultsByLesson.keys(), ...otherLessons])) {
    const look = lookOf(id);
    const cost = isComparable && looks.has(id) ? 0 : look.size;
    if (!otherLessons.has(id) || !isTurn(look, otherRate) || (cost > FREE_BYTES && bytesLeft <= 0)) continue;
    bytesLeft -= cost;
    reads.push({ list: id, isLengthEnough: true });
  }
  if (isHidden) return reads;
  if (isWatched && !isComparable && !liveLessons.length && now - lookOf('starts').at >= STARTS_MS) {
    reads.push({ list: 'starts', isLengthEnough: true });
  }
  const lists = ['students', 'lessons'].filter(list => isTurn(lookOf(list), WHOLE_RATE * pace));
  return [...reads, ...lists.map(readWhole)];
}
