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
  /** what the form held for this plan, which a reply may leave out */
  planForm: NEW_PLAN_FORM,
  /** for a plan that has not been generated yet */
  isFormTyped: false,
  form: { ...NEW_PLAN_FORM },
};
