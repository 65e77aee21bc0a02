import { signedOutAt } from '../session/signed-out';
import { findPlacesBy, placeOf } from './places';
import { KEYS } from './storage-keys';
import { holdKey, keysOf, readText, removeText, tryToStore } from './stores';
import { nameInTab } from './tab-names';

/**
 * Teachers share computers, and pupils phones. What a person made there stands under that person's name, so that
 * whoever comes next neither sees nor overwrites it, and it is there when its owner comes back. Who is signed out has
 * a name too, for as long as the tab is open: `guests.ts` has what becomes of that work.
 */

type Owner = 'teacher' | 'pupil';

const FIRST = { teacher: KEYS.firstTeacher, pupil: KEYS.firstPupil };

const records: Record<Owner, string[]> = { teacher: [], pupil: [] };

/** The records' names, or how they begin. */
export const keepApart = (owner: Owner, names: string[]): void => void records[owner].push(...names);

function storedTeacher(): { email: string; name: string } {
  try {
    const { email, id = '', name } = JSON.parse(readText('localStorage', KEYS.teacherSession) ?? '{}');
    return { email: email || String(id), name: name ?? '' };
  } catch {
    return { email: '', name: '' };
  }
}

/** Whoever a new tab's dashboard would let in. After a pupil's logout that is nobody, as when a teacher just went home. */
const teacherOfDevice = (): string =>
  readText('localStorage', KEYS.loggedOut) === 'true' ? '' : storedTeacher().email;

let teacher: string | undefined;

/**
 * What the tab's store holds while its teacher's records are open there. After her logout, in whichever tab, it is out of
 * date: this one may have shown another site then, and heard nothing.
 */
const noteOf = (email: string) => `${email} ${signedOutAt(email)}`;

/** The teacher whose records this tab shows. A later sign-in elsewhere changes none. */
export function teacherOfTab(): string {
  if (teacher === undefined) {
    const note = readText('sessionStorage', KEYS.recordsOwner) ?? '';
    const [ofTab] = note.split(' ');
    const isSignedIn = note === noteOf(ofTab);
    if (!isSignedIn) removeText('sessionStorage', KEYS.recordsOwner);
    teacher = isSignedIn ? ofTab : teacherOfDevice();
    if (teacher && !isSignedIn) openRecordsOf(teacher);
  }
  return teacher;
}

/** Her name, or nothing where nobody is signed in or only the e-mail is known. */
export function nameOfTeacher(): string {
  const { email, name } = storedTeacher();
  return email && email === teacherOfTab() && name !== email ? name : '';
}

/** The teacher to whom a guest's work goes. */
export const heirOf = (name: string): string => readText('localStorage', `${KEYS.guestHeir}@${name}`) ?? '';

let guest = '';

/**
 * A tab that is opened from this one begins with a copy of its store, and so shares the name. Once a teacher has
 * inherited the work in one of them, whoever is signed out in the other is somebody else.
 */
function guestOfTab(): string {
  if (guest) return guest;
  const ofTab = readText('sessionStorage', KEYS.guest);
  guest =
    ofTab && !heirOf(ofTab) ? ofTab : nameInTab(KEYS.guest, `guest-${Math.random().toString(36).slice(2)}`);
  return guest;
}

const nobody = () => '';
let personInLaboratory = nobody;
let pupilOfDevice = nobody;

/**
 * The laboratory tells whose projects its studios read and write, and whose the device's earlier ones are: its
 * pupil's, also while a teacher looks at a topic there.
 */
export function nameStudioOwner(person: () => string, pupil = person): void {
  personInLaboratory = person;
  pupilOfDevice = pupil;
}

const tidyName = (name: string) => name.trim().toLowerCase();

const ownerOf = (name: string): Owner | undefined => {
  if (records.teacher.includes(name)) return 'teacher';
  return records.pupil.some(record => name.startsWith(record)) ? 'pupil' : undefined;
};

/** What was stored before anybody had signed in goes to the first who does, and stays under the bare name. */
findPlacesBy(name => {
  const kind = ownerOf(name);
  if (!kind) return name;
  const owner = tidyName(kind === 'teacher' ? teacherOfTab() : personInLaboratory());
  const heir = kind === 'teacher' ? owner : tidyName(pupilOfDevice());
  let first = readText('localStorage', FIRST[kind]);
  if (first === null && heir) {
    // On a full device it holds at least until the page is left: the next person is no heir too.
    holdKey(FIRST[kind], heir);
    tryToStore('localStorage', FIRST[kind], heir);
    first = heir;
  }
  return first === null || first === owner ? name : `${name}@${owner || guestOfTab()}`;
});

/** What was typed here signed out, unless something of hers waits in its place. */
function inheritUnsaved(): void {
  for (const from of keysOf('sessionStorage').filter(key => key.endsWith(`@${guest}`))) {
    const to = placeOf(from.slice(0, from.lastIndexOf('@')));
    const text = readText('sessionStorage', from)!;
    removeText('sessionStorage', from);
    if (readText('sessionStorage', to) === null) tryToStore('sessionStorage', to, text);
  }
}

/** The tab's teacher inherits what was made here signed out. A full device can't note that, and is asked again. */
export function inherit(): void {
  guest ||= readText('sessionStorage', KEYS.guest) ?? '';
  if (!teacher || !guest) return;
  inheritUnsaved();
  const hasRecords = keysOf('localStorage').some(key => key.endsWith(`@${guest}`));
  if (hasRecords && !tryToStore('localStorage', `${KEYS.guestHeir}@${guest}`, teacher)) return;
  removeText('sessionStorage', KEYS.guest);
  guest = '';
}

/** At the sign-in: from now on the tools of this tab read and write her records. */
export function openRecordsOf(email: string): void {
  teacher = email;
  tryToStore('sessionStorage', KEYS.recordsOwner, noteOf(email));
  inherit();
}

/**
 * For whoever presses Back, browsers fill a tool's fields in again. So its history entry says which teacher's words they
 * are. Answers false where another one is signed in, or nobody since she logged out.
 */
export function claimPage(): boolean {
  const note: string = history.state?.typed_by ?? '';
  const [typist] = note.split(' ');
  const email = teacherOfTab();
  if (typist && (email ? email !== typist : note !== noteOf(typist))) return false;
  if (email) history.replaceState({ ...history.state, typed_by: noteOf(email) }, '');
  return true;
}

/** Somebody has come back to a page that was opened signed out. Answers whether a teacher has signed in elsewhere since. */
export function followSignIn(): boolean {
  if (teacherOfTab()) return false;
  teacher = undefined;
  if (!teacherOfTab()) return false;
  claimPage();
  return true;
}

/** Whose sign-out ends this page. */
export const teacherOfPage = (): string => teacherOfTab() || heirOf(guest);

/**
 * At the sign-out: the next page's tools start empty. This one is about to go, and what it still writes as it closes
 * is hers.
 */
export function closeRecords(): void {
  for (const key of [KEYS.recordsOwner, KEYS.guest]) removeText('sessionStorage', key);
}

/** Whether somebody else has signed in, or this page's person out, in this tab since the page showed her records. */
export const isTeacherGone = (): boolean =>
  (teacher !== undefined &&
    (readText('sessionStorage', KEYS.recordsOwner) ?? noteOf('')) !== noteOf(teacher)) ||
  (guest !== '' && readText('sessionStorage', KEYS.guest) !== guest);
