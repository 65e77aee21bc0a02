/** Does work that nobody waits for when the page has nothing else to do, at the latest after two seconds. */
export function whenIdle(work: () => void): void {
  // Safari has no such notice.
  if ('requestIdleCallback' in window) requestIdleCallback(work, { timeout: 2000 });
  else setTimeout(work, 100);
}

/** Defers work until after the next paint, so that the response to a press is drawn first. */
export function afterPaint(work: () => void): void {
  requestAnimationFrame(() => setTimeout(work));
}
