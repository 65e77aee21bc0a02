import { render, type TemplateResult } from 'lit-html';
import { keepFocus } from '../../ui/keep-focus';

/** The control that has the keyboard's focus, then its ancestors inside the slot. */
function keyboardFocusPath(slot: HTMLElement): Element[] {
  const path: Element[] = [];
  let element = document.activeElement;
  if (!slot.contains(element) || !element?.matches(':focus-visible')) return path;
  for (; element && element !== slot; element = element.parentElement) path.push(element);
  return path;
}

/** Stop disables itself and Delete removes itself; the nearest button then takes the focus. */
function focusNearestButton([focused, ...ancestors]: Element[]): void {
  const buttonIn = (element: Element) => element.querySelector<HTMLElement>('button:enabled');
  const nearest = ancestors.find(element => element.isConnected && buttonIn(element));
  // The end of a song also disables a button, perhaps while the student reads further down.
  if (nearest) buttonIn(nearest)?.focus({ preventScroll: focused.isConnected });
}

/** Where a studio draws itself. Before its first mount it draws nothing and finds nothing. */
export class StudioScreen {
  /** Weak, or every studio would keep the whole topic page of its last visit in memory. */
  #slot?: WeakRef<HTMLElement>;
  #view?: () => TemplateResult;

  open(slot: HTMLElement, view: () => TemplateResult): void {
    this.#slot = new WeakRef(slot);
    this.#view = view;
    this.draw();
  }

  draw(): void {
    const slot = this.#slot?.deref();
    const view = this.#view;
    if (!slot || !view) return;
    const focusPath = keyboardFocusPath(slot);
    keepFocus(
      () => render(view(), slot),
      () => focusNearestButton(focusPath),
    );
  }

  /** For a studio that shows one record: writes changes into it, and draws. */
  updaterOf<State extends object>(state: State): (changes: Partial<State>) => void {
    return changes => {
      Object.assign(state, changes);
      this.draw();
    };
  }

  find<Found extends HTMLElement = HTMLElement>(selector: string): Found | null {
    return this.#slot?.deref()?.querySelector<Found>(selector) ?? null;
  }

  /** Shows the newest entry of a list that scrolls in its own box. */
  scrollToEnd(selector: string): void {
    const list = this.find(selector);
    list?.scrollTo(list.scrollWidth, list.scrollHeight);
  }

  /** What the control with this id holds. */
  value(id: string): string {
    return this.find<HTMLInputElement>(`#${id}`)?.value ?? '';
  }
}
