import { expect, test } from 'vitest';
import { deviceSwitch, reportOf, violationCount, violationLog } from './violation-report';

const entry = { type: 'Tab Change' };

test.each([
  [{ violationReport: { totalViolations: 2, violationLog: [entry] } }, 2, 1],
  [{ violation_report: '{"totalViolations":0,"violations":3}' }, 0, 0],
  [{ violation_report: { violations: [entry, entry], violationCount: 2 } }, 2, 2],
  [{ violation_report: { violations: 4 } }, 4, 0],
  [{ violation_report: '{"total' }, 0, 0],
  [{ violation_report: '[1]' }, 0, 0],
  [{}, 0, 0],
])('%j', (row, count, entries) => {
  expect(violationCount(reportOf(row))).toBe(count);
  expect(violationLog(reportOf(row))).toHaveLength(entries);
});

test.each([
  [{}, false, 0],
  [{ device_switched: 0, device_switch_count: 0 }, false, 0],
  [{ device_switched: 1 }, true, 1],
  [{ device_switched: true, device_switch_count: 3 }, true, 3],
  [{ deviceSwitched: true, deviceSwitchCount: 2 }, true, 2],
  [{ violation_report: '{"deviceSwitched":true}' }, true, 1],
  [{ violationReport: { deviceSwitchCount: 2 } }, true, 2],
])('devices of %j', (row, switched, count) => {
  expect(deviceSwitch(row)).toEqual({ switched, count });
});
