import { render, type TemplateResult } from 'lit-html';
import { keyed } from 'lit-html/directives/keyed.js';
import { withoutInvisible } from '../domain/basics/invisible';
import { findById } from '../ui/elements';
import { state } from './state';

/** The trimmed text of a field; empty when the field is not on the page. */
export const fieldText = (id: string): string => findById<HTMLInputElement>(id)?.value.trim() ?? '';

/** Codes and usernames copied from a chat bring characters along that nobody sees. */
export const fieldCode = (id: string): string => withoutInvisible(fieldText(id)).trim();

export const getRoot = (): HTMLElement | null => findById(state.rootId);

const drawings = new WeakMap<HTMLElement, object>();

/** The focused control has gone with the old drawing, and the keyboard would begin at the page's top. */
function catchLostFocus(host: HTMLElement): void {
  if (document.activeElement !== document.body) return;
  host.tabIndex = -1;
  host.focus({ preventScroll: true });
}

/**
 * Draws with new elements, so that fields, marks and slots start empty. The returned function tells after an
 * `await` whether this drawing is still the one on the page.
 */
export function drawAnew(content: unknown, host: HTMLElement): () => boolean {
  const drawing = {};
  drawings.set(host, drawing);
  // A microtask later, so that the caller may choose a better place first.
  if (host.contains(document.activeElement)) queueMicrotask(() => catchLostFocus(host));
  render(keyed(drawing, content), host);
  return () => host.isConnected && drawings.get(host) === drawing;
}

/** Draws the whole laboratory anew, where the page has one. */
export function drawRoot(content: TemplateResult): HTMLElement | null {
  const root = getRoot();
  if (root) drawAnew(content, root);
  return root;
}

/** Updates what `drawAnew` has drawn, keeping its elements, the focus and whatever was typed. */
export function redrawInPlace(content: TemplateResult, host: HTMLElement): void {
  render(keyed(drawings.get(host), content), host);
}

/** The listener of a form that its handler reads by itself. */
export const onSubmit =
  (handler: () => unknown) =>
  (event: Event): void => {
    event.preventDefault();
    handler();
  };
