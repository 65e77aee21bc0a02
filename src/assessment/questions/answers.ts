import { saveQuickly } from '../../core/session/save-session';
import { currentSession } from '../../core/session/session';
import { isLetter } from '../../ui/accidental-input';
import { noteChange } from '../attempt/save-state';
import { updateStatusBadge } from './status-badge';

type Field = HTMLInputElement | HTMLTextAreaElement;

const area = () => document.getElementById('quiz-questions');

let lastField: Element;

/** What the fields of a question's card hold: one value, or that of each box. */
export function valuesIn(card: Element): string[] {
  const fields = [...card.querySelectorAll<HTMLInputElement>('[name]')];
  return fields.filter(({ type, checked }) => type !== 'radio' || checked).map(({ value }) => value);
}

function keepAnswer(event: Event): void {
  const field = event.target as Field;
  if (!field.name || (field.type === 'radio') !== (event.type === 'change')) return;
  const [key] = field.name.split('-pair-');
  currentSession.currentAnswers ??= {};
  currentSession.currentAnswers[key] = valuesIn(field.closest('.question-card')!).join('|');
  saveQuickly();
  noteChange();
  updateStatusBadge(key.replace('question-', ''));
}

/**
 * In a text box Enter would submit the whole assessment, half done. It goes on to "Set Answer" instead,
 * which also puts a phone's keyboard away.
 */
function keepEnterInside(event: KeyboardEvent): void {
  const field = event.target as HTMLElement;
  if (event.key !== 'Enter' || !(field instanceof HTMLInputElement)) return;
  event.preventDefault();
  field.closest('.question-card')?.querySelector<HTMLElement>('[id^="btn-set-answer-"]')?.focus();
}

/** A question that opens takes the focus itself. Its box can be the element of the last one, but nobody has been in it. */
function noteField({ target }: Event): void {
  const place = target as Element;
  if (place.matches('[name], .question-card')) lastField = place;
}

/**
 * After "Next" the question has the focus, or after two presses the button, but not its box; and Tab, meant to indent an
 * essay or to reach the next box, leads to a button, as Enter does before the last letter. What is typed there goes where
 * it was meant to go, since the focus moves before the letter is put in.
 */
function returnLetter(event: KeyboardEvent): void {
  const place = event.target as Element;
  if (!isLetter(event) || !place.matches('button, .question-card')) return;
  const fields = [...area()!.querySelectorAll<Field>(':is(textarea, [type="text"]):enabled')];
  const last = fields.indexOf(lastField as Field);
  // A box for one letter has it already.
  const isOnlyText = fields.length === 1 && fields[last]?.maxLength !== 1;
  const goesBack = last >= 0 && (isOnlyText || fields[last] instanceof HTMLTextAreaElement);
  const field = place.matches('button')
    ? fields[goesBack ? last : last + 1]
    : fields.find(box => place.contains(box));
  field?.focus();
  // A full box for one letter would take no other.
  if (field?.maxLength === 1) field.select();
}

/** The area hears for all inputs that are ever drawn in it; a second call adds nothing. */
export function addAnswerEventListeners(): void {
  area()?.addEventListener('input', keepAnswer);
  area()?.addEventListener('change', keepAnswer);
  area()?.addEventListener('keydown', keepEnterInside);
  area()?.addEventListener('focusin', noteField);
  area()?.closest('form')?.addEventListener('keydown', returnLetter);
}
