import check from 'icon:check';
import clipboardCheck from 'icon:clipboard-check';
import { html, nothing } from 'lit-html';
import { STUDIO_KEYS } from '../../core/device/studio-keys';
import { withTimeout } from '../../core/with-timeout';
import { isMap } from '../../domain/basics/wire';
import {
  type LabAssessment,
  type LabAssessmentQuestion,
  moveAnswers,
  passingScoreOf,
  readAssessment,
  scoreAnswers,
} from '../../domain/laboratory/assessment';
import { ASSESS_STEP } from '../../domain/laboratory/cycle';
import { percentOf } from '../../domain/laboratory/progress';
import { sameEntrant } from '../../domain/laboratory/records';
import type { QuestionType } from '../../domain/question-format/question';
import { askBeforeLeaving } from '../../ui/ask-before-leaving';
import { findById } from '../../ui/elements';
import { busyButton } from '../../ui/waiting/submit-button';
import { api } from '../api';
import { closeLabDialog, openLabDialog } from '../dialog';
import { loadFailure, loadingLine } from '../loading-line';
import { markStepComplete } from '../progress';
import { drawAnew, fieldText } from '../screen';
import { state, studentAccess } from '../state';
import { dropUnsaved, keepUnsaved, readUnsaved } from '../unsaved-copy';
import { questionLine } from './question-line';
import { fetchAssessment } from './requests';

const SLOT = 'mlab-lab-assessment-card';
const DIALOG = 'mlab-assessment-modal';

const renderLabAssessmentCard = (assessment: LabAssessment) => html`
  <div class="mlab-assessment-card">
    <span class="mlab-emblem">${clipboardCheck}</span>
    <h3>${assessment.title}</h3>
    <p>${assessment.questions.length} question(s) · Passing score: ${passingScoreOf(assessment)}%</p>
    <button class="btn btn-primary" type="button" @click=${_startLabAssessment}>Start Assessment</button>
  </div>
`;

const submittedCard = (score: number, total: number) => html`
  <div class="mlab-assessment-card" role="status">
    <span class="mlab-emblem">${check}</span>
    <h3 tabindex="-1">Assessment Submitted</h3>
    <p>Your score: <strong>${score}/${total}</strong> (${percentOf(score, total)}%)</p>
  </div>
`;

const READING_MS = 5000;

export async function loadLabAssessmentForStudent(): Promise<void> {
  const slot = findById(SLOT);
  const access = studentAccess();
  if (!slot || !access) return;
  const isShown = drawAnew(loadingLine('Loading assessment...'), slot);
  const assessment = await fetchAssessment(access.lab_code_id).catch(() => undefined);
  if (!isShown()) return;
  state.currentLabAssessment = assessment?.questions.length ? assessment : null;
  if (assessment === undefined)
    drawAnew(loadFailure("Failed to load your teacher's assessment.", loadLabAssessmentForStudent), slot);
  else
    drawAnew(
      state.currentLabAssessment ? renderLabAssessmentCard(state.currentLabAssessment) : nothing,
      slot,
    );
}

type Control = (question: LabAssessmentQuestion, position: number) => unknown;

const radio = (position: number, value: string, label = value) => html`
  <label class="mlab-choice">
    <input type="radio" name="q-${position}" value=${value} /> ${label}
  </label>
`;

const textField: Control = (_, position) => html`
  <input
    id="ans-${position}"
    class="input"
    type="text"
    placeholder="Type your answer"
    aria-labelledby="mlab-question-${position}"
    autocomplete="off"
    spellcheck="false"
  />
`;

const CONTROLS: Record<QuestionType, Control> = {
  'multiple-choice': ({ options }, position) => options?.map(option => radio(position, option)),
  'true-false': (_, position) => [radio(position, 'true', 'True'), radio(position, 'false', 'False')],
  matching: textField,
  'matching-item': ({ rightItems }, position) =>
    rightItems?.map(({ letter, text }) => radio(position, letter, `${letter}. ${text}`)),
  identification: textField,
  'fill-blanks': textField,
  enumeration: textField,
  'enumeration-item': textField,
  essay: (_, position) => html`
    <textarea
      id="ans-${position}"
      class="input"
      placeholder="Type your answer"
      aria-labelledby="mlab-question-${position}"
    ></textarea>
  `,
};

const questionField = (question: LabAssessmentQuestion, position: number) => html`
  <div class="mlab-question" role="group" aria-labelledby="mlab-question-${position}">
    <p id="mlab-question-${position}">${questionLine(question, position)}</p>
    ${(CONTROLS[question.type] ?? textField)(question, position)}
  </div>
`;

