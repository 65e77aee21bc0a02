/*
 * Shows the assessments of the signed-in teacher's lab codes and lets the teacher build, edit and
 * delete them in a form below a picker. A load makes sure of the codes, asks for the assessment of
 * each one, puts the answers into the shared teacher cache and draws the tab from there. Choosing
 * a code then draws its form, which is put into the cache's `forms` map, so that edits outlast a
 * redraw or a look at another tab. A successful save or deletion ends by reading the assessments
 * again.
 */
import { html, nothing } from 'lit-html';
import { TEACHER_KEYS } from '../../core/device/teacher-keys';
import { type LabAssessment, passingScoreOf } from '../../domain/laboratory/assessment';
import { findTopic } from '../../domain/laboratory/catalogue';
import { type Id, type LabCode, sameId } from '../../domain/laboratory/records';
import { askBeforeLeaving } from '../../ui/ask-before-leaving';
import { findById } from '../../ui/elements';
import { withQuery } from '../api';
import { isEdited } from '../assessments/draft';
import { newForm, questionsOf, showForm, shownForm } from '../assessments/form-editor';
import { fetchAssessment } from '../assessments/requests';
import { saveAssessment } from '../assessments/save-assessment';
import { keepDraftsWhileHidden } from '../kept-drafts';
import { loadFailure } from '../loading-line';
import { drawAnew, fieldText } from '../screen';
import { codeLabel, teacherLabCache } from './cache';
import {
  beginLoad,
  beginRefresh,
  figures,
  noticeWithoutCodes,
  type Show,
  topicEmblem,
  UNKNOWN,
} from './panel';
import { remove } from './write';

/**
 * The picker itself holds which code is chosen: `_renderAssessmentBuilder` and `discard` read it
 * back from the page through this id.
 */
const PICKER = 'mlab-assessment-code';

/** Codes whose assessment the last load could not read. They may have one, so none can be created. */
let unreadCodes: LabCode[] = [];

/**
 * Undefined for a code without an assessment and also for an unread one, so `unreadCodes` has to
 * be checked before a code is called free.
 */
const assessmentOf = (codeId: Id) =>
  teacherLabCache().assessments.find(({ lab_code_id }) => sameId(lab_code_id, codeId));

/** The form that the teacher has left for this code, with changes that are not saved. */
function unsavedForm(codeId: Id) {
  // A Map tells 7 from "7", and the picker hands over text, so the key is a string wherever a form
  // is stored or looked up.
  const form = teacherLabCache().forms.get(String(codeId));
  return form && isEdited(form) ? form : undefined;
}

/**
 * Goes through the codes and not through the map, so the form of a code that has left the list no
 * longer counts as unsaved.
 */
const unsavedForms = () => teacherLabCache().codes.flatMap(({ id }) => unsavedForm(id) ?? []);

askBeforeLeaving(() => unsavedForms().length > 0);
const takeKeptForms = keepDraftsWhileHidden(TEACHER_KEYS.labAssessmentForms, unsavedForms);

/**
 * The button "Edit" has no handler of its own: its click bubbles up to the card, which opens the
 * form.
 */
function overviewCard(assessment: LabAssessment) {
  const code = teacherLabCache().codes.find(({ id }) => sameId(id, assessment.lab_code_id));
  const topic = findTopic(code?.topic_id);
  return html`
    <div class="mlab-overview-card card" @click=${() => _openAssessmentFromOverview(assessment.lab_code_id)}>
      <div class="mlab-card-head row nowrap">
        ${topicEmblem(topic)}
        <div><h4>${assessment.title}</h4><p class="hint">${code?.code} · ${topic?.title}</p></div>
      </div>
      <div class="row">
        <span class="badge">${assessment.questions.length} Q</span>
        <span class="badge" title="Passing score">${passingScoreOf(assessment)}%</span>
        <button class="btn" type="button" aria-label="Edit ${assessment.title}">Edit</button>
      </div>
    </div>
  `;
}

function choice(code: LabCode) {
  // Compared by identity, which works because `readAssessments` filters `unreadCodes` out of the
  // very list of codes that it then has drawn.
  const isUnread = unreadCodes.includes(code);
  const mark = isUnread ? ' (not loaded)' : assessmentOf(code.id) ? ' (assessment set)' : '';
  const note = unsavedForm(code.id) ? ' (changes not saved)' : '';
  return html`<option value=${code.id} ?disabled=${isUnread}>${codeLabel(code)}${mark}${note}</option>`;
}

const failureLine = () => loadFailure('Failed to load assessments.', loadTeacherLabAssessments);

