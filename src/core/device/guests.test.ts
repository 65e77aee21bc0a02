/*
 * Plays out what becomes of records made signed out once a teacher signs in, or nobody does. Each
 * case writes as the tab's present owner, changes the owner with `openRecordsOf` or `signOut`, and
 * lets `tendGuests` move or delete what was left. The same key leads to another place after such a
 * change, so the helpers read whatever belongs to the owner of that moment. Days pass by
 * `noteReplyDate`, not by waiting.
 */
import { beforeEach, expect, it, vi } from 'vitest';
import { openPendingPictures, openStore } from '../../presentations/saved/deck-database';
import { noteReplyDate } from '../platform-time';
import { readKey, writeKey } from './browser-storage';
import { tendGuests } from './guests';
import { committed, requestResult } from './indexed-db';
import { closeRecords, openRecordsOf } from './owners';
import { placeOf } from './places';
import { KEYS } from './storage-keys';
import { readStoredList, writeStoredList } from './stored-list';
import { TEACHER_DATABASES, TEACHER_KEYS } from './teacher-keys';

const ANA = 'ana@school.ph';
const DAY_MS = 86_400_000;

/** The page that follows a sign-out. */
function signOut(): void {
  closeRecords();
  openRecordsOf('');
}

const entries = (name: string, count: number) =>
  Array.from({ length: count }, (_, index) => ({ id: `${name} ${index}` }));
const exemplars = () => readStoredList<{ id: string }>(TEACHER_KEYS.exemplars).map(({ id }) => id);
const leftOnDevice = () => Object.keys(localStorage).filter(key => key.includes('@guest-'));

async function putDeck(id: string, updatedAt: number): Promise<void> {
  const decks = await openStore('readwrite');
  decks.put({ id, updatedAt });
  await committed(decks);
}
const decks = async () => requestResult((await openStore('readonly')).getAll());

beforeEach(async () => {
  signOut();
  localStorage.clear();
  localStorage.setItem(KEYS.firstTeacher, 'the first teacher');
  // `tendGuests` deletes nothing without a confirmed time, and the last case moves that time weeks
  // ahead.
  await noteReplyDate(Date.now());
});

it('a teacher who signs in has what she made before, and loses nothing of her own', async () => {
  openRecordsOf(ANA);
  writeStoredList(TEACHER_KEYS.exemplars, entries('hers', 2));
  writeKey('localStorage', TEACHER_KEYS.geminiKey, 'her key');
  writeKey('localStorage', TEACHER_KEYS.assistantHistory, 'her conversation');
  writeKey('sessionStorage', TEACHER_KEYS.quiz, 'her quiz');
  await putDeck('edited since', 5);

  signOut();
  expect([exemplars(), readKey('localStorage', TEACHER_KEYS.geminiKey), await decks()]).toEqual([
    [],
    null,
    [],
  ]);
  writeStoredList(TEACHER_KEYS.exemplars, entries('made', 2));
  writeStoredList(TEACHER_KEYS.lessonPlans, entries('plan', 1));
  writeKey('localStorage', TEACHER_KEYS.geminiKey, 'another key');
  writeKey('localStorage', TEACHER_KEYS.assistantHistory, 'another conversation');
  writeKey('localStorage', TEACHER_KEYS.exemplarSchool, 'Rizal High School');
  // Older than her own version (4 against 5), so hers must survive; `made` exists only here and
  // moves over.
  await putDeck('edited since', 4);
  await putDeck('made', 1);
  const pictures = await openPendingPictures('readwrite');
  // The key is given apart from the value, so this covers the branch of `moveRecord` for a store
  // without a `keyPath`.
  pictures.put('a picture', 'its fingerprint');
  await committed(pictures);

  writeKey('sessionStorage', TEACHER_KEYS.quiz, 'two words');

  openRecordsOf(ANA);
  await tendGuests();
  expect(readKey('sessionStorage', TEACHER_KEYS.quiz)).toBe('her quiz');
  // Lists are joined, with the guest's new entries in front; a single setting moves only where she
  // has none, as with the school below.
  expect(exemplars()).toEqual(['made 0', 'made 1', 'hers 0', 'hers 1']);
  expect(readStoredList(TEACHER_KEYS.lessonPlans)).toHaveLength(1);
  const settings = [TEACHER_KEYS.geminiKey, TEACHER_KEYS.assistantHistory, TEACHER_KEYS.exemplarSchool];
  expect(settings.map(key => readKey('localStorage', key))).toEqual([
    'her key',
    'her conversation',
    'Rizal High School',
  ]);
  expect(await decks()).toEqual([
    { id: 'edited since', updatedAt: 5 },
    { id: 'made', updatedAt: 1 },
  ]);
  expect(await requestResult((await openPendingPictures('readonly')).get('its fingerprint'))).toBe(
    'a picture',
  );

  signOut();
  expect([exemplars(), await decks()]).toEqual([[], []]);
});

