import { clamp } from '../../../domain/basics/clamp';
import { byId } from '../../../ui/elements';

const MARGIN = 5;

/** The element of the canvas that shows a text field or `logo_<slot>`. Each layout makes the texts anew. */
export const canvasElement = (key: string): HTMLElement | null =>
  byId('cm-canvas').querySelector(`[data-key="${key}"]`);

export const canvasElementAt = ({ target }: Event): HTMLElement | null =>
  (target as Element).closest<HTMLElement>('[data-key]');

/**
 * Shows a part of the backdrop (toolbar, menu, widget, hint) centred over or under an element of the canvas,
 * and on the other side where there is no room.
 */
export function floatBeside(
  part: HTMLElement,
  element: HTMLElement,
  side: 'above' | 'below',
  gap: number,
): void {
  const backdrop = byId('cm-backdrop');
  const { scrollLeft, scrollTop, clientWidth, clientHeight } = backdrop;
  const origin = backdrop.getBoundingClientRect();
  const { left, top, width, height } = element.getBoundingClientRect();
  part.hidden = false;

  const centred = left - origin.left + (width - part.offsetWidth) / 2;
  const above = top - origin.top - gap - part.offsetHeight;
  const below = top - origin.top + height + gap;
  const isAbove = above >= MARGIN && (side === 'above' || below + part.offsetHeight > clientHeight);
  part.style.left = `${scrollLeft + clamp(centred, MARGIN, clientWidth - part.offsetWidth - MARGIN)}px`;
  part.style.top = `${scrollTop + (isAbove ? above : below)}px`;
}

export function hideFloating(...parts: ('toolbar' | 'menu' | 'hint' | 'apply')[]): void {
  for (const part of parts) byId(`cm-${part}`).hidden = true;
}
