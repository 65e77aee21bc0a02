import '../core';
import '../ui';
import '../navigation';
import '../student';
import { publishLater } from '../core/page';
import { retryImport } from '../core/retry-import';
import { currentSession, isAssessmentInProgress } from '../core/session/session';
import { loadStudentBundle, loadSupportTools } from './classroom/bundles';
import { start } from './classroom/start';
import { loadShell } from './kit/shell';

// "Enter Lesson" waits for the student's bundle if that has not arrived yet.
publishLater(loadStudentBundle, ['enterLesson']);

const QUIET_MS = 3000;
const CHECK_EVERY_MS = 1000;
const STUDYING_MS = 30_000;

/**
 * Resolves once the student no longer waits for a request: after the first answer, half a minute after the last press in
 * a lesson, or when a restored attempt, a result or the laboratory shows. To be called when the page has started.
 */
function whenStudentSettled(): Promise<void> {
  const wasRestored = isAssessmentInProgress();
  let pressedAt = performance.now();
  addEventListener('pointerdown', () => {
    pressedAt = performance.now();
  });
  const isSettled = () =>
    wasRestored ||
    (currentSession.lesson && performance.now() - pressedAt > STUDYING_MS) ||
    currentSession.showingResults ||
    Object.values(currentSession.currentAnswers).some(Boolean) ||
    document.querySelector('.in-laboratory');
  return new Promise(resolve => {
    const check = () => (isSettled() ? resolve() : setTimeout(check, CHECK_EVERY_MS));
    check();
  });
}

async function loadDeferredCode(settled: Promise<void>): Promise<void> {
  await loadStudentBundle({ silent: true });
  await retryImport(() => import('./classroom/lazy-actions'), { silent: true });
  await loadShell(settled);
  await loadSupportTools();
}

// The shell and the support tools load late, so that they don't compete with the sign-in and the lesson.
void start().then(() => {
  const settled = whenStudentSettled();
  const fetchNow = (): unknown => loadDeferredCode(settled).catch(() => setTimeout(fetchNow, QUIET_MS));
  setTimeout(fetchNow, QUIET_MS);
});
