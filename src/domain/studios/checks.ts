import { clamp } from '../basics/clamp';
import { isMap } from '../basics/wire';

/**
 * Readers for the fields of a stored project. A missing field takes its fallback; one of the wrong kind
 * throws, so that the caller assigns either the whole project or nothing.
 */

/** What a slider can hold. */
export interface Range {
  min: number;
  max: number;
  step?: number;
}

/** The value that a slider would show: inside its range, on the nearest step, the larger of two as near. */
export function snap(value: number, { min, max, step = 1 }: Range): number {
  const steps = Math.round((clamp(value, min, max) - min) / step + 1e-9);
  return Number((min + steps * step).toFixed(2));
}

export const damaged = (what: string): Error => new Error(`The saved ${what} is damaged.`);

export function readMap(value: unknown, what: string): Record<string, unknown> {
  if (!isMap(value)) throw damaged(what);
  return value;
}

export function readList<Item>(value: unknown, what: string, readItem: (item: unknown) => Item): Item[] {
  const list = value ?? [];
  if (!Array.isArray(list)) throw damaged(what);
  return list.map(item => readItem(item));
}

export function readText(value: unknown, what: string, fallback = ''): string {
  const text = value ?? fallback;
  if (typeof text !== 'string') throw damaged(what);
  return text;
}

/** Controls hand their numbers over as text, and some are stored that way. */
export function readNumber(value: unknown, what: string, fallback: number): number {
  const number = typeof value === 'string' ? Number(value || fallback) : (value ?? fallback);
  if (typeof number !== 'number' || !Number.isFinite(number)) throw damaged(what);
  return number;
}

/** "#rrggbb", or the empty text. */
export function readColor(value: unknown): string {
  const color = readText(value, 'color');
  if (!/^(#[0-9a-f]{6})?$/i.test(color)) throw damaged('color');
  return color;
}

/** A table's entry for a key that came from outside, where "constructor" is no entry. */
export const lookUp = <Entry>(table: Record<string, Entry>, key: string): Entry | undefined =>
  Object.hasOwn(table, key) ? table[key] : undefined;
