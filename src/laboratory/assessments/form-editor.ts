/*
 * Draws the form in which an assessment is edited question by question, and turns its rows back
 * into questions. `newForm` makes a draft with a row for each loaded question, and `showForm`
 * makes a draft the shown one and draws it. The row list and the preview work on that shown draft.
 * Typing goes straight into the draft's records, so `questionsOf` reads the draft and not the
 * page. Saving, deleting and discarding are left to the caller's handlers.
 */
import eye from 'icon:eye';
import plus from 'icon:plus';
import { html, nothing, render } from 'lit-html';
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
import { drawAnew } from '../screen';
import { type Draft, partList, titleFields, typedField } from './draft';
import { assessmentPreview } from './preview';
import { questionText } from './question-line';

interface QuestionRow extends RowFields {
  /** in its heading; rows are not renumbered */
  number: number;
  /**
   * The question that the row was made from; undefined for a row added by hand.
   */
  loaded?: LabAssessmentQuestion;
}

export type FormDraft = Draft<QuestionRow>;

/** The draft whose form is on the page, or was last. */
let shown: FormDraft | null = null;

/**
 * A function, so that callers and the row list get the present draft and not the one from an
 * earlier form.
 */
export const shownForm = (): FormDraft | null => shown;

const rowOf = (loaded: LabAssessmentQuestion | undefined, position: number): QuestionRow => ({
  ...fieldsOf(loaded),
  number: position + 1,
  loaded,
});

function pasteOptions(event: ClipboardEvent): void {
  const options = pastedOptions(event.clipboardData?.getData('text/plain') ?? '');
  // Without options in the pasted text, the browser's own paste goes ahead.
  if (!options) return;
  // Otherwise the raw text would be inserted beside the converted options.
  event.preventDefault();
  const field = event.target as HTMLInputElement;
  field.setRangeText(options, field.selectionStart ?? 0, field.selectionEnd ?? 0, 'end');
  // `setRangeText` fires no input event, and without one the pasted options would show in the
  // field but never reach the draft.
  field.dispatchEvent(new Event('input'));
}

function rowFields(row: QuestionRow & { id: string }, typeField: unknown) {
  const { id, type } = row;
  const textField = (name: 'question' | 'options' | 'answer', label: string, placeholder: string) =>
    typedField(`${name}-${id}`, label, row, name, { placeholder });
  // The options field is hidden for other types, not left out, so its text is there again when the
  // type goes back to multiple choice.
  return html`
    <div class="mlab-editor-fields">
      ${typeField}
      <div class="field mlab-wide">${textField('question', 'Question', 'Enter question text')}</div>
    </div>
    <div id="options-wrap-${id}" class="field" ?hidden=${type !== 'multiple-choice'} @paste=${pasteOptions}>
      ${textField('options', 'Options (comma-separated)', 'A, B, C, D')}
    </div>
    <div class="mlab-editor-fields">
      <div class="field mlab-wide">${textField('answer', 'Correct Answer', 'Correct answer')}</div>
      <div class="field">${typedField(`points-${id}`, 'Points', row, 'points', { min: 1 })}</div>
    </div>
  `;
}

const fixedRow = (question: LabAssessmentQuestion) => html`
  <p>${questionText(question)}</p>
  <p class="hint">
    This type of question is edited in the builder: open the laboratory and go to its ASSESS step.
  </p>
`;

const rows = partList<QuestionRow>({
  editor: 'mlab-assessment',
  ids: { list: 'mlab-assessment-questions', box: 'row', part: 'q-' },
  draft: shownForm,
  newPart: position => rowOf(undefined, position),
  heading: ({ number }) => `Question ${number}`,
  types: ROW_TYPES,
  typeLabel: 'Type',
  // The loaded question decides, not the row's present type. A fixed row gets no type selector, so
  // it can be removed but not changed; a row added by hand has its fields at once.
  fields: (row, typeField) =>
    row.loaded && !isEditable(row.loaded) ? fixedRow(row.loaded) : rowFields(row, typeField),
});

/**
 * `map` hands `rowOf` the index, so the numbers begin at 1. Without questions, `newDraft` puts in
 * one blank row.
 */
export const newForm = (labCodeId: Id, opened?: LabAssessment): FormDraft =>
  rows.newDraft(labCodeId, opened, (opened?.questions ?? []).map(rowOf));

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

/**
 * The list of questions is left empty here, and `rows.draw` fills it. "Delete" appears only for a
 * draft that was opened from an assessment, as it needs that one's id.
 */
const form = (draft: FormDraft, { save, remove, discard }: Handlers) => html`
  <div class="card stack">
    ${draft.isBroughtBack ? broughtBack(discard) : nothing}
    <input id="mlab-assessment-id" type="hidden" value=${draft.opened?.id ?? ''} />
    <input id="mlab-assessment-code-id" type="hidden" value=${draft.labCodeId} />
    ${titleFields('mlab-assessment', draft)}
    <h4>Questions</h4>
    <div id="mlab-assessment-questions" class="stack"></div>
    <div class="row">
      <button id="mlab-assessment-add" class="btn" type="button" @click=${rows.add}>${plus} Add Question</button>
      <button class="btn" type="button" @click=${_previewSimpleAssessment}>${eye} Preview</button>
    </div>
    <div id="mlab-simple-preview" aria-live="polite"></div>
    <div class="row">
      <button id="mlab-assessment-save" class="btn btn-primary" type="button" @click=${() => save()}>
        ${draft.opened ? 'Update Assessment' : 'Create Assessment'}
      </button>
      ${
        draft.opened
          ? html`
            <button
              id="mlab-assessment-delete"
              class="btn btn-danger"
              type="button"
              @click=${() => remove(draft.opened!.id)}
            >
              Delete
            </button>
          `
          : nothing
      }
    </div>
  </div>
`;

/**
 * The order matters: `rows.draw` takes its draft from `shown` and its list element from the form,
 * so both must be in place before it runs.
 */
export function showForm(host: HTMLElement, draft: FormDraft, handlers: Handlers): void {
  shown = draft;
  drawAnew(form(draft, handlers), host);
  rows.draw();
}

/**
 * A row that yields no question is left out without a message. The loaded question goes along with
 * the row's fields.
 */
export const questionsOf = ({ parts }: FormDraft): LabAssessmentQuestion[] =>
  parts.flatMap(row => questionOfRow(row, row.loaded) ?? []);

function _previewSimpleAssessment(): void {
  const area = findById('mlab-simple-preview');
  if (!area || !shown) return;
  // The preview numbers what is left: if the second of three rows yields nothing, the row headed
  // "Question 3" is shown as Q2.
  const questions = questionsOf(shown);
  render(
    questions.length
      ? assessmentPreview(questions, { marksKey: true })
      : html`<p class="notice warn">No valid questions to preview.</p>`,
    area,
  );
}

export const handlers = {
  _addAssessmentQuestion: rows.add,
  _removeAssessmentQuestion: rows.remove,
  _toggleQuestionOptions: rows.setType,
  _previewSimpleAssessment,
};
