/** Where the range is empty, as for a box wider than its room, `min` wins. */
export const clamp = (value: number, min: number, max: number): number => Math.max(min, Math.min(value, max));
