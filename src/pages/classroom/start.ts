import { readKey } from '../../core/device/browser-storage';
import { KEYS } from '../../core/device/storage-keys';
import { cloudSyncManager } from '../../core/outbox/cloud-sync';
import { sendUnsent, unsentOf } from '../../core/outbox/outbox';
import { UNSENT_LAB_PROGRESS } from '../../core/outbox/unsent-lab-progress';
import { UNSENT_RESULT } from '../../core/outbox/unsent-result';
import { page, publishLater } from '../../core/page';
import { retryImport } from '../../core/retry-import';
import '../../laboratory';
import { fillCodeFromAddress } from '../../navigation/code-from-address';
import { watchConnection } from '../../navigation/connection';
import { watchLeaving } from '../../navigation/leaving';
import { watchScroll } from '../../navigation/navbar';
import { startUp } from '../../navigation/start-up';
import { startPage } from '../kit/start';
import { loadStudentBundle, loadTeacherBundle } from './bundles';

const whenLoaded = () =>
  new Promise<unknown>(done => {
    if (document.readyState === 'complete') done(null);
    else addEventListener('load', done, { once: true });
  });

const isOpen = (screen: string) => document.getElementById(screen)?.classList.contains('active');

/** Fetches the bundle behind the open sign-in form while it is being filled in. */
function prefetchNextBundle(): void {
  const loadNext = isOpen('student-login-page')
    ? loadStudentBundle
    : isOpen('teacher-login-page') && loadTeacherBundle;
  if (loadNext) loadNext({ silent: true }).catch(() => {});
}

/** What to fetch for each kind of record in the outbox. */
const SENDERS: Record<string, () => Promise<unknown>> = {
  [UNSENT_RESULT]: () => loadStudentBundle({ silent: true }),
  [UNSENT_LAB_PROGRESS]: () =>
    retryImport(() => import('../../laboratory/progress-sender'), { silent: true }),
};

/** A record that waits on this device is sent from whatever page is opened next. */
function fetchSender(kind: string): void {
  if (!unsentOf(kind).length) return;
  SENDERS[kind]().then(sendUnsent, () => addEventListener('online', () => fetchSender(kind), { once: true }));
}

/** A new password that was left unfinished in this tab waits for a teacher's page: students can't use it. */
const isPasswordResetOpen = () =>
  document.documentElement.dataset.page !== 'student-portal' && readKey('sessionStorage', KEYS.passwordReset);

/** Starts a main page. The session is restored first; bundles and the outbox must not delay that. */
export async function start(): Promise<void> {
  publishLater(
    () => import('../../shell/problem-report'),
    [
      'openBugReportModal',
      'openProblemReportModal',
      'closeBugReportModal',
      'closeProblemReportModal',
      'clearBugScreenshot',
      'submitBugReport',
      'submitProblemReport',
    ],
  );
  publishLater(loadTeacherBundle, ['openEmailLink']);
  await startPage(() => {
    watchLeaving();
    watchConnection();
    watchScroll();
    fillCodeFromAddress();
    return startUp({ student: loadStudentBundle, teacher: loadTeacherBundle });
  });
  prefetchNextBundle();

  await whenLoaded();
  if (window.__ovrLink || isPasswordResetOpen()) void page.openEmailLink();
  cloudSyncManager.start();
  for (const kind of Object.keys(SENDERS)) fetchSender(kind);
}
