import { delay } from '../core/delay';
import { removeKey } from '../core/device/browser-storage';
import { KEYS } from '../core/device/storage-keys';
import { page } from '../core/page';
import { pauseSaving, saveSession } from '../core/session/save-session';
import { isAssessmentInProgress } from '../core/session/session';
import { noteSignOut, STUDENT } from '../core/session/signed-out';
import { wipe } from '../core/session/wipe';
import { hideDialog, showDialog } from '../ui/dialogs/dialog';
import { hideLoading, showLoading } from '../ui/waiting/busy';
import { showKeptNotice } from './sign-in';

/** At once, the notice that says what happens would only flicker. */
const SWITCH_MS = 300;

const dialog = () => document.getElementById('student-logout-modal');

function openSignIn(): void {
  document.querySelector<HTMLFormElement>('#student-login-form')?.reset();
  showKeptNotice();
  page.showPage('student-login-page');
  hideLoading();
}

/** The result has arrived: the next student who signs in on this device finds nothing of this one. */
export function markDeviceFreshForNextLogin(): void {
  pauseSaving(true);
  wipe('submitted');
}

/** Drops the session here; whoever asks for it shows another screen. */
export function clearStudentSession(isLoggedOut = true): void {
  wipe('clearSession', { keepSignedIn: !isLoggedOut });
}

/** A fresh sign-in page, also for somebody who had logged out. */
export function showStudentLogin(): void {
  removeKey('localStorage', KEYS.loggedOut);
  showLoading('Loading login page...');
  clearStudentSession(false);
  setTimeout(openSignIn, SWITCH_MS);
}

export function requestStudentLogout(): void {
  if (isAssessmentInProgress()) {
    document.getElementById('navbar-logout-btn')?.toggleAttribute('hidden', true);
    return;
  }
  saveSession();
  const question = dialog();
  if (question) showDialog(question);
}

export const closeStudentLogoutModal = (): void => hideDialog(dialog());

export function confirmStudentLogout(): void {
  closeStudentLogoutModal();
  void page.studentLogout();
}

export async function studentLogout(): Promise<void> {
  showLoading('Logging out...');
  wipe('studentLogout');
  noteSignOut(STUDENT);
  await delay(SWITCH_MS);
  openSignIn();
}
