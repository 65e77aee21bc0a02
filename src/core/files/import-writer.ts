import { ImportError, retryImport } from '../retry-import';

export class OfflineError extends ImportError {
  override message = 'The first download needs an internet connection. Connect and try again.';
}

/**
 * Fetches the code that writes a kind of file, at its first download. While the device is offline there is nothing to
 * wait for; the browser may hold the code all the same.
 */
export function importWriter<T>(load: () => Promise<T>, options?: { silent?: boolean }): Promise<T> {
  if (navigator.onLine) return retryImport(load, options);
  return load().catch(cause => {
    throw cause instanceof TypeError ? new OfflineError(undefined, { cause }) : cause;
  });
}
