import { isMap } from '../basics/wire';
import { withoutLatex } from '../formulas';
import { jsonIn } from '../json-reply';
import { withoutMarkdown, withoutTableMarks } from '../markdown';
import { readableText } from '../readable-text';

/** A language model may put any JSON value into any field. These readers accept them all and never throw. */

export const STORAGE_FULL = 'Could not save. Browser storage may be full.';

/** A record as a model wrote it: any field may be missing, or hold anything. */
export type Fields = Record<string, unknown>;

export const recordOf = (value: unknown): Fields => (isMap(value) ? value : {});

/** Models that read "section1_curriculum" in a request also write `preLesson` as "pre_lesson". */
export const camelCase = (name: string): string =>
  name.replace(/(?<=[a-z])_([a-z\d])/g, (_found, next: string) => next.toUpperCase());

/** A record that has both names keeps both. */
export function inCamelCase(value: unknown): Fields {
  const record = recordOf(value);
  const newName = (name: string) => (camelCase(name) in record ? name : camelCase(name));
  return Object.fromEntries(Object.entries(record).map(([name, field]) => [newName(name), field]));
}

export const itemsOf = (value: unknown): unknown[] => (Array.isArray(value) ? value : []);

/** Any value as text. */
export const textOf = (value: unknown, separator = '\n'): string =>
  withoutTableMarks(
    Array.isArray(value) && separator !== '\n'
      ? value.map(item => readableText(item)).join(separator)
      : readableText(value),
  );

/** A record or list that a model wrote as text, perhaps in a code fence. Every other value stays as it is. */
export function fromFence(value: unknown): unknown {
  const [, json = ''] =
    /^\s*(?:```\w*\s*)?([[{].*[\]}])\s*(?:```\s*)?$/s.exec(typeof value === 'string' ? value : '') ?? [];
  try {
    return JSON.parse(json, (name, inner) =>
      typeof inner === 'string' ? withoutMarkdown(withoutLatex(inner), /^\d+$/.test(name)) : inner,
    );
  } catch {
    return value;
  }
}

/** A whole reply. A model may have written it as text, with words around the JSON. */
export const fromReply = (value: unknown): unknown =>
  fromFence(typeof value === 'string' ? jsonIn(value) : value);
