/** For work that is stored nowhere: a reload or a slip onto the bottom bar would cost the work without a word. */
export function askBeforeLeaving(hasWork: () => boolean): void {
  addEventListener('beforeunload', event => {
    if (!hasWork()) return;
    event.preventDefault();
    // Browsers some years old ask only for this.
    event.returnValue = true;
  });
}
