export const DOUBLE_CLICK_MS = 500;

/** What a button says, and whether it has opened something. */
const wordsOf = ({ textContent, ariaLabel, ariaExpanded, parentElement }: Element) =>
  [textContent, ariaLabel, ariaExpanded, parentElement?.hasAttribute('open')].join();

/** The control that a click is for, and the state in which it meets that. */
function controlAt(target: Element): { control: Element; state: string | number | boolean } {
  const steps = target.closest('[data-quick-steps]');
  // A page that has scrolled has brought something else under the pointer than the next step.
  if (steps) return { control: steps, state: scrollY };
  const button = target.closest('a, button, summary');
  const control = target.closest('label')?.control ?? button ?? target;
  // A box that the first click ticks stays so: when its own click comes, it has changed already, but not when its label's does.
  const { type, checked } = control as HTMLInputElement;
  return {
    control,
    state: button ? wordsOf(button) : type === 'checkbox' && checked !== (control !== target),
  };
}

/**
 * Whether a click has met nothing that it could be for, and all is as it was there. Whatever takes presses, also a table's
 * row, has a cursor of its own.
 */
const hasMissed = ({ target, clientX, clientY }: MouseEvent) =>
  !(target as Element).closest('summary') &&
  getComputedStyle(target as Element).cursor === 'auto' &&
  document.elementFromPoint(clientX, clientY) === target;

/**
 * Many people click everything twice. The second click is for what the first one met, not for what has come under the
 * pointer by then. The same control pressed quickly again, such as a counter's, counts each time, and so does each press
 * within `data-quick-steps`, where one brings the next step under the finger.
 */
function preventDoubleClicks(): void {
  let first: MouseEvent | undefined;
  let met: ReturnType<typeof controlAt>;
  const isSecond = ({ clientX, clientY, timeStamp }: MouseEvent) =>
    first &&
    timeStamp - first.timeStamp < DOUBLE_CLICK_MS &&
    Math.hypot(clientX - first.clientX, clientY - first.clientY) < 12 &&
    !hasMissed(first);
  document.addEventListener(
    'click',
    event => {
      // Keys have no detail. A label's click on its field has one in some browsers, and counts as the same control.
      if (!event.detail) return;
      const { control, state } = controlAt(event.target as Element);
      if (isSecond(event) && (control !== met.control || state !== met.state)) {
        event.preventDefault();
        event.stopImmediatePropagation();
      } else {
        first = event;
        met = { control, state };
      }
    },
    { capture: true },
  );
  // Whoever has typed in between means the next press, too.
  document.addEventListener('beforeinput', () => {
    first = undefined;
  });
}

/** Autofill sends key events without a key. */
export const isLetter = ({ key, ctrlKey, metaKey }: KeyboardEvent): boolean =>
  key?.length === 1 && key !== ' ' && !ctrlKey && !metaKey;

const PRESSED_BY_BLANKS = 'a, button, summary, [type="checkbox"], [type="radio"]';

/** Tab in the middle of a text leads to a button or a choice, and the text's next blank would press it. */
function preventTypingOnButtons(): void {
  let typedOn: EventTarget | null = null;
  document.addEventListener('keydown', event => {
    const { key, target } = event;
    if (isLetter(event)) typedOn = (target as Element).matches(PRESSED_BY_BLANKS) ? target : null;
    else if (target === typedOn && (key === ' ' || key === 'Enter')) event.preventDefault();
  });
  for (const type of ['focusin', 'pointerdown'])
    document.addEventListener(type, () => {
      typedOn = null;
    });
}

type Field = HTMLInputElement | HTMLSelectElement;

/** The keys that scroll a page, but change a choice that has the focus. */
const changesChoice = (field: Element, key: string) =>
  /^Arrow/.test(key)
    ? field.matches('select, [type="radio"]')
    : /^(Page|Home|End)/.test(key) && field.matches('select');

/** Changes a field's value only where somebody means it: not for a scroll, nor for a hand that trembles. */
function keepValues(): void {
  let pressed: EventTarget | null = null;
  let entered: EventTarget | null = null;
  document.addEventListener('mousedown', event => {
    const target = event.target as Element;
    const field = (target.closest('label')?.control ?? target) as Field;
    // The press of a screen reader lacks one of these, and its user goes on choosing by the arrows.
    pressed = event.detail && event.buttons ? field : null;
    entered = field === document.activeElement ? null : field;
    if (field === target || !/radio|checkbox|file/.test(field.type)) return;
    // The browser would begin to select the label's text when the mouse moves a little, and choose nothing.
    event.preventDefault();
    // Nor does Chromium choose anything by a label that can be selected, while any text of the page is.
    target.closest('label')!.style.userSelect = 'none';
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

/** Takes what hands do by themselves for what it is. */
export function preventAccidentalInput(): void {
  preventDoubleClicks();
  preventTypingOnButtons();
  keepValues();
  // Enter held down for long is one press. The focus may have gone on to what the next one would do.
  document.addEventListener('keydown', event => {
    const isHeld = event.repeat && event.key === 'Enter';
    if (isHeld && (event.target as Element).matches('button, input')) event.preventDefault();
  });
}
