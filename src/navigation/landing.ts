import { page } from '../core/page';
import { wipe } from '../core/session/wipe';
import { wouldAsk } from '../ui/ask-before-leaving';
import { hideLoading, showLoading } from '../ui/waiting/busy';

export const isHome = () => /\/(index(\.\w+)?)?$/i.test(location.pathname);

function leaveFor(address: string, text: string): void {
  // Who is asked about unsaved work may stay, and would find the page covered.
  if (!wouldAsk()) showLoading(text);
  location.assign(address);
}

/** The home screen itself; what the address asked for is done with. */
export function openLanding(): void {
  page.showPage('landing-page');
  if (location.search) history.replaceState(history.state, '', location.pathname);
  hideLoading();
}

/** To the home page, loaded anew. */
export const goHome = (): void => leaveFor('./', 'Returning to Homepage...');

/** Back to the home page. The device keeps the session, and a signed-in teacher stays signed in. */
export function showLanding(): void {
  if (!isHome()) {
    goHome();
    return;
  }
  showLoading('Loading landing page...');
  wipe('landing');
  // At once, the notice would only flicker.
  setTimeout(openLanding, 300);
}

export const openStudentPortal = (): void =>
  leaveFor('./student-portal?page=student-portal', 'Opening Student Portal...');

export const openTeacherDashboard = (): void =>
  leaveFor('./teacher-dashboard?page=teacher-dashboard', 'Opening Teacher Dashboard...');
