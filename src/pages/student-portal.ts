import '../core';
import '../ui';
import '../navigation';
import '../student';
import { publishLater } from '../core/page';
import { retryImport } from '../core/retry-import';
import { loadStudentBundle, loadSupportTools } from './classroom/bundles';
import { start } from './classroom/start';
import { whenStudentSettled } from './classroom/student-settled';
import { loadShell } from './kit/shell';

// "Enter Lesson" waits for the student's bundle if that has not arrived yet.
publishLater(loadStudentBundle, ['enterLesson']);

const QUIET_MS = 3000;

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
