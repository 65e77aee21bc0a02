import { keysOf } from '../core/device/browser-storage';
import { closeRecords, followSignIn, isTeacherGone, teacherOfPage } from '../core/device/owners';
import { retryImport } from '../core/retry-import';
import { isSignOutOf, loadAnew, signedOutAt } from '../core/session/signed-out';
import { leaveWithoutAsking } from '../ui/ask-before-leaving';
import { followStoredTheme } from '../ui/theme';

const tendGuests = (isTeacherNew = false) =>
  retryImport(() => import('../core/device/guests'), { silent: true })
    .then(guests => guests.tendGuests(isTeacherNew))
    .catch(() => {});

/**
 * A tool's page can outlast its teacher's sign-out, in another tab or in the browser's back/forward cache. Only
 * then is it loaded anew: what was typed and chosen stays otherwise.
 */
export function renewForNextTeacher(): void {
  addEventListener('storage', event => {
    const email = teacherOfPage();
    if (!email || !isSignOutOf(email, event)) return;
    closeRecords();
    leaveWithoutAsking();
    loadAnew();
  });
  let leftAt = 0;
  addEventListener('pagehide', () => {
    leftAt = Date.now();
  });
  addEventListener('pageshow', ({ persisted }) => {
    if (!persisted) return;
    // Firefox brings the tab's store of then back with the page.
    if (signedOutAt(teacherOfPage()) > leftAt && !isTeacherGone()) closeRecords();
    if (isTeacherGone()) {
      // The page's start knows whether the next person may see what the browser fills in again.
      document.documentElement.hidden = true;
      leaveWithoutAsking();
      location.reload();
    } else followStoredTheme();
  });
}

/** A page that was opened signed out goes on for the teacher who comes back to it after her sign-in in another tab. */
export function followTeacher(): void {
  const follow = () => {
    if (!document.hidden && followSignIn()) void tendGuests(true);
  };
  addEventListener('focus', follow);
  document.addEventListener('visibilitychange', follow);
  if (keysOf('localStorage').some(key => key.includes('@guest-'))) void tendGuests();
}
