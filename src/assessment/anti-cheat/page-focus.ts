import { controlsIn } from '../../ui/dialogs/dialog';
import { isField } from './absences';
import type { Watch } from './watch';

/**
 * What opens a bar, a dialog, a menu or a page of the browser. Many press Ctrl+S and Ctrl+B out of habit, F1 beside
 * Escape, and Alt beside the blank. Firefox searches by "/" and "'".
 */
const takesFocus = ({ key, ctrlKey, metaKey, altKey }: KeyboardEvent) =>
  /^(F([1367]|1[02])|Alt)$/.test(key) ||
  (altKey && /^[a-z ]$/i.test(key)) ||
  (ctrlKey || metaKey ? /^[bd-lopsu]$/i.test(key) : /^['/]$/.test(key) && !isField(document.activeElement));

function keepFromBrowser(event: KeyboardEvent): void {
  if (takesFocus(event)) event.preventDefault();
}

/**
 * While a part of the browser has the focus, the window has none, and that would count as a violation. So these keys
 * open none, and past the last control, Tab goes round the page, or round the dialog that covers it.
 */
export function keepFocusOnPage({ signal }: Pick<Watch, 'signal'>): void {
  /** where Tab sets out from: a press on plain text moves that place too, without focusing anything */
  let place: Node = document.activeElement ?? document.body;
  for (const event of ['focusin', 'pointerdown']) {
    document.addEventListener(
      event,
      ({ target }) => {
        place = target as Node;
      },
      { signal, capture: true },
    );
  }
  // Firefox opens its menu as Alt comes up.
  for (const event of ['keydown', 'keyup'] as const)
    document.addEventListener(event, keepFromBrowser, { signal });
  document.addEventListener(
    'keydown',
    event => {
      const { key, shiftKey, ctrlKey, altKey, metaKey } = event;
      if (key !== 'Tab' || ctrlKey || altKey || metaKey || event.defaultPrevented) return;
      const root = [...document.querySelectorAll('.modal.active, dialog[open]')].at(-1) ?? document.body;
      const controls = controlsIn(root);
      const from = root.contains(place) ? place : root;
      const onward = shiftKey ? Node.DOCUMENT_POSITION_PRECEDING : Node.DOCUMENT_POSITION_FOLLOWING;
      if (controls.some(control => from.compareDocumentPosition(control) & onward)) return;
      event.preventDefault();
      controls.at(shiftKey ? -1 : 0)?.focus();
    },
    { signal },
  );
}
