/** Runs `redraw`. Where that removes, hides or disables the focused control, `moveOn` gives the focus a new place. */
export function keepFocus(redraw: () => void, moveOn: (lost: Element) => void): void {
  const focused = document.activeElement;
  redraw();
  if (focused && (!focused.isConnected || focused.closest('[hidden], :disabled'))) moveOn(focused);
}
