import { updateElementText } from '../../ui/elements';
import { render, state } from '../state';

let clock: ReturnType<typeof setInterval> | undefined;

export function updateLoadingStageIfVisible(text: string): void {
  state.loadingStage = text;
  render();
}

/** Shows the loading view, with the time gone by: a generation takes minutes and reports nothing on the way. */
export function startLoading(stage: string): void {
  const start = Date.now();
  Object.assign(state, { isLoading: true, errorMsg: '' });
  updateLoadingStageIfVisible(stage);
  updateElementText('ppt-loading-time', '');
  clearInterval(clock);
  clock = setInterval(() => {
    if (state.isLoading)
      updateElementText('ppt-loading-time', `${Math.round((Date.now() - start) / 1000)} s so far`);
    else clearInterval(clock);
  }, 1000);
}
