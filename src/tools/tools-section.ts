import { isPublished, type PageOperations, page } from '../core/page';
import { showToolsView } from '../ui/tools-view';

declare module '../core/page' {
  interface PageOperations {
    loadToolsSection: typeof loadToolsSection;
  }
}

const GENERATOR_STEPS = [
  'initPresentationTools',
  'initLessonPlanTools',
  'pptResetToolsView',
  'lpBackToTools',
];

/** The section always opens on its cards. A generator that has not been fetched stays unfetched. */
export function loadToolsSection(): void {
  console.log('🧰 Tools section loaded');
  showToolsView('ppt-tools-menu');
  for (const name of GENERATOR_STEPS as (keyof PageOperations)[]) {
    if (isPublished(name)) (page[name] as () => void)();
  }
}
