import { removeKey } from '../../core/device/browser-storage';
import { committed, requestResult } from '../../core/device/indexed-db';
import { placeOf } from '../../core/device/places';
import { readStoredList, writeStoredList } from '../../core/device/stored-list';
import { TEACHER_KEYS } from '../../core/device/teacher-keys';
import { withTimeout } from '../../core/with-timeout';
import { rowsIn } from '../../domain/basics/wire';
import { toText } from '../../domain/presentations/deck';
import { openPendingPictures } from './deck-database';
import { changedAt, mapPictures, picturesIn, type SavedCard, type SavedPresentation } from './saved-record';

/**
 * A record with many pictures takes seconds to write, and the browser drops the write when the page closes.
 * Local storage is written at once. So a record waits there until its write is confirmed, with a fingerprint
 * in the place of each picture. A new picture is stored by itself, under its fingerprint, before it is shown.
 */

/** A store that hangs must not keep a finished picture from the screen. */
const PICTURE_LIMIT_MS = 10_000;

const readPending = () => readStoredList<SavedPresentation>(TEACHER_KEYS.pptPendingWrites);

/** Whether another tab has just begun to write a later state of this record. That write may be over by now. */
export const isOvertaken = ({ key, newValue }: StorageEvent, record: SavedCard): boolean =>
  key === placeOf(TEACHER_KEYS.pptPendingWrites) &&
  rowsIn(JSON.parse(newValue ?? 'null')).some(
    other => other.id === record.id && changedAt(other as SavedCard) > changedAt(record),
  );

/** Answers whether local storage took the records. */
export function writeRecords(key: string, list: SavedPresentation[]): boolean {
  if (list.length) return writeStoredList(key, list);
  removeKey('localStorage', key);
  return true;
}

const writePending = (list: SavedPresentation[]) => writeRecords(TEACHER_KEYS.pptPendingWrites, list);

/** Compressed pictures of one length still differ in their middle. */
function fingerprintOf(picture: string): string {
  const middle = Math.floor(picture.length / 2);
  return `${picture.length}:${picture.slice(middle, middle + 32)}${picture.slice(-32)}`;
}

/** Pictures on their way into the store, which no pending write names yet. */
const arriving = new Set<string>();

async function putPicture(picture: string, fingerprint: string): Promise<void> {
  const store = await openPendingPictures('readwrite');
  store.put(picture, fingerprint);
  await committed(store);
}

/** Answers whether it is stored. The pending write that names it must follow in the same task. */
export async function addPendingPicture(picture: string): Promise<boolean> {
  const fingerprint = fingerprintOf(picture);
  arriving.add(fingerprint);
  try {
    await withTimeout(PICTURE_LIMIT_MS, putPicture(picture, fingerprint));
    return true;
  } catch (error) {
    console.warn('⚠️ A new picture could not be stored ahead of its deck:', error);
    return false;
  } finally {
    arriving.delete(fingerprint);
  }
}

async function readPendingPicture(fingerprint: string): Promise<string | undefined> {
  return requestResult((await openPendingPictures('readonly')).get(fingerprint));
}

async function dropUnneededPictures(): Promise<void> {
  const store = await openPendingPictures('readwrite');
  const held = await requestResult(store.getAllKeys());
  const needed = new Set<IDBValidKey>([...arriving, ...readPending().flatMap(picturesIn)]);
  for (const fingerprint of held) if (!needed.has(fingerprint)) store.delete(fingerprint);
}

/** Answers whether local storage took it. */
export const addPendingWrite = (record: SavedPresentation): boolean =>
  writePending([...readPending().filter(({ id }) => id !== record.id), mapPictures(record, fingerprintOf)]);

/** A write that began after `writtenAt` stays pending. */
export function clearPendingWrite(id: string, writtenAt = Number.POSITIVE_INFINITY): void {
  writePending(readPending().filter(record => record.id !== id || changedAt(record) > writtenAt));
  // What stays behind goes after the next save.
  dropUnneededPictures().catch(() => {});
}

/** The stored record, with the edits and pictures of a later write that never arrived. */
export async function withPendingWrite(stored: SavedPresentation): Promise<SavedPresentation> {
  const pending = readPending().find(({ id }) => id === stored.id);
  if (!pending?.presentationData || changedAt(pending) <= changedAt(stored)) return stored;
  const pictures = new Map<string, string | undefined>(
    picturesIn(stored)
      .map(toText)
      .map(picture => [fingerprintOf(picture), picture]),
  );
  const inUse = new Set(picturesIn(pending));
  for (const fingerprint of inUse) {
    if (!pictures.has(fingerprint))
      pictures.set(fingerprint, await readPendingPicture(fingerprint).catch(() => undefined));
  }
  return mapPictures(pending, (fingerprint, map, position) => {
    // Where the storage refused a picture, the one that it replaced stays, unless that is another slide's.
    const earlier = toText(stored[map]?.[position]);
    return pictures.get(fingerprint) ?? (inUse.has(fingerprintOf(earlier)) ? '' : earlier);
  });
}
