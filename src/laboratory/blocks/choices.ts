import circleQuestion from 'icon:circle-question';
import { html, type TemplateResult } from 'lit-html';
import type { Block } from '../../domain/laboratory/content';
import { findById } from '../../ui/elements';
import { feedbackArea, mark, showFeedback } from './feedback';

const pressed = (event: Event) => event.currentTarget as HTMLElement;

/** An item takes one answer: the first press gets its buttons, every later one nothing. */
function takeAnswer(item: Element | null): HTMLElement[] | undefined {
  if (!item || item.classList.contains('answered')) return undefined;
  item.classList.add('answered');
  const buttons = [...item.querySelectorAll('button')];
  for (const button of buttons) {
    button.classList.add('disabled');
    // Not `disabled`: the pressed button would lose the focus.
    button.setAttribute('aria-disabled', 'true');
  }
  return buttons;
}

export function _answerQuiz(itemId: string, selected: number, correct: number, option: HTMLElement): void {
  const right = takeAnswer(option.closest('.mlab-quiz-item'))?.[correct];
  if (!right) return;
  const isRight = selected === correct;
  mark(right, true);
  mark(option, isRight);
  const answer = right.lastElementChild?.textContent;
  showFeedback(
    `fb-${itemId}`,
    isRight ? 'correct' : 'wrong',
    html`<strong>${isRight ? 'Correct!' : 'Not quite.'}</strong> <span class="mlab-right-answer">${answer}</span>`,
  );
}

export function _answerTF(
  itemId: string,
  selected: boolean,
  correct: boolean,
  button: HTMLElement,
  explanation: string,
): void {
  const buttons = takeAnswer(button.closest('.mlab-tf-item'));
  if (!buttons) return;
  const isRight = selected === correct;
  mark(buttons[correct ? 0 : 1], true);
  mark(button, isRight);
  showFeedback(
    `tfb-${itemId}`,
    isRight ? 'correct' : 'wrong',
    html`<strong>${isRight ? 'Correct!' : 'Incorrect.'}</strong> ${explanation}`,
  );
}

export function _checkpoint(blockId: string, isYes: boolean, message: string): void {
  const buttons = takeAnswer(findById(`cp-${blockId}`));
  if (!buttons) return;
  buttons[isYes ? 0 : 1].classList.add(isYes ? 'correct' : 'help');
  showFeedback(`cp-fb-${blockId}`, isYes ? 'yes' : 'no', message);
}

export function quiz({ items }: Block<'quiz'>, blockId: string): TemplateResult {
  const drawn = items.map(({ question, options, answer }, position) => {
    const itemId = `${blockId}-${position}`;
    const option = (text: string, choice: number) => html`
      <button
        class="mlab-quiz-opt mlab-choice"
        type="button"
        @click=${(event: Event) => _answerQuiz(itemId, choice, answer, pressed(event))}
      >
        <span class="mlab-choice-marker" aria-hidden="true"></span><span>${text}</span>
      </button>
    `;
    return html`
      <div class="mlab-quiz-item mlab-activity" role="group" aria-labelledby="q-${itemId}">
        <p id="q-${itemId}" class="mlab-quiz-q mlab-prompt">${position + 1}. ${question}</p>
        <div class="mlab-options">${options.map(option)}</div>
        ${feedbackArea(`fb-${itemId}`)}
      </div>
    `;
  });
  return html`<div id="quiz-${blockId}" class="mlab-items">${drawn}</div>`;
}

export function trueFalse({ items }: Block<'truefalse'>, blockId: string): TemplateResult {
  const drawn = items.map(({ statement, answer, explanation }, position) => {
    const itemId = `${blockId}-tf${position}`;
    const button = (value: boolean) => html`
      <button
        class="mlab-tf-btn mlab-choice"
        type="button"
        @click=${(event: Event) => _answerTF(itemId, value, answer, pressed(event), explanation ?? '')}
      >
        <span class="mlab-choice-marker" aria-hidden="true"></span>${value ? 'True' : 'False'}
      </button>
    `;
    return html`
      <div class="mlab-tf-item mlab-activity" role="group" aria-labelledby="q-${itemId}">
        <p id="q-${itemId}" class="mlab-prompt">${position + 1}. ${statement}</p>
        <div class="mlab-pair">${button(true)}${button(false)}</div>
        ${feedbackArea(`tfb-${itemId}`)}
      </div>
    `;
  });
  return html`<div class="mlab-items">${drawn}</div>`;
}

export const checkpoint = (
  { question, onYes, onNo }: Block<'checkpoint'>,
  blockId: string,
): TemplateResult => html`
  <div id="cp-${blockId}" class="mlab-checkpoint mlab-activity" role="group" aria-labelledby="q-${blockId}">
    <p id="q-${blockId}" class="mlab-prompt">${circleQuestion}<span>${question}</span></p>
    <div class="mlab-pair">
      <button
        class="mlab-cp-btn mlab-cp-yes mlab-choice"
        type="button"
        @click=${() => _checkpoint(blockId, true, onYes ?? '')}
      >
        Yes
      </button>
      <button
        class="mlab-cp-btn mlab-cp-no mlab-choice"
        type="button"
        @click=${() => _checkpoint(blockId, false, onNo ?? '')}
      >
        No — I need help
      </button>
    </div>
    ${feedbackArea(`cp-fb-${blockId}`)}
  </div>
`;
