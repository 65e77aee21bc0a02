import { findById } from '../ui/elements';

/** The four pages differ in their controls, so every step skips an element that its page lacks. */
export const getEl = findById;

/** Writes only a change, so that the caret stays where it is. */
export function safeSetValue(id: string, value: string): void {
  const field = getEl<HTMLInputElement>(id);
  if (field && field.value !== value) field.value = value;
}
