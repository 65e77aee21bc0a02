/*
 * Puts the lesson plan generator into its tab, wires it up once and opens or leaves that view. The
 * first initLessonPlanTools call adds the markup, binds the form and merges any kept work into the
 * shared state; later calls only redraw the saved list.
 */
import { keepWhileHidden } from '../../core/device/keep-while-hidden';
import { TEACHER_KEYS } from '../../core/device/teacher-keys';
import { askBeforeLeaving } from '../../ui/ask-before-leaving';
import { showToolsView } from '../../ui/tools-view';
import { redraw } from './draw';
import { editedPlan, hasUnsavedPlan } from './editing';
import { bindForm } from './form';
import { drawSavedList } from './saved-list';
import { state } from './state';
import markup from './tab.html?markup';

const hasUnsavedWork = () => state.isFormTyped || hasUnsavedPlan();

function workToKeep() {
  const { currentSavedId, savedPlan, form, planForm, isFormTyped } = state;
  return (
    hasUnsavedWork() && {
      generatedLessonPlan: editedPlan(),
      currentSavedId,
      savedPlan,
      form,
      planForm,
      isFormTyped,
    }
  );
}

/** The tab's markup comes with its code, so the dashboard doesn't carry it. */
export function initLessonPlanTools(): void {
  const app = document.getElementById('lp-generator-app');
  if (!app) return;
  // The container's first child marks the setup as done, so listeners aren't bound twice.
  if (!app.firstChild) {
    app.append(document.createRange().createContextualFragment(markup));
    bindForm();
    // No browser puts back what was typed into a form that a script has drawn.
    askBeforeLeaving(hasUnsavedWork);
    // The kept work has to be in state before redraw shows it. Object.assign skips a null or false
    // source, so with nothing kept the defaults stay.
    Object.assign(state, keepWhileHidden(TEACHER_KEYS.lessonPlanWork, workToKeep));
    redraw();
  }
  drawSavedList();
}

export function lpOpenGenerator(): void {
  initLessonPlanTools();
  showToolsView('lp-generator-app');
}

export const lpBackToTools = (): void => showToolsView('ppt-tools-menu');
