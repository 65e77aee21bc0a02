let mayAsk = true;

/** Once its teacher has logged out, a page goes unasked: whoever sits there now could stay and read on. */
export function leaveWithoutAsking(): void {
  mayAsk = false;
}

/** Lets the browser ask, from a listener to `beforeunload`. */
export function askToStay(event: BeforeUnloadEvent): void {
  if (!mayAsk) return;
  event.preventDefault();
  // Browsers some years old ask only for this.
  event.returnValue = true;
}

/** For work that is stored nowhere: a reload or a slip onto the bottom bar would cost the work without a word. */
export function askBeforeLeaving(hasWork: () => boolean): void {
  addEventListener('beforeunload', event => {
    if (hasWork()) askToStay(event);
  });
}
