import eye from 'icon:eye';
import plus from 'icon:plus';
import trash from 'icon:trash';
import { html, nothing, render } from 'lit-html';
import { repeat } from 'lit-html/directives/repeat.js';
import type { LabAssessment, LabAssessmentQuestion } from '../../domain/laboratory/assessment';
import {
  fieldsOf,
  isEditable,
  pastedOptions,
  questionOfRow,
  ROW_TYPES,
  type RowFields,
} from '../../domain/laboratory/question-rows';
import type { Id } from '../../domain/laboratory/records';
import { findById } from '../../ui/elements';
import { drawAnew, fieldText } from '../screen';
import { assessmentPreview } from './preview';
import { questionText } from './question-line';
import { contentOfEditor, titleFields } from './save-assessment';

/** What is typed into a row lives in its fields; this is only what it started from. */
interface QuestionRow {
  key: string;
  /** in its heading; rows are not renumbered */
  number: number;
  loaded?: LabAssessmentQuestion;
}

export interface AssessmentForm {
  labCodeId: Id;
  /** what it began with; none for a new assessment */
  opened?: LabAssessment;
  rows: QuestionRow[];
  keysUsed: number;
  element: HTMLElement;
  /** its fields before anything was typed */
  untouched: string;
  /** its changes were made before the page was loaded anew */
  isBroughtBack?: boolean;
}

/** The form that is on the page, or was last. */
let shown: AssessmentForm | undefined;

export const shownForm = (): AssessmentForm | undefined => shown;

export const isEdited = ({ element, untouched }: AssessmentForm): boolean =>
  contentOfEditor(element) !== untouched;

function _appendQuestionRow(form: AssessmentForm, loaded?: LabAssessmentQuestion): QuestionRow {
  const row = { key: `q-${form.keysUsed++}`, number: form.rows.length + 1, loaded };
  form.rows.push(row);
  return row;
}

function pasteOptions(event: ClipboardEvent): void {
  const options = pastedOptions(event.clipboardData?.getData('text/plain') ?? '');
  if (!options) return;
  event.preventDefault();
  const field = event.target as HTMLInputElement;
  field.setRangeText(options, field.selectionStart ?? 0, field.selectionEnd ?? 0, 'end');
}

function rowFields(key: string, fields: RowFields) {
  const textField = (name: keyof RowFields, label: string, placeholder: string) => html`
    <label for="${name}-${key}">${label}</label>
    <input id="${name}-${key}" class="input" type="text" placeholder=${placeholder} value=${fields[name]} />
  `;
  return html`
    <div class="mlab-editor-fields">
      <div class="field">
        <label for="type-${key}">Type</label>
        <select id="type-${key}" class="input" @change=${() => _toggleQuestionOptions(key)}>
          ${Object.entries(ROW_TYPES).map(
            ([type, label]) => html`
            <option value=${type} ?selected=${type === fields.type}>
              ${label}
            </option>
          `,
          )}
        </select>
      </div>
      <div class="field mlab-wide">${textField('question', 'Question', 'Enter question text')}</div>
    </div>
    <div
      id="options-wrap-${key}"
      class="field"
      ?hidden=${fields.type !== 'multiple-choice'}
      @paste=${pasteOptions}
    >
      ${textField('options', 'Options (comma-separated)', 'A, B, C, D')}
    </div>
    <div class="mlab-editor-fields">
      <div class="field mlab-wide">${textField('answer', 'Correct Answer', 'Correct answer')}</div>
      <div class="field">
        <label for="points-${key}">Points</label>
        <input
          id="points-${key}"
          class="input"
          type="number"
          inputmode="numeric"
          min="1"
          value=${fields.points}
        />
      </div>
    </div>
  `;
}

const fixedRow = (question: LabAssessmentQuestion) => html`
  <p>${questionText(question)}</p>
  <p class="hint">
    This type of question is edited in the builder: open the laboratory and go to its ASSESS step.
  </p>
`;

const questionRow = ({ key, number, loaded }: QuestionRow) => html`
  <div id="row-${key}" class="mlab-editor-part stack" role="group" aria-label="Question ${number}">
    <div class="row apart">
      <strong>Question ${number}</strong>
      <button
        class="btn btn-quiet btn-icon"
        type="button"
        aria-label="Remove question ${number}"
        @click=${() => _removeAssessmentQuestion(key)}
      >
        ${trash}
      </button>
    </div>
    ${loaded && !isEditable(loaded) ? fixedRow(loaded) : rowFields(key, fieldsOf(loaded))}
  </div>
`;

function drawRows({ rows, element }: AssessmentForm): void {
  render(
    repeat(rows, ({ key }) => key, questionRow),
    element.querySelector<HTMLElement>('#mlab-assessment-questions')!,
  );
}

interface Handlers {
  save(): unknown;
  remove(id: Id): unknown;
  discard(): unknown;
}

