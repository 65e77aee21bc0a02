/** The four pages differ in their controls, so every step skips an element that its page lacks. */
export const getEl = <Kind extends HTMLElement = HTMLElement>(id: string): Kind | null =>
  document.getElementById(id) as Kind | null;

export function show(id: string, isShown: unknown): void {
  getEl(id)?.toggleAttribute('hidden', !isShown);
}

/** Writes only a change: a screen reader would repeat a status line that is written anew. */
export function setText(id: string, text: string): void {
  const element = getEl(id);
  if (element && element.textContent !== text) element.textContent = text;
}

/** Writes only a change, so that the caret stays where it is. */
export function safeSetValue(id: string, value: string): void {
  const field = getEl<HTMLInputElement>(id);
  if (field && field.value !== value) field.value = value;
}

export const valueIn = ({ target }: Event): string => (target as HTMLInputElement).value;
