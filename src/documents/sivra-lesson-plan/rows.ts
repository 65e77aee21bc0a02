/*
 * Describes a weekly plan as one ordered list of typed rows and answers questions about those
 * rows. `matrixRows` merges the generated plan with the teacher's form, `isShort` estimates from a
 * row's text how tall its cells get, and `gapsIn` builds the same list again to name what is
 * empty. Nothing is stored between calls, so the result depends on the plan and form passed in.
 * Labels serve twice, as text in the row and as the names in the list of gaps.
 */
import {
  REFLECTION_PROMPTS,
  type WeeklyForm,
  type WeeklyPlan,
  weeklyHeading,
} from '../../domain/documents/weekly-plan';

export interface Labelled {
  label: string;
  hint: string;
}

export type SessionForm = 'objective' | 'prelesson' | 'flow' | 'question' | 'plain';

export interface Signature {
  caption: string;
  name: string;
  role: string;
}

/**
 * `kind` tells the variants apart, but `isShort` goes by the presence of `entries` or `text`, and
 * `gapsIn` by that of `label`. A new variant that uses one of these names is therefore measured or
 * named by them as well.
 */
export type MatrixRow =
  | { kind: 'heading'; text: string }
  | { kind: 'detail'; label: string; text: string }
  | { kind: 'session-names'; names: string[] }
  | ({ kind: 'references'; entries: string[] } & Labelled)
  | ({ kind: 'paragraph'; text: string; look: 'declaration' | 'competency' | 'context' } & Labelled)
  | { kind: 'banner'; title: string; description: string }
  | ({ kind: 'sessions'; entries: string[]; form: SessionForm } & Labelled)
  | ({ kind: 'reflections'; prompts: string[] } & Labelled)
  | { kind: 'signatures'; signatures: Signature[] };

export const AFTER_THE_LESSON = '(To be filled out after the lesson)';

/** The 23 rows of a weekly plan, which the matrix and the Word file each draw in their own way. */
export const matrixRows = (plan: WeeklyPlan, form: WeeklyForm): MatrixRow[] => [
  { kind: 'heading', text: weeklyHeading(form) },
  { kind: 'detail', label: 'Name of Lesson', text: plan.lessonName },
  { kind: 'detail', label: 'Learning Area/s', text: form.subject },
  { kind: 'detail', label: 'Designed by Teacher/s', text: form.preparedBy },
  { kind: 'detail', label: 'Designed for which Grade Level and Section', text: form.gradeSection },
  {
    kind: 'session-names',
    names: ['No. of Sessions', ...[1, 2, 3, 4, 5].map(number => `Session ${number}`)],
  },
  {
    kind: 'references',
    label: 'References',
    hint: '(books, websites, toolkits, etc.)',
    entries: plan.resources.filter(entry => entry.trim()),
  },
  {
    kind: 'paragraph',
    label: 'Declaration of AI use',
    hint: 'Cite how AI was used in the formulation of the lesson plan. See DO 3, 2026 Annex A.',
    text: 'Artificial intelligence tools assisted in preparing this lesson plan, in generating ideas, making instructions clearer, and organizing learning activities aligned with the MELCs. The teacher reviewed, validated, and contextualized every AI-assisted output for accuracy, appropriateness, and alignment with DepEd standards.',
    look: 'declaration',
  },
  {
    kind: 'banner',
    title: 'Intentions.',
    description:
      'Frame the lesson by deciding, clearly and simply, what the learners should master by its end. Design around their evolving context so that the lesson stays relevant to them.',
  },
  {
    kind: 'paragraph',
    label: 'Learning Competency:',
    hint: 'Write the curriculum competencies targeted and the content or performance standards of the session.',
    text: plan.competency || form.competency,
    look: 'competency',
  },
  {
    kind: 'sessions',
    label: 'Learning Objectives:',
    hint: 'Write the smaller knowledge, skills, or tasks of the competency that the learners will show by the end of the sessions.',
    entries: plan.objectives,
    form: 'objective',
  },
  {
    kind: 'paragraph',
    label: 'Learner Context:',
    hint: 'Write your observations of the learners’ recent performance, strengths, interests, and possible barriers.',
    text: plan.learnerContext,
    look: 'context',
  },
  {
    kind: 'banner',
    title: 'Learning Experience.',
    description:
      'A learning experience is a designed journey. Identify the activities and interactions that purposefully build knowledge, skills, or understanding.',
  },
  {
    kind: 'sessions',
    label: 'Pre-Lesson:',
    hint: 'Describe how you will help the learners get ready for the lesson.',
    entries: plan.preLesson,
    form: 'prelesson',
  },
  {
    kind: 'sessions',
    label: 'Flow:',
    hint: 'Describe the activities of one or more sessions that meet the objectives, applying the Learning Design Principles...',
    entries: plan.flow,
    form: 'flow',
  },
  {
    kind: 'sessions',
    label: 'Learning Resources:',
    hint: 'List available and inclusive resources that serve the objectives.',
    entries: plan.resources,
    form: 'plain',
  },
  {
    kind: 'sessions',
    label: 'Opportunities for integration:',
    hint: 'Note ways to anchor other learning areas, a special topic, or technology. Write N/A if none.',
    entries: plan.opportunities,
    form: 'plain',
  },
  {
    kind: 'banner',
    title: 'Assessment.',
    description:
      'Assessments show what the learners have gained and what they still need help with, and they guide future instruction.',
  },
  {
    kind: 'sessions',
    label: 'Formative Assessment:',
    hint: 'Create a task, activity, or questions that evaluate learning and give feedback (Strictly 5 MCQs per session).',
    entries: plan.formativeAssessment,
    form: 'question',
  },
  {
    kind: 'banner',
    title: 'Ways Forward.',
    description:
      'Meaningful learning also happens beyond the classroom, for the learners and for the teacher. Pause and reflect on what happened today.',
  },
  {
    kind: 'sessions',
    label: 'Extended learning opportunities:',
    hint: 'Suggest learning experiences outside class hours that reinforce the lesson...',
    entries: plan.extendedLearning,
    form: 'plain',
  },
  {
    kind: 'reflections',
    label: 'Reflections:',
    hint: 'Think about what you need to change for the next session based on what happened today.',
    prompts: REFLECTION_PROMPTS,
  },
  {
    kind: 'signatures',
    signatures: [
      { caption: 'Prepared by:', name: form.preparedBy, role: 'Teacher' },
      { caption: 'Checked by:', name: form.checkedBy, role: 'Principal / Head' },
    ],
  },
];

