import warning from 'icon:triangle-exclamation';
import { html } from 'lit-html';
import { readKey } from '../core/device/browser-storage';
import { KEYS } from '../core/device/storage-keys';
import { page } from '../core/page';
import { saveSession, saveSessionIfChanged } from '../core/session/save-session';
import { currentSession, isAssessmentInProgress, LESSON_ENDED } from '../core/session/session';
import { isSignOutOf, loadAnew, STUDENT, signedOutAt } from '../core/session/signed-out';
import { wipe } from '../core/session/wipe';
import { storage } from '../core/store';
import { showBanner } from '../ui/messages';
import { hideLoading } from '../ui/waiting/busy';
import { isAccessExpired } from './expired-lesson';
import { keptSession } from './kept-session';
import { activate } from './show-page';

const SAVE_EVERY_MS = 5000;

const ARE_YOU_SURE = [
  'Are you sure you want to reload the page?',
  'Your assessment progress is saved, but reloading will be recorded.',
  'Click "Stay" to continue answering. Click "Leave" to reload.',
].join('\n\n');

/** While a page goes away, its switches of tab and window are no violations. */
function expectReload(expected: boolean): void {
  if (page.antiCheat?.isActive) page.antiCheat.isReloading = expected;
}

function onBeforeUnload(event: BeforeUnloadEvent): void {
  const { student, lesson, assessmentStarted } = currentSession;
  if (student && lesson) saveSession();
  if (!student || !lesson || !assessmentStarted) return;
  event.preventDefault();
  event.returnValue = ARE_YOU_SURE;
}

function goBack(): void {
  const { assessmentStarted, showingResults } = currentSession;
  if (assessmentStarted && !showingResults) {
    history.pushState({ assessmentActive: true }, '', location.href);
    showBanner(html`${warning} Navigating back is disabled during the assessment.`, 'error', 3500);
  } else if (isAccessExpired()) page.refuseStudent(LESSON_ENDED);
}

/** Somebody logged out in another tab while the browser kept this page: it must forget them too. */
function clearRestoredPage(): void {
  if (page.dashboardSync?.isActive) page.dashboardSync.stop();
  wipe({ memory: ['session', 'results', 'lessons', 'students', 'teacher'] });
  activate('landing-page');
}

/** A student who logs out in one tab has left the others too. A test that runs there goes on. */
function forgetStudent(): void {
  if (!currentSession.student || isAssessmentInProgress()) return;
  wipe('otherTab');
  // Without a copy of its own, this tab would bring back the next student, and take over a test begun meanwhile.
  saveSession();
  loadAnew();
}

function comeBack({ persisted }: PageTransitionEvent): void {
  if (persisted) {
    hideLoading();
    expectReload(false);
    const [teacher, kept] = [storage.currentTeacher, keptSession()?.currentTeacher];
    const isOut = readKey('localStorage', KEYS.loggedOut) === 'true';
    if (teacher ? kept?.email !== teacher.email : isOut && !kept) {
      clearRestoredPage();
      return;
    }
  }
  if (isAccessExpired()) page.refuseStudent(LESSON_ENDED);
  else if (persisted && isAssessmentInProgress()) page.restoreAssessment();
}

/** Keeps a session through reloads, Back, closed tabs and the browser's page cache. */
export function watchLeaving(): void {
  addEventListener('beforeunload', onBeforeUnload);
  addEventListener('pagehide', () => expectReload(true));
  addEventListener('popstate', goBack);
  addEventListener('pageshow', comeBack);
  addEventListener('storage', event => {
    if (isSignOutOf(STUDENT, event)) forgetStudent();
  });
  // Read at once, so that what is saved from now on counts as later, whatever the device's clock says.
  let lastSignOut = signedOutAt(STUDENT);
  document.addEventListener('visibilitychange', () => {
    const latest = signedOutAt(STUDENT);
    // A tab that the phone had frozen hears of the logout only after this.
    if (!document.hidden && latest !== lastSignOut) forgetStudent();
    lastSignOut = latest;
    if (currentSession.student && currentSession.lesson) saveSession();
  });
  setInterval(() => {
    if (isAssessmentInProgress()) saveSessionIfChanged();
  }, SAVE_EVERY_MS);
}
