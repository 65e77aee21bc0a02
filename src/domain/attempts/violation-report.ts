import { fromJson, isMap, type Row } from '../basics/wire';

export interface ViolationLogEntry {
  type: string;
  details: string;
  timestamp: string;
  count: number;
  /** changes of device only */
  oldDeviceId?: string;
  newDeviceId?: string;
}

/** What the anti-cheat monitor reports of an attempt. */
export interface ViolationReport {
  totalViolations: number;
  violationLog: ViolationLogEntry[];
  maxViolationsReached: boolean;
  deviceSwitched: boolean;
  deviceSwitchCount: number;
}

/** A stored report, as far as it can be read; older ones keep count and log under other names. */
export function readReport(stored: unknown): Row | null {
  const report = fromJson(stored);
  return isMap(report) ? report : null;
}

/** The report of an attempt's row, from the platform or in memory. */
export const reportOf = (row: Row): Row | null => readReport(row.violationReport || row.violation_report);

export function violationCount(report: Row | null): number {
  const counts = [report?.totalViolations, report?.violations, report?.violationCount];
  return counts.find(count => typeof count === 'number') ?? 0;
}

export function violationLog(report: Row | null): ViolationLogEntry[] {
  return [report?.violationLog, report?.violations].find(log => Array.isArray(log)) ?? [];
}

/** Whether the attempt has moved to another device, and how often. */
export function deviceSwitch(row: Row, report = reportOf(row)): { switched: boolean; count: number } {
  const switched =
    row.device_switched === 1 ||
    row.device_switched === true ||
    Boolean(row.deviceSwitched || report?.deviceSwitched || report?.deviceSwitchCount > 0);
  const count = row.device_switch_count || row.deviceSwitchCount || report?.deviceSwitchCount;
  return { switched, count: count || (switched ? 1 : 0) };
}
