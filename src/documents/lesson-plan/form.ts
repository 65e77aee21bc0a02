/*
 * Carries the lesson form between its fields and state.form in both directions. An input or change
 * event anywhere in the input panel copies the whole form into the state, and fillForm writes the
 * state back. bindForm must run once the panel is in the document and before fillForm, since the
 * focus list cannot take a value before it has its options.
 */
import { PLAN_PARTS } from '../../domain/documents/lesson-plan';
import { byId, field } from '../../ui/elements';
import { state } from './state';

const TEXT_FIELDS = [
  ['topic', 'lp-topic'],
  ['noOfSessions', 'lp-no-of-sessions'],
  ['duration', 'lp-duration'],
  ['competency', 'lp-competency'],
  ['learningObjectives', 'lp-learning-objectives'],
  ['focusPart', 'lp-focus-part'],
] as const;

/** Each is a list with a text field for what the list lacks. */
const CHOICES = ['subject', 'grade'] as const;

function readForm(): void {
  state.isFormTyped = true;
  for (const [name, id] of TEXT_FIELDS) state.form[name] = field(id).value;
  for (const name of CHOICES) {
    const { value } = field(`lp-${name}`);
    const other = field(`lp-${name}-other`);
    other.hidden = value !== 'Other';
    // Behind "Other" the typed text is stored, so " Robotics " becomes "Robotics".
    state.form[name] = other.hidden ? value : other.value.trim();
  }
  state.form.unpackCompetency = field('lp-unpack-competency').checked;
}

export function fillForm(): void {
  const fill = (id: string, value: string) => {
    // Writing into the focused field could move the cursor of someone typing.
    if (field(id) !== document.activeElement) field(id).value = value;
  };
  for (const [name, id] of TEXT_FIELDS) fill(id, state.form[name]);
  for (const name of CHOICES) {
    const chosen = state.form[name];
    const { options } = byId<HTMLSelectElement>(`lp-${name}`);
    // "Weather", if not in the list, selects "Other" and goes into the text field.
    const isListed = chosen !== 'Other' && [...options].some(({ value }) => value === chosen);
    fill(`lp-${name}`, isListed ? chosen : 'Other');
    field(`lp-${name}-other`).hidden = isListed;
    if (!isListed) fill(`lp-${name}-other`, chosen);
  }
  field('lp-unpack-competency').checked = state.form.unpackCompetency;
}

export function bindForm(): void {
  byId('lp-focus-part').append(...Object.entries(PLAN_PARTS).map(([key, name]) => new Option(name, key)));
  for (const type of ['input', 'change']) byId('lp-input-panel').addEventListener(type, readForm);
}
