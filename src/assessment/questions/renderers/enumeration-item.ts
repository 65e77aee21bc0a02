/*
 * Draws one item of an enumeration as a card of its own, with the question as context, one text
 * box and the bar that sets the answer.
 */
import { html } from 'lit-html';
import { headerRow, type Renderer, SET_ANSWER, setAnswerBar, textBox, textId } from './parts';

/**
 * The default applies only when startsGroup is left out. The question screen passes it, so on a
 * shuffled page the context can reappear above an item other than the first.
 */
export const renderEnumerationItemQuestion: Renderer = (
  question,
  globalIndex,
  _,
  startsGroup = question.itemIndex === 0,
) => {
  const listId = `question-${globalIndex}-list`;
  // Shown once for a group; where it is hidden, it still names the box.
  return html`
    <div class="question-context" ?hidden=${!startsGroup}>
      <p id=${listId} class="context-question">${question.question}</p>
      <p class="hint">
        Answer each item in a separate box below in UPPERCASE letters, then click ${SET_ANSWER}.
      </p>
    </div>
    ${headerRow(globalIndex, String(globalIndex + 1), `Item ${(question.itemIndex ?? 0) + 1}`)}
    ${textBox({
      globalIndex,
      placeholder: 'TYPE YOUR ANSWER IN UPPERCASE',
      capitals: true,
      labelledBy: `${textId(globalIndex)} ${listId}`,
    })}
    <p class="hint">Tip: Multiple valid answers may be accepted for this item</p>
    ${setAnswerBar(globalIndex)}
  `;
};
