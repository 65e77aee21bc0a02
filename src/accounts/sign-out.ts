import { writeKey } from '../core/device/browser-storage';
import { KEYS } from '../core/device/storage-keys';
import { page } from '../core/page';
import { wipe } from '../core/session/wipe';
import { storage } from '../core/store';
import { showLoading } from '../ui/waiting/busy';
import { supabaseAuth } from './supabase-auth';

function forgetTeacher(): void {
  if (page.dashboardSync?.isActive) page.dashboardSync.stop();
  wipe('teacherSignOut');
}

/** Only a fresh page surely shows nothing of the last teacher, also to those who come back by the Back button. */
function reloadToHome(): void {
  addEventListener('pageshow', event => {
    if (event.persisted) location.reload();
  });
  page.goHome();
}

export async function teacherLogout(): Promise<void> {
  showLoading('Logging out...');
  forgetTeacher();
  writeKey('localStorage', KEYS.teacherSignedOutAt, String(Date.now()));
  await supabaseAuth.logout();
  reloadToHome();
}

// Whoever signs out in one tab has left the others too. A student's logout there is no concern of the teacher's.
addEventListener('storage', ({ key }) => {
  if (key !== KEYS.teacherSignedOutAt || !storage.currentTeacher) return;
  forgetTeacher();
  reloadToHome();
});
