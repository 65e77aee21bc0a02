import { teacherClass } from '../../core/class-data/teacher-class';
import { post } from '../../core/device/channel';
import { page } from '../../core/page';
import { serverNow } from '../../core/platform-time';
import { changeCount, storage, teacherLife } from '../../core/store';
import { isCompleted, isRunning, submittedAt } from '../../domain/results/result-row';
import type { Result } from '../../domain/results/result-types';
import { whenIdle } from '../../ui/when-idle';
import { startCountdowns } from '../monitor/countdowns';
import { repairScoresWhenIdle } from '../results/repair-scores';
import { TABLES } from '../sections';
import { isTableCurrent, markTableCurrent } from '../table-freshness';
import { showCompletionToast } from './completion-notices';
import { showConnection } from './connection-note';

const BACKGROUND_MS = 500;
/** How often a hidden page polls. It still announces who has finished, and ends attempts whose time is over. */
const HIDDEN_MS = 60_000;

/** A phone with a weak line hands in some minutes after its student did. */
const LATE_MS = 10 * 60_000;

const idsOf = (results: Result[]) => new Set(results.map(({ id }) => String(id)));

function countRecords() {
  const { students, lessons, results } = storage;
  return {
    changes: changeCount(),
    at: serverNow(),
    running: idsOf(results.filter(isRunning)),
    completed: idsOf(results.filter(isCompleted)),
    students: students.length,
    lessons: lessons.length,
  };
}

let lastCounts: ReturnType<typeof countRecords> | undefined;

/**
 * What the platform has brought since this was last asked. Polls overlap while a long list is on its way, and each
 * student is announced once. What was changed on this page is no news.
 */
function newsSinceLastPoll() {
  const counts = countRecords();
  const previous = lastCounts?.changes === counts.changes ? lastCounts : counts;
  lastCounts = counts;
  const isNew = (result: Result) => isCompleted(result) && !previous.completed.has(String(result.id));
  // New results may be old ones that another device has imported. These are not announced.
  const hasJustFinished = (result: Result) =>
    previous.running.has(String(result.id)) || submittedAt(result) > previous.at - LATE_MS;
  const newResults = storage.results.filter(isNew);
  return {
    finished: newResults.filter(hasJustFinished).length,
    moved:
      newResults.length > 0 ||
      counts.running.size !== previous.running.size ||
      counts.completed.size !== previous.completed.size ||
      counts.students !== previous.students ||
      counts.lessons !== previous.lessons,
  };
}

/** Polls don't redraw these sections. Opened before the first load has ended, they would stay empty. */
const NOT_POLLED = ['not-taken', 'item-analysis'];

let polledAt = 0;
let wasUnread = false;

function refreshSection(key: string): void {
  if (wasUnread && teacherClass.readAt && NOT_POLLED.includes(key)) void page.showDashboardSection(key);
  else dashboardSync.refreshActiveTab(key);
  wasUnread = !teacherClass.readAt;
}

// The dashboard doesn't wait for a big school's lists. Until the next poll, it would say that there is nothing.
document.addEventListener('class-data-loaded', () => {
  if (!wasUnread) return;
  page.updateDashboardStats();
  refreshSection(dashboardSync.getCurrentActiveSection());
});

function pollUnlessHidden(): void {
  if (document.hidden && performance.now() - polledAt < HIDDEN_MS) return;
  void dashboardSync.performDashboardSync(false);
}

document.addEventListener('visibilitychange', () => {
  if (!document.hidden) void dashboardSync.performDashboardSync();
});

