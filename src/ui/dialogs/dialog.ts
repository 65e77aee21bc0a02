import { closeOnBack } from '../close-on-back';
import { isShown } from '../elements';
import { hideLoading, showLoading } from '../waiting/busy';

/** Whoever opens a dialog fills it after `openModal` has answered. It shows when that is done. */
const OPENING_MS = 300;
const CLOSING_MS = 200;

const backdrop = () => document.getElementById('modal-overlay');
const openDialogs = () => document.querySelectorAll<HTMLElement>('.modal.active');

let opening: ReturnType<typeof setTimeout> | undefined;
let cameFrom: Element | null = null;
let releaseBack = () => {};

/** As its closing control does, if it has one. */
const closeUppermost = () => [...openDialogs()].at(-1)?.querySelector<HTMLElement>('[data-close]')?.click();

/** On a phone, the Back button closes the uppermost dialog. */
function letBackClose(): void {
  releaseBack();
  if (![...openDialogs()].at(-1)?.querySelector('[data-close]')) return;
  releaseBack = closeOnBack(() => {
    closeUppermost();
    // It has asked first, or lay over another one.
    letBackClose();
  });
}

/** Shows one dialog over the backdrop, with the focus inside it. */
export function showDialog(dialog: HTMLElement): void {
  if (!openDialogs().length) cameFrom = document.activeElement;
  backdrop()?.classList.add('active');
  dialog.classList.add('active');
  dialog.scrollTop = 0;
  document.body.style.overflow = 'hidden';
  if (!dialog.hasAttribute('tabindex')) dialog.tabIndex = -1;
  const first = dialog.querySelector<HTMLElement>('[autofocus]');
  (first ?? dialog).focus({ preventScroll: true });
  letBackClose();
}

/** Closes one dialog; the backdrop goes with the last. */
export function hideDialog(dialog: HTMLElement | null): void {
  dialog?.classList.remove('active');
  if (!openDialogs().length) releasePage();
}

function releasePage(): void {
  releaseBack();
  backdrop()?.classList.remove('active');
  document.body.style.overflow = '';
  document.body.style.position = '';
  if (cameFrom instanceof HTMLElement && cameFrom.isConnected) cameFrom.focus({ preventScroll: true });
  cameFrom = null;
}

const INLINE = [
  'display',
  'visibility',
  'opacity',
  'pointer-events',
  'transform',
  'top',
  'left',
  'width',
  'height',
  'max-width',
  'max-height',
  'overflow',
];

export function resetModalStyles(modal: HTMLElement | null): void {
  for (const property of INLINE) modal?.style.removeProperty(property);
}

const openingListeners = new Set<() => void>();
const closedListeners = new Set<() => void>();

/** Runs when `openModal` begins. */
export const onModalOpening = (listener: () => void): unknown => openingListeners.add(listener);

/** Runs when `closeModal` has closed every dialog. */
export const onModalsClosed = (listener: () => void): unknown => closedListeners.add(listener);

export function openModal(modalId: string): boolean {
  for (const listener of openingListeners) listener();
  showLoading('Opening modal...');
  const dialog = document.getElementById(modalId);
  if (!dialog || !backdrop()) {
    hideLoading();
    return false;
  }
  clearTimeout(opening);
  opening = setTimeout(() => {
    resetModalStyles(backdrop());
    resetModalStyles(dialog);
    hideLoading();
    showDialog(dialog);
  }, OPENING_MS);
  return true;
}

/** Closes every dialog, also one about to open. */
export function closeModal(): void {
  clearTimeout(opening);
  showLoading('Closing modal...');
  setTimeout(hideLoading, CLOSING_MS);
  resetModalStyles(backdrop());
  for (const dialog of document.querySelectorAll<HTMLElement>('.modal')) {
    dialog.classList.remove('active');
    resetModalStyles(dialog);
  }
  for (const listener of closedListeners) listener();
  releasePage();
}

/**
 * What a press on the backdrop does is the uppermost dialog's choice. `data-backdrop="static"`: nothing, for
 * work that only the dialog's own buttons may discard. `data-backdrop="close"`: it presses its `data-close`
 * control, so that dialogs below it stay. Otherwise every dialog closes.
 */
export function initializeModalOverlayHandler(): void {
  backdrop()?.addEventListener('click', () => {
    const dialogs = [...openDialogs()];
    if (dialogs.at(-1)?.dataset.backdrop === 'close') closeUppermost();
    else if (!dialogs.some(({ dataset }) => dataset.backdrop === 'static')) closeModal();
  });
}

const FOCUSABLE = 'a[href], button, input, select, textarea, summary, [tabindex="0"]';

/** What Tab reaches. */
export const controlsIn = (part: Element): HTMLElement[] =>
  [...part.querySelectorAll<HTMLElement>(FOCUSABLE)].filter(
    control => control.tabIndex >= 0 && !control.matches(':disabled') && isShown(control),
  );

export function keepFocusInside(dialog: HTMLElement, event: KeyboardEvent): void {
  const controls = controlsIn(dialog);
  const first = controls[0];
  const last = controls.at(-1);
  const focused = document.activeElement;
  const outside = !dialog.contains(focused);
  if (!first || !last) event.preventDefault();
  else if (event.shiftKey && (focused === first || focused === dialog || outside)) {
    event.preventDefault();
    last.focus();
  } else if (!event.shiftKey && (focused === last || outside)) {
    event.preventDefault();
    first.focus();
  }
}

/** Tab stays inside the uppermost dialog; Escape presses its closing control (`data-close`), if it has one. */
export function listenForDialogKeys(): void {
  document.addEventListener('keydown', event => {
    const dialog = [...openDialogs()].at(-1);
    if (!dialog) return;
    if (event.key === 'Tab') keepFocusInside(dialog, event);
    if (event.key !== 'Escape') return;
    // Browsers take the key for Back, too, and the dialog below would go with this one.
    event.preventDefault();
    closeUppermost();
  });
}
