import trash from 'icon:trash';
import { html, nothing, type TemplateResult } from 'lit-html';
import { formChanged, isUntouched, recordOf, untouchedRecord } from '../editor-form';

/** A video or document as the form holds it. */
export interface Typed {
  source: string;
  url: string;
}

export const control = (entry: Element, name: string) => entry.querySelector<HTMLInputElement>(`.${name}`)!;

interface Frame {
  heading: string;
  icon: TemplateResult;
  /** what to add, or the entry is left out of the lesson */
  missing: string;
  remove(): void;
  fields: unknown;
}

export const entryFrame = ({ heading, icon, missing, remove, fields }: Frame) => html`
  <div class="row apart">
    <h4 class="row">${icon} ${heading}</h4>
    <button class="btn btn-danger" type="button" @click=${remove}>${trash} Remove</button>
  </div>
  <div class="editor-fields">${fields}</div>
  <p class="entry-missing" role="status">${missing || nothing}</p>
`;

/** Records that came with a lesson are kept as they are. */
export function missingWords(
  entry: Element,
  name: string,
  url: string,
  kind: string,
  nameWord: string,
): string {
  if (Boolean(name) === Boolean(url) || isUntouched(entry)) return '';
  return `Add ${name ? 'a link' : nameWord}, or this ${kind} is left out of the lesson.`;
}

/**
 * The entry as a record. Untouched, it is the one that filled it; corrected, it keeps what the form doesn't
 * show, and a new link gets its own embed link.
 */
export function readEntry<T extends object>(
  entry: Element,
  typed: Typed,
  embed: (typed: Typed) => string,
): T {
  const record = recordOf<T & Typed & { embedUrl?: string }>(entry);
  const sameLink = record?.url === typed.url && record.source === typed.source;
  const embedUrl = (sameLink && record.embedUrl) || embed(typed);
  return untouchedRecord<T>(entry) ?? ({ ...record, ...typed, embedUrl } as object as T);
}

export function removeEntry(id: string): void {
  const entry = document.getElementById(id);
  if (!entry) return;
  const addButton = entry.parentElement?.nextElementSibling as HTMLElement | null;
  entry.remove();
  addButton?.focus();
  formChanged();
}
