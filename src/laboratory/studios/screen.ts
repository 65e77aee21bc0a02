import { render, type TemplateResult } from 'lit-html';

/** Where a studio draws itself. Before its first mount it draws nothing and finds nothing. */
export class StudioScreen {
  #slot?: HTMLElement;
  #view?: () => TemplateResult;

  open(slot: HTMLElement, view: () => TemplateResult): void {
    this.#slot = slot;
    this.#view = view;
    this.draw();
  }

  draw(): void {
    if (this.#slot && this.#view) render(this.#view(), this.#slot);
  }

  find<Found extends HTMLElement = HTMLElement>(selector: string): Found | null {
    return this.#slot?.querySelector<Found>(selector) ?? null;
  }

  /** What the control with this id holds. */
  value(id: string): string {
    return this.find<HTMLInputElement>(`#${id}`)?.value ?? '';
  }
}