it('what was only typed signed out goes to her as well', async () => {
  writeKey('sessionStorage', TEACHER_KEYS.groups, 'typed');
  openRecordsOf(ANA);
  await tendGuests();
  expect(readKey('sessionStorage', TEACHER_KEYS.groups)).toBe('typed');
});

it.each([
  ['anything', 0],
  ['another list', 20],
])('a device without room for %s keeps what was made for the next try', async (_, room) => {
  writeStoredList(TEACHER_KEYS.exemplars, entries('made', 2));
  // Taken before the sign-in, because afterwards `placeOf` names the teacher's entry and not the
  // guest's.
  const place = placeOf(TEACHER_KEYS.exemplars);
  // Kept from before the spy: looked up on the prototype later, it would be the mock calling
  // itself.
  const { setItem } = Storage.prototype;
  const full = vi.spyOn(Storage.prototype, 'setItem').mockImplementation(function (this: Storage, key, text) {
    // The joined list, `[{"id":"made 0"},{"id":"made 1"}]`, has 33 characters and fails in both
    // rows, while with room for 20 a 13-digit time still fits.
    if (text.length > room) throw new DOMException('The store is full', 'QuotaExceededError');
    setItem.call(this, key, text);
  });
  openRecordsOf(ANA);
  await tendGuests();
  // `takeOverText` removes the guest's text only after hers is stored, so the refused write leaves
  // it in place. The guest then counts as in use, and the clean-up spares it.
  expect([exemplars(), localStorage.getItem(place)]).toEqual([[], expect.stringContaining('made 1')]);
  full.mockRestore();
  await tendGuests();
  expect([exemplars(), localStorage.getItem(place)]).toEqual([['made 0', 'made 1'], null]);
});

it('what nobody claims goes after some days, by the platform’s time', async () => {
  writeStoredList(TEACHER_KEYS.exemplars, entries('abandoned', 1));
  const place = placeOf(TEACHER_DATABASES.decks);
  // Opening creates an empty database, so that there is one to delete; left open, the connection
  // would hold the deletion up.
  (await requestResult(indexedDB.open(place))).close();
  const isThere = async () => [
    leftOnDevice().length > 0,
    (await indexedDB.databases()).some(({ name }) => name === place),
  ];
  await tendGuests();
  const now = Date.now();
  await noteReplyDate(now + 30 * DAY_MS);
  // The guest is still this tab's own, so its last-seen time moves on to day 30 instead of the 30
  // days counting against it.
  await tendGuests();
  expect(await isThere(), 'while its tab is in use').toEqual([true, true]);

  signOut();
  await noteReplyDate(now + 36 * DAY_MS);
  // Day 36 is 6 days after day 30, within the 7 that are kept. The guest is no longer in use, so
  // its last-seen time stays at day 30.
  await tendGuests();
  expect(await isThere(), 'after six days').toEqual([true, true]);
  await noteReplyDate(now + 38 * DAY_MS);
  // Now 38 - 30 = 8 days have passed, more than 7.
  await tendGuests();
  // `removeAbandoned` does not wait for the deletion, so the result has to be polled.
  await expect.poll(isThere).toEqual([false, false]);
});
