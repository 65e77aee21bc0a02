/*
 * Redraws tables and grids through lit-html, with a message in place of empty content, and carries
 * focus, selection and scroll positions across a redraw that replaces elements.
 */
import { html, nothing, render, type TemplateResult } from 'lit-html';

type Content = TemplateResult | TemplateResult[] | string | null | undefined;

/**
 * An empty array is truthy and needs its own test.
 */
const isEmpty = (content: Content) => !content || (Array.isArray(content) && !content.length);

/** Redraws the rows of a table; only what has changed is touched. */
export function updateTableBody(
  body: HTMLElement | null,
  rows: Content,
  emptyMessage: string | TemplateResult,
): void {
  if (!body) return;
  const empty = html`<tr><td colspan="100" class="empty-state">${emptyMessage}</td></tr>`;
  render(isEmpty(rows) ? empty : rows, body);
}

export function updateGridContainer(element: HTMLElement | null, cards: Content, empty: Content): void {
  // Where `empty` is null or undefined as well, `nothing` clears the element.
  if (element) render((isEmpty(cards) ? empty : cards) ?? nothing, element);
}

const SCROLLING = 'tbody, .scrollable, .table-responsive, .dashboard-content, .lesson-container, .page';

/** Keeps the focus, the selection and what is scrolled while part of the page is written anew. */
export function preserveElementState(callback: () => void): void {
  const focused = document.activeElement;
  const isField = focused instanceof HTMLInputElement || focused instanceof HTMLTextAreaElement;
  // Taken before the callback, which may remove the field. Inputs without a text selection, such
  // as numbers, give null for `start`.
  const typed = isField && { value: focused.value, start: focused.selectionStart, end: focused.selectionEnd };
  // Elements are remembered by id or classes, as the nodes themselves may be replaced; those with
  // neither could not be found again.
  const offsets = [...document.querySelectorAll(SCROLLING)]
    .map(element => ({ id: element.id, classes: element.className, top: element.scrollTop }))
    .filter(({ id, classes }) => id || classes);
  callback();
  requestAnimationFrame(() => {
    for (const { id, classes, top } of offsets) {
      const element = id ? document.getElementById(id) : document.getElementsByClassName(classes)[0];
      if (element) element.scrollTop = top;
    }
    const again = focused?.id ? (document.getElementById(focused.id) as HTMLInputElement | null) : null;
    again?.focus();
    // The offsets fit only the text they were read from, so a changed value keeps the browser's
    // own caret.
    if (typed && typed.start !== null && again?.value === typed.value) {
      again.setSelectionRange(typed.start, typed.end);
    }
  });
}
