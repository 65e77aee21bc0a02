import { readJson } from '../core/device/browser-storage';
import { post, SIGN_OUT_CHANNEL } from '../core/device/channel';
import { closeRecords } from '../core/device/owners';
import { KEYS, PROFILES } from '../core/device/storage-keys';
import { unsentOf } from '../core/outbox/outbox';
import { UNSENT_LESSON } from '../core/outbox/unsent-lesson';
import { page } from '../core/page';
import { saveSession } from '../core/session/save-session';
import { isSignOutOf, loadAnew, noteSignOut } from '../core/session/signed-out';
import { wipe } from '../core/session/wipe';
import { storage } from '../core/store';
import type { Teacher } from '../domain/people/teacher';
import { leaveWithoutAsking, mayLoseWork } from '../ui/ask-before-leaving';
import { showLoading } from '../ui/waiting/busy';
import { supabaseAuth } from './supabase-auth';

/** All tabs share the device's records, and another teacher may have signed in in one of them since. */
const isAnothers = (owner: { email?: string } | null | undefined, email: string) =>
  Boolean(owner?.email && owner.email.toLowerCase() !== email.toLowerCase());

function forgetTeacher(email: string): void {
  if (page.dashboardSync?.isActive) page.dashboardSync.stop();
  closeRecords();
  const { tab, memory } = PROFILES.teacherSignOut;
  const isOthersDevice = isAnothers(readJson<Teacher>('localStorage', KEYS.teacherSession), email);
  wipe(isOthersDevice ? { tab, memory } : 'teacherSignOut');
  // A copy that names nobody keeps another teacher's session, or an attempt in another tab, out of this one.
  saveSession();
}

/** Only a fresh page surely shows nothing of the last teacher, also to those who come back by the Back button. */
function reloadToHome(): void {
  addEventListener('pageshow', event => {
    if (event.persisted) loadAnew();
  });
  leaveWithoutAsking();
  page.goHome();
}

/** Until the lesson arrives, its code leads students nowhere. */
const LESSON_WAITS =
  'A lesson of yours has not reached the platform yet. It waits on this device until you sign in here again. Log out anyway?';

const hasUnsentLesson = (email: string) =>
  unsentOf<{ teacher?: string }>(UNSENT_LESSON).some(({ record }) => record.teacher === email);

export async function teacherLogout(): Promise<void> {
  if (!mayLoseWork()) return;
  const email = storage.currentTeacher?.email ?? '';
  if (hasUnsentLesson(email) && !confirm(LESSON_WAITS)) return;
  showLoading('Logging out...');
  forgetTeacher(email);
  noteSignOut(email);
  post({ type: 'signed_out' }, SIGN_OUT_CHANNEL);
  const hostedSession = readJson<{ user?: { email?: string } }>('localStorage', KEYS.hostedSession);
  if (!isAnothers(hostedSession?.user, email)) await supabaseAuth.logout();
  reloadToHome();
}

// Whoever signs out in one tab has left the others too. Another teacher's or a student's logout is no concern here.
addEventListener('storage', event => {
  const email = storage.currentTeacher?.email;
  if (email === undefined || !isSignOutOf(email, event)) return;
  forgetTeacher(email);
  reloadToHome();
});
