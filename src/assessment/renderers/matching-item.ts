/*
 * Draws one pair of a matching set as a card with a one-letter box, and puts both columns above it
 * where a group begins.
 */
import { html, nothing } from 'lit-html';
import { headerRow, type Renderer, SET_ANSWER, setAnswerBar, textBox } from './parts';

/**
 * Either sign is enough for the columns: startsGroup from the caller, or pairIndex 0. A page that
 * begins in the middle of a set therefore needs startsGroup to be true, or its first card has no
 * letters to choose from.
 */
export const renderMatchingItemQuestion: Renderer = (question, globalIndex, _, startsGroup = false) => html`
  ${
    startsGroup || question.pairIndex === 0
      ? html`<div class="question-context">
          <p class="context-question">${question.question}</p>
          <div class="matching-columns">
            <div>
              <strong>LEFT:</strong>
              <ul class="plain-list">
                ${question.allLeftItems?.map(item => html`<li>${item}</li>`)}
              </ul>
            </div>
            <div>
              <strong>RIGHT:</strong>
              <ul class="plain-list">
                ${question.rightItems?.map(({ letter, text }) => html`<li>${letter}. ${text}</li>`)}
              </ul>
            </div>
          </div>
        </div>`
      : nothing
  }
  ${headerRow(globalIndex, String(globalIndex + 1), question.leftItem ?? '')}
  ${textBox({ globalIndex, placeholder: '?', capitals: true, oneLetter: true })}
  <p class="hint">Write the LETTER of your answer in UPPERCASE, then click ${SET_ANSWER}.</p>
  ${setAnswerBar(globalIndex)}
`;
