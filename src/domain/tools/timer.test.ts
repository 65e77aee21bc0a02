/*
 * Runs the timer without a clock: the tests pass seconds to advance and look at the timer's fields
 * afterwards. The helper starts a timer from typed settings and keeps the field reader, because
 * later phases and restarts ask for the settings again. Changing the typed object during a run
 * therefore acts like a teacher's edit.
 */
import { expect, test } from 'vitest';
import { formatHours } from '../basics/clock';
import { advance, idleTimer, pause, start, type TimerMode } from './timer';

function started(mode: TimerMode, typed: Record<string, string> = {}) {
  const timer = idleTimer(mode);
  // A setting that isn't typed reads as empty text, which makes the timer use its default.
  const fields = (name: string) => typed[name] ?? '';
  start(timer, fields);
  return { timer, fields, pass: (seconds: number) => advance(timer, seconds, fields) };
}

test.each([
  [{ minutes: '90' }, 5400],
  [{ hours: '1', seconds: '12.7' }, 3612],
  [{ minutes: '1', seconds: '-30' }, 30],
  [{ minutes: '-1' }, 0],
  [{}, 0],
])('a countdown of %o lasts %i s', (typed, seconds) => {
  expect(started('countdown', typed).timer).toMatchObject({ remaining: seconds, running: seconds > 0 });
});

test('a countdown turns amber, then red, ends, and starts afresh in the normal colour', () => {
  const { timer, fields, pass } = started('countdown', { minutes: '5' });
  // Of 300 seconds, 31, 30, 11 and 10 are left after these steps, which tests both sides of each
  // colour limit.
  const tones = [269, 1, 19, 1].map(seconds => !pass(seconds) && timer.tone);
  expect(tones).toEqual(['normal', 'warning', 'warning', 'danger']);
  // Only 10 seconds are left; the surplus is ignored because the finished timer no longer runs.
  expect(pass(500)).toBe(true);
  expect(timer).toMatchObject({ running: false, status: "⏰ Time's up!", percentLeft: 0, tone: 'danger' });
  start(timer, fields);
  expect(timer).toMatchObject({ remaining: 300, shownSeconds: 0, tone: 'normal' });
});

test.each<[TimerMode, Record<string, string>, string[]]>([
  [
    'interval',
    { rounds: '2', work: '0' },
    [
      '25 ⚡ Work round 1 of 2',
      '5 ☕ Rest — Round 1 of 2',
      '25 ⚡ Work round 2 of 2',
      '0 🏁 All rounds complete!',
    ],
  ],
  [
    'pomodoro',
    { cycles: '2' },
    [
      '25 🍅 Focus session — Round 1',
      '5 ☕ Short break — Round 1 of 2',
      '25 🍅 Focus session — Round 2 of 2',
      '15 ☕ Long break — 15 min',
      '25 🍅 Focus session — Round 1 of 2',
    ],
  ],
])('the phases of %s with %o', (mode, typed, phases) => {
  const { timer, pass } = started(mode, typed);
  for (const phase of phases) {
    expect(`${timer.remaining / 60} ${timer.status}`).toBe(phase);
    // Passing exactly what remains ends the phase, so the next turn sees the following one at its
    // full length.
    pass(timer.remaining);
  }
});

test('a paused phase goes on with its time and status; an edit counts from the next phase', () => {
  const typed = { work: '1', rest: '2' };
  const { timer, fields, pass } = started('interval', typed);
  // One minute of work and 10 seconds of the two-minute rest are over, which leaves 110.
  pass(70);
  pause(timer);
  Object.assign(typed, { work: '3', rest: '9', rounds: '2' });
  start(timer, fields);
  expect(timer).toMatchObject({ remaining: 110, status: '☕ Rest — Round 1 of 4' });
  pass(110);
  expect(timer).toMatchObject({ remaining: 180, status: '⚡ Work round 2 of 4' });
});

test('the stopwatch never ends, and its hours grow a third digit', () => {
  const { timer, pass } = started('stopwatch');
  // That is 100 hours of 3600 seconds and another 61.
  expect(pass(360_061)).toBe(false);
  expect(formatHours(timer.shownSeconds)).toBe('100:01:01');
});
