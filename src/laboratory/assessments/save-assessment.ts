import { fromJson } from '../../domain/basics/wire';
import {
  type LabAssessment,
  type LabAssessmentQuestion,
  passingScoreOf,
  readAssessment,
} from '../../domain/laboratory/assessment';
import { canBeRight } from '../../domain/laboratory/question-rows';
import { isGrade, wholeNumber } from '../../domain/laboratory/records';
import { findById } from '../../ui/elements';
import { refuseBadInput } from '../../ui/refuse-bad-input';
import { api, type LabReply, withQuery } from '../api';
import { write } from '../manager/write';
import { contentOf as contentOfDraft, type Draft, type Editor } from './draft';
import { fetchAssessment } from './requests';

interface Content {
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

const contentOf = (assessment: LabAssessment) =>
  JSON.stringify([assessment.title, passingScoreOf(assessment), assessment.questions]);

const KEPT = 'Not saved. This lab code already has an assessment, and that one stays as it is.';

/** A code has one assessment, which another tab or device may have made or changed since the editor was opened. */
async function store(draft: Draft, body: object): Promise<LabReply> {
  const known = [draft.opened, draft.sent];
  draft.sent = readAssessment(fromJson(JSON.stringify(body)));
  const stored = await fetchAssessment(draft.labCodeId);
  if (stored === undefined) throw new Error('The assessment could not be read');
  if (!stored) return api('/lab-assessments', 'POST', body);
  const { id, title, questions } = stored;
  const isKnown = known.some(version => version && contentOf(version) === contentOf(stored));
  const question = `Another tab or device has saved an assessment for this lab code: "${title}", ${questions.length} question(s). Replace it?`;
  if (!isKnown && !confirm(question)) return { ok: false, status: 409, data: { error: KEPT } };
  // The other device may have gone on while the teacher read this.
  if (!isKnown) return store(Object.assign(draft, { opened: stored }), body);
  return api(withQuery('/lab-assessments', { id }), 'PUT', body);
}

/** The builder puts some keys in capitals. */
const keysOf = (questions: LabAssessmentQuestion[]) =>
  JSON.stringify(questions.map(({ answer }) => answer)).toUpperCase();

/** Whoever mends a wrong key must not believe that results are graded anew. */
function savedMessage({ opened }: Draft, questions: LabAssessmentQuestion[]): string {
  if (!opened || keysOf(opened.questions) === keysOf(questions)) return 'Assessment saved.';
  return 'Assessment saved.\n\nIf students have already handed in, their scores stay as they were graded.';
}

/** Checks and sends what either editor holds. Answers whether it was saved. */
export async function saveAssessment(
  editor: Editor,
  draft: Draft,
  { questions, whenEmpty, problems = [] }: Content,
): Promise<boolean> {
  const button = findById<HTMLButtonElement>(`${editor}-save`);
  const form = button?.closest('.mlab-dialog, .card');
  if (button?.disabled || (form && refuseBadInput(form))) return false;
  const title = draft.title.trim();
  if (!title || !questions.length) {
    alert(title ? whenEmpty : 'Please enter an assessment title.');
    return false;
  }
  if (draft.passing && !isGrade(draft.passing)) {
    alert('The passing score is a whole number from 0 to 100.');
    return false;
  }
  // Of 2.5 points, only 2 would be saved.
  const fraction = [...(form?.querySelectorAll('input') ?? [])].find(({ validity }) => validity.stepMismatch);
  if (fraction) return fraction.reportValidity();
  const unanswerable = questions.filter(question => !canBeRight(question));
  if (
    !agreesTo('Look at these lines again. What is not understood will not be saved:', problems) ||
    !agreesTo(
      'No student can get these questions right. The correct answer is missing, or it is none of the choices:',
      unanswerable.map(({ question, answer }) => `"${question}" (correct answer: "${answer}")`),
    )
  )
    return false;
  const body = {
    lab_code_id: Number(draft.labCodeId),
    title,
    questions,
    passing_score: wholeNumber(draft.passing),
  };
  const sent = contentOfDraft(draft);
  const isSaved = await write({
    button: `${editor}-save`,
    busy: 'Saving...',
    send: () => store(draft, body),
    refused: 'Failed to save assessment.',
  });
  if (!isSaved) return false;
  // What was typed while the request ran is still to be saved.
  draft.untouched = sent;
  alert(savedMessage(draft, questions));
  return true;
}
