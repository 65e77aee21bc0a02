import './keys.css';
import { html, type TemplateResult } from 'lit-html';

interface KeyForm {
  service: 'Gemini' | 'Groq';
  fieldId: string;
  buttonId: string;
  label: string;
  isPrimary?: boolean;
  /** a key that the teacher already has */
  value?: string;
  /** gets the trimmed key, never an empty one */
  onSave(key: string): void;
}

/** A masked key field with its button. Browsers put the teacher's saved login into all but new passwords. */
export function keyForm(form: KeyForm): TemplateResult {
  const { service, value = '' } = form;
  const submit = (event: SubmitEvent) => {
    event.preventDefault();
    const field = (event.currentTarget as HTMLFormElement).querySelector('input')!;
    const key = field.value.trim();
    if (key) return form.onSave(key);
    alert(`Please paste a valid ${service} API key.`);
    field.focus();
  };
  return html`<form class="key-form row" @submit=${submit}>
    <input id=${form.fieldId} class="input" type="password" autocomplete="new-password" spellcheck="false"
      aria-label="${service} API key" placeholder=${service === 'Groq' ? 'Paste your key (gsk_...)' : 'Paste your key...'} .value=${value} />
    <button id=${form.buttonId} class="btn ${form.isPrimary ? 'btn-primary' : ''}" type="submit">${form.label}</button>
  </form>`;
}
