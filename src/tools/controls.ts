/** Of the buttons that call `action`, marks the one whose argument is `chosen`. */
export function markChosen(action: string, chosen: string): void {
  for (const button of document.querySelectorAll<HTMLElement>(`[data-action="${action}"]`)) {
    button.setAttribute('aria-pressed', String(button.dataset.arg === chosen));
  }
}

/** Shows the settings that belong to a tab (`data-mode`), and hides those of the others. */
export function showModeSettings(mode: string): void {
  for (const settings of document.querySelectorAll<HTMLElement>('main [data-mode]')) {
    settings.hidden = settings.dataset.mode !== mode;
  }
}

/** Brings a part that has just appeared into view; keyboards and screen readers go on from its heading. */
export function reveal(part: HTMLElement): void {
  part.scrollIntoView({ block: 'start' });
  part.querySelector<HTMLElement>('h2[tabindex]')?.focus({ preventScroll: true });
}

/** In a box that scrolls sideways, browsers leave a newly focused control half outside. */
export function keepFocusedInView(box: HTMLElement): void {
  // Not for a pressed button, which would move away from under the pointer.
  box.addEventListener('focusin', () =>
    box.querySelector(':focus-visible')?.scrollIntoView({ block: 'nearest' }),
  );
}
