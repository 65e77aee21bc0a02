type Field = HTMLInputElement | HTMLSelectElement;

const isNumber = (element: EventTarget | null): element is HTMLInputElement =>
  (element as Field | null)?.type === 'number';

/** Changes a field's value only where somebody means it: not for a scroll, nor for a hand that trembles. */
export function keepValues(): void {
  let isPressed = false;
  document.addEventListener('pointerdown', () => {
    isPressed = true;
  });
  // The browser would begin to select the label's text when the mouse moves a little, and choose nothing.
  document.addEventListener('mousedown', event => {
    const field = (event.target as Element).closest('label')?.control as Field | null | undefined;
    if (event.target === field || !/radio|checkbox/.test(field?.type ?? '')) return;
    event.preventDefault();
    // Chromium chooses nothing while text is selected, here or elsewhere, and the press no longer ends that.
    getSelection()?.removeAllRanges();
  });
  // Whoever has chosen by mouse means to scroll. The focus goes to the entry around the choice, so that Tab goes on there.
  document.addEventListener('keydown', event => {
    const field = event.target as HTMLElement;
    const changes = /^Arrow/.test(event.key) ? 'select, [type="radio"]' : 'select';
    if (isPressed && /^(Arrow|Page|Home|End)/.test(event.key) && field.matches(changes)) {
      event.preventDefault();
      const entry = field.closest<HTMLElement>('li, [role="group"]') ?? field.parentElement!;
      entry.tabIndex = -1;
      entry.focus({ preventScroll: true });
    }
    isPressed = false;
  });
  document.addEventListener(
    'wheel',
    ({ target }) => {
      if (isNumber(target)) target.blur();
    },
    { passive: true, capture: true },
  );
  document.addEventListener('focusin', ({ target }) => {
    // The press puts the caret somewhere after this. A half-typed number gets the focus back with its window.
    if (isPressed && isNumber(target)) setTimeout(() => target.select());
  });
}
