import { delay } from '../core/delay';

/** Puts a screen's own markup on the page of a test, in place of whatever the last one left. */
export function showScreen(markup: string): void {
  document.body.replaceChildren(document.createRange().createContextualFragment(markup));
}

/** Waits until the page shows what is expected; gives up with the last reason. */
export async function until<T>(look: () => T | Promise<T>, forMs = 10_000): Promise<NonNullable<T>> {
  const end = Date.now() + forMs;
  for (;;) {
    const found = await look();
    if (found) return found;
    if (Date.now() > end) throw new Error(`Still not so after ${forMs} ms: ${look}`);
    await delay(20);
  }
}
