import plus from 'icon:plus';
import trash from 'icon:trash';
import { html, nothing, render } from 'lit-html';
import { repeat } from 'lit-html/directives/repeat.js';
import { TEACHER_KEYS } from '../../core/device/teacher-keys';
import { type LabAssessment, passingScoreOf, pointsOf } from '../../domain/laboratory/assessment';
import {
  _collectBuilderQuestions,
  _loadBuilderPagesFromQuestions,
  type BuilderPage,
} from '../../domain/laboratory/question-pages';
import { type Id, wholeNumber } from '../../domain/laboratory/records';
import type { PageType } from '../../domain/question-format/question';
import { askBeforeLeaving } from '../../ui/ask-before-leaving';
import { eventValue, findById } from '../../ui/elements';
import { closeLabDialog, openLabDialog } from '../dialog';
import { outlastPage } from '../kept-drafts';
import { loadFailure, loadingLine } from '../loading-line';
import { loadTeacherLabAssessments } from '../manager/assessments-tab';
import { drawAnew, fieldText } from '../screen';
import { state } from '../state';
import { PAGE_FORMATS } from './page-formats';
import { assessmentPreview } from './preview';
import { fetchAssessment } from './requests';
import { contentOfEditor, saveAssessment, titleFields } from './save-assessment';

const DIALOG = 'mlab-assessment-builder-modal';

type NumberedPage = BuilderPage & { id: number };

interface Builder {
  labCodeId: Id;
  /** what it began with; none for a new assessment */
  opened?: LabAssessment | null;
  /** its fields before anything was typed */
  untouched: string;
  pages: NumberedPage[];
  /** a save whose reply was lost has happened all the same, so the card behind may be out of date */
  hasTriedSaving?: boolean;
}

/** The open builder's work; null while it is closed. */
let builder: Builder | null = null;
let pagesMade = 0;

const newPage = (page: BuilderPage = { type: 'multiple-choice', text: '' }): NumberedPage => ({
  ...page,
  id: ++pagesMade,
});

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
  const isShown = drawAnew(loadingLine('Loading assessment editor...'), card);
  const assessment = await fetchAssessment(labCodeId).catch(() => undefined);
  if (!isShown()) return;
  if (assessment === undefined)
    drawAnew(loadFailure('Failed to load the assessment.', loadTeacherAssessmentEditor), card);
  else drawAnew(renderTeacherAssessmentEditor(assessment, labCodeId), card);
}

function pageFields(page: NumberedPage, position: number) {
  const { id, type, text } = page;
  const keepText = (event: Event) => {
    page.text = eventValue(event);
  };
  return html`
    <div id="page-${id}" class="mlab-editor-part stack" role="group" aria-label="Page ${position + 1}">
      <div class="row apart">
        <strong>Page ${position + 1}</strong>
        <button
          class="btn btn-quiet btn-icon"
          type="button"
          aria-label="Remove page ${position + 1}"
          @click=${() => _removeBuilderPage(id)}
        >
          ${trash}
        </button>
      </div>
      <div class="field">
        <label for="type-${id}">Question Type</label>
        <select id="type-${id}" class="input" @change=${() => _updateBuilderPageType(id)}>
          ${Object.entries(PAGE_FORMATS).map(
            ([key, { label }]) => html`
            <option value=${key} ?selected=${key === type}>
              ${label}
            </option>
          `,
          )}
        </select>
      </div>
      <div class="field">
        <label for="text-${id}">Questions (use the website format)</label>
        <textarea
          id="text-${id}"
          class="input"
          rows="10"
          aria-describedby="hint-${id}"
          placeholder=${PAGE_FORMATS[type].placeholder}
          .value=${text}
          @input=${keepText}
        ></textarea>
        <p id="hint-${id}" class="hint">${PAGE_FORMATS[type].hint}</p>
      </div>
    </div>
  `;
}

function _renderBuilderPages(): void {
  const list = findById('mlab-builder-pages');
  if (list && builder)
    render(
      repeat(builder.pages, ({ id }) => id, pageFields),
      list,
    );
}

const POINTS_LOST =
  'Here every question becomes worth 1 point. To keep the points that you gave, edit this assessment in the Laboratory Manager, under Assessments.';

