/*
 * Runs `readReport` over newer and older stored shapes, as records or JSON text, and over input
 * that gives null.
 */
import { expect, test } from 'vitest';
import { readReport } from './violation-report';

const entry = { type: 'Tab Change' };

// `violations` may be a count or the log; a `totalViolations` of 0 still wins over `violations:
// 3`.
test.each([
  [{ totalViolations: 2, violationLog: [entry] }, 2, 1],
  ['{"totalViolations":0,"violations":3}', 0, 0],
  [{ violations: [entry, entry], violationCount: 2 }, 2, 2],
  [{ violations: 4 }, 4, 0],
])('the report %j', (stored, count, entries) => {
  const report = readReport(stored);
  expect(report?.totalViolations).toBe(count);
  expect(report?.violationLog).toHaveLength(entries);
});

test.each(['{"total', '[1]', undefined])('%j is no report', stored => {
  expect(readReport(stored)).toBeNull();
});
