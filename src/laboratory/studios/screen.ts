import { render, type TemplateResult } from 'lit-html';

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
    if (slot && this.#view) render(this.#view(), slot);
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
