import { controlsIn } from '../../ui/dialogs/dialog';
import type { Watch } from './watch';

/** Ctrl+F and its relatives open the browser's search bar, and Ctrl+S, which many press out of habit, a dialog. */
const takesFocus = ({ key, ctrlKey, metaKey }: KeyboardEvent) =>
  key === 'F3' || ((ctrlKey || metaKey) && /^[fgs]$/i.test(key));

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
  document.addEventListener(
    'keydown',
    event => {
      if (takesFocus(event)) event.preventDefault();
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
