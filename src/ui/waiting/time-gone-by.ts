import { updateElementText } from '../elements';

const clocks = new Map<string, ReturnType<typeof setInterval>>();

/** Counts the seconds in an element for as long as `isWaiting`: an AI takes minutes and reports nothing on the way. */
export function showTimeGoneBy(id: string, isWaiting: () => boolean): void {
  const start = performance.now();
  updateElementText(id, '');
  clearInterval(clocks.get(id));
  const clock = setInterval(() => {
    if (isWaiting()) updateElementText(id, `${Math.round((performance.now() - start) / 1000)} s so far`);
    else clearInterval(clock);
  }, 1000);
  clocks.set(id, clock);
}
