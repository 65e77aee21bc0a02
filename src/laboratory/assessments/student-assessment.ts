/*
 * Shows a laboratory's assessment as a card, opens its questions in a dialog and hands the answers
 * in to the teacher. Loading puts the assessment into state.currentLabAssessment; starting,
 * submitting and closing all work from that one. Input in the dialog writes the answers to a kept
 * sheet, so that they survive a reload. Closing drops the sheet unless it has been sent once, and
 * a successful post drops it too. A sheet that was sent without success goes out again before
 * changed questions are offered. Scores are reckoned on the device, posted with the answers, and
 * the best one is stored apart from the sheet.
 */
import check from 'icon:check';
import clipboardCheck from 'icon:clipboard-check';
import { html, nothing } from 'lit-html';
import { readJson, writeKey } from '../../core/device/browser-storage';
import { labAnswersKey, STUDIO_KEYS } from '../../core/device/studio-keys';
import { withTimeout } from '../../core/with-timeout';
import { isMap } from '../../domain/basics/wire';
import {
  ASKED,
  isTryAt,
  type LabAssessment,
  type LabAssessmentQuestion,
  marksOf,
  moveAnswers,
  passingScoreOf,
  readAssessment,
  scoreAnswers,
  withKeysOf,
} from '../../domain/laboratory/assessment';
import { ASSESS_STEP } from '../../domain/laboratory/cycle';
import { percentOf } from '../../domain/laboratory/progress';
import { bestOf, type LabAccess, sameEntrant } from '../../domain/laboratory/records';
import type { QuestionType } from '../../domain/question-format/question';
import { askBeforeLeaving } from '../../ui/ask-before-leaving';
import { findById } from '../../ui/elements';
import { busyButton } from '../../ui/waiting/submit-button';
import { api } from '../api';
import { closeLabDialog, openLabDialog } from '../dialog';
import { loadFailure, loadingLine } from '../loading-line';
import { markStepComplete } from '../progress';
import { drawAnew } from '../screen';
import { state, studentAccess } from '../state';
import { dropUnsaved, keepUnsaved, readUnsaved } from '../unsaved-copy';
import { questionLine } from './question-line';
import { fetchAssessment } from './requests';

const SLOT = 'mlab-lab-assessment-card';
const DIALOG = 'mlab-assessment-modal';

interface Score {
  score: number;
  total: number;
}

const scoreText = ({ score, total }: Score) =>
  html`<strong>${score}/${total}</strong> (${percentOf(score, total)}%)`;

/** By assessment id. */
function storedScores(): Record<string, Score & { asked?: string }> {
  const stored = readJson('localStorage', STUDIO_KEYS.assessmentScores);
  return isMap(stored) ? (stored as ReturnType<typeof storedScores>) : {};
}

/** The best score that this student has reached on this device at these questions. */
function bestScore({ id, questions }: LabAssessment): Score | undefined {
  // A score counts for the questions it was reached at: when the teacher has changed them under
  // the same id, the stored entry is passed over as if there were none.
  const stored = storedScores()[id];
  return stored && isTryAt(questions, stored.asked) ? stored : undefined;
}

function keepScore(assessment: LabAssessment, score: Score): void {
  // Without an earlier best the new score takes its place, so the list has two entries in either
  // case and the `!` holds.
  const best = bestOf([score, bestScore(assessment) ?? score])!;
  // The marks of the questions are stored beside the score, because bestScore compares them later.
  // An entry from other questions under this id is overwritten here.
  const scores = { ...storedScores(), [assessment.id]: { ...best, asked: marksOf(assessment.questions) } };
  writeKey('localStorage', STUDIO_KEYS.assessmentScores, JSON.stringify(scores));
}

function renderLabAssessmentCard(assessment: LabAssessment) {
  const taken = bestScore(assessment);
  // Empty answers have been filtered out by then, so a sheet whose fields were all cleared again
  // shows "Start" and no notice.
  const isKept = answersFor(assessment).length > 0;
  return html`
    <div class="mlab-assessment-card">
      <span class="symbol mlab-emblem">${clipboardCheck}</span>
      <h3>${assessment.title}</h3>
      <p>${assessment.questions.length} question(s) · Passing score: ${passingScoreOf(assessment)}%</p>
      ${taken ? html`<p>You have taken this assessment. Your best score: ${scoreText(taken)}</p>` : nothing}
      ${isKept ? html`<p class="notice warn">Your answers are kept. Your teacher does not have them yet.</p>` : nothing}
      <button class="btn btn-primary" type="button" @click=${_startLabAssessment}>
        ${isKept ? 'Continue' : 'Start'} Assessment
      </button>
    </div>
  `;
}

