import { page } from './page';

type Action = (...args: string[]) => unknown;

/** Calls the action that a control's `data-action` names. */
export function run(element: HTMLElement): void {
  const name = element.dataset.action!;
  const action = (page as unknown as Record<string, Action>)[name];
  if (typeof action !== 'function') throw new Error(`This page has no operation "${name}"`);
  const { arg } = element.dataset;
  if (arg === undefined) action();
  else action(arg);
}

export const DOUBLE_CLICK_MS = 500;

/** What a button says, and whether it has opened something. */
const wordsOf = ({ textContent, ariaLabel, ariaExpanded, parentElement }: Element) =>
  [textContent, ariaLabel, ariaExpanded, parentElement?.hasAttribute('open')].join();

/**
 * Many people click everything twice. The second click is for what the first one met, not for what has come under the
 * pointer by then. The same control pressed quickly again, such as a counter's, counts each time.
 */
function listenForDoubleClicks(): void {
  let first = {
    control: document as EventTarget,
    words: '' as string | null,
    x: 0,
    y: 0,
    time: -Infinity,
  };
  let isTouch = false;
  document.addEventListener('pointerdown', ({ pointerType }) => {
    isTouch = pointerType === 'touch';
  });
  document.addEventListener(
    'click',
    event => {
      const { detail, clientX: x, clientY: y, timeStamp: time } = event;
      // Keys have no detail. A label's click on its field has one in some browsers, and counts as the same control.
      if (!detail) return;
      const target = event.target as Element;
      const button = target.closest('a, button, summary');
      const control = target.closest('label')?.control ?? button ?? target;
      const words = button && wordsOf(button);
      // Phones count no taps.
      const isQuick = detail > 1 || (isTouch && time - first.time < DOUBLE_CLICK_MS);
      const isSecond = isQuick && Math.hypot(x - first.x, y - first.y) < 12;
      if (isSecond && (control !== first.control || words !== first.words)) {
        event.preventDefault();
        event.stopImmediatePropagation();
      } else first = { control, words, x, y, time };
    },
    { capture: true },
  );
}

export const isLetter = ({ key, ctrlKey, metaKey }: KeyboardEvent): boolean =>
  key.length === 1 && key !== ' ' && !ctrlKey && !metaKey;

const PRESSED_BY_BLANKS = 'a, button, summary, [type="checkbox"], [type="radio"]';

/** Tab in the middle of a text leads to a button or a choice, and the text's next blank would press it. */
function listenForTypingOnButtons(): void {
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

/**
 * Controls say what they do: `<button data-action="showPage" data-arg="landing-page">`. A form's action
 * runs when it is submitted.
 */
export function listenForActions(): void {
  listenForDoubleClicks();
  listenForTypingOnButtons();
  document.addEventListener('click', event => {
    const control = (event.target as Element | null)?.closest<HTMLElement>('[data-action]');
    if (!control || control instanceof HTMLFormElement) return;
    if (control instanceof HTMLAnchorElement) {
      // A link can also be opened in a tab of its own.
      if (event.ctrlKey || event.metaKey || event.shiftKey) return;
      event.preventDefault();
    }
    run(control);
  });
  document.addEventListener('submit', event => {
    const form = event.target as HTMLFormElement;
    if (!form.dataset.action) return;
    event.preventDefault();
    run(form);
  });
  // Enter held down for long is one press. The focus may have gone on to what the next one would do.
  document.addEventListener('keydown', event => {
    const isHeld = event.repeat && event.key === 'Enter';
    if (isHeld && (event.target as Element).matches('button, input')) event.preventDefault();
  });
}
