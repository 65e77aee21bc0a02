/*
 * Draws a whole matching set as one question with a box for each pair. The data decides the
 * layout: lettered columns, plain pairs, or one text area when there is neither. The pair boxes
 * share one stored answer, split at "|", so a box's place in the list decides which part it shows.
 */
import { html, type TemplateResult } from 'lit-html';
import type { Question } from '../../../domain/question-format/question';
import {
  headerRow,
  letters,
  type Renderer,
  SET_ANSWER,
  setAnswerBar,
  textArea,
  textBox,
  textId,
} from './parts';

/**
 * Id of the text beside a box, such as question-4-text-2. The box's aria-labelledby must match it,
 * so both are built here.
 */
const boxLabel = (globalIndex: number, pair: number) => `${textId(globalIndex)}-${pair}`;

function columns(leftItems: unknown[], question: Question, globalIndex: number): TemplateResult {
  // Numbers run on from the question's own: with globalIndex 4, pair 0 is "5." and pair 2 is "7."
  const number = (pair: number) => `${globalIndex + 1 + pair}.`;
  return html`<div class="question-context">
      <p>
        <strong>Instructions:</strong> Match items from Column A with Column B. Write the LETTER of your answer in
        UPPERCASE, then click ${SET_ANSWER}.
      </p>
      <div class="matching-columns">
        <div>
          <strong>Column A:</strong>
          <ul class="plain-list">
            ${leftItems.map((item, pair) => html`<li>${number(pair)} ${item}</li>`)}
          </ul>
        </div>
        <div>
          <strong>Column B:</strong>
          ${letters(question)}
        </div>
      </div>
    </div>
    <h4>Your Answers (Write UPPERCASE letters only):</h4>
    <div class="matching-rows">
      ${leftItems.map(
        (item, pair) => html`<div class="matching-row">
          <span>${number(pair)}</span>
          ${textBox({
            globalIndex,
            pair,
            placeholder: '?',
            capitals: true,
            oneLetter: true,
            labelledBy: boxLabel(globalIndex, pair),
          })}
          <span id=${boxLabel(globalIndex, pair)}>${item}</span>
        </div>`,
      )}
    </div>`;
}

/**
 * These pairs come without letters, so the box takes free text and is named by the left item above
 * it.
 */
function pairBoxes(pairs: { left?: unknown }[], globalIndex: number): TemplateResult[] {
  return pairs.map(
    ({ left }, pair) => html`<div class="field">
      <span id=${boxLabel(globalIndex, pair)} class="label">${left}</span>
      ${textBox({
        globalIndex,
        pair,
        placeholder: 'Enter your answer',
        labelledBy: boxLabel(globalIndex, pair),
      })}
    </div>`,
  );
}

function boxes(question: Question, globalIndex: number) {
  const { leftItems, rightItems, pairs } = question;
  // Letters need something on both sides. An empty list falls through to the pairs just as a
  // missing one does.
  if (leftItems?.length && rightItems?.length) return columns(leftItems, question, globalIndex);
  if (Array.isArray(pairs) && pairs.length) return pairBoxes(pairs, globalIndex);
  return textArea(globalIndex, 4, 'Enter your matching answers');
}

/** The grouped form of older lessons: one question for the whole set. */
export const renderMatchingQuestion: Renderer = (question, globalIndex) => html`
  ${headerRow(
    globalIndex,
    `Q${globalIndex + 1}`,
    question.question || 'Match the following terms with their correct descriptions',
  )}
  ${boxes(question, globalIndex)} ${setAnswerBar(globalIndex)}
`;
