/*
 * Draws the activities that students judge for themselves: checklists, scoring rubrics, flashcards
 * and written reflections. Ticks and reflections are read from local storage when drawn and
 * written back at each change, except in a preview on a student's device, which writes nothing.
 * Rubric scores and flipped cards live in the page's elements alone and start afresh with each new
 * drawing.
 */
import { html, type TemplateResult } from 'lit-html';
import { readKey, writeKey } from '../../core/device/browser-storage';
import { labChecklistKey, labReflectionKey } from '../../core/device/studio-keys';
import type { Block } from '../../domain/laboratory/content';
import { wholeNumber } from '../../domain/laboratory/records';
import { updateElementText } from '../../ui/elements';
import { refuseBadInput } from '../../ui/refuse-bad-input';
import { isPreviewOnStudentDevice } from '../state';

export function _saveCheck(key: string, checked: boolean): void {
  if (!isPreviewOnStudentDevice()) writeKey('localStorage', key, checked ? '1' : '0');
}

export function checklist({ items }: Block<'checklist'>, topicId: string, stepIndex: number): TemplateResult {
  const drawn = items.map((text, position) => {
    // The key is built from the item's position, not its text, so a tick belongs to a place in the
    // list: reordering the items would move the ticks to other texts.
    const key = labChecklistKey(topicId, stepIndex, position);
    return html`
      <label class="check">
        <input
          type="checkbox"
          .checked=${readKey('localStorage', key) === '1'}
          @change=${(event: Event) => _saveCheck(key, (event.target as HTMLInputElement).checked)}
        />
        <span>${text}</span>
      </label>
    `;
  });
  return html`<div class="mlab-checklist">${drawn}</div>`;
}

/**
 * Adds up the fields as they stand, so no running total can drift: scores 4 and 3 with maximums 5
 * and 5 give 7 and 10. A field without a usable whole number counts as 0.
 */
export function _calcRubric(): void {
  const inputs = [...document.querySelectorAll<HTMLInputElement>('.mlab-rubric-input')];
  const sumOf = (field: 'value' | 'max') =>
    inputs.reduce((sum, input) => sum + (wholeNumber(input[field]) ?? 0), 0);
  updateElementText('mlab-rubric-total', sumOf('value'));
  updateElementText('mlab-rubric-max-sum', sumOf('max'));
}

export function rubric({ items }: Block<'rubric'>): TemplateResult {
  const maxSum = items.reduce((sum, { max }) => sum + max, 0);
  const rows = items.map(
    ({ criteria, max }) => html`
      <tr>
        <td>${criteria}</td>
        <td class="number">${max}</td>
        <td>
          <input
            class="mlab-rubric-input input"
            type="number"
            inputmode="numeric"
            min="0"
            max=${max}
            value="0"
            aria-label="Score: ${criteria}"
            @input=${_calcRubric}
            @change=${(event: Event) => refuseBadInput((event.target as Element).parentElement!)}
          />
        </td>
      </tr>
    `,
  );
  // The sum of maximums is set as a property because `_calcRubric` later writes to the same cell
  // from outside lit-html, which would lose its place markers there if it had drawn the text as a
  // child.
  return html`
    <div class="table-box">
      <table class="table mlab-rubric">
        <thead><tr><th>Criteria</th><th class="number">Max</th><th class="number">Score</th></tr></thead>
        <tbody>${rows}</tbody>
        <tfoot>
          <tr>
            <th scope="row">Total</th>
            <td id="mlab-rubric-max-sum" class="number" .textContent=${String(maxSum)}></td>
            <td id="mlab-rubric-total" class="number" aria-live="polite">0</td>
          </tr>
        </tfoot>
      </table>
    </div>
  `;
}

const face = (side: 'front' | 'back', label: string, text: string, hint: string) => html`
  <span class="mlab-flashcard-${side}">
    <small>${label}</small> <span>${text}</span> <small>${hint}</small>
  </span>
`;

export function flashcards({ items }: Block<'flashcards'>): TemplateResult {
  // The click usually lands on a span inside the card; `currentTarget` is the button that carries
  // the handler.
  const flip = (event: Event) => (event.currentTarget as Element).classList.toggle('flipped');
  const cards = items.map(
    ({ front, back }) => html`
      <button class="mlab-flashcard" type="button" aria-live="polite" @click=${flip}>
        ${face('front', 'Term', front, 'Click to flip')} ${face('back', 'Definition', back, 'Click to flip back')}
      </button>
    `,
  );
  return html`<div class="mlab-cards columns">${cards}</div>`;
}

const NOT_KEPT = 'This device cannot keep your answers. Copy them before you leave this step.';

/** Answers of several sentences, typed on a phone: a look at an earlier step or a reload must not cost them. */
export function reflection({ prompts }: Block<'reflection'>, topicId: string): TemplateResult {
  const answerField = (prompt: string, position: number) => {
    const key = labReflectionKey(topicId, position);
    const read = () => readKey('localStorage', key) ?? '';
    // The text this field last read from or wrote to storage. Comparing it with the field and with
    // storage tells which of the two has changed.
    let kept = read();
    const keep = ({ target }: Event) => {
      const field = target as HTMLTextAreaElement;
      // In a preview on a student's device the write is skipped and counts as not kept, so the
      // notice appears. It hides again after a write that succeeds.
      const isKept = !isPreviewOnStudentDevice() && writeKey('localStorage', key, field.value);
      if (isKept) kept = field.value;
      field.closest('.mlab-reflection')?.querySelector('.notice')?.toggleAttribute('hidden', isKept);
    };
    // Typing here would replace what has been written in another tab meanwhile.
    const followOtherTab = ({ target }: Event) => {
      const field = target as HTMLTextAreaElement;
      // If both tabs began with "A" and the other has stored "AB", a field still showing "A" takes
      // over "AB" on focus. A field with text that could not be stored differs from `kept` and is
      // left alone, so that text isn't lost.
      if (field.value !== kept || kept === read()) return;
      kept = read();
      field.value = kept;
    };
    return html`
      <label class="field">
        <span class="label">${position + 1}. ${prompt}</span>
        <textarea
          class="input"
          rows="3"
          placeholder="Write your reflection here..."
          .value=${kept}
          @focus=${followOtherTab}
          @input=${keep}
        ></textarea>
      </label>
    `;
  };
  return html`
    <div class="mlab-reflection stack">
      ${prompts.map(answerField)}
      <p class="notice warn" role="status" hidden>${NOT_KEPT}</p>
    </div>
  `;
}
