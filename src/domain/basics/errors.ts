/** The words of whatever was thrown; empty when it has none. */
export function messageOf(failure: unknown): string {
  const message = (failure as { message?: unknown } | null)?.message ?? failure;
  return typeof message === 'string' ? message : '';
}
