import type { Watch } from './watch';

const SETTLED_MS = 250;
const TURNING_MS = 1500;

/** Larger text makes the same window count fewer pixels. */
const measure = () => ({
  width: innerWidth,
  height: innerHeight,
  zoom: devicePixelRatio * (visualViewport?.scale ?? 1),
});

const drop = (now: number, before: number) => 1 - now / Math.max(before, 1);

/** Counts a window that shrinks beside or above another one; a turned phone, its keyboard and zoom are no reason. */
export function addResizeDetection({ signal, record }: Watch): void {
  let lastViewport = measure();
  let turnedAt = Number.NEGATIVE_INFINITY;
  let resizeDebounce: ReturnType<typeof setTimeout>;

  function compare(): void {
    if (signal.aborted || document.hidden) return;
    const before = lastViewport;
    lastViewport = measure();
    // A turned phone tells its new size only after the event, and the next comparison starts from that.
    if (Date.now() - turnedAt < TURNING_MS) return;
    if (!before.width || !before.height || lastViewport.zoom !== before.zoom) return;

    const narrower = drop(lastViewport.width, before.width);
    const lower = drop(lastViewport.height, before.height);
    if (document.activeElement?.matches('input, textarea') && narrower < 0.15) return;
    const isSmall =
      lastViewport.width < 0.55 * (screen.width || lastViewport.width) ||
      lastViewport.height < 0.55 * (screen.height || lastViewport.height);
    if (isSmall && Math.max(narrower, lower) > 0.35) {
      record('APP_SWITCH', 'Student switched to split-screen or floating-window mode');
    }
  }

  function handleResize(): void {
    clearTimeout(resizeDebounce);
    resizeDebounce = setTimeout(compare, SETTLED_MS);
  }

  window.addEventListener('resize', handleResize, { signal });
  window.visualViewport?.addEventListener('resize', handleResize, { signal });
  window.addEventListener(
    'orientationchange',
    () => {
      turnedAt = Date.now();
      lastViewport = measure();
    },
    { signal },
  );
}
