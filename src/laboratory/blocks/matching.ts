/*
 * Draws a matching exercise as a table with one drop-down list per item, and marks it on request.
 * Drawing and checking share no variable: the drawing writes each row's answer and option values
 * into the elements, and the check finds them again by ids built from the block id and the row.
 */
import { html, type TemplateResult } from 'lit-html';
import { seededShuffle } from '../../domain/basics/seeded-random';
import type { Block } from '../../domain/laboratory/content';
import { findById } from '../../ui/elements';
import { feedbackArea, mark, showFeedback } from './feedback';

export function _checkMatching(blockId: string, count: number): void {
  let right = 0;
  for (let row = 0; row < count; row++) {
    const select = findById<HTMLSelectElement>(`match-sel-${blockId}-${row}`);
    if (!select) continue;
    const isRight = select.value === select.dataset.answer;
    mark(select, isRight, select.closest('tr')?.querySelector('.mlab-verdict'));
    if (isRight) right += 1;
  }
  // With three rows, 3 right is 'correct', 1 or 2 'partial' and 0 'missed'. A row whose list was
  // not found still counts in `count`, so it rules out 'correct'.
  const look = right === count ? 'correct' : right ? 'partial' : 'missed';
  showFeedback(`match-fb-${blockId}`, look, `You got ${right} out of ${count} correct.`);
}

export function matching({ items }: Block<'matching'>, blockId: string): TemplateResult {
  // Each option keeps its item's original position as its value, so row 2 is answered by value 2
  // wherever the shuffle puts it; the unchosen -1 matches no row.
  const choices = seededShuffle([...items.entries()], Math.random);
  const rows = items.map(
    ({ left }, row) => html`
      <tr>
        <th scope="row">
          <label for="match-sel-${blockId}-${row}">${left}</label> <span class="mlab-verdict"></span>
        </th>
        <td class="mlab-match-arrow" aria-hidden="true">→</td>
        <td>
          <select id="match-sel-${blockId}-${row}" class="input" data-answer=${row}>
            <option value="-1">-- Choose --</option>
            ${choices.map(([position, { right }]) => html`<option value=${position}>${right}</option>`)}
          </select>
        </td>
      </tr>
    `,
  );
  return html`
    <div id="match-${blockId}" class="mlab-activity stack">
      <table class="mlab-match stack"><tbody class="stack">${rows}</tbody></table>
      <button class="btn mlab-check" type="button" @click=${() => _checkMatching(blockId, items.length)}>
        Check Answers
      </button>
      ${feedbackArea(`match-fb-${blockId}`)}
    </div>
  `;
}