/** Keeps an open dashboard current, whatever device a student works on. */
export const dashboardSync = {
  isActive: false,
  syncInterval: null as ReturnType<typeof setInterval> | null,
  syncFrequency: 3000,
  lastUpdateTime: 0,
  consecutiveErrors: 0,
  maxErrors: 3,

  initialize(): void {
    if (dashboardSync.isActive) return;
    dashboardSync.isActive = true;
    // The longest table is ready by the time that somebody opens it.
    void dashboardSync.performDashboardSync().then(() => whenIdle(dashboardSync.refreshResultsTable));
    dashboardSync.startPeriodicSync();
  },

  startPeriodicSync(): void {
    clearInterval(dashboardSync.syncInterval ?? undefined);
    dashboardSync.syncInterval = setInterval(pollUnlessHidden, dashboardSync.syncFrequency);
  },

  stop(): void {
    clearInterval(dashboardSync.syncInterval ?? undefined);
    dashboardSync.syncInterval = null;
    dashboardSync.isActive = false;
  },

  /**
   * One poll: reads what may have changed, announces who has finished and redraws what is on screen. The regular
   * ones leave out what has been read lately.
   */
  async performDashboardSync(asked = true): Promise<void> {
    if (!dashboardSync.isActive || !storage.currentTeacher) return;
    polledAt = performance.now();
    try {
      wasUnread ||= !teacherClass.readAt;
      if (lastCounts?.changes !== changeCount()) lastCounts = countRecords();
      const isWatched = dashboardSync.getCurrentActiveSection() === 'in-progress';
      await teacherLife.during(page.loadNews(asked, isWatched));
      // Before the first load has ended, nobody knows whether the platform can be reached.
      if (teacherClass.readAt) showConnection();
      page.updateDashboardStats();
      repairScoresWhenIdle();
      startCountdowns();

      const { finished, moved } = newsSinceLastPoll();
      if (finished > 0) dashboardSync.showCompletionNotification(finished);
      const key = dashboardSync.getCurrentActiveSection();
      refreshSection(key);
      if (moved) dashboardSync.refreshAllBackgroundTabs(key);

      dashboardSync.consecutiveErrors = 0;
      dashboardSync.lastUpdateTime = Date.now();
    } catch (error) {
      console.warn('⚠️ The dashboard could not be brought up to date', error);
      dashboardSync.consecutiveErrors += 1;
      if (dashboardSync.consecutiveErrors >= dashboardSync.maxErrors) dashboardSync.showSyncWarning();
    }
  },

  showSyncWarning(): void {
    if (dashboardSync.consecutiveErrors !== dashboardSync.maxErrors) return;
    console.warn(`⚠️ ${dashboardSync.maxErrors} updates of the dashboard in a row have failed`);
  },

  getCurrentActiveSection(): string {
    return document.querySelector<HTMLElement>('.menu-item.active')?.dataset.section ?? 'overview';
  },

  refreshActiveTab(key: string): void {
    // Draws what the poll has just read. A second reading here would miss announcing who has finished in between.
    const isAlwaysDrawn = key === 'in-progress' || key === 'lessons';
    if (!isAlwaysDrawn && isTableCurrent(key)) return;
    // Teachers copy reminders from this list, so whoever has handed in must leave it at once.
    if (key === 'not-taken') page.updateNotTakenSection();
    else TABLES[key]?.();
    markTableCurrent(key);
  },

  /** Tables behind the one on screen are drawn when nobody waits for the page. */
  refreshAllBackgroundTabs(key: string): void {
    for (const [name, work] of Object.entries(TABLES)) {
      if (name !== key) setTimeout(() => whenIdle(work), BACKGROUND_MS);
    }
  },

  async refreshInProgressTable(): Promise<void> {
    await page.loadNews(true);
    page.loadInProgressTable();
  },

  refreshResultsTable: (): void => page.loadResultsTable(),
  refreshStudentsTable: (): void => page.loadStudentsTable(),
  refreshLessonsGrid: (): void => page.loadLessonsGrid(),

  notifyAssessmentStart(data: Record<string, unknown>): void {
    post({ ...data, type: 'assessment_started' });
    void dashboardSync.forceSync();
  },

  forceRefreshAllTabs(): void {
    page.updateDashboardStats();
    dashboardSync.refreshStudentsTable();
    dashboardSync.refreshLessonsGrid();
    void dashboardSync.refreshInProgressTable();
    dashboardSync.refreshResultsTable();
  },

  forceSync: (): Promise<void> => dashboardSync.performDashboardSync(),

  async syncAfterDataChange(changeType: string): Promise<void> {
    console.info(`🔄 ${changeType}`);
    dashboardSync.consecutiveErrors = 0;
    await dashboardSync.performDashboardSync();
  },

  showCompletionNotification: showCompletionToast,
};
