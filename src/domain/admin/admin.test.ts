/*
 * Checks the figures of the admin pages: simulated costs, usage reports, the countdown, rate notes
 * and problem report statuses.
 */
import { expect, it } from 'vitest';
import { rateNote, simulateCost } from './pricing';
import { reportStatusOf } from './problem-report';
import { assistantFigures, computeFigures, resetCountdown } from './usage-report';

// The first row by hand: 20 × 380 + 10 × 750 + 15 × 43.2 = 15748 neurons. The 5748 above the
// allowance cost about 0.063 USD a day, so 30 days add 1.90 to the base of 5.
it.each([
  [20, 10, 15, 15748, 64, '6.90', '389.67'],
  [0, 0, 0, 0, 0, '5.00', '282.50'],
  [25, 0, 10, 9932, 100, '5.00', '282.50'],
  [25, 2, 0, 11000, 91, '5.33', '301.14'],
])('%i plans, %i decks and %i images a day', (lessons, decks, images, ...expected) => {
  const { neurons, coverage, monthlyUsd, monthlyPhp } = simulateCost({ lessons, decks, images });
  expect([neurons, coverage, monthlyUsd.toFixed(2), monthlyPhp.toFixed(2)]).toEqual(expected);
});

// A remaining of 0 counts as missing and is worked out again as 10000 - 4000. Numbers sent as text
// are read too.
it.each([
  [{}, { total: 0, allowance: 10000, remaining: 10000, projectedUsd: 5 }],
  [
    { totalNeurons: 4000, remaining: 0 },
    { remaining: 6000, percent: 40, overage: 0 },
  ],
  [{ totalNeurons: '12000' }, { percent: 100, overage: 2000, remaining: 0 }],
  [{ monthSummary: { billableOverageUSD: 1 } }, { projectedUsd: 6, projectedPhp: 339 }],
])('the report %j', (report, expected) => {
  expect(computeFigures(report)).toMatchObject(expected);
});

// 1600 calls exceed the default quota of 1500, so nothing is left and the percentage stops at 100.
it('reads an odd report without failing', () => {
  const assistantMetrics = { geminiCallsToday: 1600, recentLogs: [null, 'x'] };
  expect(assistantFigures({ assistantMetrics })).toMatchObject({ left: 0, percent: 100, recentLogs: [] });
});

it('words times, rates and older statuses', () => {
  expect([172_799_000, 0].map(resetCountdown)).toEqual(['47:59:59 UTC', '00:00:00 (Resetting...)']);
  // This name contains both "70b" and "gemma"; the earlier entry must win.
  expect(rateNote('gemma-70b')).toContain('26.7k');
  // "toString" exists on every plain object, so a lookup that follows the prototype would accept
  // it.
  expect(['open', 'in_progress', 'closed', 'toString'].map(reportStatusOf)).toEqual([
    'pending',
    'in_review',
    'closed',
    'pending',
  ]);
});
