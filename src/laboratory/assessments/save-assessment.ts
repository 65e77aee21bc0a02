import { html, type TemplateResult } from 'lit-html';
import { fromJson } from '../../domain/basics/wire';
import {
  type LabAssessment,
  type LabAssessmentQuestion,
  passingScoreOf,
  readAssessment,
} from '../../domain/laboratory/assessment';
import { canBeRight } from '../../domain/laboratory/question-rows';
import { type Id, wholeNumber } from '../../domain/laboratory/records';
import { findById } from '../../ui/elements';
import { refuseBadInput } from '../../ui/refuse-bad-input';
import { api, type LabReply, withQuery } from '../api';
import { write } from '../manager/write';
import { fieldText } from '../screen';
import { fetchAssessment } from './requests';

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

/** The new assessment that was sent last. Its reply may have been lost after the platform had stored it. */
let lastCreated: LabAssessment | null = null;

const contentOf = ({ title, questions }: LabAssessment) => JSON.stringify([title, questions]);

const update = (id: Id, body: object) => api(withQuery('/lab-assessments', { id }), 'PUT', body);

/** A code has one assessment. Where it turns out to have one already, that one is updated. */
async function create(labCodeId: Id, body: object): Promise<LabReply> {
  const before = lastCreated;
  lastCreated = readAssessment(fromJson(JSON.stringify(body)));
  const reply = await api('/lab-assessments', 'POST', body);
  if (reply.ok) return reply;
  const existing = await fetchAssessment(labCodeId);
  if (!existing) return reply;
  const isOurs = before && contentOf(before) === contentOf(existing);
  const question = `This lab code has an assessment already: "${existing.title}", ${existing.questions.length} question(s). Replace it?`;
  return isOurs || confirm(question) ? update(existing.id, body) : reply;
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
  const button = findById<HTMLButtonElement>(`${fields}-save`);
  const form = button?.closest('.mlab-dialog, .card');
  if (button?.disabled || (form && refuseBadInput(form))) return false;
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
    send: () => (id ? update(id, body) : create(labCodeId, body)),
    refused: 'Failed to save assessment.',
  });
  if (isSaved) alert('Assessment saved.');
  return isSaved;
}
