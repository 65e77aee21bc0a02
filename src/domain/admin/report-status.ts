/**
 * Defines the statuses of a problem report with their labels, and maps stored values to them, with
 * "pending" for whatever is unknown.
 */
export const REPORT_STATUSES = {
  pending: 'Pending',
  in_review: 'In Review',
  resolved: 'Resolved',
  closed: 'Closed',
};

export type ReportStatus = keyof typeof REPORT_STATUSES;

/**
 * Object.hasOwn looks at the object's own keys, so inherited names such as "toString" are refused.
 */
export const isReportStatus = (value: unknown): value is ReportStatus =>
  typeof value === 'string' && Object.hasOwn(REPORT_STATUSES, value);

/** Older problem reports say "open" and "in_progress". */
export const reportStatusOf = (stored: unknown): ReportStatus =>
  isReportStatus(stored) ? stored : stored === 'in_progress' ? 'in_review' : 'pending';
