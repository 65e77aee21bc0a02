import { fmtDate, parseCertificateDate, type TextField } from '../../../domain/tools/certificate';
import { showToastNotification } from '../../../ui/messages';
import { controlOf, setField } from '../form';
import { currentPage } from '../state';

/** The text field that an element shows; none for a logo or anything else. */
export const fieldOf = (element: Element | null): TextField | undefined =>
  element?.matches('.cm-text') ? ((element as HTMLElement).dataset.key as TextField) : undefined;

function editedDate(element: HTMLElement, text: string): string {
  const date = text && parseCertificateDate(text);
  if (date === undefined) {
    showToastNotification(
      'The date was not changed. Write it like "June 5, 2026" or "2026-06-05".',
      'warning',
    );
  }
  const newDate = date ?? currentPage().date;
  element.textContent = element.dataset.shown = fmtDate(newDate);
  return newDate;
}

/**
 * Takes a text that was edited on the canvas into its field, and answers whether that changed the field.
 * An unedited one changes nothing, so placeholders and capitals stay on the canvas.
 */
export function commitEditedText(element: Element | null): boolean {
  const field = fieldOf(element);
  if (!field || !(element instanceof HTMLElement)) return false;
  // Not `textContent`: typed line breaks are elements.
  const text = element.innerText.replaceAll('\u00a0', ' ').trim();
  if (text === element.dataset.shown!.replaceAll('\u00a0', ' ').trim()) return false;
  element.dataset.shown = text;

  // A one-line control would drop a line break and join the words around it.
  const typed = controlOf(field) instanceof HTMLInputElement ? text.replace(/\s*\n\s*/g, ' ') : text;
  const value = field === 'date' ? editedDate(element, typed) : typed;
  if (value === currentPage()[field]) return false;
  setField(field, value);
  return true;
}
