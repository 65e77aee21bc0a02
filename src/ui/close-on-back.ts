/**
 * Android's Back would leave the page, and with it what was chosen in a dialog. Where the browser offers it, Back closes
 * what is open instead. Answers how to give Back its usual meaning again.
 */
export function closeOnBack(close: () => void): () => void {
  // Elsewhere the browser tells the same of Escape, which each part handles itself.
  if (!('CloseWatcher' in window) || !navigator.userAgent.includes('Android')) return () => {};
  const watcher = new CloseWatcher();
  watcher.onclose = close;
  return () => watcher.destroy();
}
