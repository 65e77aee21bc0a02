import { isAssessmentInProgress } from '../core/session/session';

/** The top bars lift off the page once it is scrolled. */
export function watchScroll(): void {
  let wasScrolled = false;
  addEventListener('scroll', () => {
    // No bar sticks during an attempt, and reading the position would hold up each page turn.
    if (isAssessmentInProgress() || scrollY > 10 === wasScrolled) return;
    wasScrolled = !wasScrolled;
    for (const bar of document.querySelectorAll('.navbar')) bar.classList.toggle('scrolled', wasScrolled);
  });
}
