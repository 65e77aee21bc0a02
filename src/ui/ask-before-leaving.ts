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

/** Whether the browser would ask before it closes the page. */
export const wouldAsk = (): boolean => !dispatchEvent(new Event('beforeunload', { cancelable: true }));

/** Before a sign-out, which the browser takes for no leaving: asks if anything would keep it from closing the page. */
export const mayLoseWork = (): boolean =>
  !wouldAsk() || confirm('Something here is not saved yet, and logging out would lose it. Log out anyway?');

/** For work that is stored nowhere: a reload or a slip onto the bottom bar would cost the work without a word. */
export function askBeforeLeaving(hasWork: () => boolean): void {
  addEventListener('beforeunload', event => {
    if (hasWork()) askToStay(event);
  });
}
