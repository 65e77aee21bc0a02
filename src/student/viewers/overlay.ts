import { render, type TemplateResult } from 'lit-html';
import { closeOnBack } from '../../ui/close-on-back';

interface Cover {
  /** what a screen reader calls it */
  label: string;
  byEscape?: boolean;
  byBackdrop?: boolean;
  fadeMs?: number;
  closed?: () => void;
}

/** Covers the window. The page behind stays where it is, and the focus returns there. */
export function cover(className: string, content: (close: () => void) => TemplateResult, how: Cover): void {
  const element = document.createElement('div');
  element.className = `viewer ${className}`;
  element.setAttribute('role', 'dialog');
  element.setAttribute('aria-modal', 'true');
  element.setAttribute('aria-label', how.label);
  element.tabIndex = -1;
  const cameFrom = document.activeElement as HTMLElement | null;

  const close = () => {
    releaseBack();
    document.removeEventListener('keydown', onKey);
    document.body.style.overflow = '';
    element.classList.add('leaving');
    setTimeout(() => element.remove(), how.fadeMs ?? 0);
    cameFrom?.focus({ preventScroll: true });
    how.closed?.();
  };
  const onKey = (event: KeyboardEvent) => {
    if (event.key === 'Escape') close();
  };
  if (how.byEscape) document.addEventListener('keydown', onKey);
  const releaseBack = closeOnBack(close);
  if (how.byBackdrop) {
    element.addEventListener('click', event => {
      if (event.target === element) close();
    });
  }
  render(content(close), element);
  document.body.style.overflow = 'hidden';
  document.body.append(element);
  element.focus({ preventScroll: true });
}
