/*
 * Draws sentences with a blank to fill in and checks what was typed. Each item is a form, so the
 * Enter key checks as well as the button. The field and the feedback area are found again by ids
 * built from the item id. An item is not locked after an answer and can be checked any number of
 * times.
 */
import { html, type TemplateResult } from 'lit-html';
import { isAccepted } from '../../domain/laboratory/assessment';
import { BLANK, type Block } from '../../domain/laboratory/content';
import { findById } from '../../ui/elements';
import { onSubmit } from '../screen';
import { feedbackArea, mark, showFeedback } from './feedback';

/** `also` is a second right answer. */
export function _checkFill(itemId: string, answer: string, also = answer): void {
  const input = findById<HTMLInputElement>(`fb-in-${itemId}`);
  // A sentence without a blank has no field, yet its button is drawn; pressing it ends here.
  if (!input) return;
  // Without a second answer `also` equals `answer`, and the second test changes nothing. The
  // message after a wrong try names the first answer alone.
  const isRight = isAccepted(input.value, answer) || isAccepted(input.value, also);
  mark(input, isRight);
  if (isRight) showFeedback(`fb-fb-${itemId}`, 'correct', 'Correct!');
  else showFeedback(`fb-fb-${itemId}`, 'wrong', html`Not quite. The answer is: <strong>${answer}</strong>`);
}

function sentence(text: string, itemId: string) {
  // Only the first blank becomes a field; a later one stays in the text as it is.
  const at = text.indexOf(BLANK);
  if (at < 0) return text;
  const input = html`<input
      id="fb-in-${itemId}"
      class="input"
      type="text"
      placeholder="type answer..."
      aria-label=${text.replace(BLANK, '(blank)')}
      autocomplete="off"
      autocapitalize="none"
      autocorrect="off"
      spellcheck="false"
    />`;
  // Whatever follows the blank up to the next space is kept on the field's line. With "Use ___."
  // that is the full stop; with "Use ___ here." it is empty. The pattern also matches nothing at
  // all, so the `!` holds.
  const rest = text.slice(at + BLANK.length);
  const [punctuation] = /^\S*/.exec(rest)!;
  // A full stop must not begin the next line.
  return [
    text.slice(0, at),
    html`<span class="mlab-blank">${input}${punctuation}</span>`,
    rest.slice(punctuation.length),
  ];
}

export function fillBlank({ items }: Block<'fillblank'>, blockId: string): TemplateResult {
  const drawn = items.map(({ text, answer, also }, position) => {
    const itemId = `${blockId}-${position}`;
    return html`
      <form class="mlab-fill-item mlab-activity stack" @submit=${onSubmit(() => _checkFill(itemId, answer, also))}>
        <p>${sentence(text, itemId)}</p>
        <button class="btn mlab-check" type="submit">Check</button>
        ${feedbackArea(`fb-fb-${itemId}`)}
      </form>
    `;
  });
  return html`<div class="stack">${drawn}</div>`;
}
