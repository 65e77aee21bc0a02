import { readJson, removeKey, writeKey } from '../../core/device/browser-storage';
import { KEYS } from '../../core/device/storage-keys';
import { isMap } from '../../domain/basics/wire';
import { toText } from '../../domain/presentations/deck';
import { changedAt, mapPictures, picturesIn, type SavedPresentation } from './saved-record';

/**
 * A record with many pictures takes seconds to write, and the browser drops the write when the page closes.
 * Local storage is written at once. So a record waits there until its write is confirmed, with a fingerprint
 * in the place of each picture.
 */

function readPending(): SavedPresentation[] {
  const list = readJson<SavedPresentation[]>(localStorage, KEYS.pptPendingWrites);
  return Array.isArray(list) ? list.filter(isMap) : [];
}

function writePending(list: SavedPresentation[]): void {
  if (list.length) writeKey(localStorage, KEYS.pptPendingWrites, JSON.stringify(list));
  else removeKey(localStorage, KEYS.pptPendingWrites);
}

/** Compressed pictures of one length still differ in their middle. */
function fingerprintOf(picture: string): string {
  const middle = Math.floor(picture.length / 2);
  return `${picture.length}:${picture.slice(middle, middle + 32)}${picture.slice(-32)}`;
}

export function addPendingWrite(record: SavedPresentation): void {
  writePending([...readPending().filter(({ id }) => id !== record.id), mapPictures(record, fingerprintOf)]);
}

/** A write that began after `writtenAt` stays pending. */
export function clearPendingWrite(id: string, writtenAt = Number.POSITIVE_INFINITY): void {
  writePending(readPending().filter(record => record.id !== id || changedAt(record) > writtenAt));
}

/** The stored record, with the edits of a later write that never arrived. */
export function withPendingWrite(stored: SavedPresentation): SavedPresentation {
  const pending = readPending().find(({ id }) => id === stored.id);
  if (!pending?.presentationData || changedAt(pending) <= changedAt(stored)) return stored;
  const pictures = new Map(
    picturesIn(stored)
      .map(toText)
      .map(picture => [fingerprintOf(picture), picture]),
  );
  const inUse = new Set(picturesIn(pending));
  return mapPictures(pending, (fingerprint, map, position) => {
    // A new picture is lost with its write. The one that it replaced stays, unless it is another slide's.
    const earlier = toText(stored[map]?.[position]);
    return pictures.get(fingerprint) ?? (inUse.has(fingerprintOf(earlier)) ? '' : earlier);
  });
}
