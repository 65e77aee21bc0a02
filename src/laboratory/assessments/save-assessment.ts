import { html, type TemplateResult } from 'lit-html';
import {
  type LabAssessment,
  type LabAssessmentQuestion,
  passingScoreOf,
} from '../../domain/laboratory/assessment';
import { canBeRight } from '../../domain/laboratory/question-rows';
import { type Id, wholeNumber } from '../../domain/laboratory/records';
import { findById } from '../../ui/elements';
import { api, withQuery } from '../api';
import { write } from '../manager/write';
import { fieldText } from '../screen';

/** How an editor's ids begin: `-title`, `-passing` and its button `-save`. */
type Editor = 'mlab-assessment' | 'mlab-builder';

export const titleFields = (editor: Editor, assessment?: LabAssessment | null): TemplateResult => html`
  <div class="mlab-editor-fields">
    <div class="field mlab-wide">
      <label for="${editor}-title">Assessment Title</label>
      <input
        id="${editor}-title"
        class="input"
        type="text"
        placeholder="e.g. CapCut Editing Quiz"
        value=${assessment?.title ?? ''}
      />
    </div>
    <div class="field">
      <label for="${editor}-passing">Passing Score (%)</label>
      <input
        id="${editor}-passing"
        class="input"
        type="number"
        inputmode="numeric"
        min="0"
        max="100"
        value=${passingScoreOf(assessment)}
      />
    </div>
  </div>
`;

interface Draft {
  /** none for a new assessment */
  id: Id | null;
  labCodeId: Id;
  fields: Editor;
  questions: LabAssessmentQuestion[];
  /** the message when there are no questions */
  whenEmpty: string;
  /** lines that were not understood; the teacher is asked before they are left out */
  problems?: string[];
}

/** More would push a message box's buttons off a phone's screen. */
const MOST_PROBLEMS_NAMED = 5;

function agreesTo(warning: string, lines: string[]): boolean {
  if (!lines.length) return true;
  const named = lines.slice(0, MOST_PROBLEMS_NAMED);
  const more = lines.length - named.length;
  const rest = more ? [`And ${more} more. The Preview button lists them all.`] : [];
  return confirm([warning, ...named, ...rest, 'Save anyway?'].join('\n\n'));
}

/** Checks and sends what either editor holds. Answers whether it was saved. */
export async function saveAssessment({
  id,
  labCodeId,
  fields,
  questions,
  whenEmpty,
  problems = [],
}: Draft): Promise<boolean> {
  if (findById<HTMLButtonElement>(`${fields}-save`)?.disabled) return false;
  const title = fieldText(`${fields}-title`);
  if (!title || !questions.length) {
    alert(title ? whenEmpty : 'Please enter an assessment title.');
    return false;
  }
  const unanswerable = questions.filter(question => !canBeRight(question));
  if (
    !agreesTo('Some lines were not understood. They, or their questions, will not be saved:', problems) ||
    !agreesTo(
      'No student can get these questions right. The correct answer is missing, or it is none of the choices:',
      unanswerable.map(({ question, answer }) => `"${question}" (correct answer: "${answer}")`),
    )
  )
    return false;
  const body = {
    lab_code_id: Number(labCodeId),
    title,
    questions,
    passing_score: wholeNumber(fieldText(`${fields}-passing`)),
  };
  const isSaved = await write({
    button: `${fields}-save`,
    busy: 'Saving...',
    send: () =>
      id ? api(withQuery('/lab-assessments', { id }), 'PUT', body) : api('/lab-assessments', 'POST', body),
    refused: 'Failed to save assessment.',
  });
  if (isSaved) alert('Assessment saved.');
  return isSaved;
}
