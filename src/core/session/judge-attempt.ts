import { parseStartTimeMs } from '../../domain/dates';
import type { Row } from '../../domain/wire';

/** What this page knows of the attempt that runs on it. */
export interface AttemptHere {
  deviceId: string;
  /** in milliseconds, by the platform's clock */
  startedAt: number;
  /** The platform's rows were not read yet since the page load, the sign-in or the start. */
  isFirstReading: boolean;
  /** The attempt came to this device a moment ago; the other one may still be writing. */
  isFreshClaim: boolean;
}

export type Finding =
  /** the platform has no row: never stored, or removed by the teacher */
  | 'missing'
  /** goes on here */
  | 'here'
  /** has gone on elsewhere while this page was away: the platform's answers are the newer ones */
  | 'ahead'
  /** another device has taken it over */
  | 'elsewhere'
  /** handed in: the result is to be shown */
  | 'completed'
  /** completed, but not by the student; it goes on here, and its submission has the last word */
  | 'overruled';

/** Clocks differ, and so do the moments at which a start and its record are noted. */
const SAME_MS = 5000;

/** On a slow line the platform's clock can only be guessed. */
export const SAME_START_MS = 60_000;

/** What the rows of a student and lesson say of the attempt that runs here. A completed one decides. */
export function judgeAttempt(rows: readonly Row[], here: AttemptHere): { finding: Finding; row?: Row } {
  const row = rows.find(({ status }) => status === 'completed') ?? rows[0];
  if (!row) return { finding: 'missing' };
  const device = row.active_device_id || row.activeDeviceId;
  const isOther = Boolean(device) && device !== here.deviceId;

  if (row.status === 'completed') {
    const submittedAt = parseStartTimeMs(row.submitted_at || row.submittedAt || row.date);
    const isResult = here.isFirstReading
      ? row.submission_mode !== 'timer' || device !== here.deviceId
      : isOther && submittedAt > here.startedAt + SAME_MS;
    return { finding: isResult ? 'completed' : 'overruled', row };
  }
  const start = row.start_time || row.startTime;
  const isOtherStart = Boolean(start) && Math.abs(parseStartTimeMs(start) - here.startedAt) > SAME_START_MS;
  if (here.isFirstReading && (isOther || isOtherStart)) return { finding: 'ahead', row };
  return { finding: isOther && !here.isFreshClaim ? 'elsewhere' : 'here', row };
}
