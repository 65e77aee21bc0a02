/** Aborts a request that takes longer than `ms`, reading its body included, with a "TimeoutError". */
export async function abortAfter<T>(
  ms: number | undefined,
  work: (signal: AbortSignal) => Promise<T>,
): Promise<T> {
  const controller = new AbortController();
  const timer = ms ? setTimeout(() => controller.abort(), ms) : undefined;
  try {
    return await work(controller.signal);
  } catch (error) {
    throw controller.signal.aborted ? new DOMException('The request timed out.', 'TimeoutError') : error;
  } finally {
    clearTimeout(timer);
  }
}
