import { fromJson, isMap } from '../basics/wire';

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

/** A stored report; older ones keep count and log under other names. Null when it can't be read. */
export function readReport(stored: unknown): ViolationReport | null {
  const report = fromJson(stored);
  if (!isMap(report)) return null;
  const { totalViolations, violations, violationCount, violationLog } = report;
  const counts = [totalViolations, violations, violationCount].filter(count => typeof count === 'number');
  const deviceSwitchCount = Number(report.deviceSwitchCount) || 0;
  return {
    ...report,
    totalViolations: counts[0] ?? 0,
    violationLog: [violationLog, violations].find(Array.isArray) ?? [],
    maxViolationsReached: Boolean(report.maxViolationsReached),
    deviceSwitched: Boolean(report.deviceSwitched) || deviceSwitchCount > 0,
    deviceSwitchCount,
  };
}
