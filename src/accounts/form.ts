import { render, type TemplateResult } from 'lit-html';
import { closeModal } from '../ui/dialogs/dialog';
import { byId, field } from '../ui/elements';
import { showError } from '../ui/messages';
import { busyButton } from '../ui/waiting/submit-button';

export const SHORTEST_PASSWORD = 6;

export const form: (id: string) => HTMLFormElement = byId;

export function fill(id: string, text = ''): void {
  field(id).value = text;
}

/** Keeps a form's button busy for as long as `work` takes. */
export const whileSubmitting = <Outcome>(
  formId: string,
  label: string,
  work: Promise<Outcome>,
): Promise<Outcome> => work.finally(busyButton(form(formId).querySelector('[type="submit"]'), label));

/** A reply may come late, when a dialog with other work is open. */
export function closeDialogOf(formId: string): void {
  if (form(formId).closest('.modal.active')) closeModal();
}

/** Perhaps with a colleague's address. */
export const isFilledByBrowser = (input: HTMLInputElement): boolean =>
  input.matches(':is(:autofill, :-webkit-autofill)');

/** Empties the boxes in which a form says what is wrong and what went well. */
export function clearMessages(name: string): void {
  showError(`${name}-error`, '');
  showFormNotice(`${name}-success`, '');
}

/** Good news or the next step, in a box of its form, brought into view; nothing hides the box. */
export function showFormNotice(elementId: string, news: string | TemplateResult): void {
  const box = byId(elementId);
  render(news, box);
  box.hidden = !news;
  if (news) box.scrollIntoView({ behavior: 'smooth', block: 'nearest' });
}
