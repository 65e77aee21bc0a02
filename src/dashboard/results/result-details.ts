import { html, nothing, render, type TemplateResult } from 'lit-html';
import { shownUsername } from '../../core/class-data/shown-username';
import { keepWork, readKeptWork } from '../../core/device/copy-on-phone';
import { TEACHER_KEYS } from '../../core/device/teacher-keys';
import { page } from '../../core/page';
import { storage } from '../../core/store';
import { formatDateTime } from '../../domain/basics/format-date-time';
import { isMap } from '../../domain/basics/wire';
import type { Question } from '../../domain/question-format/question';
import { essayPoints } from '../../domain/results/grading';
import { matchedChoice, matchingPairs } from '../../domain/results/matching-pairs';
import { NO_ANSWER } from '../../domain/results/result-row';
import { lessonOf } from '../../domain/results/result-summary';
import type { GradedAnswer, GradedList, Result } from '../../domain/results/result-types';
import { showDialog } from '../../ui/dialogs/dialog';
import { lessonNames, resultOf } from './loaded-results';
import { summaryOf } from './summaries';

/** An AI may have checked the answer and commented on it. */
type Answer = Readonly<GradedAnswer> & { aiChecked?: boolean; aiFeedback?: string };

function feedback({ aiChecked, aiFeedback }: Answer) {
  return aiChecked && aiFeedback
    ? html`<p class="soft"><strong>AI Feedback:</strong> ${aiFeedback}</p>`
    : nothing;
}

function summary(result: Result): TemplateResult {
  const { percent, count, total, set, essayPending } = summaryOf(result);
  return html`
    <dl class="facts">
      <dt>👤 Student:</dt>
      <dd><strong>${result.studentName}</strong> (${shownUsername(result.studentLrn)})</dd>
      <dt>📚 Lesson:</dt>
      <dd>${lessonNames()(result)}</dd>
      <dt>🏷️ Assigned Set:</dt>
      <dd>${set}</dd>
      <dt>📊 Score:</dt>
      <dd>
        <strong>${percent}%</strong> (${count}/${total} correct)
        ${essayPending ? html`<span class="soft">(Essay pending - score may change)</span>` : nothing}
      </dd>
      <dt>📅 Date:</dt>
      <dd>${formatDateTime(result.date)}</dd>
    </dl>
  `;
}

interface Unsaved {
  shown: ShownEssays;
  scores: string[];
  /** what each press of "Save" has sent; without a reply, the platform may have it all the same */
  sent?: Scores[];
}

/** One for each essay, as far as there is one. */
export type Scores = (number | undefined)[];

let unsaved: Record<Result['id'], Unsaved | undefined> | undefined;

/**
 * Scores chosen but not saved, with the essays that they are for. Closing the dialog must not cost them, nor closing the
 * page, unless the tab's storage is full.
 */
const unsavedScores = () => {
  unsaved ??= readKeptWork<NonNullable<typeof unsaved>>(TEACHER_KEYS.essayScores) ?? {};
  return unsaved;
};

export const unsavedScoresOf = (id: Result['id']): Unsaved | undefined => unsavedScores()[id];

export function storeUnsavedScores(id: Result['id'], scores?: Unsaved): void {
  const all = unsavedScores();
  all[id] = scores;
  keepWork(TEACHER_KEYS.essayScores, Object.values(all).some(Boolean) && all);
}

/** The essays that the dialog opened with. */
export interface ShownEssays {
  /** the essays as one text */
  essays: string;
  scores: string[];
}

export let shownEssays: ShownEssays = { essays: '', scores: [] };

const scoreLists = () =>
  document.querySelectorAll<HTMLSelectElement>('#result-details-content select[id^="essay-score-"]');

const scoresInLists = () => Array.from(scoreLists(), ({ value }) => value);

/** A score that was chosen is not the student's yet. */
function tellUnsaved(): void {
  for (const [index, list] of scoreLists().entries()) {
    const [state, notSaved] = list.parentElement!.querySelectorAll<HTMLElement>('.badge');
    notSaved.hidden = list.value === shownEssays.scores[index];
    state.hidden = !notSaved.hidden;
  }
}

function keepScores(id: Result['id']): void {
  tellUnsaved();
  storeUnsavedScores(id, { ...unsavedScoresOf(id), shown: shownEssays, scores: scoresInLists() });
}

/** Whether an essay's score on the platform comes from this page, though no reply has said that it was saved. */
export const isSentFromHere = (id: Result['id'], index: number, score?: number): boolean =>
  Boolean(score && unsavedScoresOf(id)?.sent?.some(scores => scores[index] === score));

function restoreScores(id: Result['id']): void {
  const kept = unsavedScoresOf(id);
  if (kept?.shown.essays !== shownEssays.essays) return;
  for (const [index, list] of scoreLists().entries()) {
    // A score that was saved on another device meanwhile stands.
    if (list.value === kept.shown.scores[index] || isSentFromHere(id, index, Number(list.value)))
      list.value = kept.scores[index];
  }
  tellUnsaved();
}

const isPending = ({ essayPending, essayScore }: Answer): boolean =>
  Boolean(essayPending) || essayScore == null;

/** Scores begin at 1. Only an essay without a word can get 0. */
const isBlank = ({ selected }: Answer): boolean => !selected || selected === NO_ANSWER;

