import { fromJson, type Row, rowsIn } from '../basics/wire';

export const REPORT_STATUSES = {
  pending: 'Pending',
  in_review: 'In Review',
  resolved: 'Resolved',
  closed: 'Closed',
};

export type ReportStatus = keyof typeof REPORT_STATUSES;

export const isReportStatus = (value: unknown): value is ReportStatus =>
  typeof value === 'string' && Object.hasOwn(REPORT_STATUSES, value);

/** Older problem reports say "open" and "in_progress". */
export const reportStatusOf = (stored: unknown): ReportStatus =>
  isReportStatus(stored) ? stored : stored === 'in_progress' ? 'in_review' : 'pending';

const readReport = (row: Row) => ({
  id: row.id as number,
  sender: row.user_name || row.session_user || row.user_identifier || 'Anonymous',
  role: row.user_role,
  description: row.description,
  createdAt: row.created_at,
  status: reportStatusOf(row.status),
  screenshot: (row.screenshot_data || row.screenshot_url || row.screenshot) as string | undefined,
  /** stands in the list for a picture that is read when somebody looks at it */
  screenshotMark: row.screenshot_mark as string | undefined,
  /** the same each time that its sender tries */
  reportId: (fromJson(row.metadata) as Row | undefined)?.reportId,
  /** the ids of its further rows */
  repeats: [] as number[],
});

export type ProblemReport = ReturnType<typeof readReport>;

/** Who gets no reply sends a report again, and it arrives twice. The first row of the list then stands for all. */
export function readReports(list: unknown): ProblemReport[] {
  const reports = new Map<unknown, ProblemReport>();
  for (const report of rowsIn(list).map(readReport)) {
    const { id, reportId, description, screenshot, screenshotMark } = report;
    // What was written anew before the second press is a report of its own.
    const content = reportId ? JSON.stringify([reportId, description, screenshot, screenshotMark]) : report;
    const shown = reports.get(content);
    if (shown) shown.repeats.push(id);
    else reports.set(content, report);
  }
  return [...reports.values()];
}
