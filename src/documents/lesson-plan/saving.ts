import { writeStoredList } from '../../core/device/stored-list';
import { TEACHER_KEYS } from '../../core/device/teacher-keys';
import { isMap } from '../../domain/basics/wire';
import { type LessonPlan, mergeEdits, onlyText, readLessonPlan } from '../../domain/documents/lesson-plan';
import { STORAGE_FULL } from '../../domain/documents/values';
import { byId } from '../../ui/elements';
import { keepFocus } from '../../ui/keep-focus';
import { goToPlan, redraw, showMessage } from './draw';
import { applyOpenEdits, hasUnsavedPlan } from './editing';
import { drawSavedList, savedPlans } from './saved-list';
import { state } from './state';
import { lpOpenGenerator } from './tab';

function store(plans: ReturnType<typeof savedPlans>): boolean {
  const isStored = writeStoredList(TEACHER_KEYS.lessonPlans, plans);
  // An earlier refusal's message would contradict a write that worked.
  showMessage(isStored ? '' : STORAGE_FULL);
  if (isStored)
    keepFocus(drawSavedList, () => byId(plans.length ? 'lp-saved-title' : 'lp-generate-btn').focus());
  return isStored;
}

/** Makes a plan the open one, as its entry holds it. */
function openSaved(id: string | null, lessonPlan: LessonPlan | null): void {
  const savedPlan = id ? JSON.stringify(lessonPlan) : '';
  Object.assign(state, { generatedLessonPlan: lessonPlan, currentSavedId: id, savedPlan });
}

function fieldsOf(plan: LessonPlan, now: number) {
  const { planForm } = state;
  return {
    title: plan.title || planForm.topic || 'Untitled Lesson Plan',
    subject: plan.subject || planForm.subject,
    grade: plan.grade || planForm.grade,
    session: plan.session || 'Session 1',
    updatedAt: now,
    lessonPlan: plan,
  };
}

/**
 * Updates the plan's entry, or makes one when it has none or that one is gone. Another tab may have changed the entry:
 * its changes stay, and where both changed the same part, this plan gets an entry of its own.
 */
export function lpSaveLessonPlan(): void {
  const { generatedLessonPlan: lessonPlan, currentSavedId, savedPlan } = state;
  if (!lessonPlan) return;
  // The texts in open editors belong to what the teacher saves.
  applyOpenEdits();
  const now = Date.now();
  const plans = savedPlans();
  const entry = plans.find(({ id }) => id === currentSavedId);
  const merged = entry && mergeEdits(JSON.parse(savedPlan), lessonPlan, readLessonPlan(entry.lessonPlan));
  if (merged) {
    Object.assign(entry, fieldsOf(merged, now));
    if (!store(plans)) return;
    openSaved(entry.id, merged);
    redraw();
    showMessage('Lesson plan updated.', 'ok');
    return;
  }
  const id = `lp_${now}`;
  const isStored = store([{ id, createdAt: now, ...fieldsOf(lessonPlan, now) }, ...plans]);
  openSaved(isStored ? id : null, lessonPlan);
  if (entry && isStored)
    showMessage(
      'The same part was changed in another tab too. Both plans are under "My Saved Lesson Plans".',
      'info',
    );
}

/** Back to the form and the saved plans. */
export function lpNewLessonPlan(): void {
  if (hasUnsavedPlan() && !confirm('The changes to this plan are not saved. Go on without them?')) return;
  openSaved(null, null);
  showMessage('');
  redraw();
  byId('lp-subject').focus();
}

export function lpDeleteSavedLessonPlan(id: string): void {
  if (!confirm('Are you sure you want to delete this saved lesson plan?')) return;
  const isDeleted = store(savedPlans().filter(entry => entry.id !== id));
  if (isDeleted && state.currentSavedId === id) openSaved(null, state.generatedLessonPlan);
}

export function lpLoadSavedLessonPlan(id: string): void {
  const entry = savedPlans().find(plan => plan.id === id);
  if (!isMap(entry?.lessonPlan)) return;
  const lessonPlan = readLessonPlan(entry.lessonPlan);
  lpOpenGenerator();
  openSaved(id, lessonPlan);
  state.planForm = {
    ...state.form,
    subject: lessonPlan.subject || onlyText(entry.subject),
    grade: lessonPlan.grade || onlyText(entry.grade),
    topic: lessonPlan.title || onlyText(entry.title),
    noOfSessions: String(lessonPlan.noOfSessions || 1),
    competency: lessonPlan.competency,
    learningObjectives: '',
  };
  if (!state.isFormTyped) state.form = { ...state.planForm };
  redraw();
  goToPlan();
}
