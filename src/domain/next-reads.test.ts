import { describe, expect, it } from 'vitest';
import type { Lesson } from './lessons/lesson';
import { type Facts, type ListName, type Look, nextReads, noteLook, type Read } from './next-reads';
import type { Result } from './results/result-types';

const POLL_MS = 3000;
const MINUTE = 60_000;
const HOUR = 60 * MINUTE;
/** What each request and each result take from the line. */
const REQUEST_BYTES = 650;
const RESULT_BYTES = 480;
/** What comes of a long list before the browser has told that its beginning will do. */
const BEGINNING_BYTES = 80_000;

/** What the platform tells of a list without sending it. */
type Told = 'a stamp' | 'its length' | 'nothing';

/** The dashboard of a teacher with 60 lessons, all but two of which have been taken before, and a made-up clock. */
function dashboard(told: Told, earlier = 5000) {
  const result = (lessonId: number, status: Result['status']) => ({ lessonId, status }) as Result;
  const lessons = Array.from({ length: 60 }, (_, n) => ({ id: n + 1, status: 'published' }) as Lesson);
  const results = Array.from({ length: earlier }, (_, n) => result(3 + (n % 58), 'completed'));
  /** how often each list has changed, and what the dashboard has of it */
  const versions = new Map<ListName, number>();
  const known = new Map<ListName, number>();
  const lessonsToRead = new Set<string>();
  const facts: Facts = {
    lessons,
    results: [...results],
    looks: new Map<ListName, Look>(),
    lessonsToRead,
    isComparable: told !== 'nothing',
    askedAt: 0,
    loadAt: 0,
    isLoading: false,
    isWatched: false,
    isHidden: false,
    date: 0,
  };
  let now = 10_000;
  let bytes = 0;

  function findStarts(): void {
    const size = Math.min(results.length * RESULT_BYTES, BEGINNING_BYTES);
    bytes += REQUEST_BYTES + size;
    facts.looks.set('starts', noteLook(facts.looks.get('starts'), now, 0, false));
    for (const result of results)
      if (!facts.results.includes(result)) lessonsToRead.add(String(result.lessonId));
  }

  function read({ list, isLengthEnough }: Read): void {
    if (list === 'starts') {
      findStarts();
      return;
    }
    lessonsToRead.delete(list);
    const version = versions.get(list) ?? 0;
    const isNew = known.get(list) !== version;
    const isSent = isNew || told === 'nothing' || (told === 'its length' && !isLengthEnough);
    const isOf = ({ lessonId }: Result) => list === 'results' || list === String(lessonId);
    const rows = isSent ? results.filter(isOf) : [];
    const size = isSent ? Math.max(20, rows.length * RESULT_BYTES) : 0;
    bytes += REQUEST_BYTES + size;
    known.set(list, version);
    facts.looks.set(list, noteLook(facts.looks.get(list), now, size, isNew));
    if (isNew) facts.results = [...rows, ...facts.results.filter(known => !isOf(known))];
  }
  for (const list of ['students', 'lessons', 'results']) read({ list, isLengthEnough: false });

  return {
    facts,
    /** Somebody begins, or goes on. */
    write(lessonId: number, isStart = false): void {
      if (isStart) results.unshift(result(lessonId, 'in_progress'));
      for (const list of ['results', String(lessonId)]) versions.set(list, (versions.get(list) ?? 0) + 1);
    },
    poll(isAsked = false): ListName[] {
      now += POLL_MS;
      if (isAsked) facts.askedAt = now;
      const reads = nextReads(facts, now);
      reads.forEach(read);
      return reads.map(({ list }) => list);
    },
    /** Polls until a lesson is seen in which somebody is answering, and answers how long that took. */
    secondsUntilSeen(lessonId: number): number {
      const from = now;
      const isSeen = () => facts.results.some(r => r.lessonId === lessonId && r.status === 'in_progress');
      while (!isSeen() && now - from < HOUR) this.poll();
      return (now - from) / 1000;
    },
    /** What the time from now on takes from the line, `work` done before each poll. */
    megabytes(ms: number, work = () => {}): number {
      const from = bytes;
      for (const end = now + ms; now < end; this.poll()) work();
      return (bytes - from) / 1e6;
    },
  };
}

describe.each<[Told, idle: number]>([
  ['a stamp', 2],
  ['its length', 2],
  ['nothing', 4],
])('where the platform tells %s of a list that is the same', (told, idle) => {
  it('an hour in which nobody answers costs little', () => {
    expect(dashboard(told).megabytes(HOUR)).toBeLessThan(idle);
  });

  it('who begins is seen within 15 s, each step at the next poll, and an hour costs less than 60 MB', () => {
    const page = dashboard(told);
    page.megabytes(MINUTE);
    page.write(1, true);
    expect(page.secondsUntilSeen(1)).toBeLessThanOrEqual(15);
    const cost = page.megabytes(HOUR / 2, () => page.write(1));
    page.write(1);
    expect(page.poll()).toContain('1');
    page.write(2, true);
    expect(page.secondsUntilSeen(2)).toBeLessThanOrEqual(15);
    expect(cost + page.megabytes(HOUR / 2, () => page.write(1))).toBeLessThan(60);
  });
});

it.each([400, 5000])(
  'a teacher with %i results who only watches sees within a minute who begins, where nothing is told',
  earlier => {
    const page = dashboard('nothing', earlier);
    page.facts.isWatched = true;
    expect(page.megabytes(HOUR)).toBeLessThan(20);
    page.write(40, true);
    expect(page.secondsUntilSeen(40)).toBeLessThanOrEqual(60);
  },
);

it('an attempt that was left is not followed any more', () => {
  const page = dashboard('a stamp', 100);
  page.write(1, true);
  page.secondsUntilSeen(1);
  page.megabytes(3 * MINUTE);
  expect([page.poll(), page.poll()]).toContainEqual([]);
});

it('corrections that change the list again and again don’t bring all results of a big school each time', () => {
  const page = dashboard('a stamp');
  expect(page.megabytes(HOUR, () => page.write(40))).toBeLessThan(60);
});
