import { placeOf } from '../../core/device/places';
import { TEACHER_DATABASES } from '../../core/device/teacher-keys';
import type { WriteRequest, WriteResult } from './background-write-worker';
import { mapPictures, type SavedPresentation } from './saved-record';

/**
 * Writing a record of 25 pictures stops the page for up to a second, and an auto-save comes in every pause of
 * the teacher's typing. So a worker writes it. It keeps the pictures, and each is handed over only once.
 */

/** The worker's script may hang on a bad connection, and every later auto-save would wait behind it. */
const WRITE_LIMIT_MS = 15_000;

let worker: Worker | undefined;
let timeout: ReturnType<typeof setTimeout> | undefined;
/** The pictures that the worker holds, each with its key there. */
let heldKeys = new Map<string, string>();
let lastKey = 0;

function requestsFor(record: SavedPresentation, openedAt: number): WriteRequest[] {
  const newPictures: WriteRequest[] = [];
  const keys = new Map<string, string>();
  const withKeys = mapPictures(record, picture => {
    let key = keys.get(picture) ?? heldKeys.get(picture);
    if (!key) {
      key = String(++lastKey);
      newPictures.push({ key, picture });
    }
    keys.set(picture, key);
    return key;
  });
  // The worker drops the pictures that this record lacks.
  heldKeys = keys;
  return [...newPictures, { record: withKeys, openedAt, database: placeOf(TEACHER_DATABASES.decks) }];
}

/** One in each task, so that keys pressed meanwhile get their turn. */
function sendOnePerTask(to: Worker, [request, ...rest]: WriteRequest[]): void {
  if (to !== worker) return;
  to.postMessage(request);
  if (rest.length) setTimeout(sendOnePerTask, 0, to, rest);
}

/** One write at a time. Never answers once it has been stopped. */
export function writeInBackground(record: SavedPresentation, openedAt: number): Promise<WriteResult> {
  return new Promise<WriteResult>(done => {
    worker ??= new Worker(new URL('./background-write-worker.ts', import.meta.url), { type: 'module' });
    const giveUp = () => {
      stopBackgroundWrite();
      done('failed');
    };
    timeout = setTimeout(giveUp, WRITE_LIMIT_MS);
    worker.onmessage = ({ data }) => {
      clearTimeout(timeout);
      done(data);
    };
    worker.onerror = event => {
      event.preventDefault();
      giveUp();
    };
    sendOnePerTask(worker, requestsFor(record, openedAt));
  }).catch(() => 'failed');
}

/** Drops a write that has not begun, so that it can't land on top of a newer one, and frees the pictures. */
export function stopBackgroundWrite(): void {
  if (worker) Object.assign(worker, { onmessage: null, onerror: null }).terminate();
  clearTimeout(timeout);
  worker = undefined;
  heldKeys = new Map();
}
