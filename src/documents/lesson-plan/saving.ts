import { KEYS } from '../../core/device/storage-keys';
import { writeList } from '../../core/device/stored-list';
import { isMap } from '../../domain/basics/wire';
import { readLessonPlan, type SavedLessonPlan } from '../../domain/documents/lesson-plan';
import { STORAGE_FULL } from '../../domain/documents/values';
import { byId } from '../../ui/elements';
import { keepFocus } from '../../ui/keep-focus';
import { goToPlan, showMessage } from './draw';
import { applyOpenEdits } from './editing';
import { drawSavedList, savedPlans } from './saved-list';
import { state } from './state';
import { lpOpenGenerator } from './tab';

function store(plans: SavedLessonPlan[]): boolean {
  const isStored = writeList(KEYS.lessonPlans, plans);
  // An earlier refusal's message would contradict a write that worked.
  showMessage(isStored ? '' : STORAGE_FULL);
  if (isStored)
    keepFocus(drawSavedList, () => byId(plans.length ? 'lp-saved-title' : 'lp-generate-btn').focus());
  return isStored;
}

/** Updates the plan's entry, or makes one when it has none or that one is gone. */
export function lpSaveLessonPlan(): void {
  const { generatedLessonPlan: lessonPlan, form } = state;
  if (!lessonPlan) return;
  // Or the plan would be called updated without the text that the teacher sees in its editors.
  applyOpenEdits();
  const plan = readLessonPlan(lessonPlan);
  const now = Date.now();
  const fields = {
    title: plan.title || form.topic || 'Untitled Lesson Plan',
    subject: plan.subject || form.subject,
    grade: plan.grade || form.grade,
    session: plan.session || 'Session 1',
    updatedAt: now,
    lessonPlan,
  };
  const plans = savedPlans();
  const entry = plans.find(({ id }) => id === state.currentSavedId);
  if (entry) {
    Object.assign(entry, fields);
    if (store(plans)) showMessage('Lesson plan updated.', 'ok');
  } else {
    const id = `lp_${now}`;
    state.currentSavedId = store([{ id, createdAt: now, ...fields }, ...plans]) ? id : null;
  }
}

export function lpDeleteSavedLessonPlan(id: string): void {
  const isDeleted = store(savedPlans().filter(entry => entry.id !== id));
  if (isDeleted && state.currentSavedId === id) state.currentSavedId = null;
}

export function lpLoadSavedLessonPlan(id: string): void {
  const lessonPlan = savedPlans().find(entry => entry.id === id)?.lessonPlan;
  if (!isMap(lessonPlan)) return;
  const { subject, grade, title, noOfSessions } = readLessonPlan(lessonPlan);
  state.generatedLessonPlan = lessonPlan;
  state.currentSavedId = id;
  Object.assign(state.form, { subject, grade, topic: title, noOfSessions: String(noOfSessions || 1) });
  lpOpenGenerator();
  goToPlan();
}
