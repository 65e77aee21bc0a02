import { html, nothing, type TemplateResult } from 'lit-html';
import { live } from 'lit-html/directives/live.js';
import { currentSession } from '../../../core/session/session';
import { answerKey, lessonQuestions } from '../../../domain/attempts/attempt';
import type { Question } from '../../../domain/question-format/question';
import { isQuestionLocked } from '../locks';
import { renderSetAnswerActionBar } from '../set-answer-bar';
import { getQuestionStatusBadge } from '../status-badge';

type Text = string | TemplateResult;

/** Draws the inside of one question's card. Items of a group show what they belong to where it begins. */
export type Renderer = (
  question: Question,
  globalIndex: number,
  localIndex?: number,
  startsGroup?: boolean,
) => TemplateResult;

function storedAnswer(globalIndex: number): string {
  return String(currentSession.currentAnswers?.[answerKey(globalIndex)] ?? '');
}

const beginsType = ({ type }: Question, globalIndex: number) =>
  lessonQuestions(currentSession.lesson)[globalIndex - 1]?.question.type !== type;

/** Stands on a page's first card, unfolded where a type of question comes for the first time. */
export function howToAnswer(text: Text, question: Question, globalIndex: number, localIndex: number) {
  if (localIndex !== 0) return nothing;
  return html`<details class="how-to-answer hint" ?open=${beginsType(question, globalIndex)}>
    <summary>How to Answer:</summary>
    <p>${text}</p>
  </details>`;
}

export const SET_ANSWER = html`<strong>"Set Answer"</strong>`;

export const textId = (globalIndex: number): string => `question-${globalIndex}-text`;

export function headerRow(globalIndex: number, number: string, text: Text): TemplateResult {
  return html`<div class="question-header-row">
    <h3 id=${textId(globalIndex)} class="question-text"
      ><span class="question-number">${number}:</span> ${text}</h3
    >
    ${getQuestionStatusBadge(globalIndex)}
  </div>`;
}

export function choices(globalIndex: number, options: readonly string[]) {
  if (!options.length) return nothing;
  const stored = storedAnswer(globalIndex);
  const locked = isQuestionLocked(globalIndex);
  // The buttons serve the next question too. `checked` is set before `name`: a button that joined its new group
  // still checked would undo the choice there.
  return html`<div class="answer-options" role="radiogroup" aria-labelledby=${textId(globalIndex)}>
    ${options.map(
      (option, position) => html`<label class="answer-option check ${locked ? 'option-locked' : ''}">
        <input
          type="radio"
          .checked=${live(stored === String(position))}
          name=${answerKey(globalIndex)}
          value=${position}
          ?disabled=${locked}
          required
        />
        <span class="option-letter">${String.fromCharCode(65 + position)})</span>
        <span class="option-text">${option}</span>
      </label>`,
    )}
  </div>`;
}

/** What the letters of a matching set stand for. */
export const letters = ({ rightItems }: Question): TemplateResult => html`<ul class="plain-list">
  ${rightItems?.map(({ letter, text }) => html`<li>${letter}. ${text}</li>`)}
</ul>`;

interface Box {
  globalIndex: number;
  placeholder: string;
  /** what the box is called, where that isn't the question itself */
  labelledBy?: string;
  /** one of several boxes of a question */
  pair?: number;
  /** letters are shown in capitals; what is kept is what was typed */
  capitals?: boolean;
  oneLetter?: boolean;
}

/** A full box for one letter takes no other letter unless the first is selected. */
const selectAll = (event: Event) => (event.target as HTMLInputElement).select();

export function textBox(box: Box): TemplateResult {
  const { globalIndex, pair, capitals, oneLetter } = box;
  const stored = storedAnswer(globalIndex);
  const locked = isQuestionLocked(globalIndex);
  const key = answerKey(globalIndex);
  return html`<input
    class="form-control input ${capitals ? 'capitals' : ''} ${oneLetter ? 'letter-box' : ''}"
    type="text"
    name=${pair === undefined ? key : `${key}-pair-${pair}`}
    .value=${live(pair === undefined ? stored : (stored.split('|')[pair] ?? ''))}
    placeholder=${box.placeholder}
    aria-labelledby=${box.labelledBy ?? textId(globalIndex)}
    maxlength=${oneLetter ? 1 : nothing}
    autocomplete="off"
    autocapitalize=${capitals ? 'characters' : 'sentences'}
    autocorrect="off"
    enterkeyhint="done"
    spellcheck="false"
    @click=${oneLetter ? selectAll : nothing}
    @input=${oneLetter ? selectAll : nothing}
    ?disabled=${locked}
    ?readonly=${locked}
    required
  />`;
}

export function textArea(globalIndex: number, rows: number, placeholder: string, capitals = false) {
  const locked = isQuestionLocked(globalIndex);
  return html`<textarea
    class="form-control input ${capitals ? 'capitals' : ''}"
    name=${answerKey(globalIndex)}
    rows=${rows}
    .value=${live(storedAnswer(globalIndex))}
    placeholder=${placeholder}
    aria-labelledby=${textId(globalIndex)}
    autocorrect=${capitals ? 'off' : nothing}
    ?disabled=${locked}
    ?readonly=${locked}
    required
  ></textarea>`;
}

export function setAnswerBar(globalIndex: number): TemplateResult {
  const { lifelineCredits } = currentSession;
  return renderSetAnswerActionBar(globalIndex, isQuestionLocked(globalIndex), lifelineCredits);
}

/** A question that is answered in one box, with its own words on how. */
export const shortAnswer =
  (how: Text): Renderer =>
  (question, globalIndex, localIndex = 0) =>
    html`
    ${howToAnswer(how, question, globalIndex, localIndex)}
    ${headerRow(globalIndex, `Q${globalIndex + 1}`, question.question)}
    ${textBox({ globalIndex, placeholder: 'TYPE YOUR ANSWER IN UPPERCASE', capitals: true })}
    ${setAnswerBar(globalIndex)}
  `;
