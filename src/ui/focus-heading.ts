/** Keyboards and screen readers go along to what is shown in place of something else. */
export function focusHeading(shown: Element | null): void {
  const heading = shown?.querySelector<HTMLElement>('h1, h2');
  if (!heading) return;
  heading.tabIndex = -1;
  heading.focus({ preventScroll: true });
}
