/*
 * Takes a main page from its first listeners to background syncing. Theme and listeners are set up
 * before the first `await`, so they work while `startUp` is pending. The e-mail link, an unsent
 * result and the sync wait for the page's load event.
 */
import { listenForActions } from '../core/actions';
import { cloudSyncManager } from '../core/cloud-sync';
import { page } from '../core/page';
import { unsentOf } from '../core/unsent';
import { UNSENT_RESULT } from '../core/unsent-result';
import { watchConnection } from '../navigation/connection';
import { watchLeaving } from '../navigation/leaving';
import { startUp } from '../navigation/start-up';
import { initializeModalOverlayHandler, listenForDialogKeys } from '../ui/dialog';
import { initializeTheme } from '../ui/theme';
import { studentSide, teacherSide } from './sides';

const loaded = () =>
  new Promise<unknown>(done => {
    // The load event fires once, so a listener added after it would wait for good.
    if (document.readyState === 'complete') done(null);
    else addEventListener('load', done, { once: true });
  });

/** How a main page begins; people would notice another order. */
export async function start({ whileTyping }: { whileTyping?: () => Promise<unknown> } = {}): Promise<void> {
  initializeTheme();
  listenForActions();
  listenForDialogKeys();
  initializeModalOverlayHandler();
  watchLeaving();
  watchConnection();
  await startUp({ student: studentSide, teacher: teacherSide });
  await whileTyping?.();

  await loaded();
  if (window.__ovrLink) void page.openEmailLink();
  // A result that waits on this device is sent from whatever page is opened next.
  if (unsentOf(UNSENT_RESULT).length) await studentSide().catch(() => {});
  // Reached even if the student's side can't be fetched, as that failure is caught above.
  cloudSyncManager.start();
}
