/*
 * Edits one lab code's assessment as pages of typed question text in a dialog, and draws the card
 * on the assess step that opens it. The card fetches the stored assessment and hands it to the
 * opening function, which puts a draft into `builder`. The page list, title fields, preview and
 * save then work on that draft, and the text is turned into questions when it is previewed or
 * saved. Closing sets `builder` back to null, and after a save was sent the view behind is loaded
 * again.
 */
import plus from 'icon:plus';
import { html, nothing, render } from 'lit-html';
import { TEACHER_KEYS } from '../../core/device/teacher-keys';
import { type LabAssessment, passingScoreOf, pointsOf } from '../../domain/laboratory/assessment';
import {
  _collectBuilderQuestions,
  _loadBuilderPagesFromQuestions,
  type BuilderPage,
} from '../../domain/laboratory/question-pages';
import type { Id } from '../../domain/laboratory/records';
import { askBeforeLeaving } from '../../ui/ask-before-leaving';
import { findById } from '../../ui/elements';
import { closeLabDialog, openLabDialog } from '../dialog';
import { keepDraftsWhileHidden } from '../kept-drafts';
import { loadFailure, loadingLine } from '../loading-line';
import { loadTeacherLabAssessments } from '../manager/assessments-tab';
import { drawAnew } from '../screen';
import { state } from '../state';
import { type Draft, isEdited, partList, titleFields, typeInto } from './draft';
import { PAGE_FORMATS } from './page-formats';
import { assessmentPreview } from './preview';
import { fetchAssessment } from './requests';
import { saveAssessment } from './save-assessment';

const DIALOG = 'mlab-assessment-builder-modal';

/** The open builder's work; null while it is closed. */
let builder: Draft<BuilderPage> | null = null;

/**
 * An assessment without questions is worded like none at all: a count of 0 is as falsy as
 * undefined, so the button says "Create Assessment".
 */
function renderTeacherAssessmentEditor(assessment: LabAssessment | null, labCodeId: Id) {
  const count = assessment?.questions.length;
  const summary = count
    ? `${count} question(s) set · Passing: ${passingScoreOf(assessment)}%`
    : 'No teacher assessment yet. Students will only see the permanent ASSESS content above.';
  return html`
    <div class="mlab-assessment-card">
      <h3>Teacher Assessment</h3>
      <p>${summary}</p>
      <button
        id="mlab-builder-open"
        class="btn btn-primary"
        type="button"
        @click=${() => _openLabAssessmentBuilder(labCodeId, assessment)}
      >
        ${count ? 'Edit Assessment' : 'Create Assessment'}
      </button>
    </div>
  `;
}

/** Fills the card on the assess step of a preview. */
export async function loadTeacherAssessmentEditor(): Promise<void> {
  const card = findById('mlab-teacher-assess-editor');
  const labCodeId = state.exploreLabCodeId;
  if (!card || !state.teacherMode) return;
  if (!labCodeId)
    return void drawAnew(
      html`<p class="notice info">Create a lab code first to add an assessment.</p>`,
      card,
    );
  // `isShown` is asked after the wait, so a reply that comes when the card shows something else is
  // dropped.
  const isShown = drawAnew(loadingLine('Loading assessment editor...'), card);
  // A rejected request becomes undefined, just as an error status does, so both show the failure
  // notice. Null must stay apart from it: it means that the code has no assessment yet.
  const assessment = await fetchAssessment(labCodeId).catch(() => undefined);
  if (!isShown()) return;
  if (assessment === undefined)
    drawAnew(loadFailure('Failed to load the assessment.', loadTeacherAssessmentEditor), card);
  else drawAnew(renderTeacherAssessmentEditor(assessment, labCodeId), card);
}

const pages = partList<BuilderPage>({
  editor: 'mlab-builder',
  ids: { list: 'mlab-builder-pages', box: 'page', part: '' },
  // A function, because this list is made once while `builder` is replaced at every opening.
  draft: () => builder,
  newPart: () => ({ type: 'multiple-choice', text: '' }),
  // Headings follow the position, ids do not: with the first of three pages removed, the page with
  // id 1 is headed "Page 1".
  heading: (_, position) => `Page ${position + 1}`,
  types: Object.fromEntries(Object.entries(PAGE_FORMATS).map(([type, { label }]) => [type, label])),
  typeLabel: 'Question Type',
  // Placeholder and hint follow the page's type, so a change of type draws them anew while the
  // text stays. A textarea has no value attribute, hence the property.
  fields: (page, typeField) => html`
    ${typeField}
    <div class="field">
      <label for="text-${page.id}">Questions (use the website format)</label>
      <textarea
        id="text-${page.id}"
        class="input"
        rows="10"
        autocorrect="off"
        aria-describedby="hint-${page.id}"
        placeholder=${PAGE_FORMATS[page.type].placeholder}
        .value=${page.text}
        @input=${typeInto(page, 'text')}
      ></textarea>
      <p id="hint-${page.id}" class="hint">${PAGE_FORMATS[page.type].hint}</p>
    </div>
  `,
});

