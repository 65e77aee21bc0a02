import { page } from '../core/page';
import { saveSession } from '../core/save-session';
import { LESSON_ENDED } from '../core/session';
import { isShutOut } from './expired-lesson';

/** Keyboards and screen readers go along to the new screen. */
function moveFocus(screen: Element | null): void {
  const heading = screen?.querySelector<HTMLElement>('h1, h2');
  if (!heading) return;
  heading.tabIndex = -1;
  heading.focus({ preventScroll: true });
}

/** Shows one screen in place of the others and leaves the kept session as it is. */
export function activate(pageId: string): void {
  const left = document.activeElement?.closest('.page');
  for (const screen of document.querySelectorAll('.page')) {
    screen.classList.toggle('active', screen.id === pageId);
  }
  if (left && left.id !== pageId) moveFocus(document.getElementById(pageId));
}

/** Goes to another screen. */
export function showPage(pageId: string): void {
  if (pageId === 'student-lesson-page' && isShutOut()) {
    page.refuseStudent(LESSON_ENDED);
    return;
  }
  activate(pageId);
  scrollTo({ top: 0, behavior: 'smooth' });
  saveSession();
}

export async function showPageWithTransition(pageId: string, delayMs = 0): Promise<void> {
  page.showPage(pageId);
  await new Promise(done => setTimeout(done, delayMs));
  scrollTo({ top: 0, behavior: 'smooth' });
}
