import check from 'icon:check';
import { html, nothing, type TemplateResult } from 'lit-html';
import { type LabAssessmentQuestion, sameAnswer } from '../../domain/laboratory/assessment';
import { questionLine } from './question-line';

function answerText({ type, answer, rightItems }: LabAssessmentQuestion): string {
  if (type === 'essay') return 'Essay answer (any text earns the point)';
  if (type === 'enumeration-item') return `Accepted: ${answer}`;
  const match = rightItems?.find(({ letter }) => letter === answer);
  return `Answer: ${match ? `${match.letter}. ${match.text}` : answer}`;
}

function previewAnswer(question: LabAssessmentQuestion, marksKey: boolean) {
  const options = question.type === 'true-false' ? ['True', 'False'] : question.options;
  if (!options?.length) return html`<p class="mlab-preview-answer">${answerText(question)}</p>`;
  const keyMark = html`<span role="img" aria-label="correct">${check}</span>`;
  return html`
    <ul>
      ${options.map(
        option => html`
        <li>
          ${option} ${marksKey && sameAnswer(option, question.answer) ? keyMark : nothing}
        </li>
      `,
      )}
    </ul>
  `;
}

/** `marksKey` puts a check mark on the right options. */
export const assessmentPreview = (
  questions: LabAssessmentQuestion[],
  { marksKey = false } = {},
): TemplateResult => html`
  <div class="mlab-preview">
    <h4>Preview (${questions.length} questions)</h4>
    ${questions.map(
      (question, position) => html`
      <div>
        <p>${questionLine(question, position)}</p>${previewAnswer(question, marksKey)}
      </div>
    `,
    )}
  </div>
`;
