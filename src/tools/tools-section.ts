import { isPublished, page } from '../core/page';
import { showToolsView } from '../ui/tools-view';

declare module '../core/page' {
  interface PageOperations {
    loadToolsSection: typeof loadToolsSection;
  }
}

/** The section always opens on its cards. A generator that has not been fetched stays unfetched. */
export function loadToolsSection(): void {
  console.log('🧰 Tools section loaded');
  showToolsView('ppt-tools-menu');
  const steps = [
    'initPresentationTools',
    'initLessonPlanTools',
    'pptResetToolsView',
    'lpBackToTools',
  ] as const;
  for (const name of steps) if (isPublished(name)) void page[name]();
}
