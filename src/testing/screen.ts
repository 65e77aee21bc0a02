import { delay } from '../core/delay';

/** Puts a screen's own markup on the page of a test, in place of whatever the last one left. */
export function showScreen(markup: string): void {
  document.body.replaceChildren(document.createRange().createContextualFragment(markup));
}

/** Waits until the page shows what is expected; gives up with the last reason. */
export async function until<T>(look: () => T | Promise<T>, forMs = 20_000): Promise<NonNullable<T>> {
  const end = Date.now() + forMs;
  for (;;) {
    const found = await look();
    if (found) return found;
    if (Date.now() > end) throw new Error(`Still not so after ${forMs} ms: ${look}`);
    await delay(20);
  }
}

export const find = <Found extends HTMLElement = HTMLInputElement>(selector: string): Found =>
  document.querySelector<Found>(selector)!;

export const findAll = <Found extends HTMLElement = HTMLElement>(selector: string): Found[] => [
  ...document.querySelectorAll<Found>(selector),
];

export const isVisible = (id: string): boolean => Boolean(document.getElementById(id)?.checkVisibility());

/** Types into a field without leaving it, or chooses from a list. */
export function type(selector: string, text: string): void {
  const field = find(selector);
  field.value = text;
  field.dispatchEvent(new Event(field.matches('select') ? 'change' : 'input', { bubbles: true }));
}
