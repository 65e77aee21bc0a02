import { keepScreenOn } from '../../core/device/screen-lock';
import { wrap } from '../../core/page';
import { canAnswer } from '../../core/session/session';
import { areQuestionsOnDisplay } from '../screen';
import { initializeAssessmentProtection } from './copy-protection';
import { antiCheat } from './monitor';

const AFTER_SWITCH_MS = 30;
const CHECK_MS = 1000;

function enforce(): void {
  const isOnDisplay = areQuestionsOnDisplay();
  // Also while they are handed in: a dark phone sends nothing.
  keepScreenOn(isOnDisplay);
  if (!isOnDisplay) antiCheat.deactivate();
  else if (!antiCheat.isActive && canAnswer()) {
    initializeAssessmentProtection();
    antiCheat.activate();
  }
}

/** Keeps the monitor and the screen on exactly while the questions of a running attempt are on display. */
export function antiCheatLifecycle(): void {
  wrap('showPage', (next, ...args) => {
    const result = next(...args);
    setTimeout(enforce, AFTER_SWITCH_MS);
    return result;
  });
  setInterval(enforce, CHECK_MS);
}
