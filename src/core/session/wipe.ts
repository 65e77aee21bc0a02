/*
 * Empties browser storage and memory as a profile tells, either one of `PROFILES` or one that the
 * caller passes in. What runs is stopped first, then the stores are cleared. The session in memory
 * is replaced last, because its student's number is still needed to find the progress keys.
 */
import { keysOf, readKey, removeKey, type StoreName, writeKey } from '../device/browser-storage';
import { endBackedUpAttempt } from '../device/indexed-backup';
import { KEYS, PROFILES, type Profile, progressKey } from '../device/storage-keys';
import { noteListChange, storage } from '../store';
import { currentSession, emptySession, replaceSession } from './session';
import { stopSession } from './stop-session';

function clear(store: StoreName, keys: Profile['device']): void {
  if (!keys) return;
  const { names = [], prefixes = [], containing } = keys === 'all' ? {} : keys;
  for (const key of keysOf(store)) {
    const goes =
      keys === 'all' ||
      names.includes(key) ||
      prefixes.some(prefix => key.startsWith(prefix)) ||
      (containing && key.includes(containing));
    if (goes) removeKey(store, key);
  }
}

/** Leaves a session by one of the known ways out, or removes the traces of one attempt. */
export function wipe(way: keyof typeof PROFILES | Profile, { keepSignedIn = false } = {}): void {
  const profile: Profile = typeof way === 'string' ? PROFILES[way] : way;
  if (profile.memory?.includes('session')) stopSession();
  clear('localStorage', profile.device);
  const { student } = currentSession;
  if (profile.ownProgress && student) clear('localStorage', { prefixes: [progressKey(student.lrn, '')] });
  // Comes after the device keys are cleared: the indexed backup is ended only if no `KEYS.backup`
  // entry is left by now.
  if (profile.device && readKey('localStorage', KEYS.backup) === null) endBackedUpAttempt();
  clear('sessionStorage', profile.tab);
  // `keepSignedIn` only holds back setting this mark; a profile that removes it does so
  // regardless.
  if (profile.loggedOut === 'set' && !keepSignedIn) writeKey('localStorage', KEYS.loggedOut, 'true');
  if (profile.loggedOut === 'removed') removeKey('localStorage', KEYS.loggedOut);
  for (const part of profile.memory ?? []) {
    if (part === 'session') replaceSession(emptySession());
    else if (part === 'teacher') storage.currentTeacher = null;
    else {
      storage[part] = [];
      noteListChange();
    }
  }
}