/** The teacher may have mended a key since the card was drawn. Without an answer, what is known counts. */
export async function _startLabAssessment(): Promise<void> {
  const known = state.currentLabAssessment;
  const access = studentAccess();
  if (!known || !access) return;
  const release = busyButton(document.querySelector(`#${SLOT} button`), 'Starting...');
  const renewed = await withTimeout(READING_MS, fetchAssessment(access.lab_code_id)).catch(() => undefined);
  release();
  if (state.currentLabAssessment !== known || !findById(SLOT)) return;
  if (renewed === null) return loadLabAssessmentForStudent();
  if (renewed?.questions.length) state.currentLabAssessment = renewed;
  showQuestions(state.currentLabAssessment);
}

const hasAnswers = () =>
  [...(findById(DIALOG)?.querySelectorAll('input, textarea') ?? [])].some(field =>
    field instanceof HTMLInputElement && field.type === 'radio'
      ? field.checked
      : (field as HTMLTextAreaElement).value.trim(),
  );

/** A thumb beside the dialog closes it too. */
function closeUnlessAnswered(): void {
  if (
    !hasAnswers() ||
    confirm('Close the assessment? Your answers have not been submitted and will be lost.')
  )
    _closeLabAssessment();
}
askBeforeLeaving(hasAnswers);

type Answers = Record<string, string>;

const answersIn = (dialog: Element, { questions }: LabAssessment): Answers =>
  Object.fromEntries(
    questions.map((_, position) => [
      position,
      dialog.querySelector<HTMLInputElement>(`[name="q-${position}"]:checked`)?.value ??
        fieldText(`ans-${position}`),
    ]),
  );

/** Tells whose answers are kept. */
const sheetOf = (): string => JSON.stringify([studentAccess()?.lab_code_id, studentAccess()?.student_lrn]);

/** A phone that is short of memory drops the page without asking, and loads it anew; or somebody closes all apps. */
function keepAnswers(assessment: LabAssessment): void {
  const dialog = findById(DIALOG);
  if (!dialog) return;
  const kept = { sheet: sheetOf(), asked: assessment, answers: answersIn(dialog, assessment) };
  keepUnsaved(STUDIO_KEYS.assessmentAnswers, kept);
}

function putAnswersBack(assessment: LabAssessment): void {
  const kept = readUnsaved(STUDIO_KEYS.assessmentAnswers);
  const asked = isMap(kept) && kept.sheet === sheetOf() && readAssessment(kept.asked);
  if (!asked || !isMap(kept.answers)) return;
  const answers = moveAnswers(kept.answers, asked.questions, assessment.questions);
  for (const [position, answer] of Object.entries(answers)) {
    const field = findById<HTMLInputElement>(`ans-${position}`);
    if (field) field.value = String(answer);
    for (const choice of document.getElementsByName(`q-${position}`) as NodeListOf<HTMLInputElement>)
      choice.checked = choice.value === answer;
  }
}

function showQuestions(assessment: LabAssessment): void {
  openLabDialog(DIALOG, {
    title: assessment.title,
    body: html`
      <div
        id="mlab-assessment-questions-list"
        class="stack"
        translate="no"
        @input=${() => keepAnswers(assessment)}
      >
        ${assessment.questions.map(questionField)}
      </div>
    `,
    footer: html`
      <button
        id="mlab-assessment-submit"
        class="btn btn-primary"
        type="button"
        @click=${_submitLabAssessment}
      >
        Submit Assessment
      </button>
    `,
    close: closeUnlessAnswered,
  });
  putAnswersBack(assessment);
}

export function _closeLabAssessment(): void {
  dropUnsaved(STUDIO_KEYS.assessmentAnswers);
  closeLabDialog(findById(DIALOG));
}

export async function _submitLabAssessment(): Promise<void> {
  const assessment = state.currentLabAssessment;
  const access = studentAccess();
  const dialog = findById(DIALOG);
  const button = findById<HTMLButtonElement>('mlab-assessment-submit');
  if (!assessment || !access || !dialog || button?.disabled) return;

  const answers = answersIn(dialog, assessment);
  const { score, total } = scoreAnswers(assessment.questions, answers);
  const { lab_code_id, student_lrn, student_name } = access;
  const result = {
    lab_assessment_id: assessment.id,
    lab_code_id,
    student_lrn,
    student_name,
    answers,
    score,
    total,
  };

  const release = busyButton(button, 'Submitting...');
  const reply = await api('/lab-assessment-results', 'POST', result).catch(() => null);
  release();
  const held = studentAccess();
  if (!held || !sameEntrant(held, access)) return;
  if (!reply) return alert('Network error submitting assessment.');
  if (!reply.ok) return alert(`Failed to submit assessment. ${reply.data.error ?? ''}`);

  dropUnsaved(STUDIO_KEYS.assessmentAnswers);
  closeLabDialog(dialog);
  const slot = findById(SLOT);
  if (slot) drawAnew(submittedCard(score, total), slot);
  slot?.querySelector('h3')?.focus();
  markStepComplete(access.topic_id, ASSESS_STEP);
}
