/** Defers work until after the next paint, so that the response to a press is drawn first. */
export function afterPaint(work: () => void): void {
  requestAnimationFrame(() => setTimeout(work));
}