/** Without the button, not even a reload would show what is saved. */
const broughtBack = (discard: () => unknown) => html`
  <div class="notice warn row apart">
    <span>These changes are from before the page was loaded anew. They are not saved yet.</span>
    <button class="btn" type="button" @click=${discard}>Discard Changes</button>
  </div>
`;

const form = (
  { labCodeId: codeId, opened: assessment, isBroughtBack }: AssessmentForm,
  { save, remove, discard }: Handlers,
) => html`
  <div class="card stack">
    ${isBroughtBack ? broughtBack(discard) : nothing}
    <input id="mlab-assessment-id" type="hidden" value=${assessment?.id ?? ''} />
    <input id="mlab-assessment-code-id" type="hidden" value=${codeId} />
    ${titleFields('mlab-assessment', assessment)}
    <h4>Questions</h4>
    <div id="mlab-assessment-questions" class="stack"></div>
    <div class="row">
      <button id="mlab-assessment-add" class="btn" type="button" @click=${_addAssessmentQuestion}>
        ${plus} Add Question
      </button>
      <button class="btn" type="button" @click=${_previewSimpleAssessment}>${eye} Preview</button>
    </div>
    <div id="mlab-simple-preview" aria-live="polite"></div>
    <div class="row">
      <button id="mlab-assessment-save" class="btn btn-primary" type="button" @click=${() => save()}>
        ${assessment ? 'Update Assessment' : 'Create Assessment'}
      </button>
      ${
        assessment
          ? html`
            <button
              id="mlab-assessment-delete"
              class="btn btn-danger"
              type="button"
              @click=${() => remove(assessment.id)}
            >
              Delete
            </button>
          `
          : nothing
      }
    </div>
  </div>
`;

function drawForm(drawn: AssessmentForm, handlers: Handlers): void {
  render(form(drawn, handlers), drawn.element);
  drawRows(drawn);
}

export function newForm(
  labCodeId: Id,
  opened: LabAssessment | undefined,
  handlers: Handlers,
): AssessmentForm {
  const element = document.createElement('div');
  const made: AssessmentForm = { labCodeId, opened, rows: [], keysUsed: 0, element, untouched: '' };
  for (const question of opened?.questions ?? []) _appendQuestionRow(made, question);
  if (!made.rows.length) _appendQuestionRow(made);
  drawForm(made, handlers);
  made.untouched = contentOfEditor(element);
  return made;
}

/** A form as text can hold it. */
export type KeptForm = Omit<AssessmentForm, 'element'> & { content: string };

export const keptForm = ({ element, ...kept }: AssessmentForm): KeptForm => ({
  ...kept,
  content: contentOfEditor(element),
});

export function formOf({ content, ...kept }: KeptForm, handlers: Handlers): AssessmentForm {
  const element = document.createElement('div');
  const made = { ...kept, element, isBroughtBack: true };
  drawForm(made, handlers);
  for (const [id, value] of JSON.parse(content)) {
    const field = element.querySelector<HTMLInputElement>(`#${id}`);
    if (field && value) field.value = value;
    else if (field?.value) field.value = '';
  }
  for (const { key } of made.rows) showOptions(element, key);
  return made;
}

export function showForm(host: HTMLElement, opened: AssessmentForm): void {
  shown = opened;
  drawAnew(opened.element, host);
}

export const collectFormQuestions = (): LabAssessmentQuestion[] =>
  (shown?.rows ?? []).flatMap(({ key, loaded }) => {
    const typed = Object.keys(fieldsOf()).map(name => [name, fieldText(`${name}-${key}`)]);
    return questionOfRow(Object.fromEntries(typed), loaded) ?? [];
  });

function _addAssessmentQuestion(): void {
  if (!shown) return;
  const { key } = _appendQuestionRow(shown);
  drawRows(shown);
  findById(`type-${key}`)?.focus();
}

function _removeAssessmentQuestion(key: string): void {
  if (!shown) return;
  shown.rows = shown.rows.filter(row => row.key !== key);
  drawRows(shown);
  findById('mlab-assessment-add')?.focus({ preventScroll: true });
}

function showOptions(element: Element, key: string): void {
  const type = element.querySelector<HTMLSelectElement>(`#type-${key}`)?.value;
  element.querySelector(`#options-wrap-${key}`)?.toggleAttribute('hidden', type !== 'multiple-choice');
}

const _toggleQuestionOptions = (key: string): void => showOptions(document.body, key);

function _previewSimpleAssessment(): void {
  const area = findById('mlab-simple-preview');
  const questions = collectFormQuestions();
  if (!area) return;
  render(
    questions.length
      ? assessmentPreview(questions, { marksKey: true })
      : html`<p class="notice warn">No valid questions to preview.</p>`,
    area,
  );
}

export const handlers = {
  _addAssessmentQuestion,
  _removeAssessmentQuestion,
  _toggleQuestionOptions,
  _previewSimpleAssessment,
};
