/*
 * Brings an open teacher dashboard up to date when a message arrives on its channel. The listener
 * picks a handler by the message's type; the handler first awaits fresh records, then redraws, and
 * in two cases tints the row concerned. Nothing is heard until setupTeacherDashboardListener has
 * run.
 */
import { DASHBOARD_CHANNEL, type DashboardMessage, listen } from '../../core/device/channel';
import { page } from '../../core/page';
import { storage } from '../../core/store';

const TINT_AFTER_MS = 500;
const TINT_MS = 3000;

/**
 * An id may be a number on one side and text on the other: 7 equals "7". Two missing values also
 * count as equal.
 */
const sameText = (a: unknown, b: unknown) => String(a ?? '').toLowerCase() === String(b ?? '').toLowerCase();

/** Shows for a moment which row has just changed. */
function tint(tableId: string, isMeant: (row: HTMLElement) => boolean, look: string): void {
  // The row is looked up only after the delay, so that it is found in the redrawn table. If a
  // later redraw replaces it, the look goes with the old element.
  setTimeout(() => {
    const rows = document.querySelectorAll<HTMLElement>(`#${tableId} [data-lrn]`);
    const row = [...rows].find(isMeant);
    row?.classList.add(look);
    setTimeout(() => row?.classList.remove(look), TINT_MS);
  }, TINT_AFTER_MS);
}

export function refreshTeacherDashboard(): void {
  page.updateDashboardStats();
  page.loadResultsTable();
  page.loadInProgressTable();
  page.loadStudentsTable();
}

const HEARD: Partial<Record<DashboardMessage['type'], (message: DashboardMessage) => Promise<void>>> = {
  async assessment_completed(message) {
    // On a shared computer it may be a student of another teacher.
    if (storage.lessons.some(({ id }) => sameText(id, message.lessonId)))
      page.showDashboardNotification(message);
    await page.loadNews(true);
    page.refreshTeacherDashboard();
    // Asked after the reading, since the teacher may have changed sections meanwhile.
    if (page.dashboardSync.getCurrentActiveSection() !== 'results') return;
    // A student can have rows for several lessons, so the title must match too.
    const isMeant = ({ dataset }: HTMLElement) =>
      sameText(dataset.lrn, message.studentLrn) && sameText(dataset.lesson, message.lessonTitle);
    tint('results-table-body', isMeant, 'ok');
  },
  async assessment_progress() {
    await page.loadNews();
    page.loadInProgressTable();
  },
  async assessment_started(message) {
    await page.loadNews(true);
    page.updateDashboardStats();
    page.loadInProgressTable();
    tint('in-progress-table-body', ({ dataset }) => sameText(dataset.lrn, message.studentLrn), 'info');
  },
};

const isOnScreen = () =>
  Boolean(storage.currentTeacher) &&
  document.getElementById('teacher-dashboard-page')?.classList.contains('active') === true;

/** Hears at once what students do in the same browser; the poll covers all others. */
export function setupTeacherDashboardListener(): void {
  listen(DASHBOARD_CHANNEL, message => {
    if (!isOnScreen()) return;
    // For a type without a handler, the optional call skips the catch as well.
    HEARD[message.type]?.(message).catch(error =>
      console.warn(`⚠️ ${message.type} could not be shown`, error),
    );
  });
}
