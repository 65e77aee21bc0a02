import { page } from '../core/page';
import { storage } from '../core/store';
import { focusHeading } from '../ui/focus-heading';
import { isTableCurrent, markTableCurrent } from './table-freshness';

/** What is drawn from the lists in memory, and so can be on screen before they have been read anew. */
export const TABLES: Record<string, () => unknown> = {
  students: () => page.loadStudentsTable(),
  lessons: () => page.loadLessonsGrid(),
  'in-progress': () => page.loadInProgressTable(),
  results: () => page.loadResultsTable(),
};

const LOADERS: Record<string, () => unknown> = {
  ...TABLES,
  overview: () => {},
  'not-taken': () => page.loadNotTakenSection(),
  'item-analysis': () => page.initializeItemAnalysis(),
  tools: () => page.loadToolsSection(),
  'mapeh-lab': () => page.MAPEH_LAB.init(),
};

/** What is done in an open section when the lists have changed. Those that show none are left to whoever works in them. */
const UPDATES: Record<string, () => unknown> = {
  ...TABLES,
  'not-taken': () => page.updateNotTakenSection(),
  'item-analysis': () => page.updateItemAnalysis(),
};

/** The student's own results have the id that the pattern would give. */
const elementId = (key: string) => (key === 'results' ? 'results-section-teacher' : `${key}-section`);

const EXTRA_POLL_MS = 1000;

function highlight(isCurrent: (entry: HTMLElement) => boolean): void {
  for (const entry of document.querySelectorAll<HTMLElement>('.menu-item')) {
    const current = isCurrent(entry);
    entry.classList.toggle('active', current);
    if (current) entry.setAttribute('aria-current', 'page');
    else entry.removeAttribute('aria-current');
  }
}

export function setActiveMenuItem(selector: string): void {
  const first = document.querySelector(selector);
  highlight(entry => entry === first);
}

/** Goes to another section of the dashboard: first what is known of it, then what the platform has since. */
export async function showDashboardSection(key: string): Promise<void> {
  page.closeMobileMenu();
  const leftSection = document.activeElement?.closest('.dashboard-section');
  for (const name of Object.keys(LOADERS)) {
    const section = document.getElementById(elementId(name));
    if (section) section.classList.toggle('active', name === key);
    else console.warn(`⚠️ This page has no section "${name}"`);
  }
  highlight(({ dataset }) => dataset.section === key);
  if (leftSection && leftSection.id !== elementId(key)) focusHeading(document.getElementById(elementId(key)));
  const isDrawn = storage.isLoaded || !(key in UPDATES);
  if (isDrawn) {
    LOADERS[key]?.();
    markTableCurrent(key);
  }
  scrollTo({ top: 0 });

  await page.loadNews(true);
  page.updateDashboardStats();
  if (!isTableCurrent(key)) {
    (isDrawn ? UPDATES : LOADERS)[key]?.();
    markTableCurrent(key);
  }
  // Lessons become due for their backup while the page stays open for days.
  if (key === 'lessons') void page.LessonRetention?.check();
  if (page.dashboardSync.isActive)
    setTimeout(() => page.dashboardSync.performDashboardSync(false), EXTRA_POLL_MS);
}
