import { showToastNotification } from '../ui/messages';

const PAUSES_MS = [500, 1000, 2000, 4000, 8000];

/** On a weak line a part of the page may need several tries. */
export function patiently(load: () => Promise<unknown>): () => Promise<unknown> {
  return async () => {
    for (const pause of PAUSES_MS) {
      try {
        return await load();
      } catch {
        await new Promise(done => setTimeout(done, pause));
      }
    }
    return load().catch(error => {
      showToastNotification(
        'This part of the page could not be loaded. Check your connection, then reload the page.',
        'error',
      );
      throw error;
    });
  };
}
