import { readKey } from '../core/browser-storage';
import { page } from '../core/page';
import { KEYS } from '../core/storage-keys';
import { storage } from '../core/store';
import { wipe } from '../core/wipe';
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

// Whoever signs out in one tab has left the others too.
addEventListener('storage', ({ key, newValue }) => {
  const signedOut = key === KEYS.hostedSession && newValue === null;
  if (!signedOut || readKey(localStorage, KEYS.loggedOut) !== 'true' || !storage.currentTeacher) return;
  forgetTeacher();
  startAfresh();
});
