/*
 * Checks that people who share a device get separate records under the same plain names. The tests
 * switch the teacher or pupil and read and write by those names, while `placeOf` picks the real
 * key: the bare name for the first person, `name@owner` for others. The signed-in teacher and the
 * guest's name live in module memory and carry over between tests, so each begins with a sign-out.
 */
import { beforeEach, expect, it } from 'vitest';
import { fillStorage } from '../../testing/device';
import { readKey, removeKey, writeKey } from './browser-storage';
import { closeRecords, isTeacherGone, nameStudioOwner, openRecordsOf } from './owners';
import { placeOf } from './places';
import { KEYS } from './storage-keys';
import { labLinkKey, STUDIO_KEYS } from './studio-keys';
import { TEACHER_DATABASES, TEACHER_KEYS } from './teacher-keys';

const plans = () => readKey('localStorage', TEACHER_KEYS.lessonPlans);
const writePlans = (text: string) => writeKey('localStorage', TEACHER_KEYS.lessonPlans, text);

/** The page that follows a sign-out. */
function signOut(): void {
  // This clears the tab's notes but not the teacher in memory; opening records for '' stands for
  // the new page.
  closeRecords();
  openRecordsOf('');
}

beforeEach(() => {
  // Clearing localStorage afterwards also forgets who was first, so the bare names are free to be
  // inherited again.
  signOut();
  localStorage.clear();
});

it('a teacher finds her records again, and nobody else sees or overwrites them', () => {
  writePlans('made before anybody signed in');
  openRecordsOf('ana@school.ph');
  expect(plans()).toBe('made before anybody signed in');
  writePlans('Ana’s');
  const decks = placeOf(TEACHER_DATABASES.decks);

  closeRecords();
  // Still lands with Ana, because her name stays in memory until records are opened for somebody
  // else.
  writePlans('Ana’s, written as the page closed');
  openRecordsOf('');
  expect(plans()).toBeNull();
  writePlans('a visitor’s');

  openRecordsOf('ben@school.ph');
  // Ben becomes heir to the visitor's plans, but that is just a note; they stay under the guest's
  // name.
  expect(plans()).toBeNull();
  expect(placeOf(TEACHER_DATABASES.decks)).not.toBe(decks);
  writePlans('Ben’s');
  signOut();

  openRecordsOf('ana@school.ph');
  expect(plans()).toBe('Ana’s, written as the page closed');
  expect(placeOf(TEACHER_DATABASES.decks)).toBe(decks);
  expect(writeKey('localStorage', KEYS.theme, 'dark') && localStorage.getItem(KEYS.theme)).toBe('dark');
});

it('a page that comes back tells whether its teacher has gone', () => {
  openRecordsOf('ana@school.ph');
  expect(isTeacherGone()).toBe(false);
  sessionStorage.setItem(KEYS.recordsOwner, 'ben@school.ph');
  expect(isTeacherGone()).toBe(true);
});

it('pupils who share a phone keep their projects and links apart', () => {
  let pupil = 'sAna1';
  nameStudioOwner(() => pupil);
  const keys = [STUDIO_KEYS.videoProject, labLinkKey('music-karaoke', 8)];
  for (const key of keys) writeKey('localStorage', key, 'Ana’s');
  pupil = 'sBen2';
  expect(keys.map(key => readKey('localStorage', key))).toEqual([null, null]);
  for (const key of keys) writeKey('localStorage', key, 'Ben’s');
  // Names are trimmed and lowercased, so ' SANA1' and 'sAna1' both become 'sana1'.
  pupil = ' SANA1';
  expect(keys.map(key => readKey('localStorage', key))).toEqual(['Ana’s', 'Ana’s']);
});

it('a pupil’s earlier project goes to no second one where a full device can’t note whose it is', () => {
  let pupil = 'sAna1';
  nameStudioOwner(() => pupil);
  localStorage.setItem(STUDIO_KEYS.videoProject, 'made before the update');
  const full = fillStorage();
  const project = () => readKey('localStorage', STUDIO_KEYS.videoProject);
  // This first read settles whose the project is. With the storage full, that is held in memory,
  // which is enough to refuse Ben.
  expect(project()).toBe('made before the update');
  pupil = 'sBen2';
  expect(project()).toBeNull();
  full.mockRestore();
  // The held name would outlast the clearing in `beforeEach`.
  removeKey('localStorage', KEYS.firstPupil);
});
