import { html, type TemplateResult } from 'lit-html';
import { type LabAssessmentQuestion, pointsOf } from '../../domain/laboratory/assessment';

/** The items of one matching or enumeration question share their text; this tells them apart. */
function itemOf({ leftItem, itemIndex, totalItems }: LabAssessmentQuestion): string {
  if (leftItem) return ` — ${leftItem}`;
  return itemIndex === undefined ? '' : ` — answer ${itemIndex + 1} of ${totalItems}`;
}

export const questionText = (question: LabAssessmentQuestion): string => question.question + itemOf(question);

export const questionLine = (question: LabAssessmentQuestion, position: number): TemplateResult =>
  html`<strong>Q${position + 1}.</strong> ${questionText(question)}
    <span class="soft small">(${pointsOf(question)} pts)</span>`;
