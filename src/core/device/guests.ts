import { isMap, rowsIn } from '../../domain/basics/wire';
import { confirmedTime, confirmTime } from '../platform-time';
import { committed, requestResult } from './indexed-db';
import { heirOf, inherit, teacherOfTab } from './owners';
import { placeOf } from './places';
import { KEYS } from './storage-keys';
import { keysOf, readText, removeText, storeText, tryToStore } from './stores';
import { VIDEO_MEDIA_DATABASE } from './studio-keys';
import { TEACHER_DATABASES, TEACHER_KEYS } from './teacher-keys';

/**
 * What people have made signed out. It goes to the teacher who signs in in the same tab. No browser tells whether a
 * tab will come back, so what nobody claims is deleted after some days.
 */

const KEPT_MS = 7 * 86_400_000;

/** Where hers and the guest's entries go together. Anything else she keeps as it is. */
const LISTS: string[] = [
  TEACHER_KEYS.exemplars,
  TEACHER_KEYS.lessonPlans,
  TEACHER_KEYS.pptPresentations,
  TEACHER_KEYS.pptPendingWrites,
];

const guestsOnDevice = () =>
  new Set(keysOf('localStorage').flatMap(key => /@(guest-\w+)$/.exec(key)?.[1] ?? []));

const changedAt = (record: unknown) =>
  isMap(record) ? Number(record.updatedAt) || Number(record.createdAt) || 0 : 0;

function listIn(text: string | null): { id?: unknown }[] {
  try {
    return rowsIn(JSON.parse(text ?? '[]'));
  } catch {
    return [];
  }
}

/** The same entry is in both where she went on with it signed out, in a tab that was open before her sign-in. */
function joinLists<Entry extends { id?: unknown }>(
  teachersEntries: Entry[],
  guestsEntries: Entry[],
): Entry[] {
  const latest = (entry: Entry) =>
    guestsEntries.find(other => other.id === entry.id && changedAt(other) > changedAt(entry)) ?? entry;
  const added = guestsEntries.filter(({ id }) => !teachersEntries.some(entry => entry.id === id));
  return [...added, ...teachersEntries.map(latest)];
}

/** Throws where the device is full; then the record is still the guest's. */
function takeOverText(name: string, from: string): void {
  const guestsText = readText('localStorage', from);
  if (guestsText === null) return;
  const to = placeOf(name);
  const teachersText = readText('localStorage', to);
  if (LISTS.includes(name))
    storeText('localStorage', to, JSON.stringify(joinLists(listIn(teachersText), listIn(guestsText))));
  else if (!teachersText) storeText('localStorage', to, guestsText);
  removeText('localStorage', from);
}

/** Null where there is none; opening it must not make one. */
async function openExisting(place: string): Promise<IDBDatabase | null> {
  const request = indexedDB.open(place);
  request.onupgradeneeded = () => request.transaction!.abort();
  return requestResult(request).catch(() => null);
}

const storeIn = (database: IDBDatabase, name: string, mode: IDBTransactionMode = 'readonly') =>
  database.transaction(name, mode).objectStore(name);

function openLike(source: IDBDatabase, place: string): Promise<IDBDatabase> {
  const request = indexedDB.open(place, source.version);
  request.onupgradeneeded = () => {
    for (const name of source.objectStoreNames) {
      const { keyPath } = storeIn(source, name);
      request.result.createObjectStore(name, { keyPath });
    }
  };
  return requestResult(request);
}

/** One record at a time: a deck with its pictures may have tens of megabytes. */
async function moveRecord(key: IDBValidKey, from: IDBDatabase, to: IDBDatabase, name: string): Promise<void> {
  const guestsRecord = await requestResult(storeIn(from, name).get(key));
  const target = storeIn(to, name, 'readwrite');
  const teachersRecord = await requestResult(target.get(key));
  if (!teachersRecord || changedAt(guestsRecord) > changedAt(teachersRecord)) {
    if (target.keyPath) target.put(guestsRecord);
    else target.put(guestsRecord, key);
  }
  await committed(target);
  // A tab that is still open may have changed it meanwhile.
  const source = storeIn(from, name, 'readwrite');
  if (changedAt(await requestResult(source.get(key))) === changedAt(guestsRecord)) source.delete(key);
}

async function takeOverDatabase(name: string, guest: string): Promise<void> {
  const from = await openExisting(`${name}@${guest}`);
  if (!from) return;
  let to: IDBDatabase | undefined;
  try {
    to = await openLike(from, placeOf(name));
    for (const store of from.objectStoreNames) {
      for (const key of await requestResult(storeIn(from, store).getAllKeys()))
        await moveRecord(key, from, to, store);
    }
  } finally {
    from.close();
    to?.close();
  }
}

/** To the tools on this page, it is as if another tab had written their records. */
function tellTools(): void {
  for (const name of Object.values(TEACHER_KEYS)) {
    const key = placeOf(name);
    dispatchEvent(new StorageEvent('storage', { key, newValue: readText('localStorage', key) }));
  }
}

/** Answers whether all of it is the teacher's now. The rest stays where it is, and her next page tries again. */
async function takeOver(guest: string): Promise<boolean> {
  const places = Object.values(TEACHER_KEYS).map(name => ({ name, from: `${name}@${guest}` }));
  for (const { name, from } of places) {
    try {
      takeOverText(name, from);
    } catch {}
  }
  tellTools();
  try {
    // In this order a deck never comes without the pictures of its last edit.
    for (const name of [TEACHER_DATABASES.pendingPictures, TEACHER_DATABASES.decks])
      await takeOverDatabase(name, guest);
  } catch (error) {
    console.warn('⚠️ Not every deck that was made signed out could be taken over yet:', error);
    return false;
  }
  return places.every(({ from }) => readText('localStorage', from) === null);
}

async function remove(guest: string): Promise<void> {
  for (const name of [...Object.values(TEACHER_DATABASES), VIDEO_MEDIA_DATABASE])
    await requestResult(indexedDB.deleteDatabase(`${name}@${guest}`));
  for (const key of keysOf('localStorage')) if (key.endsWith(`@${guest}`)) removeText('localStorage', key);
}

async function removeAbandoned(inUse: Set<string | null>): Promise<void> {
  await confirmTime();
  const now = confirmedTime();
  if (!now) return;
  for (const guest of guestsOnDevice()) {
    const key = `${KEYS.guestSeen}@${guest}`;
    const seen = Number(readText('localStorage', key));
    // A tab that has one of the databases open holds this up until it is closed.
    if (seen && !inUse.has(guest) && now - seen > KEPT_MS) remove(guest).catch(() => {});
    else if (!seen || inUse.has(guest)) tryToStore('localStorage', key, String(Math.round(now)));
  }
}

/** Gives the tab's teacher what was made signed out, and deletes what nobody has claimed. */
export async function tendGuests(isTeacherNew = false): Promise<void> {
  inherit();
  if (isTeacherNew) tellTools();
  const inUse = new Set([readText('sessionStorage', KEYS.guest)]);
  const teacher = teacherOfTab();
  for (const guest of guestsOnDevice())
    if (teacher && heirOf(guest) === teacher && !(await takeOver(guest))) inUse.add(guest);
  await removeAbandoned(inUse);
}
