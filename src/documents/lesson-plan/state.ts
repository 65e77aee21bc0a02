import { type LessonPlan, NEW_PLAN_FORM } from '../../domain/documents/lesson-plan';

export const state = {
  isLoading: false,
  generatedLessonPlan: null as LessonPlan | null,
  /** the saved entry that holds this plan */
  currentSavedId: null as string | null,
  /** the plan as this tab last read or wrote that entry, as JSON */
  savedPlan: '',
  /** the keys of the parts whose editor is open */
  editing: new Set<string>(),
  /** the form's competency and objectives that a plan has been made from */
  usedAims: '\n',
  /** for a plan that has not been generated yet */
  isFormTyped: false,
  form: { ...NEW_PLAN_FORM },
};

export const aimsInForm = (): string => `${state.form.competency}\n${state.form.learningObjectives}`;

/** Whether the form has aims for a plan that has not been generated yet. They stay there while she looks at a saved one. */
export const hasNewAims = (): boolean => aimsInForm().trim() !== '' && aimsInForm() !== state.usedAims;
