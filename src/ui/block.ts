import { render, type TemplateResult } from 'lit-html';

/** A part of the page that its markup doesn't have. */
export function block(id: string, className: string, content: TemplateResult): HTMLElement {
  const element = document.createElement('div');
  element.id = id;
  element.className = className;
  render(content, element);
  return element;
}
