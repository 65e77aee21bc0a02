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

// Whoever types faster than the line brings the rest waits for it after "Enter Lesson".
publishLater(loadStudentBundle, ['enterLesson']);

const QUIET_MS = 3000;

async function fetchTheRest(settled: Promise<void>): Promise<void> {
  await loadStudentBundle({ silent: true });
  await retryImport(() => import('./classroom/lazy-actions'), { silent: true });
  await loadShell(settled);
  await loadSupportTools();
}

// What no student waits for comes when the phone has had time for everything else.
void start().then(() => {
  const settled = whenStudentSettled();
  const fetchNow = (): unknown => fetchTheRest(settled).catch(() => setTimeout(fetchNow, QUIET_MS));
  setTimeout(fetchNow, QUIET_MS);
});
