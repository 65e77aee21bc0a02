/*
 * Draws a read-only preview of questions: their number, then each one's line with a view picked by
 * its type. The views share one signature, so the wish to mark right options can be passed to
 * whichever is picked, and a type missing from the table falls back on the plain answer line.
 */
import check from 'icon:check';
import { html, nothing, type TemplateResult } from 'lit-html';
import { isRightOption, type LabAssessmentQuestion } from '../../domain/laboratory/assessment';
import type { QuestionType } from '../../domain/question-format/question';
import { questionLine } from './question-line';

type View = (question: LabAssessmentQuestion, marksKey: boolean) => unknown;

const line = (text: string) => html`<p class="mlab-preview-answer">${text}</p>`;
const key: View = ({ answer }) => line(`Answer: ${answer}`);

/**
 * Called from the table, it takes the question's own options; true-false hands in its fixed pair.
 * Without options it shows the answer line, even when `marksKey` is off.
 */
function choices(question: LabAssessmentQuestion, marksKey: boolean, options = question.options) {
  if (!options?.length) return key(question, marksKey);
  const keyMark = html`<span role="img" aria-label="correct">${check}</span>`;
  return html`
    <ul>
      ${options.map(
        option => html`
        <li>
          ${option} ${marksKey && isRightOption(option, question) ? keyMark : nothing}
        </li>
      `,
      )}
    </ul>
  `;
}

const VIEWS: Record<QuestionType, View> = {
  'multiple-choice': choices,
  'true-false': (question, marksKey) => choices(question, marksKey, ['True', 'False']),
  matching: key,
  'matching-item': ({ answer, rightItems }) => {
    // Answer "B" with a right item B "Tempo" gives "Answer: B. Tempo". Without such an item, the
    // bare "Answer: B" remains.
    const match = rightItems?.find(({ letter }) => letter === answer);
    return line(`Answer: ${match ? `${match.letter}. ${match.text}` : answer}`);
  },
  identification: key,
  'fill-blanks': key,
  enumeration: key,
  'enumeration-item': ({ answer }) => line(`Accepted: ${answer}`),
  essay: () => line('Essay answer (any text earns the point)'),
};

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
        <p>${questionLine(question, position)}</p>${(VIEWS[question.type] ?? key)(question, marksKey)}
      </div>
    `,
    )}
  </div>
`;
