/*
 * Tests the support tools against the browser's real localStorage and caches, with a clock that
 * the tests move by hand. The limiter, the state tree and the store are single shared objects, so
 * what one test leaves in them is there for the next. Only storage, clock and limiter are set
 * afresh before each test.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { KEYS } from '../../core/device/storage-keys';
import { storage } from '../../core/store';
import { PAGE_CACHE } from '../../domain/offline';
import { aLesson, aResult } from '../../testing/records';
import { CacheBuster, noteRelease } from './cache-buster';
import {
  checkDashboardStatus,
  globalSystemHealthCheck,
  verifyDataIsolation,
  verifyStudentTeacherConnection,
} from './diagnostics';
import { RateLimiter } from './rate-limiter';
import { StateManager } from './state-manager';

beforeEach(() => {
  localStorage.clear();
  // Time stands still from here unless a test advances it, so requests made in a row share one
  // timestamp. The limiter is reset after this, with its lists empty at the start of each test.
  vi.useFakeTimers({ now: 1_000_000 });
  RateLimiter.reset();
});
afterEach(() => vi.useRealTimers());

describe('the rate limiter', () => {
  it('refuses the eleventh request of a second, and says how long to wait', async () => {
    const allowed = Array.from({ length: 11 }, () => RateLimiter.isAllowed());
    // Indexes 0 to 9 are the ten allowed by the burst limit; the first refusal is at index 10.
    expect(allowed.indexOf(false)).toBe(10);
    await expect(RateLimiter.fetch('/api')).rejects.toThrow(
      'Rate limit exceeded. Please wait 60 seconds before trying again.',
    );
    // After exactly 1000 ms the ten burst entries are out of the short window, while the long one
    // still holds them: 10 of 100.
    vi.advanceTimersByTime(1000);
    expect(RateLimiter.isAllowed()).toBe(true);
  });

  it('refuses the hundred-and-first request of a minute', () => {
    expect(RateLimiter.getResetTime()).toBe(0);
    for (let sent = 0; sent < 100; sent++) {
      expect(RateLimiter.isAllowed()).toBe(true);
      // Half a second between requests keeps the burst window nearly empty, so only the limit of
      // the minute can refuse.
      vi.advanceTimersByTime(500);
    }
    expect([RateLimiter.isAllowed(), RateLimiter.getRemaining()]).toEqual([false, 0]);
    // The clock goes from 50,000 to 60,000 ms after the first request, which just then leaves the
    // window; 99 remain and one more may go.
    vi.advanceTimersByTime(10_000);
    expect(RateLimiter.isAllowed()).toBe(true);
  });
});

describe('the state tree', () => {
  it('tells the subscribers of the very path and of everything', () => {
    const [exact, parent, all] = [vi.fn(), vi.fn(), vi.fn()];
    const leave = StateManager.subscribe('currentSession.student', exact);
    // Subscribed twice on purpose: the first change calls it twice, and one `leave` removes both
    // entries.
    StateManager.subscribe('currentSession.student', exact);
    StateManager.subscribe('currentSession', parent);
    StateManager.subscribe('*', all);
    StateManager.set('currentSession.student', 'Ana');
    expect(exact).toHaveBeenCalledWith('Ana', null, 'currentSession.student');
    leave();
    StateManager.set('currentSession.student', 'Ben');
    // `exact` heard the first change twice and the second not at all, `parent` heard neither, and
    // `all` heard each change once.
    expect([exact.mock.calls.length, parent.mock.calls.length, all.mock.calls.length]).toEqual([2, 0, 2]);
  });

  it('brings teacher and session back after a reload, and nothing after it was cleared', () => {
    StateManager.set('currentTeacher', { name: 'Ana' });
    StateManager.set('a.b.c', 1);
    expect([StateManager.get('a.b'), StateManager.get('currentStudent.name')]).toEqual([{ c: 1 }, undefined]);
    // Written past `set`, so the saved copy still has the teacher, as it would after a reload.
    StateManager.state.currentTeacher = null;
    StateManager.loadFromStorage();
    expect(StateManager.get('currentTeacher.name')).toBe('Ana');
    StateManager.clear();
    expect([localStorage.getItem(KEYS.state), StateManager.get('currentTeacher')]).toEqual([null, null]);
  });

  it('a reset gives back an empty session and drops everything else', () => {
    StateManager.set('currentSession.student', 'Ana');
    StateManager.reset('currentSession');
    StateManager.reset('activeModal');
    // A path whose parent doesn't exist is left alone: no error, and nothing is created.
    StateManager.reset('missing.path.here');
    expect(StateManager.get('currentSession.student')).toBeNull();
    expect('activeModal' in StateManager.state).toBe(false);
  });
});

it('a new release drops the caches of the old ones, once', async () => {
  vi.useRealTimers();
  await Promise.all(['ovrana-1.0.0', PAGE_CACHE].map(name => caches.open(name)));
  noteRelease();
  await vi.waitFor(async () => expect(await caches.keys()).toEqual([PAGE_CACHE]));
  await caches.open('of somebody else');
  // The release is already noted, so this call leaves the foreign cache in place and two remain.
  // `clearCaches` then removes both, whoever opened them.
  noteRelease();
  expect(await caches.keys()).toHaveLength(2);
  await CacheBuster.clearCaches();
  expect(await caches.keys()).toEqual([]);
});

it('the diagnostics answer on a page without a dashboard', () => {
  vi.spyOn(console, 'log').mockReturnValue();
  // A completed attempt isn't a running one, so the student doesn't count as connected.
  storage.results = [aResult({ status: 'completed', studentLrn: '1' })];
  expect(verifyStudentTeacherConnection('1')).toBe(false);
  storage.results = [aResult({ status: 'in_progress', studentLrn: '1' })];
  expect(verifyStudentTeacherConnection('1')).toBe(true);
  // This page has asked nothing yet.
  expect(globalSystemHealthCheck()).toMatchObject({ currentSession: 'ready', globalStatus: 'OPERATIONAL' });
  const unanswered = {
    name: `${location.origin}/api/results`,
    responseStatus: 0,
  } as PerformanceResourceTiming;
  // Holds for a single call, so only the next health check sees the request with status 0.
  vi.spyOn(performance, 'getEntriesByType').mockReturnValueOnce([unanswered]);
  expect(globalSystemHealthCheck()).toMatchObject({ apiConnectivity: false, globalStatus: 'IMPAIRED' });
  checkDashboardStatus();
  expect(console.log).toHaveBeenCalledWith('Poll period: 3 s, polling: false');
});

it('finds the lessons and results of another teacher among those of the one who is signed in', () => {
  vi.spyOn(console, 'log').mockReturnValue();
  // Nobody is signed in yet, so a result of teacher 2 is no stranger's.
  storage.results = [aResult({ teacherId: 2 })];
  expect(verifyDataIsolation()).toBe(true);
  storage.currentTeacher = { id: 2, email: '', name: 'Ana' };
  expect(verifyDataIsolation()).toBe(true);
  storage.lessons = [aLesson({ teacherId: 3 })];
  expect(verifyDataIsolation()).toBe(false);
  // The lessons are emptied so that only the result of teacher 3 can cause the refusal.
  Object.assign(storage, { lessons: [], results: [aResult({ teacherId: 3 })] });
  expect(verifyDataIsolation()).toBe(false);
});
