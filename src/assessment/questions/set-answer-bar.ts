/*
 * Draws one of three states from its arguments alone: open, locked with credits left, or locked
 * without. Clicks are passed on through page, so no lock or credit count changes here; the new
 * state shows when the card is drawn again.
 */
import ban from 'icon:ban';
import circleCheck from 'icon:circle-check';
import circleInfo from 'icon:circle-info';
import heart from 'icon:heart';
import lock from 'icon:lock';
import { html, type TemplateResult } from 'lit-html';
import { page } from '../../core/page';

/** The foot of every question card: set the answer, or pay a lifeline to change it. */
export function renderSetAnswerActionBar(
  globalIndex: number,
  locked: boolean,
  credits: number,
): TemplateResult {
  // Credits play no part while the question is open.
  if (!locked) {
    return html`<div class="set-answer-bar row">
      <button
        id="btn-set-answer-${globalIndex}"
        class="btn btn-primary"
        type="button"
        @click=${() => page.setFinalAnswer(globalIndex)}
      >
        ${lock} Set Answer
      </button>
      <span class="hint">${circleInfo} Lock answer to unlock next question</span>
    </div>`;
  }
  // The count shown is the one before paying: with 2 credits the badge reads "1 Credit (2 left)".
  // At 0 the button gives way to a notice.
  return html`<div class="set-answer-bar row">
    <strong class="final-line">${circleCheck} Answer is Final &amp; Locked</strong>
    ${
      credits > 0
        ? html`<button
            class="btn change-answer"
            type="button"
            title="Use 1 Lifeline Credit to change this answer"
            @click=${() => page.useLifelineToUnlock(globalIndex)}
          >
            ${heart} Change Answer <span class="badge">1 Credit (${credits} left)</span>
          </button>`
        : html`<span class="hint">${ban} 0 Lifelines left (Answer cannot be changed)</span>`
    }
  </div>`;
}
