interface Drag {
  move(event: PointerEvent): void;
  /** Gets the release, or nothing when the browser took the pointer away. */
  end?(release?: PointerEvent): void;
}

/**
 * Follows a pressed pointer until it is released, also outside the pressed element. The listeners are that
 * element's own, so none is left when its screen goes. The element needs `touch-action: none`.
 */
export function followPointer(
  press: PointerEvent,
  { move, end }: Drag,
  element = press.currentTarget as HTMLElement,
): void {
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

/** A finger that moves less than this is tapping, or resting. */
export const TAP_PX = 8;
const HOLD_MS = 300;

let isHolding = false;

/**
 * Runs once a finger has rested on the element, so that a swipe from there still scrolls. What scrolls needs
 * `keepStill` on its `touchmove`.
 */
export function onHold(press: PointerEvent, element: HTMLElement, run: () => void): void {
  const waiting = new AbortController();
  const { signal } = waiting;
  const release = () => {
    isHolding = false;
    waiting.abort();
  };
  const timer = setTimeout(() => {
    isHolding = true;
    run();
  }, HOLD_MS);
  signal.addEventListener('abort', () => clearTimeout(timer));
  element.addEventListener('pointerup', release, { signal });
  element.addEventListener('pointercancel', release, { signal });
  const follow = ({ clientX, clientY }: PointerEvent) => {
    const hasMoved = Math.hypot(clientX - press.clientX, clientY - press.clientY) > TAP_PX;
    if (hasMoved && !isHolding) release();
  };
  element.addEventListener('pointermove', follow, { signal });
}

/** Browsers ask whether they may scroll only listeners that were there, and not passive, before the touch. */
export const keepStill = {
  passive: false,
  handleEvent: (event: Event): void => {
    if (isHolding) event.preventDefault();
  },
};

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
