/*
 * Draws the blocks that are answered by pressing a button: quizzes, true or false statements and
 * checkpoints. Each button's handler carries the item's id and the right answer, and goes through
 * takeAnswer, which locks the item and returns its buttons in the order drawn. The handlers pick
 * the right button by its index in that list, so drawing order and index have to stay in step. The
 * result then appears in the item's feedback area, found by an id built from the same item id.
 */
import circleQuestion from 'icon:circle-question';
import { html, type TemplateResult } from 'lit-html';
import type { Block } from '../../domain/laboratory/content';
import { findById } from '../../ui/elements';
import { feedbackArea, mark, showFeedback } from './feedback';

/** An item takes one answer: the first press gets its buttons, every later one nothing. */
function takeAnswer(item: Element | null): HTMLElement[] | undefined {
  // The class on the item is the lock, since the buttons can still be pressed. Callers get
  // undefined for a second press, or when there is no such item, and stop there.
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
  // The index works because the options are the item's only buttons. A further button placed
  // before them would shift it.
  const right = takeAnswer(option.closest('.mlab-quiz-item'))?.[correct];
  if (!right) return;
  const isRight = selected === correct;
  // The right option is marked whatever was pressed. After a right press both calls hit the same
  // button and agree; after a wrong one the student sees both.
  mark(right, true);
  mark(option, isRight);
  // The last child of an option is the span with its text, after the marker, so the answer is read
  // from the page and not passed in.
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
  // "True" is drawn first, so the right button is at 0 when the statement is true and at 1 when it
  // is false.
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
  // A checkpoint has no wrong answer: "Yes" is at 0, and "No" at 1 gets the look of a call for
  // help. The message is the one given for that button.
  buttons[isYes ? 0 : 1].classList.add(isYes ? 'correct' : 'help');
  showFeedback(`cp-fb-${blockId}`, isYes ? 'yes' : 'no', message);
}

/**
 * Hidden from screen readers, because it is mere decoration beside the label.
 */
const MARKER = html`<span class="mlab-choice-marker" aria-hidden="true"></span>`;

/**
 * A press may land on a span inside the button. `currentTarget` is the button itself, which the
 * handlers need for marking and for finding the item around it.
 */
const choice = (look: string, label: unknown, answer: (pressed: HTMLElement) => void) => html`
  <button
    class="${look} mlab-choice"
    type="button"
    @click=${(event: Event) => answer(event.currentTarget as HTMLElement)}
  >
    ${label}
  </button>
`;

const item = (look: string, itemId: string, question: string, choices: unknown) => html`
  <div class="${look} mlab-activity stack" role="group" aria-labelledby="q-${itemId}">
    <p id="q-${itemId}" class="mlab-quiz-q mlab-prompt">${question}</p>
    ${choices}
  </div>
`;

export function quiz({ items }: Block<'quiz'>, blockId: string): TemplateResult {
  // Items are numbered from 1 for the student and from 0 in the ids. The class `mlab-quiz-item` is
  // what _answerQuiz searches for upwards from the pressed option.
  const drawn = items.map(({ question, options, answer }, position) => {
    const itemId = `${blockId}-${position}`;
    const option = (text: string, index: number) =>
      choice('mlab-quiz-opt', html`${MARKER}<span>${text}</span>`, pressed =>
        _answerQuiz(itemId, index, answer, pressed),
      );
    const choices = html`<div class="mlab-options">${options.map(option)}</div> ${feedbackArea(`fb-${itemId}`)}`;
    return item('mlab-quiz-item', itemId, `${position + 1}. ${question}`, choices);
  });
  return html`<div id="quiz-${blockId}" class="stack">${drawn}</div>`;
}

export function trueFalse({ items }: Block<'truefalse'>, blockId: string): TemplateResult {
  const drawn = items.map(({ statement, answer, explanation }, position) => {
    const itemId = `${blockId}-tf${position}`;
    // Drawn from [true, false] in that order, on which _answerTF relies. The explanation is shown
    // after a right and a wrong answer alike.
    const option = (value: boolean) =>
      choice('mlab-tf-btn', html`${MARKER}${value ? 'True' : 'False'}`, pressed =>
        _answerTF(itemId, value, answer, pressed, explanation),
      );
    const choices = html`<div class="mlab-pair">${[true, false].map(option)}</div> ${feedbackArea(`tfb-${itemId}`)}`;
    return item('mlab-tf-item', itemId, `${position + 1}. ${statement}`, choices);
  });
  return html`<div class="stack">${drawn}</div>`;
}

/**
 * A block holds a single question, so the block id serves without an item number. _checkpoint
 * finds the element by `cp-` and this id instead of searching from the button.
 */
export const checkpoint = (
  { question, onYes, onNo }: Block<'checkpoint'>,
  blockId: string,
): TemplateResult => html`
  <div id="cp-${blockId}" class="mlab-checkpoint mlab-activity stack" role="group" aria-labelledby="q-${blockId}">
    <p id="q-${blockId}" class="mlab-prompt">${circleQuestion}<span>${question}</span></p>
    <div class="mlab-pair">
      ${choice('mlab-cp-btn mlab-cp-yes', 'Yes', () => _checkpoint(blockId, true, onYes))}
      ${choice('mlab-cp-btn mlab-cp-no', 'No — I need help', () => _checkpoint(blockId, false, onNo))}
    </div>
    ${feedbackArea(`cp-fb-${blockId}`)}
  </div>
`;
