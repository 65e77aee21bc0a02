import { html, type TemplateResult } from 'lit-html';
import { isMyth, listedPoints, type Slide, withoutNumberPrefix } from '../domain/presentations/deck';

const row = (kind: string, mark: string | number, text: string) =>
  html`<li class="ppt-point ${kind}"><span class="ppt-point-mark">${mark}</span> <span>${text}</span></li>`;

/** A slide's points as the cards and the slideshow show them; they differ in the mark of a checkpoint's prompt. */
export function pointsView(slide: Slide, promptMark: string): TemplateResult {
  const rows = listedPoints(slide).map((point, position) => {
    switch (slide.contentType) {
      case 'misconceptionAlert':
        return isMyth(point, position) ? row('ppt-myth', '❌', point) : row('ppt-fact', '✅', point);
      case 'interactiveCheckpoint':
        return position
          ? row('ppt-checkpoint', '👉', point)
          : row('ppt-checkpoint ppt-prompt', promptMark, point);
      case 'numbered':
      case 'stepByStep':
        return row('ppt-step', position + 1, withoutNumberPrefix(point));
      default:
        return row('', '•', point);
    }
  });
  return html`<ul class="ppt-points" dir="auto">${rows}</ul>`;
}