const POINTS_LOST =
  'Here every question becomes worth 1 point. To keep the points that you gave, edit this assessment in the Laboratory Manager, under Assessments.';

/**
 * A draft counts as edited only while its dialog is in the page and its content differs from
 * `untouched`.
 */
const isBuilderEdited = () => Boolean(builder && findById(DIALOG) && isEdited(builder));
askBeforeLeaving(isBuilderEdited);
const takeKeptBuilder = keepDraftsWhileHidden(TEACHER_KEYS.labAssessmentBuilder, () =>
  builder && isBuilderEdited() ? [builder] : [],
);

function _openLabAssessmentBuilder(labCodeId: Id, assessment?: LabAssessment | null): void {
  const questions = _loadBuilderPagesFromQuestions(assessment?.questions ?? []);
  // A kept draft for this code goes before the stored assessment, so typed work is not replaced.
  // `builder` has to be set before the dialog is opened, because the title fields in its body are
  // bound to it.
  builder = takeKeptBuilder([labCodeId])[0] ?? pages.newDraft(labCodeId, assessment, questions);
  openLabDialog(DIALOG, {
    title: 'Lab Assessment Builder',
    body: html`
      ${assessment?.questions.some(question => pointsOf(question) !== 1) ? html`<p class="notice warn">${POINTS_LOST}</p>` : nothing}
      ${titleFields('mlab-builder', builder)}
      <h3>Question Pages</h3>
      <div id="mlab-builder-pages" class="stack"></div>
      <button id="mlab-builder-add" class="btn" type="button" @click=${pages.add}>
        ${plus} Add Question Page
      </button>
      <div id="mlab-builder-preview" class="stack" aria-live="polite" hidden></div>
    `,
    footer: html`
      <button class="btn" type="button" @click=${_previewLabAssessment}>Preview</button>
      <button
        id="mlab-builder-save"
        class="btn btn-primary"
        type="button"
        @click=${_saveLabAssessmentFromBuilder}
      >
        Save Assessment
      </button>
    `,
    close: closeUnlessEdited,
  });
  // The page list can be filled only now: `draw` looks its element up by id and does nothing
  // without it.
  pages.draw();
}

/** A press beside the dialog closes it too. */
function closeUnlessEdited(): void {
  if (
    !isBuilderEdited() ||
    confirm('Close the builder? Your changes to this assessment have not been saved.')
  )
    _closeLabAssessmentBuilder();
}

async function refreshBehindBuilder(): Promise<void> {
  await (state.teacherMode ? loadTeacherAssessmentEditor() : loadTeacherLabAssessments());
  // Loading the card anew removes the button that had the focus. While a builder is open, the
  // focus stays in its dialog.
  if (!builder) findById('mlab-builder-open')?.focus();
}

function _closeLabAssessmentBuilder(): void {
  closeLabDialog(DIALOG);
  // A save whose reply was lost has happened all the same, so the card behind may be out of date.
  if (builder?.sent) void refreshBehindBuilder();
  // Cleared after `sent` was read, yet before the refresh gets to its focus step, which waits for
  // the loading to end.
  builder = null;
}

function _previewLabAssessment(): void {
  const area = findById('mlab-builder-preview');
  if (!area || !builder) return;
  const { questions, problems } = _collectBuilderQuestions(builder.parts);
  // With no question understood, the general message comes first. Otherwise the problems stand
  // above a preview of the questions that were understood.
  const warnings = questions.length ? problems : ['No valid questions found. Check the format.', ...problems];
  render(
    [
      warnings.map(text => html`<p class="notice warn">${text}</p>`),
      questions.length ? assessmentPreview(questions) : '',
    ],
    area,
  );
  // Shown before scrolling, since a hidden element has no place to scroll to.
  area.hidden = false;
  area.scrollIntoView();
}

async function _saveLabAssessmentFromBuilder(): Promise<void> {
  // Held here because the builder may be closed, or opened with another draft, while the request
  // runs.
  const saved = builder;
  if (!saved) return;
  const isSaved = await saveAssessment('mlab-builder', saved, {
    ..._collectBuilderQuestions(saved.parts),
    whenEmpty: 'No valid questions found. Use the Preview button to check formatting.',
  });
  if (!isSaved) return;
  // A successful save sets `untouched` to the content that was sent, so `isEdited` now tells of
  // typing during the request. If the title went from "Quiz" to "Quiz 2" meanwhile, the dialog
  // stays open and only the view behind is refreshed.
  if (builder === saved && !isEdited(saved)) _closeLabAssessmentBuilder();
  else await refreshBehindBuilder();
}

export const handlers = {
  _openLabAssessmentBuilder,
  _closeLabAssessmentBuilder,
  _addBuilderPage: pages.add,
  _removeBuilderPage: pages.remove,
  _updateBuilderPageType: pages.setType,
  _previewLabAssessment,
  _saveLabAssessmentFromBuilder,
};
