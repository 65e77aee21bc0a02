import { html, nothing, type TemplateResult } from 'lit-html';
import type { Slide } from '../domain/presentations/deck';
import {
  listedPoints,
  numbersOf,
  printedPoints,
  verdictsOf,
  withoutNumberPrefix,
} from '../domain/presentations/points';

const row = (kind: string, mark: string | number | typeof nothing, text: string) =>
  html`<li class="ppt-point ${kind}"><span class="ppt-point-mark">${mark}</span> <span>${text}</span></li>`;

/** A slide's points as the cards and the slideshow show them; they differ in the mark of a checkpoint's prompt. */
export function pointsView(slide: Slide, promptMark: string): TemplateResult {
  const points = listedPoints(slide);
  const verdicts = slide.contentType === 'misconceptionAlert' ? verdictsOf(points) : [];
  const numbers = numbersOf(points);
  const rows = points.map((point, position) => {
    const verdict = verdicts[position];
    // Models write the marks, too.
    if (verdict)
      return row(`ppt-${verdict}`, verdict === 'myth' ? '❌' : '✅', point.replace(/^[^\p{L}\p{N}“"]+/u, ''));
    switch (slide.contentType) {
      case 'interactiveCheckpoint':
        return position
          ? row('ppt-checkpoint', '👉', point)
          : row('ppt-checkpoint ppt-prompt', promptMark, point);
      case 'numbered':
      case 'stepByStep':
        return numbers[position]
          ? row('ppt-step', numbers[position], withoutNumberPrefix(point))
          : row('', nothing, point);
      default:
        return row('', '•', point);
    }
  });
  return html`<ul class="ppt-points" dir="auto">${rows}</ul>`;
}

/** The same as a plain list, for paper and for the presenter. */
export function pointsList(slide: Slide): TemplateResult {
  const points = printedPoints(slide);
  if (slide.contentType !== 'numbered' && slide.contentType !== 'stepByStep')
    return html`<ul dir="auto">${points.map(point => html`<li>${point}</li>`)}</ul>`;
  const items = numbersOf(points).map((number, position) => {
    const text = points[position];
    return number ? html`<li value=${number}>${withoutNumberPrefix(text)}</li>` : html`<li>${text}</li>`;
  });
  return html`<ol dir="auto">${items}</ol>`;
}
