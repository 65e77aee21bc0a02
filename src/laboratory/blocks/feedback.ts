import circleCheck from 'icon:circle-check';
import circleInfo from 'icon:circle-info';
import circleXmark from 'icon:circle-xmark';
import { html, type TemplateResult } from 'lit-html';
import { findById } from '../../ui/elements';
import { drawAnew } from '../screen';

const LOOKS = {
  correct: ['correct ok', circleCheck],
  wrong: ['wrong danger', circleXmark],
  /** a count of right places, none or some of them */
  missed: ['wrong danger', circleInfo],
  partial: ['partial warn', circleInfo],
  yes: ['yes ok', circleCheck],
  no: ['no info', circleInfo],
} as const;

export const feedbackArea = (id: string): TemplateResult =>
  html`<div id=${id} class="mlab-feedback-area" role="status"></div>`;

export function showFeedback(id: string, look: keyof typeof LOOKS, message: string | TemplateResult): void {
  const area = findById(id);
  const [classes, icon] = LOOKS[look];
  if (area) drawAnew(html`<p class="mlab-feedback ${classes}">${icon}<span>${message}</span></p>`, area);
}

/** Marks a control as right or wrong. `verdict` gets the word for it, since colour alone is not seen by all. */
export function mark(element: Element, isRight: boolean, verdict?: Element | null): void {
  element.classList.toggle('correct', isRight);
  element.classList.toggle('wrong', !isRight);
  if (!verdict) return;
  verdict.className = `mlab-verdict badge ${isRight ? 'ok' : 'danger'}`;
  verdict.textContent = isRight ? 'Right' : 'Wrong';
}