const takeKeptBuilder = outlastPage(TEACHER_KEYS.labAssessmentBuilder, () => {
  if (!builder || !isEdited()) return [];
  const passing_score = wholeNumber(fieldText('mlab-builder-passing'));
  return [{ ...builder, title: fieldText('mlab-builder-title'), passing_score }];
});

function newBuilder(labCodeId: Id, opened?: LabAssessment | null): Builder {
  const pages = _loadBuilderPagesFromQuestions(opened?.questions ?? []).map(newPage);
  return { labCodeId, opened, untouched: '', pages: pages.length ? pages : [newPage()] };
}

function _openLabAssessmentBuilder(labCodeId: Id, assessment?: LabAssessment | null): void {
  const [kept] = takeKeptBuilder([labCodeId]);
  builder = kept ?? newBuilder(labCodeId, assessment);
  pagesMade = Math.max(pagesMade, ...builder.pages.map(({ id }) => id));
  openLabDialog(DIALOG, {
    title: 'Lab Assessment Builder',
    body: html`
      ${assessment?.questions.some(question => pointsOf(question) !== 1) ? html`<p class="notice warn">${POINTS_LOST}</p>` : nothing}
      ${titleFields('mlab-builder', kept ?? assessment)}
      <h3>Question Pages</h3>
      <div id="mlab-builder-pages" class="stack"></div>
      <button id="mlab-builder-add" class="btn" type="button" @click=${_addBuilderPage}>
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
  _renderBuilderPages();
  builder.untouched ||= contentOfEditor(findById(DIALOG));
}

function isEdited(): boolean {
  const dialog = findById(DIALOG);
  return Boolean(builder && dialog && contentOfEditor(dialog) !== builder.untouched);
}
askBeforeLeaving(isEdited);

/** A press beside the dialog closes it too. */
function closeUnlessEdited(): void {
  if (!isEdited() || confirm('Close the builder? Your changes to this assessment have not been saved.'))
    _closeLabAssessmentBuilder();
}

async function refreshBehindBuilder(): Promise<void> {
  await (state.teacherMode ? loadTeacherAssessmentEditor() : loadTeacherLabAssessments());
  if (!builder) findById('mlab-builder-open')?.focus();
}

function _closeLabAssessmentBuilder(): void {
  closeLabDialog(findById(DIALOG));
  if (builder?.hasTriedSaving) void refreshBehindBuilder();
  builder = null;
}

function _addBuilderPage(): void {
  const page = newPage();
  builder?.pages.push(page);
  _renderBuilderPages();
  findById(`type-${page.id}`)?.focus();
}

function _removeBuilderPage(id: number): void {
  if (builder) builder.pages = builder.pages.filter(page => page.id !== id);
  _renderBuilderPages();
  findById('mlab-builder-add')?.focus({ preventScroll: true });
}

function _updateBuilderPageType(id: number): void {
  const page = builder?.pages.find(page => page.id === id);
  if (page) page.type = fieldText(`type-${id}`) as PageType;
  _renderBuilderPages();
}

function _previewLabAssessment(): void {
  const area = findById('mlab-builder-preview');
  if (!area || !builder) return;
  const { questions, problems } = _collectBuilderQuestions(builder.pages);
  const warnings = questions.length ? problems : ['No valid questions found. Check the format.', ...problems];
  render(
    [
      warnings.map(text => html`<p class="notice warn">${text}</p>`),
      questions.length ? assessmentPreview(questions) : '',
    ],
    area,
  );
  area.hidden = false;
  area.scrollIntoView();
}

async function _saveLabAssessmentFromBuilder(): Promise<void> {
  const saved = builder;
  if (!saved) return;
  saved.hasTriedSaving = true;
  const isSaved = await saveAssessment({
    labCodeId: saved.labCodeId,
    opened: saved.opened,
    fields: 'mlab-builder',
    ..._collectBuilderQuestions(saved.pages),
    whenEmpty: 'No valid questions found. Use the Preview button to check formatting.',
  });
  if (!isSaved) return;
  if (builder === saved) _closeLabAssessmentBuilder();
  else await refreshBehindBuilder();
}

export const handlers = {
  _openLabAssessmentBuilder,
  _closeLabAssessmentBuilder,
  _addBuilderPage,
  _removeBuilderPage,
  _updateBuilderPageType,
  _previewLabAssessment,
  _saveLabAssessmentFromBuilder,
};
