import { askBeforeLeaving } from '../../ui/ask-before-leaving';
import { showToolsView } from '../../ui/tools-view';
import { redraw } from './draw';
import { hasUnsavedPlan } from './editing';
import { bindForm } from './form';
import { drawSavedList } from './saved-list';
import { state } from './state';
import markup from './tab.html?markup';

/** The tab's markup comes with its code, so the dashboard doesn't carry it. */
export function initLessonPlanTools(): void {
  const app = document.getElementById('lp-generator-app');
  if (!app) return;
  if (!app.firstChild) {
    app.append(document.createRange().createContextualFragment(markup));
    bindForm();
    // No browser puts back what was typed into a form that a script has drawn.
    askBeforeLeaving(() => state.isFormTyped || hasUnsavedPlan());
  }
  drawSavedList();
  redraw();
}

export function lpOpenGenerator(): void {
  initLessonPlanTools();
  showToolsView('lp-generator-app');
}

export const lpBackToTools = (): void => showToolsView('ppt-tools-menu');
