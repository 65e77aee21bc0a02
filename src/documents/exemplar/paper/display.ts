import { html, nothing, type TemplateResult } from 'lit-html';
import { type Fields, itemsOf, recordOf, textOf } from '../../../domain/documents/values';
import { onOneLine } from '../../../domain/reply-fields';
import { withBreaks } from '../../../ui/with-breaks';

/** How the values of the model show in the document. All of them end as text. */

const NONE = html`<span class="ex-none">None provided</span>`;

/** An empty value shows nothing, or `fallback`. */
export function plain(value: unknown, fallback = ''): string {
  const text = value ? textOf(value) : fallback;
  return Array.isArray(value) ? onOneLine(text) : text;
}

/** Where teachers write by hand. Only the screen says that nothing is there yet, by its style sheet. */
export const BLANK = html`<span class="ex-none"></span>`;

export function formatText(value: unknown, none = NONE): unknown {
  const text = value ? textOf(value) : '';
  return text ? withBreaks(text) : none;
}

const listItems = (list: unknown) => itemsOf(list).map(item => html`<li>${notes(item)}</li>`);

export const formatList = (list: unknown[]): TemplateResult =>
  list.length ? html`<ol>${listItems(list)}</ol>` : NONE;

export const bullets = (list: unknown): TemplateResult => html`<ul>${listItems(list)}</ul>`;

export const lines = (list: unknown, lead = ''): TemplateResult[] =>
  itemsOf(list).map(item => html`<div>${lead}${plain(item)}</div>`);

/** Draws each record of a list with its position, counted from 1. */
export const each = (
  list: unknown,
  draw: (item: Fields, position: number) => TemplateResult,
): TemplateResult[] => itemsOf(list).map((item, index) => draw(recordOf(item), index + 1));

export const when = (value: unknown, content: TemplateResult): unknown => (value ? content : nothing);

export const unlessEmpty = (list: unknown, content: TemplateResult): unknown =>
  when(itemsOf(list).length, content);

/** The part before the first `separator`, and all that follows it. */
export function splitOnce(value: unknown, separator: string): [string, string] {
  const [head, ...rest] = plain(value).split(separator);
  return [head, rest.join(separator)];
}

/** `path` leads to the field of the exemplar; `label` names the cell to a screen reader while it is editable. */
export const editable = (path: string, label: string, content: unknown): TemplateResult =>
  html`<div class="editable-cell" data-field=${path} data-label=${label}>${content}</div>`;

/** The same within a line. */
export const editableText = (path: string, label: string, text: unknown): TemplateResult =>
  html`<span class="editable-cell" data-field=${path} data-label=${label}>${notes(text)}</span>`;

export const notes = (value: unknown, fallback = ''): unknown => withBreaks(value ? textOf(value) : fallback);

export const procedureRow = (
  title: string,
  procedure: TemplateResult,
  teacherNotes: unknown,
): TemplateResult => html`
  <tr>
    <td><h3>${title}</h3>${procedure}</td>
    <td class="ex-notes">${teacherNotes}</td>
  </tr>`;

export const procedureTable = (title: string, rows: TemplateResult[]): TemplateResult => html`
  <table class="ex-table exemplar-break-before">
    <thead>
      <tr><th class="ex-banner" scope="col">${title}</th><th class="ex-banner ex-notes-head" scope="col">NOTES TO TEACHERS</th></tr>
    </thead>
    <tbody>${rows}</tbody>
  </table>`;
