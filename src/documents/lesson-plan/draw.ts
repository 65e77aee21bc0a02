import { render } from 'lit-html';
import { byId, field } from '../../ui/elements';
import { restoreLostFocus } from '../../ui/keep-focus';
import { fillForm } from './form';
import { planView } from './plan-view';
import { state } from './state';

let clearing: ReturnType<typeof setTimeout> | undefined;

/** A confirmation (`ok`) goes after two seconds, and takes no later failure with it. */
export function showMessage(text: string, look: 'danger' | 'ok' | 'info' = 'danger'): void {
  Object.assign(byId('lp-error'), { hidden: !text, className: `notice ${look}` });
  byId('lp-error-text').textContent = text;
  clearTimeout(clearing);
  if (look === 'ok') clearing = setTimeout(() => showMessage(''), 2000);
}

export function showBusy(isLoading: boolean): void {
  state.isLoading = isLoading;
  byId('lp-loading').hidden = !isLoading;
  field('lp-generate-btn').disabled = isLoading;
  if (!isLoading) restoreLostFocus(byId('lp-generate-btn'));
}

export function drawPlan(): void {
  const { generatedLessonPlan: plan } = state;
  byId('lp-input-panel').hidden = Boolean(plan);
  byId('lp-output-panel').hidden = !plan;
  if (plan) render(planView(plan, { isEditable: true }), byId('lp-result-content'));
}

/** Closes every open editor. */
export function redraw(): void {
  state.editing.clear();
  fillForm();
  drawPlan();
}

/** The plan has taken the form's place, so the focus and the scroll position move to it. */
export function goToPlan(): void {
  byId('lp-output-title').focus();
}