const submittedCard = (score: Score) => html`
  <div class="mlab-assessment-card" role="status">
    <span class="symbol mlab-emblem">${check}</span>
    <h3 tabindex="-1">Assessment Submitted</h3>
    <p>Your score: ${scoreText(score)}</p>
  </div>
`;

/**
 * The longest wait, in milliseconds, for a fresh reading of the assessment when starting and when
 * handing in. After it the work goes on with the questions already at hand, so a slow network does
 * not hold the student up.
 */
const READING_MS = 5000;

/** Answers to an earlier quiz reach the teacher before this one is offered, whose answers take their place. */
async function fetchCurrentAssessment(access: LabAccess) {
  const assessment = await fetchAssessment(access.lab_code_id);
  const earlier = earlierSheet(assessment);
  if (!earlier) return assessment;
  // The earlier answers are scored and sent with the questions they were given to, not with the
  // new ones. The error below makes the loader show its failure line with a retry, so the new quiz
  // stays closed while the old answers are still waiting.
  const { reply } = await handIn(earlier.asked, access, earlier.answers);
  if (!reply?.ok) throw new Error('The answers of the earlier quiz have not arrived');
  return assessment;
}

export async function loadLabAssessmentForStudent(): Promise<void> {
  const slot = findById(SLOT);
  const access = studentAccess();
  if (!slot || !access) return;
  const isShown = drawAnew(loadingLine('Loading assessment...'), slot);
  // Here undefined stands for a failed reading and null for a laboratory without an assessment.
  // Both leave the state at null, but the failure line is drawn for undefined alone; an assessment
  // with no questions draws nothing, like null.
  const assessment = await fetchCurrentAssessment(access).catch(() => undefined);
  // The slot may have been drawn again during the wait, and a late result must not replace the
  // newer content or the state that belongs to it.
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

/**
 * Draws the field for one question. The position counts from 0 and goes into the name `q-…` of
 * radios or the id `ans-…` of text fields; answersIn and putAnswersBack find the fields by these,
 * so the three must agree.
 */
type Control = (question: LabAssessmentQuestion, position: number) => unknown;

/**
 * The value is what gets stored and scored, the label what the student reads. Radios of one
 * question share a name, so the browser lets her choose one of them.
 */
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
    autocorrect="off"
    spellcheck="false"
  />
`;

/**
 * What counts as the answer differs from what is shown: "True" is kept as `true`, and a matching
 * item is kept as its letter, without the text beside it. A question that comes without its
 * options or right items draws no field and so stays open.
 */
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

/**
 * The fallback to a text field serves a type that the table does not know, since the data comes
 * from outside and may not keep to QuestionType.
 */
const questionField = (question: LabAssessmentQuestion, position: number) => html`
  <div class="mlab-question" role="group" aria-labelledby="mlab-question-${position}">
    <p id="mlab-question-${position}">${questionLine(question, position)}</p>
    ${(CONTROLS[question.type] ?? textField)(question, position)}
  </div>
`;

/** The teacher may have mended a key since the card was drawn. Without an answer, what is known counts. */
export async function _startLabAssessment(): Promise<void> {
  // Held on to for the comparison after the wait: if the state has another assessment by then, or
  // the card's slot is gone, this press is out of date and opens nothing.
  const known = state.currentLabAssessment;
  const access = studentAccess();
  if (!known || !access) return;
  const release = busyButton(document.querySelector(`#${SLOT} button`), 'Starting...');
  const renewed = await withTimeout(READING_MS, fetchAssessment(access.lab_code_id)).catch(() => undefined);
  release();
  if (state.currentLabAssessment !== known || !findById(SLOT)) return;
  // Null means that the assessment is no longer there. That case and a sent sheet for earlier
  // questions both go back through the loader, which hands the old answers in first and draws the
  // card anew.
  if (renewed === null || earlierSheet(renewed)) return loadLabAssessmentForStudent();
  // After a failed or late reading `renewed` is undefined and the known assessment stays. The
  // state is replaced before the dialog opens, because submitting reads the questions from the
  // state.
  if (renewed?.questions.length) state.currentLabAssessment = renewed;
  showQuestions(state.currentLabAssessment);
}

/**
 * A radio has a value even when nobody has chosen it, so there the tick decides; in a text field
 * blanks alone do not count. Without an open dialog the list is empty and the result is false.
 */
const hasAnswers = () =>
  [...(findById(DIALOG)?.querySelectorAll('input, textarea') ?? [])].some(field =>
    field instanceof HTMLInputElement && field.type === 'radio'
      ? field.checked
      : (field as HTMLTextAreaElement).value.trim(),
  );

