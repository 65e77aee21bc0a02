import { html, nothing, type TemplateResult } from 'lit-html';

/** Line feeds as `<br>`, which survives copying into a word processor where a style would not. */
export const withBreaks = (text: string): TemplateResult[] =>
  text.split(/\r?\n/).map((line, position) => html`${position ? html`<br />` : nothing}${line}`);
