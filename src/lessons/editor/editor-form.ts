export const editorDialog = () => document.getElementById('add-lesson-modal')!;
export const editorForm = () => document.getElementById('add-lesson-form') as HTMLFormElement;

/** Adding or removing a part of the form counts as a change, as typing does. */
export function formChanged(): void {
  editorForm().dispatchEvent(new Event('change'));
}

interface Filled {
  record: unknown;
  fields: string;
}

const filled = new WeakMap<Element, Filled>();

/** A preview shows boxes as students get them, and comes and goes without a change to the lesson. */
function fieldsOf(part: Element): string {
  const all = part.matches('input') ? [part] : [...part.querySelectorAll('input, select, textarea')];
  const fields = all.filter(field => !field.closest('.question-preview'));
  return JSON.stringify(fields.map(input => (input as HTMLInputElement).value));
}

/**
 * A part of the form keeps the record that filled it. While nobody touches the part, that very record is
 * saved again, with all that the form can't show.
 */
export function remember(part: Element, record: unknown): void {
  filled.set(part, { record, fields: fieldsOf(part) });
}

/** The part was typed, and may be half done. Its record still adds what the form can't show. */
export function countAsTyped(part: Element): void {
  filled.set(part, { record: recordOf(part), fields: '' });
}

export const forget = (part: Element): boolean => filled.delete(part);

export function isUntouched(part: Element): boolean {
  const filling = filled.get(part);
  return filling !== undefined && filling.fields === fieldsOf(part);
}

export const recordOf = <T>(part: Element): T | undefined => filled.get(part)?.record as T | undefined;

export const untouchedRecord = <T>(part: Element): T | undefined =>
  isUntouched(part) ? recordOf<T>(part) : undefined;
