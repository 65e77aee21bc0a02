/*
 * Turns the typed form into a lesson plan by way of the AI service, then shows and saves it. A run
 * checks the required fields, finds a key, marks the page busy and waits for the reply. A failure
 * ends as a message over the untouched form, while a success replaces the open plan. The busy mark
 * in the shared state keeps a second run from starting.
 */
import { askAi } from '../../core/api/ai-request';
import { getGeminiKey } from '../../core/device/ai-keys';
import { readKey } from '../../core/device/browser-storage';
import { TEACHER_KEYS } from '../../core/device/teacher-keys';
import { page } from '../../core/page';
import { isKeyRefusal, refusedRequest, withAdvice } from '../../domain/ai-advice';
import { messageOf } from '../../domain/basics/errors';
import { hasLesson, type LessonPlan, PLAN_PARTS, readLessonPlan } from '../../domain/documents/lesson-plan';
import { fromReply, recordOf, textOf } from '../../domain/documents/values';
import { goToPlan, redraw, showBusy, showMessage } from './draw';
import { hasUnsavedPlan } from './editing';
import { lpSaveLessonPlan } from './saving';
import { state } from './state';

async function askForPlan(apiKey: string): Promise<LessonPlan> {
  const { ok, status, reply } = await askAi('lesson-plan-generate', {
    ...state.form,
    provider: 'google-user',
    apiKey,
  });
  const { error, success, lessonPlan: sent } = recordOf(reply);
  // Comes before the plan is read, so that the service's own error text reaches the teacher.
  if (!ok) throw refusedRequest(textOf(error), status);
  const lessonPlan = readLessonPlan(fromReply(sent));
  // A reply with a good status can still report failure or hold no lesson.
  if (!success || !hasLesson(lessonPlan)) throw new Error('Invalid lesson plan response from server');
  return lessonPlan;
}

function emptyParts({ sections }: LessonPlan): string[] {
  // Without any sections, all parts count as empty.
  if (!sections.length) return Object.values(PLAN_PARTS);
  return sections
    .filter(({ content, teacherStudentDialogue }) => !content.trim() && !teacherStudentDialogue.length)
    .map(({ label, key }) => label || key);
}

function askForKey(isRefused = false): void {
  if (page.SharedApiKey) page.SharedApiKey.openGuideModal(() => showMessage(''), isRefused);
  else alert('Please paste your Gemini API key to generate your lesson plan.');
}

export async function lpGenerateLessonPlan(): Promise<void> {
  if (state.isLoading) return;
  if (!state.form.subject.trim() || !state.form.topic.trim())
    return showMessage('Subject and Topic are required.');
  showMessage('');
  const apiKey = getGeminiKey() || readKey('localStorage', TEACHER_KEYS.pptGeminiKey);
  if (!apiKey) return askForKey();
  showBusy(true);
  // Copied before the wait, because the form can change while the request runs and the plan must
  // keep the values it was asked with.
  const planForm = { ...state.form };
  try {
    const lessonPlan = await askForPlan(apiKey);
    // A saved plan may have been opened and edited meanwhile.
    if (hasUnsavedPlan()) lpSaveLessonPlan();
    // Clearing the id makes the next save add an entry. This must follow the save above, which
    // still needs the old id.
    Object.assign(state, { generatedLessonPlan: lessonPlan, currentSavedId: null, planForm });
    redraw();
    goToPlan();
    // She may have begun the next one meanwhile.
    state.isFormTyped = JSON.stringify(state.form) !== JSON.stringify(planForm);
    lpSaveLessonPlan();
    const emptyLabels = emptyParts(lessonPlan);
    if (emptyLabels.length && state.currentSavedId)
      showMessage(`The AI left these parts empty: ${emptyLabels.join('; ')}.`, 'info');
  } catch (error) {
    showMessage(messageOf(error) ? withAdvice(error) : 'Failed to generate lesson plan. Please try again.');
    // The guide opens on top of the message and clears it through its callback.
    if (isKeyRefusal(error)) askForKey(true);
  } finally {
    showBusy(false);
  }
}
