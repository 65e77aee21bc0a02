import { isMap, type Row } from '../basics/wire';

/** A language model may put any JSON value into any field. These readers accept them all and never throw. */

export const STORAGE_FULL = 'Could not save. Browser storage may be full.';

export const recordOf = (value: unknown): Row => (isMap(value) ? value : {});

export const itemsOf = (value: unknown): unknown[] => (Array.isArray(value) ? value : []);

export function jsonOf(value: unknown, indent?: number): string {
  try {
    return JSON.stringify(value, null, indent);
  } catch {
    // Nested deeper than the call stack.
    return '';
  }
}

// Not `String(record)`: that throws when the reply has a member named "toString".
const itemText = (value: unknown): string =>
  value === null || value === undefined ? '' : typeof value === 'object' ? jsonOf(value) : String(value);

/** Any value as text: a list as its items, a record as JSON. */
export const textOf = (value: unknown, separator = '\n'): string =>
  Array.isArray(value) ? value.map(itemText).join(separator) : itemText(value);

/** A record or list that a model wrote as text, perhaps in a code fence. Every other value stays as it is. */
export function fromFence(value: unknown): unknown {
  const [, json] =
    /^\s*(?:```\w*\s*)?([[{].*[\]}])\s*(?:```\s*)?$/s.exec(typeof value === 'string' ? value : '') ?? [];
  try {
    return json ? JSON.parse(json) : value;
  } catch {
    return value;
  }
}
