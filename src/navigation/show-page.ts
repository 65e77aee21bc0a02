/*
 * Switches between the screens of one document by moving the `active` class. `activate` does only
 * that, while `showPage` also checks lesson access, scrolls up and saves the session. An id that
 * matches no screen leaves none active.
 */
import { delay } from '../core/delay';
import { page } from '../core/page';
import { saveSession } from '../core/session/save-session';
import { LESSON_ENDED } from '../core/session/session';
import { focusHeading } from '../ui/focus-heading';
import { isAccessExpired } from './expired-lesson';

/** Shows one screen in place of the others and leaves the kept session as it is. */
export function activate(pageId: string): void {
  // Read before the classes change, since a screen that gets hidden can lose its focus. The
  // heading is focused only if focus was in another screen.
  const left = document.activeElement?.closest('.page');
  for (const screen of document.querySelectorAll('.page')) {
    screen.classList.toggle('active', screen.id === pageId);
  }
  if (left && left.id !== pageId) focusHeading(document.getElementById(pageId));
}

/** Goes to another screen. */
export function showPage(pageId: string): void {
  if (pageId === 'student-lesson-page' && isAccessExpired()) {
    page.refuseStudent(LESSON_ENDED);
    return;
  }
  activate(pageId);
  scrollTo({ top: 0, behavior: 'smooth' });
  saveSession();
}

export async function showPageWithTransition(pageId: string, delayMs = 0): Promise<void> {
  page.showPage(pageId);
  await delay(delayMs);
  // Scrolls again because the content may have grown or moved during the delay.
  scrollTo({ top: 0, behavior: 'smooth' });
}
