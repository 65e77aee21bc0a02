import { clamp } from '../../../domain/basics/clamp';
import { canvasState } from './canvas';
import { canvasElementAt } from './floating';

/** How far a press may wander and still be a click. */
const SLACK = 3;

const KEY_STEP = 5;
const ARROWS: Record<string, [x: number, y: number]> = {
  ArrowLeft: [-KEY_STEP, 0],
  ArrowRight: [KEY_STEP, 0],
  ArrowUp: [0, -KEY_STEP],
  ArrowDown: [0, KEY_STEP],
};

function moveWithin(canvas: HTMLElement, element: HTMLElement, x: number, y: number): void {
  element.style.left = `${clamp(x, 0, canvas.offsetWidth - element.offsetWidth)}px`;
  element.style.top = `${clamp(y, 0, canvas.offsetHeight - element.offsetHeight)}px`;
}

/** A run of steps is one drag, which ends with the key. */
function listenForArrows(canvas: HTMLElement, onDrop: (element: HTMLElement) => void): void {
  let moved: HTMLElement | undefined;
  canvas.addEventListener('keydown', event => {
    const [element, step] = [canvasElementAt(event), ARROWS[event.key]];
    if (!element || !step) return;
    // In a text the bare arrows move the caret, and Alt with the number pad's writes “Ñ”.
    const isOfNumberPad = event.location === KeyboardEvent.DOM_KEY_LOCATION_NUMPAD;
    if (element.isContentEditable && (!event.altKey || isOfNumberPad)) return;
    event.preventDefault();
    moveWithin(canvas, element, element.offsetLeft + step[0], element.offsetTop + step[1]);
    moved = element;
  });
  canvas.addEventListener('keyup', () => {
    if (moved) onDrop(moved);
    moved = undefined;
  });
}

/** Lets mouse, pen, finger and arrow keys move the texts and logos of the canvas. The new places live on the canvas only. */
export function makeDraggable(canvas: HTMLElement, onDrop: (element: HTMLElement) => void): void {
  listenForArrows(canvas, onDrop);
  canvas.addEventListener('dragstart', event => event.preventDefault());
  // In the text that is being edited a press drags, and leaves the caret where it is. The second one of a double click selects a
  // word.
  canvas.addEventListener('mousedown', event => {
    if (event.detail < 2 && canvasElementAt(event) === document.activeElement) event.preventDefault();
  });

  canvas.addEventListener('pointerdown', press => {
    const element = canvasElementAt(press);
    if (!element || !press.isPrimary || press.button !== 0) return;
    const { offsetLeft, offsetTop } = element;
    const { left, top } = element.style;
    let from: PointerEvent | undefined;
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
      moveWithin(canvas, element, offsetLeft + dx, offsetTop + dy);
    };

    const listeners = new AbortController();
    const release = ({ type }: PointerEvent) => {
      listeners.abort();
      element.classList.remove('dragging');
      // The finger scrolls the page, which the browser sees only after the first pixels.
      if (type === 'pointercancel') Object.assign(element.style, { left, top });
      else if (hasMoved) onDrop(element);
    };
    const { signal } = listeners;
    document.addEventListener('pointermove', move, { signal });
    document.addEventListener('pointerup', release, { signal });
    document.addEventListener('pointercancel', release, { signal });
  });
}
