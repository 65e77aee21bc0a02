import { currentSession, isAssessmentInProgress } from '../../core/session/session';

const CHECK_EVERY_MS = 1000;

/**
 * Resolves once the student no longer waits for a request: after the first answer, or when a restored attempt,
 * a result or the laboratory shows. To be called when the page has started.
 */
export function whenStudentSettled(): Promise<void> {
  const wasRestored = isAssessmentInProgress();
  const isSettled = () =>
    wasRestored ||
    currentSession.showingResults ||
    Object.values(currentSession.currentAnswers).some(Boolean) ||
    document.querySelector('.in-laboratory');
  return new Promise(resolve => {
    const check = () => (isSettled() ? resolve() : setTimeout(check, CHECK_EVERY_MS));
    check();
  });
}
