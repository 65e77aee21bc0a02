/*
 * Runs `judgeAttempt` over rows as the platform might send them and checks only the finding. Each
 * case lays its own facts over `here`, an attempt on 'phone' that has been read before.
 */
import { expect, test } from 'vitest';
import { type AttemptHere, type Finding, judgeAttempt } from './judge-attempt';

const here: AttemptHere = {
  deviceId: 'phone',
  startedAt: Date.UTC(2025, 2, 4, 5, 0, 0),
  isFirstReading: false,
  isFreshClaim: false,
};
/**
 * As after a reload or a start: no rows read yet, and the claim is new.
 */
const first = { isFirstReading: true, isFreshClaim: true };
/**
 * Starts 3 s after `here`, well within `SAME_START_MS`. The cases with 05:01:06 are 66 s off, just
 * beyond its 60 s.
 */
const running = { status: 'in_progress', active_device_id: 'phone', start_time: '2025-03-04 05:00:03' };
const laptop = { ...running, active_device_id: 'laptop' };
const done = { status: 'completed', active_device_id: 'laptop', submitted_at: '2025-03-04T05:20:00.000Z' };
/**
 * On a first reading, 'timer' on our own device is what sets this apart from a result handed in
 * here.
 */
const byDashboard = { ...done, active_device_id: 'phone', submission_mode: 'timer' };

/**
 * The submission at 05:00:05 lies exactly `SAME_MS` after the start; it has to be later than that
 * to count as this attempt's result.
 */
const cases: [string, object[], Partial<AttemptHere>, Finding][] = [
  ['no row', [], {}, 'missing'],
  ['our own row', [running], {}, 'here'],
  ['our own row after a reload', [running], first, 'here'],
  ['a row without device or start', [{ status: 'in_progress' }], first, 'here'],
  ['another device, after a reload', [laptop], first, 'ahead'],
  ['another start, after a reload', [{ ...running, start_time: '2025-03-04 05:01:06' }], first, 'ahead'],
  ['another start, later on', [{ ...running, start_time: '2025-03-04 05:01:06' }], {}, 'here'],
  ['another device, just taken over from', [laptop], { isFreshClaim: true }, 'here'],
  ['another device', [laptop], {}, 'elsewhere'],
  ['handed in elsewhere', [done], {}, 'completed'],
  ['handed in elsewhere, beside an older row', [running, done], {}, 'completed'],
  ['handed in before this attempt', [{ ...done, submitted_at: '2025-03-04T05:00:05Z' }], {}, 'overruled'],
  ['handed in by nobody known', [{ ...done, active_device_id: null }], {}, 'overruled'],
  ['handed in here, after a reload', [{ ...done, active_device_id: 'phone' }], first, 'completed'],
  ['ended by the dashboard, after a reload', [byDashboard], first, 'overruled'],
  ['ended by the dashboard', [byDashboard], {}, 'overruled'],
  ['ended by the dashboard elsewhere', [{ ...done, submission_mode: 'timer' }], first, 'completed'],
];

test.each(cases)('%s', (_, rows, known, finding) => {
  expect(judgeAttempt(rows, { ...here, ...known }).finding).toBe(finding);
});