/**
 * Only short rows move to the next page whole. Word cuts off one that may not split and is taller than a page, and a
 * browser leaves a page almost empty before it.
 */
export function isShort(row: MatrixRow): boolean {
  // Rows with neither property, such as banners and signatures, give an empty list, for which
  // `every` is true: they count as short.
  const texts = 'entries' in row ? row.entries : 'text' in row ? [row.text] : [];
  // Estimates the lines a text takes in a narrow cell at 20 characters each. A line of 45
  // characters counts as 3, and an empty one as 1, because `0 || 1` keeps blank lines from
  // vanishing from the sum.
  const height = (text: string) =>
    text.split('\n').reduce((sum, line) => sum + Math.ceil(line.length / 20 || 1), 0);
  // Entries are measured one by one and not added up, as the sessions of a row stand side by side
  // and the tallest cell sets its height. One entry above the limit is enough to let the row
  // split.
  return texts.every(text => height(text) <= (row.kind === 'references' ? 5 : 16));
}

/** A row without a text, or one that lacks it for some sessions: "Flow (sessions 4, 5)". */
interface Gap {
  text: string;
  isWholeRow: boolean;
}

/** What the plan leaves empty. The rows of the form are the teacher's own. */
export function gapsIn(plan: WeeklyPlan, form: WeeklyForm): Gap[] {
  const wholeRow = (text: string): Gap => ({ text, isWholeRow: true });
  // `flatMap` lets a row add one gap or, by returning an empty array, none, and keeps the gaps in
  // the order of the rows.
  const gaps = matrixRows(plan, form).flatMap(row => {
    // The colon belongs to the label in the table, not to the name in a sentence: "Flow:" becomes
    // "Flow".
    const name = 'label' in row ? row.label.replace(/:$/, '') : '';
    // The competency row falls back on the form, so a plan without a competency makes no gap while
    // the form has one.
    if (row.kind === 'paragraph') return row.text.trim() ? [] : wholeRow(name);
    // The references row is passed over too. It is filtered from `plan.resources`, whose empty
    // sessions are found through the "Learning Resources" row.
    if (row.kind !== 'sessions') return [];
    // Collects session numbers counted from 1. Entries of `['a', '', 'c', '', '']` give `[2, 4,
    // 5]`, which ends up as "Flow (sessions 2, 4, 5)".
    const sessions = row.entries.flatMap((entry, index) => (entry.trim() ? [] : index + 1));
    if (!sessions.length) return [];
    // Must come after the check for no empty sessions: with an empty `entries` both lengths are 0,
    // and the row would be reported as a gap.
    if (sessions.length === row.entries.length) return wholeRow(name);
    const text = `${name} (session${sessions.length > 1 ? 's' : ''} ${sessions.join(', ')})`;
    return { text, isWholeRow: false };
  });
  // The lesson name sits in a `detail` row, which the loop skips because the other details come
  // from the form. It is checked here and put first, where it stands in the plan.
  return plan.lessonName.trim() ? gaps : [wholeRow('Name of Lesson'), ...gaps];
}
