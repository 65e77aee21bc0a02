interface Drag {
  move(event: PointerEvent): void;
  /** Gets the release, or nothing when the browser took the pointer away. */
  end?(release?: PointerEvent): void;
}

/**
 * Follows a pressed pointer until it is released, also outside the pressed element. The listeners are that
 * element's own, so none is left when its screen goes. The element needs `touch-action: none`.
 */
export function followPointer(press: PointerEvent, { move, end }: Drag): void {
  const element = press.currentTarget as HTMLElement;
  const listeners = new AbortController();
  const on = (type: 'pointermove' | 'pointerup' | 'pointercancel', run: (event: PointerEvent) => void) =>
    element.addEventListener(type, event => event.pointerId === press.pointerId && run(event), {
      signal: listeners.signal,
    });
  const finish = (release?: PointerEvent) => {
    listeners.abort();
    end?.(release);
  };
  // A pointer made by a script can't be captured.
  if (press.isTrusted) element.setPointerCapture(press.pointerId);
  on('pointermove', move);
  on('pointerup', finish);
  on('pointercancel', () => finish());
}

const ARROWS: Record<string, [x: number, y: number]> = {
  ArrowLeft: [-1, 0],
  ArrowRight: [1, 0],
  ArrowUp: [0, -1],
  ArrowDown: [0, 1],
};

/** A key listener for what can also be dragged: it takes the arrow keys, so that they don't scroll the page. */
export const onArrows =
  (step: (x: number, y: number) => void) =>
  (event: KeyboardEvent): void => {
    const arrow = ARROWS[event.key];
    if (!arrow || event.altKey || event.ctrlKey || event.metaKey) return;
    event.preventDefault();
    step(...arrow);
  };