/** A thumb beside the dialog closes it too. */
function closeUnlessAnswered(): void {
  // Answers that have been sent once stay kept when the dialog closes, so nothing would be lost
  // and the question is left out.
  if (
    !hasAnswers() ||
    keptSheet()?.isSent ||
    confirm('Close the assessment? Your answers have not been submitted and will be lost.')
  )
    _closeLabAssessment();
}
// Handed over as a function, so that the fields can be looked at when the page is being left and
// not just now, when there is no dialog yet.
askBeforeLeaving(hasAnswers);

/**
 * Keyed by the question's position from 0, written as a string: the answer to the first question
 * is under "0".
 */
type Answers = Record<string, string>;

/**
 * Each question gets an entry, an empty string where nothing was given; agreesToGaps counts on
 * that. With three questions and the second left open the result is like {0: "true", 1: "", 2:
 * "layer"}. A radio question without a choice has no `ans-…` field either and ends up empty.
 */
const answersIn = (dialog: Element, { questions }: LabAssessment): Answers =>
  Object.fromEntries(
    questions.map((_, position) => [
      position,
      (
        dialog.querySelector<HTMLInputElement>(`[name="q-${position}"]:checked`) ??
        findById<HTMLInputElement>(`ans-${position}`)
      )?.value ?? '',
    ]),
  );

/** Tells whose answers are kept. */
const sheetOwner = (): string => JSON.stringify([studentAccess()?.lab_code_id, studentAccess()?.student_lrn]);

/** Each laboratory's answers have a place of their own; an earlier release had one for all. */
const sheetKeys = () => [labAnswersKey(studentAccess()?.lab_code_id), STUDIO_KEYS.assessmentAnswers];

/** The answers that this student has not handed in. Once she has tried to, only their arrival removes them. */
function keptSheet() {
  // The laboratory's own place is looked at first, so its sheet wins over one in the shared place.
  // A sheet of another student on the same device is passed over and stays where it is.
  for (const key of sheetKeys()) {
    const kept = readUnsaved(key);
    const asked = isMap(kept) && kept.sheet === sheetOwner() && readAssessment(kept.asked);
    if (asked && isMap(kept.answers))
      return { key, asked, answers: kept.answers as Answers, isSent: kept.isSent === true };
  }
  return null;
}

function dropSheet(): void {
  // Both places may hold a sheet of this student. Dropping one brings the other to light, and the
  // loop ends when neither has any; a single drop could let old answers reappear.
  for (let kept = keptSheet(); kept; kept = keptSheet()) dropUnsaved(kept.key);
}

/** Whether the kept answers have been submitted once, and are to this quiz: the teacher may have made another one since. */
function isSubmitted({ questions }: LabAssessment): boolean {
  const kept = keptSheet();
  return Boolean(kept?.isSent && isTryAt(questions, marksOf(kept.asked.questions)));
}

/** A phone that is short of memory drops the page without asking, and loads it anew; or somebody closes all apps. */
function keepAnswers(asked: LabAssessment, answers: Answers, isSent = isSubmitted(asked)): void {
  // Writing goes to the laboratory's own place alone. The default for `isSent` carries the mark
  // over when she goes on typing after a failed attempt; without it the next keystroke would turn
  // the sheet back into one that closing deletes.
  keepUnsaved(sheetKeys()[0], { sheet: sheetOwner(), asked, answers, isSent });
}

/**
 * Gives pairs of position and answer for the questions passed in, which may differ from those on
 * the sheet, so the answers are moved to the new positions first. Empty ones are left out.
 */
function answersFor({ questions }: LabAssessment): [string, string][] {
  const kept = keptSheet();
  const answers = kept ? moveAnswers(kept.answers, kept.asked.questions, questions) : {};
  return Object.entries(answers).filter(([, answer]) => answer);
}

function putAnswersBack(assessment: LabAssessment): void {
  for (const [position, answer] of answersFor(assessment)) {
    const field = findById<HTMLInputElement>(`ans-${position}`);
    if (field) field.value = answer;
    for (const choice of document.getElementsByName(`q-${position}`) as NodeListOf<HTMLInputElement>)
      choice.checked = choice.value === answer;
  }
}

/**
 * The input handler saves with the assessment that this dialog was opened with, so questions and
 * answers on the sheet belong together. It rewrites the whole sheet on each input event. The
 * `translate` attribute asks browsers not to translate the questions and choices.
 */
