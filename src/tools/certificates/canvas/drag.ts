import { clamp } from '../../../domain/basics/clamp';
import { canvasState } from './canvas';
import { canvasElementAt } from './floating';

/** How far a press may wander and still be a click. */
const SLACK = 3;

/** Lets mouse, pen and finger move the texts and logos of the canvas. The new places live on the canvas only. */
export function makeDraggable(canvas: HTMLElement, onDrop: (element: HTMLElement) => void): void {
  canvas.addEventListener('dragstart', event => event.preventDefault());
  // In the text that is being edited a press drags at once, and leaves the caret where it is.
  canvas.addEventListener('mousedown', event => {
    if (canvasElementAt(event) === document.activeElement) event.preventDefault();
  });

  canvas.addEventListener('pointerdown', press => {
    const element = canvasElementAt(press);
    if (!element || !press.isPrimary || press.button !== 0) return;
    const { offsetLeft, offsetTop } = element;
    let from = element === document.activeElement ? press : undefined;
    let hasMoved = false;

    const move = (event: PointerEvent) => {
      if (!event.isPrimary) return;
      if (!from) {
        const distance = Math.max(Math.abs(event.pageX - press.pageX), Math.abs(event.pageY - press.pageY));
        if (distance <= SLACK) return;
        from = event;
      }
      element.classList.add('dragging');
      const [dx, dy] = [event.pageX - from.pageX, event.pageY - from.pageY].map(d => d / canvasState.scale);
      if (!hasMoved && !dx && !dy) return;
      hasMoved = true;
      element.style.left = `${clamp(offsetLeft + dx, 0, canvas.offsetWidth - element.offsetWidth)}px`;
      element.style.top = `${clamp(offsetTop + dy, 0, canvas.offsetHeight - element.offsetHeight)}px`;
    };

    const listeners = new AbortController();
    const release = () => {
      listeners.abort();
      element.classList.remove('dragging');
      if (hasMoved) onDrop(element);
    };
    const { signal } = listeners;
    document.addEventListener('pointermove', move, { signal });
    document.addEventListener('pointerup', release, { signal });
    document.addEventListener('pointercancel', release, { signal });
  });
}
