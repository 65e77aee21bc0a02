/*
 * Turns a slide's points into HTML, as styled rows for the screen (pointsView) or as a plain list
 * (pointsList). Both first ask tableView and fall back to a list when the slide holds no table.
 * Marks and numbers come from the shared points rules, matched to the points by position.
 */
import { html, nothing, type TemplateResult } from 'lit-html';
import type { Slide } from '../domain/presentations/deck';
import {
  filledPoints,
  hasDots,
  isChoice,
  isMyth,
  numbersOf,
  printedPoints,
  tableOf,
  withoutNumberPrefix,
} from '../domain/presentations/points';

const row = (kind: string, mark: string | number | typeof nothing, text: string) =>
  html`<li class="ppt-point ${kind}"><span class="ppt-point-mark">${mark}</span> <span>${text}</span></li>`;

/** What stands in rows or columns can't be read as a list. */
function tableView(slide: Slide): TemplateResult | undefined {
  // Without a table there is no first row, so headings is undefined and the caller goes on to its
  // list.
  const [headings, ...rows] = tableOf(slide);
  if (!headings) return;
  return html`<div class="ppt-table" tabindex="0" role="group" aria-label="Table">
    <table dir="auto">
      <thead><tr>${headings.map(text => html`<th scope="col">${text}</th>`)}</tr></thead>
      <tbody>${rows.map(row => html`<tr>${row.map(text => html`<td>${text}</td>`)}</tr>`)}</tbody>
    </table>
  </div>`;
}

/** A slide's points as the cards and the slideshow show them; they differ in the mark of a checkpoint's prompt. */
export function pointsView(slide: Slide, promptMark: string): TemplateResult {
  const table = tableView(slide);
  if (table) return table;
  const points = filledPoints(slide);
  const numbers = numbersOf(points, slide.contentType);
  const mark = hasDots(points, slide.contentType) ? '•' : nothing;
  const rows = points.map((point, position) => {
    switch (slide.contentType) {
      case 'misconceptionAlert': {
        // Models write the marks, too.
        const text = point.replace(/^\s*[❌✅]\s*/u, '');
        // isMyth gets the point with its mark still on; the stripped text is for display, so that
        // the mark does not appear twice.
        return isMyth(point, position) ? row('ppt-myth', '❌', text) : row('ppt-fact', '✅', text);
      }
      case 'interactiveCheckpoint':
        // Position 0 is the checkpoint's prompt and gets the caller's mark; the later points get
        // the hand.
        return position
          ? row('ppt-checkpoint', '👉', point)
          : row('ppt-checkpoint ppt-prompt', promptMark, point);
      default:
        return numbers[position]
          ? row('ppt-step', numbers[position], withoutNumberPrefix(point))
          : row(isChoice(point, points) ? 'ppt-choice' : '', mark, point);
    }
  });
  return html`<ul class="ppt-points" dir="auto">${rows}</ul>`;
}

/** The same as a plain list, for paper and for the presenter. */
export function pointsList(slide: Slide): TemplateResult {
  const table = tableView(slide);
  if (table) return table;
  const points = printedPoints(slide);
  if (hasDots(points, slide.contentType))
    return html`<ul dir="auto">${points.map(point => html`<li>${point}</li>`)}</ul>`;
  const items = numbersOf(points, slide.contentType).map((number, position) => {
    const text = points[position];
    // The value keeps the printed number right after an unnumbered item, which the browser counts
    // too: with 1, none, 2, the last item would otherwise print as 3.
    return number ? html`<li value=${number}>${withoutNumberPrefix(text)}</li>` : html`<li>${text}</li>`;
  });
  return html`<ol dir="auto">${items}</ol>`;
}
