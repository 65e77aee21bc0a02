import { keysOf, readKey, removeKey } from '../core/device/browser-storage';
import { recoverFromBackup } from '../core/device/indexed-backup';
import { KEYS } from '../core/device/storage-keys';
import { page } from '../core/page';
import { confirmTime } from '../core/platform-time';
import { isOtherLessonAsked } from '../core/session/lesson-in-address';
import { renewLesson } from '../core/session/renew-lesson';
import { currentSession, isAssessmentInProgress, isClosedToStudent } from '../core/session/session';
import { wipe } from '../core/session/wipe';
import { hideGlobalLoader } from '../ui/waiting/busy';
import { whileBusy } from '../ui/waiting/while-busy';
import { hasRunningAttempt, keptSession, roleIn } from './kept-session';
import { isHome, openLanding } from './landing';
import { isLaboratoryAsked, nameLaboratoryInAddress } from './portal-tabs';
import { restoreSession, restoreTeacher } from './restore-session';
import { activate } from './show-page';

/** The pages that an address can name, and whose they are. */
const ROUTES = new Map<string, 'student' | 'teacher'>([
  ['student-portal', 'student'],
  ['teacher-dashboard', 'teacher'],
  ['assessment', 'student'],
  ['results', 'student'],
]);

/** The dashboard sections that an address can name. `results` is the student's page too. */
const SECTIONS = ['in-progress', 'students', 'lessons', 'item-analysis', 'results'];

const isDashboardPage = () => location.pathname.includes('teacher-dashboard');

/** What the address asks for: by its `page`, else by its path. */
function routeOfAddress(): string {
  const asked = new URLSearchParams(location.search).get('page');
  return asked ?? [...ROUTES.keys()].find(name => location.pathname.includes(name)) ?? '';
}

/** Without any session copy, what else is left belongs to a session that has ended. */
function clearStaleState(): void {
  const copies = [
    readKey('sessionStorage', KEYS.session),
    readKey('localStorage', KEYS.session),
    readKey('localStorage', KEYS.backup),
  ];
  if (copies.every(copy => copy === null) && keysOf('sessionStorage').length) wipe('staleStart');
}

/** Without a session to restore: the sign-in that the address names, else the home screen. */
function openStartScreen(route: string, show = page.showPage): void {
  const side = ROUTES.get(route);
  if (side) {
    removeKey('localStorage', KEYS.loggedOut);
    show(`${side}-login-page`);
  } else if (isHome()) openLanding();
  else page.showLanding();
}

/** Who asks for the assessment or the results gets the sign-in where there are none. An attempt goes first. */
async function routeStudent(route: string): Promise<void> {
  if (isAssessmentInProgress()) return;
  if (route === 'assessment') await confirmTime();
  const { lesson, completedResult } = currentSession;
  const closed = route === 'assessment' && isClosedToStudent(lesson);
  if (!closed && !(route === 'results' && !completedResult)) return;
  if (closed && isDashboardPage()) page.clearStudentSession(true);
  page.showPage('student-login-page');
}

/** Restores the stored session, or opens the screen that the address asks for. `bundles` fetch what that needs. */
export async function startUp(bundles: Record<'student' | 'teacher', () => Promise<unknown>>): Promise<void> {
  await recoverFromBackup();
  clearStaleState();
  const asked = routeOfAddress();
  const kept = keptSession();
  const owner = roleIn(kept);
  const isSection = SECTIONS.includes(asked) && (owner === 'teacher' || !ROUTES.has(asked));
  const route = isSection ? 'teacher-dashboard' : asked;
  const side = ROUTES.get(route);
  const opensLaboratory = isLaboratoryAsked() && !(kept && hasRunningAttempt(kept));
  if (!opensLaboratory) nameLaboratoryInAddress(false);
  const opensOtherLesson =
    owner === 'student' && !hasRunningAttempt(kept!) && isOtherLessonAsked(kept!.currentSession.lesson!);
  const belongsHere = (!side || side === owner) && !opensLaboratory && !opensOtherLesson;

  if (owner && belongsHere && !(isDashboardPage() && route === 'student-portal')) {
    const ready = Promise.all([bundles[owner](), owner === 'student' && renewLesson(kept!.currentSession)]);
    // Once the loading cover has given up, the sign-in must not look as if they had to use it.
    await whileBusy('Bringing you back...', ready);
    if (!restoreSession(isSection ? asked : undefined, kept)) openStartScreen(route);
    else if (owner === 'student') await routeStudent(route);
  } else {
    if (kept && owner === 'teacher') restoreTeacher(kept);
    if (side && !document.getElementById(`${side}-login-page`)) await bundles[side]();
    // A student's session stays in the store for the next visit: an attempt must not run unseen.
    openStartScreen(route, owner === 'student' ? activate : page.showPage);
    if (opensLaboratory) page.showStudentPortalTab('mapeh');
  }
  page.__ovrRestoreDone = true;
  hideGlobalLoader();
}