function showQuestions(assessment: LabAssessment): void {
  openLabDialog(DIALOG, {
    title: assessment.title,
    body: html`
      <div
        id="mlab-assessment-questions-list"
        class="stack"
        translate="no"
        @input=${() => keepAnswers(assessment, answersIn(findById(DIALOG)!, assessment))}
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
  // This has to follow the opening, because it looks the fields up in the document. Setting them
  // from code fires no input event, so the sheet is not written again.
  putAnswersBack(assessment);
}

export function _closeLabAssessment(): void {
  // The sheet goes before the card is drawn, since the card reads it to choose between "Start" and
  // "Continue". After a failed submission the sheet stays, and the card offers to continue.
  if (!keptSheet()?.isSent) dropSheet();
  closeLabDialog(DIALOG);
  const slot = findById(SLOT);
  if (slot && state.currentLabAssessment) drawAnew(renderLabAssessmentCard(state.currentLabAssessment), slot);
}

function agreesToGaps(answers: Answers): boolean {
  // Answers of blanks alone count as open. Positions are shown from 1: with {0: "a", 1: " ", 2:
  // ""} the question names 2, 3. When nothing is open, no question is asked.
  const open = Object.keys(answers).filter(position => !answers[position].trim());
  const numbers = open.map(position => Number(position) + 1).join(', ');
  return (
    !open.length || confirm(`These questions have no answer yet: ${numbers}. Submit the assessment anyway?`)
  );
}

/** Sends the answers. Once they have arrived, nothing of them is kept here. */
async function handIn(assessment: LabAssessment, access: LabAccess, answers: Answers) {
  const { lab_code_id, student_lrn, student_name } = access;
  // A key that the teacher has mended while the class was answering counts.
  const renewed = await withTimeout(READING_MS, fetchAssessment(lab_code_id)).catch(() => null);
  // The questions remain the ones she has answered; the fresh reading only lends its keys.
  // Otherwise an answer could be scored against a question she was never shown.
  const { questions } = assessment;
  const score = scoreAnswers(withKeysOf(renewed?.questions ?? [], questions), answers);
  const result = {
    lab_assessment_id: assessment.id,
    lab_code_id,
    student_lrn,
    student_name,
    answers: {
      ...Object.fromEntries(Object.entries(answers).map(([position, answer]) => [position, answer.trim()])),
      [ASKED]: marksOf(questions),
    },
    ...score,
  };
  // Null means that no reply came at all, while a reply that is not ok means that the server
  // refused. The caller words its message accordingly.
  const reply = await api('/lab-assessment-results', 'POST', result).catch(() => null);
  // Another student may have entered during the wait. dropSheet works on whoever is entered now,
  // so without this comparison it could delete the answers of somebody else.
  const held = studentAccess();
  const isHere = held !== null && sameEntrant(held, access);
  if (isHere && reply?.ok) dropSheet();
  return { isHere, reply, score };
}

/** What was submitted without a line, where the assessment has become another quiz since. */
function earlierSheet(now?: LabAssessment | null) {
  // Looks for a sheet with the same assessment id but other questions. Answers that were never
  // sent do not qualify, and without a present assessment to compare with the result is null.
  const kept = keptSheet();
  return now && kept?.isSent && kept.asked.id === now.id && !isSubmitted(now) ? kept : null;
}

const KEPT = 'Your answers are kept. Submit them here once you are online, also tomorrow.';

export async function _submitLabAssessment(): Promise<void> {
  const assessment = state.currentLabAssessment;
  const access = studentAccess();
  const dialog = findById(DIALOG);
  const button = findById<HTMLButtonElement>('mlab-assessment-submit');
  if (!assessment || !access || !dialog || button?.disabled) return;

  const answers = answersIn(dialog, assessment);
  if (!agreesToGaps(answers)) return;
  // Marked as sent before the request goes out: if the page is dropped or the dialog closed on the
  // way, the answers are still there to be sent again.
  keepAnswers(assessment, answers, true);
  const release = busyButton(button, 'Submitting...');
  const { isHere, reply, score } = await handIn(assessment, access, answers);
  release();
  // For another student there is nothing to say: the messages, the score and the finished step
  // below all belong to the one who submitted.
  if (!isHere) return;
  if (!reply) return alert(`Network error submitting assessment. ${KEPT}`);
  if (!reply.ok) return alert(`Failed to submit assessment. ${reply.data.error ?? KEPT}`);

  // Reached only after the answers have arrived, so a failed attempt leaves neither a best score
  // nor a finished step behind.
  keepScore(assessment, score);
  if (dialog.isConnected) closeLabDialog(DIALOG);
  const slot = findById(SLOT);
  if (slot) drawAnew(submittedCard(score), slot);
  // The focus was in the dialog, which is gone. The heading takes it, which its tabindex of -1
  // allows, so that keyboard and screen reader users go on from the result.
  slot?.querySelector('h3')?.focus();
  markStepComplete(access.topic_id, ASSESS_STEP);
}
