let latest = 0;

/** Takes note of a copy that the device holds. */
export function noteSaveTime(time: number): void {
  latest = Math.max(latest, time);
}

/**
 * Stamps a copy. Copies are weighed by when they were saved, and a device's clock may have been set back by hours
 * since the last one: a newer copy has a later stamp all the same.
 */
export function nextSaveTime(): number {
  noteSaveTime(Math.max(latest + 1, Date.now()));
  return latest;
}
