/** An element that the page's own markup always has. */
export const byId = <Kind extends HTMLElement = HTMLElement>(id: string): Kind =>
  document.getElementById(id) as Kind;

/** An element that only some pages have, or that is drawn later. */
export const findById: <Kind extends HTMLElement = HTMLElement>(id: string) => Kind | null = byId;

/** An input, a choice list or a text area. */
export const field: (id: string) => HTMLInputElement = byId;

export const fieldValue = (id: string): string => field(id).value;

export const eventValue = ({ target }: Event): string => (target as HTMLInputElement).value;

/** Writes only a change: a screen reader would repeat a status line that is written anew. */
export function updateElementText(id: string, value: unknown): void {
  const element = findById(id);
  if (element && element.textContent !== String(value)) element.textContent = String(value);
}

export function setShown(id: string, isShown: unknown): void {
  findById(id)?.toggleAttribute('hidden', !isShown);
}

/** Safari can't tell by itself before 17.4. */
export const isShown = (element: Element): boolean =>
  element.checkVisibility?.() ?? element.getClientRects().length > 0;
