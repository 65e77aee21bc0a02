/*
 * Switches the shared loading flag on and shows a stage text; whoever calls startLoading must
 * clear isLoading when the work ends.
 */
import { showTimeGoneBy } from '../../ui/waiting/time-gone-by';
import { render, state } from '../state';

export function updateLoadingStageIfVisible(text: string): void {
  state.loadingStage = text;
  render();
}

export function startLoading(stage: string): void {
  Object.assign(state, { isLoading: true, errorMsg: '' });
  updateLoadingStageIfVisible(stage);
  showTimeGoneBy('ppt-loading-time', () => state.isLoading);
}
