/** A record of the platform: read field by field, under either spelling of a name. */
// biome-ignore lint/suspicious/noExplicitAny: what a field holds is known only once it has been read
export type Row = Record<string, any>;

export const isMap = (value: unknown): value is Record<string, unknown> =>
  typeof value === 'object' && value !== null && !Array.isArray(value);

/** The platform hands lists and maps back as such or as JSON text. What can't be read is undefined. */
export function fromJson(value: unknown): unknown {
  if (typeof value !== 'string') return value;
  if (!value) return undefined;
  try {
    return JSON.parse(value);
  } catch {
    console.warn('⚠️ A stored record holds text that is no JSON');
    return undefined;
  }
}

export function listFromJson<Item>(value: unknown): Item[] {
  const list = fromJson(value);
  return Array.isArray(list) ? list : [];
}

/** The records of a list that may be missing or hold other things. */
export const rowsIn = (list: unknown): Row[] => (Array.isArray(list) ? list.filter(isMap) : []);

/** What is no finite number counts as 0. */
export const toNumber = (value: unknown): number => (Number.isFinite(Number(value)) ? Number(value) : 0);
