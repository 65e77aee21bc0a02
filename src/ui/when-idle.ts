/** Does work that nobody waits for when the page has nothing else to do, at the latest after two seconds. */
export function whenIdle(work: () => void): void {
  // Safari has no such notice.
  if ('requestIdleCallback' in window) requestIdleCallback(work, { timeout: 2000 });
  else setTimeout(work, 100);
}
