import { isShown } from './elements';

const isGone = (control: Element) => !control.isConnected || control.closest('[hidden], :disabled');

/** Runs `redraw`. Where that removes, hides or disables the focused control, `moveOn` gives the focus a new place. */
export function keepFocus(redraw: () => void, moveOn: (lost: Element) => void): void {
  const focused = document.activeElement;
  redraw();
  if (focused && isGone(focused)) moveOn(focused);
}

/** For the end of a wait: gives `target` the focus if the control that had it went away meanwhile. */
export function restoreLostFocus(target: HTMLElement | null, options?: FocusOptions): void {
  const focused = document.activeElement ?? document.body;
  if (focused === document.body || !isShown(focused) || isGone(focused)) target?.focus(options);
}
