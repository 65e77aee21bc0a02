/** A stored date as this browser writes day and time. */
export function formatDateTime(value: unknown, missing = 'N/A'): string {
  const date = new Date(value as string);
  return !value || Number.isNaN(date.getTime()) ? missing : date.toLocaleString();
}
