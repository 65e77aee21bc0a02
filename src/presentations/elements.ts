import { findById } from '../ui/elements';

/** Writes only a change, so that the caret stays where it is. */
export function safeSetValue(id: string, value: string): void {
  const field = findById<HTMLInputElement>(id);
  if (!field || field.value === value) return;
  field.value = value;
  // On a phone it has grown with the text that was typed.
  field.style.height = '';
}
