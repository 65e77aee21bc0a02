/*
 * Builds the rubric editor as one lit-html table and keeps no state of its own. Typing or pressing
 * Remove calls a function of `GridEdits` with the row and level; the owner changes the rubric and
 * renders this view again, which also refreshes the plain copies.
 */
import trash from 'icon:trash-can';
import { html, type TemplateResult } from 'lit-html';
import { live } from 'lit-html/directives/live.js';
import { repeat } from 'lit-html/directives/repeat.js';
import { type Criterion, levelPoints, type Rubric } from '../../domain/tools/rubric';
import { eventValue } from '../../ui/elements';

/**
 * `row` and `level` are positions counted from 0 at the time of rendering, so the grid must be
 * rendered again after rows or levels change.
 */
export interface GridEdits {
  rmUpdateCell(row: number, field: 'name' | 'desc', text: string): void;
  rmUpdateScore(row: number, level: number, text: string): void;
  rmRemoveCriterion(row: number): void;
}

/** Each field has a plain copy of its text: that is what prints, and what gives a text area its height. */
export function gridView(rubric: Rubric, edits: GridEdits): TemplateResult {
  // `live` compares with the text now in the field, not with the last rendered one, so the field
  // follows the rubric even after typing.
  const line = (criterion: Criterion, row: number, field: 'name' | 'desc', label: string) =>
    html`<div class="rm-${field}">
      <input class="input no-print" placeholder=${label} aria-label="${label}, row ${row + 1}"
        .value=${live(criterion[field])} @input=${(event: Event) => edits.rmUpdateCell(row, field, eventValue(event))} />
      <p class="print-only">${criterion[field]}</p>
    </div>`;

  const points = (level: number) => `${levelPoints(rubric, level)} pts`;

  // `data-level` repeats the column heading on the cell itself, for example "Excellent (4) · 8
  // pts".
  const descriptor = ({ name, scores }: Criterion, row: number, level: number) =>
    html`<td data-level="${rubric.levelNames[level]} · ${points(level)}">
      <div class="rm-descriptor">
        <textarea class="input no-print" placeholder="Describe..." aria-label="${name}: ${rubric.levelNames[level]}"
          .value=${live(scores[level])} @input=${(event: Event) => edits.rmUpdateScore(row, level, eventValue(event))}></textarea>
        <p>${scores[level]}</p>
      </div>
    </td>`;

  // Rows are keyed by the criterion object, so each row's elements stay with their criterion:
  // removing the second of five leaves the other four in place. Edits must therefore change the
  // object itself; a copy would get a new row and lose the focus.
  return html`<table class="rm-grid" .style=${`--levels: ${rubric.levels}`}>
    <thead>
      <tr>
        <th scope="col">Criteria</th>
        ${rubric.levelNames.map(
          (name, level) => html`<th scope="col">${name} <small>(${points(level)})</small></th>`,
        )}
      </tr>
    </thead>
    <tbody>
      ${repeat(
        rubric.criteria,
        criterion => criterion,
        (criterion, row) => html`<tr>
          <td class="rm-criterion">
            ${line(criterion, row, 'name', 'Criterion name')} ${line(criterion, row, 'desc', 'Description')}
            <button class="btn btn-quiet no-print" type="button" aria-label="Remove ${criterion.name}"
              @click=${() => edits.rmRemoveCriterion(row)}>${trash} Remove</button>
          </td>
          ${criterion.scores.map((_, level) => descriptor(criterion, row, level))}
        </tr>`,
      )}
    </tbody>
  </table>`;
}
