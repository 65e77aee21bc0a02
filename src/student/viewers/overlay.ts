/*
 * Builds a modal layer around content supplied by the caller and undoes its effects on closing.
 * The content gets the same `close` that Escape, the backdrop and the back handling use, so each
 * way out drops the key listener, gives back scrolling and focus, and reports `onClosed`. That
 * report comes at once, before the fading element has left the document.
 */
import { render, type TemplateResult } from 'lit-html';
import { closeOnBack } from '../../ui/close-on-back';

interface OverlayOptions {
  /** what a screen reader calls it */
  label: string;
  closesOnEscape?: boolean;
  closesOnBackdrop?: boolean;
  fadeMs?: number;
  onClosed?: () => void;
}

/** Covers the window. The page behind stays where it is, and the focus returns there. */
export function openOverlay(
  className: string,
  content: (close: () => void) => TemplateResult,
  options: OverlayOptions,
): void {
  const element = document.createElement('div');
  element.className = `viewer ${className}`;
  element.setAttribute('role', 'dialog');
  element.setAttribute('aria-modal', 'true');
  element.setAttribute('aria-label', options.label);
  element.tabIndex = -1;
  // Read before the overlay takes the focus below; afterwards it would be the overlay itself.
  const cameFrom = document.activeElement as HTMLElement | null;

  const close = () => {
    releaseBack();
    document.removeEventListener('keydown', onKey);
    document.body.style.overflow = '';
    element.classList.add('leaving');
    setTimeout(() => element.remove(), options.fadeMs ?? 0);
    cameFrom?.focus({ preventScroll: true });
    options.onClosed?.();
  };
  const onKey = (event: KeyboardEvent) => {
    if (event.key === 'Escape') close();
  };
  if (options.closesOnEscape) document.addEventListener('keydown', onKey);
  const releaseBack = closeOnBack(close);
  if (options.closesOnBackdrop) {
    // Clicks inside the content bubble up to here with another target and must not close it.
    element.addEventListener('click', event => {
      if (event.target === element) close();
    });
  }
  render(content(close), element);
  document.body.style.overflow = 'hidden';
  document.body.append(element);
  element.focus({ preventScroll: true });
}