function essay(answer: Answer, index: number): TemplateResult {
  const points = essayPoints(answer);
  const choices = Array.from({ length: points }, (_, i) => i + 1);
  if (isBlank(answer)) choices.unshift(0);
  const score = answer.essayScore ?? (isBlank(answer) ? 0 : undefined);
  const id = `essay-score-${index}`;
  return html`
    <li class="answer stack">
      <p><strong>Essay ${index + 1}:</strong> ${answer.question}</p>
      <div>
        <strong>Student's Answer:</strong>
        <p class="written">${answer.selected || 'No answer'}</p>
      </div>
      ${feedback(answer)}
      <div class="row">
        <label for=${id}><strong>Score:</strong></label>
        <select id=${id} class="input">
          <option value="">--</option>
          ${choices.map(n => html`<option value=${n} ?selected=${n === score}>${n}</option>`)}
        </select>
        <span>/ ${points} points</span>
        <span class="badge ${isPending(answer) ? 'warn' : 'ok'}">${isPending(answer) ? '⚠️ Not yet graded' : '✅ Graded'}</span>
        <span class="badge warn" hidden>Not saved</span>
      </div>
    </li>
  `;
}

function essays(result: Result, answers: Answer[]): TemplateResult | typeof nothing {
  if (!answers.length) return nothing;
  const pending = answers.some(isPending);
  return html`
    <section class="stack">
      <h3 class="row">Essay Review <span class="badge ${pending ? 'warn' : 'ok'}">${pending ? 'Pending' : 'Graded'}</span></h3>
      <p class="soft">
        Review each essay below and assign a score. Click <strong>Save Essay Scores</strong> to update the student's
        final score.
      </p>
      <ol class="answers" @change=${() => keepScores(result.id)}>
        ${answers.map(essay)}
      </ol>
      <button class="btn btn-primary" type="button" @click=${() => page.saveEssayScores(result.id, answers.length)}>
        Save Essay Scores
      </button>
    </section>
  `;
}

function violations({ violationReport: report }: Result): TemplateResult {
  const count = report?.totalViolations;
  const entries = (report?.violationLog ?? []).map(
    ({ type, details, timestamp }) => html`
      <li>${type || 'Violation'} - ${details}<br /><span class="small">${formatDateTime(timestamp, 'Unknown time')}</span></li>
    `,
  );
  const log = html`<ul class="violation-log">${entries}</ul>`;
  // The log also names what is no violation, such as a change of device.
  if (!count)
    return html`<p class="notice ok">✅ No anti-cheat violations recorded</p>${entries.length ? log : nothing}`;
  return html`
    <section class="notice danger plain">
      <h3>
        🚨 Anti-Cheat Violations: ${count}
        ${report?.maxViolationsReached ? '(Max violations reached - auto-submitted)' : ''}
      </h3>
      ${log}
    </section>
  `;
}

/** "B) Mars" for choices, the text itself for everything else. */
function worded(type: string, letter: string, text: string, missing: string): string {
  if (!['multiple-choice', 'true-false'].includes(type)) return text || missing;
  return `${letter ? `${letter})` : '-'} ${text || missing}`;
}

function answerBlock(answer: Answer, index: number, pair?: Question): TemplateResult {
  const { question, type, isCorrect, isRepeated, selected, selectedLetter, correct, correctLetter } = answer;
  const right = html`<strong>✓ Correct answer:</strong> ${worded(type, correctLetter, matchedChoice(correct, pair), 'N/A')}`;
  return html`
    <li class="answer">
      <p><strong>Q${index + 1}:</strong> ${question}${pair?.leftItem ? html` — <strong>${pair.leftItem}</strong>` : nothing} ${type ? html`<span class="soft">(${type})</span>` : nothing}</p>
      <p>
        ${isCorrect ? '✅' : '❌'} <strong>Student answer:</strong>
        ${worded(type, selectedLetter, matchedChoice(selected, pair), 'No answer')}
      </p>
      ${isRepeated ? html`<p class="soft">This answer already has its point.</p>` : nothing}
      <p>${isCorrect ? 'Perfect! 🎉' : right}</p>
      ${feedback(answer)}
    </li>
  `;
}

/** The essays of a result as one text, to tell whether they are still those that the teacher has read. */
export const essayTexts = (answers: GradedList): string =>
  JSON.stringify(
    answers.filter(answer => answer?.type === 'essay').map(({ question, selected }) => [question, selected]),
  );

/** Opens a result with all its answers; essays are scored here. */
export function viewResultDetails(id: Result['id']): void {
  const result = resultOf(id);
  if (!result) {
    alert('Result not found. Please refresh and try again.');
    return;
  }
  const content = document.getElementById('result-details-content');
  const dialog = document.getElementById('view-results-modal');
  if (!content || !dialog) {
    alert('Unable to display results. Please refresh the page.');
    return;
  }
  const { answers, count, total } = summaryOf(result);
  Object.assign(result, { answers, score: count, total });
  const readable = answers.filter(isMap) as Answer[];
  const others = readable.filter(({ type }) => type !== 'essay');
  const pairs = matchingPairs(result, answers, lessonOf(result, storage.lessons));
  const details = html`
    ${summary(result)}
    ${essays(
      result,
      readable.filter(({ type }) => type === 'essay'),
    )}
    ${violations(result)}
    <section class="stack">
      <h3>📋 Detailed Answers:</h3>
      ${
        others.length
          ? html`<ol class="answers">${others.map((answer, index) => answerBlock(answer, index, pairs.get(answer)))}</ol>`
          : html`<p class="soft">No detailed answers available for this result.</p>`
      }
    </section>
  `;
  // Drawn anew, so that no choice made for another student stands in the lists.
  render(nothing, content);
  render(details, content);
  shownEssays = { essays: essayTexts(answers), scores: scoresInLists() };
  restoreScores(id);
  dialog.scrollTop = 0;
  showDialog(dialog);
}
