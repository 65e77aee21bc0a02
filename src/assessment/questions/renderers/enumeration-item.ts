import { html, nothing } from 'lit-html';
import { headerRow, type Renderer, SET_ANSWER, setAnswerBar, textBox } from './parts';

export const renderEnumerationItemQuestion: Renderer = (
  question,
  globalIndex,
  _,
  startsGroup = false,
) => html`
  ${
    startsGroup || question.itemIndex === 0
      ? html`<div class="question-context">
          <p class="context-question">${question.question}</p>
          <p class="hint">
            Answer each item in a separate box below in UPPERCASE letters, then click ${SET_ANSWER}.
          </p>
        </div>`
      : nothing
  }
  ${headerRow(globalIndex, String(globalIndex + 1), `Item ${(question.itemIndex ?? 0) + 1}`)}
  ${textBox({ globalIndex, placeholder: 'TYPE YOUR ANSWER IN UPPERCASE', capitals: true })}
  <p class="hint">Tip: Multiple valid answers may be accepted for this item</p>
  ${setAnswerBar(globalIndex)}
`;
