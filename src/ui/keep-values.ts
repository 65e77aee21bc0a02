type Field = HTMLInputElement | HTMLSelectElement;

/** The keys that scroll a page, but change a choice that has the focus. */
const changesChoice = (field: Element, key: string) =>
  /^Arrow/.test(key)
    ? field.matches('select, [type="radio"]')
    : /^(Page|Home|End)/.test(key) && field.matches('select');

/** Changes a field's value only where somebody means it: not for a scroll, nor for a hand that trembles. */
export function keepValues(): void {
  let pressed: EventTarget | null = null;
  let entered: EventTarget | null = null;
  document.addEventListener('mousedown', event => {
    const target = event.target as Element;
    const field = (target.closest('label')?.control ?? target) as Field;
    pressed = field;
    entered = field === document.activeElement ? null : field;
    if (field === target || !/radio|checkbox/.test(field.type)) return;
    // The browser would begin to select the label's text when the mouse moves a little, and choose nothing.
    event.preventDefault();
    // Chromium chooses nothing while text is selected, here or elsewhere, and the press no longer ends that.
    getSelection()?.removeAllRanges();
  });
  // Whoever has chosen by mouse means to scroll. The focus goes to the entry around the choice, so that Tab goes on there.
  document.addEventListener('keydown', event => {
    const field = event.target as HTMLElement;
    if (field === pressed && changesChoice(field, event.key)) {
      event.preventDefault();
      const entry = field.closest<HTMLElement>('li, [role="group"]') ?? field.parentElement!;
      entry.tabIndex = -1;
      entry.focus({ preventScroll: true });
    }
    pressed = null;
  });
  document.addEventListener(
    'wheel',
    ({ target }) => {
      const field = target as Field;
      if (field.type === 'number') field.blur();
    },
    { passive: true, capture: true },
  );
  // Whoever presses a number means to type another one. What is typed next may come before any timer.
  document.addEventListener('click', ({ target }) => {
    const field = target as HTMLInputElement;
    if (field === entered && /number|numeric/.test(field.type + field.inputMode)) field.select();
  });
}
