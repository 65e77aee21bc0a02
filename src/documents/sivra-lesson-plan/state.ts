import { holdsWholeText, isSameButForTypos } from '../../domain/documents/typos';
import type { WeeklyForm, WeeklyPlan } from '../../domain/documents/weekly-plan';
import { field } from '../../ui/elements';

export interface WeeklyPlanImage {
  name: string;
  mimeType: string;
  /** the whole file as a data URL, for the thumbnail */
  url: string;
  data: string;
}

export const state = {
  file: null as File | null,
  refImages: [] as WeeklyPlanImage[],
  generatedData: null as WeeklyPlan | null,
  /** what the form held when that plan was asked for, with what was corrected since */
  madeFrom: null as (WeeklyForm & { source: File | null; images: WeeklyPlanImage[] }) | null,
  /** made from the teacher's materials, and in no file yet */
  isUnsaved: false,
  /** the plan is the template that stands in after a failure */
  isSample: false,
  status: 'idle' as 'idle' | 'generating' | 'done',
  isExporting: false,
};

/** The lesson details as they stand in the form now. */
export const formData = (): WeeklyForm => ({
  language: field('f-language').value,
  subject: field('f-subject').value,
  gradeSection: field('f-gradeSection').value,
  termWeek: field('f-termWeek').value,
  competency: field('f-competency').value,
  preparedBy: field('f-preparedBy').value,
  checkedBy: field('f-checkedBy').value,
});

/** Whether the form has a competency that no plan is about yet. */
export function isTyped(): boolean {
  const { competency } = formData();
  return competency.trim() !== '' && !isSameButForTypos(state.madeFrom?.competency ?? '', competency);
}

/**
 * The details of the plan on the screen. They follow the form until it has another competency or another document: then
 * the form is about the next lesson.
 */
export function planDetails(): WeeklyForm {
  const form = formData();
  const { madeFrom, file } = state;
  if (!madeFrom) return form;
  const isSameSource = !file || file === madeFrom.source;
  const isSameCompetency =
    isSameButForTypos(madeFrom.competency, form.competency) ||
    // Another subject's or the next week's can hold it too.
    (holdsWholeText(form.competency, madeFrom.competency) &&
      isSameButForTypos(madeFrom.subject, form.subject) &&
      isSameButForTypos(madeFrom.termWeek, form.termWeek));
  if (isSameSource && isSameCompetency) return form;
  // A mended typo is no other lesson's.
  const detail = (name: 'subject' | 'gradeSection' | 'termWeek') =>
    !madeFrom[name] || isSameButForTypos(madeFrom[name], form[name]) ? form[name] : madeFrom[name];
  return {
    ...form,
    subject: detail('subject'),
    gradeSection: detail('gradeSection'),
    termWeek: detail('termWeek'),
    competency: madeFrom.competency,
  };
}

/**
 * What was corrected stays with the plan. Only a mended competency or a Word file shows that it was meant for this one:
 * a new week alone may be the next lesson's.
 */
export function keepPlanDetails(): void {
  if (state.madeFrom) Object.assign(state.madeFrom, planDetails());
}
