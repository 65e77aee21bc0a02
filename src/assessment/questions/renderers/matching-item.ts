/*
 * Draws one pair of a matching set as a question of its own, answered with a single letter. The
 * card that begins a group shows both full columns; the others offer just the lettered list,
 * folded away. Each card has its own box and set-answer bar.
 */
import { html, nothing } from 'lit-html';
import type { Question } from '../../../domain/question-format/question';
import { headerRow, letters, type Renderer, SET_ANSWER, setAnswerBar, textBox } from './parts';

const columns = (question: Question) => html`<div class="question-context">
  <p class="context-question">${question.question}</p>
  <div class="matching-columns">
    <div>
      <strong>LEFT:</strong>
      <ul class="plain-list">
        ${question.allLeftItems?.map(item => html`<li>${item}</li>`)}
      </ul>
    </div>
    <div><strong>RIGHT:</strong> ${letters(question)}</div>
  </div>
</div>`;

/** On a phone the columns have scrolled away by the second item. */
const lettersAgain = (question: Question) => html`<details class="how-to-answer hint">
  <summary>See the letters again</summary>
  ${letters(question)}
</details>`;

/**
 * The default works only when startsGroup is left out: an explicit false keeps the columns away
 * even at pairIndex 0.
 */
export const renderMatchingItemQuestion: Renderer = (
  question,
  globalIndex,
  _,
  startsGroup = question.pairIndex === 0,
) => html`
  ${startsGroup ? columns(question) : nothing}
  ${headerRow(globalIndex, String(globalIndex + 1), question.leftItem ?? '')}
  ${startsGroup ? nothing : lettersAgain(question)}
  ${textBox({ globalIndex, placeholder: '?', capitals: true, oneLetter: true })}
  <p class="hint">Write the LETTER of your answer in UPPERCASE, then click ${SET_ANSWER}.</p>
  ${setAnswerBar(globalIndex)}
`;
