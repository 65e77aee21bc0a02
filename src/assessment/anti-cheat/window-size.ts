import type { Watch } from './watch';

const SETTLED_MS = 250;
const TURNING_MS = 1500;

const drop = (now: number, before: number) => 1 - now / Math.max(before, 1);

/** Counts a window that shrinks beside or above another one; a turned phone and its keyboard are no reason. */
export function watchWindowSize({ signal, record }: Watch): void {
  let last = { width: innerWidth, height: innerHeight };
  let turnedAt = Number.NEGATIVE_INFINITY;
  let check: ReturnType<typeof setTimeout>;

  function compare(): void {
    if (signal.aborted || document.hidden || Date.now() - turnedAt < TURNING_MS) return;
    const before = last;
    last = { width: innerWidth, height: innerHeight };
    if (!before.width || !before.height) return;

    const narrower = drop(last.width, before.width);
    const lower = drop(last.height, before.height);
    if (document.activeElement?.matches('input, textarea') && narrower < 0.15) return;
    const isSmall =
      last.width < 0.55 * (screen.width || last.width) || last.height < 0.55 * (screen.height || last.height);
    if (isSmall && Math.max(narrower, lower) > 0.35) {
      record('APP_SWITCH', 'Student switched to split-screen or floating-window mode');
    }
  }

  function resized(): void {
    clearTimeout(check);
    check = setTimeout(compare, SETTLED_MS);
  }

  window.addEventListener('resize', resized, { signal });
  window.visualViewport?.addEventListener('resize', resized, { signal });
  window.addEventListener(
    'orientationchange',
    () => {
      turnedAt = Date.now();
      last = { width: innerWidth, height: innerHeight };
    },
    { signal },
  );
}
