import { readKey } from '../core/device/browser-storage';
import { KEYS } from '../core/device/storage-keys';
import { page } from '../core/page';
import { wipe } from '../core/session/wipe';
import { storage } from '../core/store';
import { showLoading } from '../ui/busy';
import { supabaseAuth } from './supabase-auth';

function forgetTeacher(): void {
  if (page.dashboardSync?.isActive) page.dashboardSync.stop();
  wipe('teacherSignOut');
}

/** Only a fresh page surely shows nothing of the last teacher, also to those who come back by the Back button. */
function startAfresh(): void {
  addEventListener('pageshow', event => {
    if (event.persisted) location.reload();
  });
  page.goHome();
}

export async function teacherLogout(): Promise<void> {
  showLoading('Logging out...');
  forgetTeacher();
  await supabaseAuth.logout();
  startAfresh();
}

/** A student who logs out in another tab leaves the teacher's own session in place. */
const isSignedOut = () =>
  readKey(localStorage, KEYS.loggedOut) === 'true' && readKey(localStorage, KEYS.teacherSession) === null;

// Whoever signs out in one tab has left the others too. Without the hosted service, only the mark tells.
addEventListener('storage', ({ key }) => {
  if (key !== KEYS.hostedSession && key !== KEYS.loggedOut) return;
  if (!storage.currentTeacher || !isSignedOut()) return;
  forgetTeacher();
  startAfresh();
});