function renderTeacherLabAssessments() {
  const { codes, assessments } = teacherLabCache();
  // One unread code makes the sums wrong. With 5 codes, 3 assessments read and 1 code unread,
  // "Pending" would say 2 although it may be 1.
  const known = (value: number) => (unreadCodes.length ? UNKNOWN : value);
  return html`
    ${unreadCodes.length ? failureLine() : nothing}
    ${figures({
      'Lab Codes': codes.length,
      'Assessments Set': known(assessments.length),
      'Total Questions': known(assessments.reduce((sum, { questions }) => sum + questions.length, 0)),
      'Pending Assessments': known(codes.length - assessments.length),
    })}
    ${
      assessments.length
        ? html`<h3>Assessment Overview</h3><div class="columns">${assessments.map(overviewCard)}</div>`
        : nothing
    }
    <h3>Build / Edit Assessment</h3>
    <div class="field">
      <label for=${PICKER} class="small">Select lab code to build an assessment for</label>
      <select id=${PICKER} class="input" @change=${_renderAssessmentBuilder}>
        <option value="">-- Select a lab code --</option>
        ${codes.map(choice)}
      </select>
    </div>
    <div id="mlab-assessment-builder"></div>
  `;
}

/** Answers whether the assessments could be read. */
async function readAssessments(show: Show): Promise<boolean> {
  const cache = teacherLabCache();
  const notice = await noticeWithoutCodes(loadTeacherLabAssessments);
  if (notice) {
    show(() => notice);
    // The notice is on the screen, so this counts as read; false would make the caller draw the
    // failure line over it.
    return true;
  }
  // Taken after the wait, because `fetchCodes` puts a new array into the record.
  const { codes } = cache;
  // The replies stand in the order of the codes, which the filter by position below needs. One
  // rejected request makes the whole load fail.
  const replies = await Promise.all(codes.map(({ id }) => fetchAssessment(id))).catch(() => null);
  if (!replies) return false;
  show(() => {
    // A reply is an assessment, null where there is none, or undefined where it could not be read.
    // The first two are settled; the last goes to `unreadCodes`.
    cache.assessments = replies.flatMap(assessment => assessment ?? []);
    unreadCodes = codes.filter((_, position) => replies[position] === undefined);
    // Forms are put back before the drawing, since the options read the map for their note
    // "changes not saved".
    for (const kept of takeKeptForms(codes.map(({ id }) => id)))
      cache.forms.set(String(kept.labCodeId), { ...kept, isBroughtBack: true });
    return renderTeacherLabAssessments();
  });
  return true;
}

export async function loadTeacherLabAssessments(): Promise<void> {
  const show = beginLoad('assessments', 'Loading assessments...');
  if (!(await readAssessments(show))) return show(failureLine);
  const form = shownForm() ?? unsavedForms()[0];
  // Opened again only while the cache still holds this very form with edits. After a save without
  // further typing the test fails, and the form stays closed.
  if (form && unsavedForm(form.labCodeId) === form) chooseCode(form.labCodeId);
}

const formHandlers = {
  save: () => _saveLabAssessment(),
  remove: (id: Id) => _deleteLabAssessment(id),
  async discard() {
    const codeId = fieldText(PICKER);
    // Without this the load would find the form unsaved and open it again.
    teacherLabCache().forms.delete(codeId);
    await loadTeacherLabAssessments();
    chooseCode(codeId)?.focus();
  },
};

function chooseCode(labCodeId: Id): HTMLSelectElement | null {
  const picker = findById<HTMLSelectElement>(PICKER);
  if (picker) picker.value = String(labCodeId);
  // Setting `value` from code fires no change event, so the form has to be drawn by hand.
  _renderAssessmentBuilder();
  return picker;
}

function _renderAssessmentBuilder(): void {
  const host = findById('mlab-assessment-builder');
  const codeId = fieldText(PICKER);
  if (!host) return;
  if (!codeId) return void drawAnew(nothing, host);
  // Unsaved edits win over the stored assessment; a form without edits is built anew from what was
  // last loaded.
  const form = unsavedForm(codeId) ?? newForm(codeId, assessmentOf(codeId));
  teacherLabCache().forms.set(codeId, form);
  showForm(host, form, formHandlers);
}

function _openAssessmentFromOverview(labCodeId: Id): void {
  const picker = chooseCode(labCodeId);
  picker?.parentElement?.scrollIntoView();
  picker?.focus();
}

async function _saveLabAssessment(): Promise<void> {
  const form = shownForm();
  if (!form || !findById('mlab-assessment-save')) return;
  const isSaved = await saveAssessment('mlab-assessment', form, {
    questions: questionsOf(form),
    whenEmpty: 'Add at least one question.',
  });
  if (!isSaved) return;
  // The teacher may have typed on while the request ran. Then the list is refreshed in the
  // background and the form stays; otherwise a full load closes it.
  const goesOn = isEdited(shownForm()!);
  await (goesOn ? readAssessments(beginRefresh('assessments')) : loadTeacherLabAssessments());
}

async function _deleteLabAssessment(id: Id): Promise<void> {
  if (!confirm('Delete this assessment and all student results?')) return;
  const path = withQuery('/lab-assessments', { id });
  // Held before the request, so that the form dropped afterwards is the one that was on the screen
  // when the teacher agreed.
  const form = shownForm();
  if (!(await remove('mlab-assessment-delete', path, 'Failed to delete assessment.'))) return;
  if (form) teacherLabCache().forms.delete(String(form.labCodeId));
  await loadTeacherLabAssessments();
}

export const handlers = {
  _openAssessmentFromOverview,
  _renderAssessmentBuilder,
  _saveLabAssessment,
  _deleteLabAssessment,
};
