import { askAi } from '../../core/api/ai-request';
import { getGeminiKey } from '../../core/device/ai-keys';
import { readKey } from '../../core/device/browser-storage';
import { TEACHER_KEYS } from '../../core/device/teacher-keys';
import { page } from '../../core/page';
import { withAdvice } from '../../domain/ai-advice';
import { messageOf } from '../../domain/basics/errors';
import { hasLesson, type LessonPlan, readLessonPlan } from '../../domain/documents/lesson-plan';
import { fromReply, recordOf, textOf } from '../../domain/documents/values';
import { goToPlan, redraw, showBusy, showMessage } from './draw';
import { hasUnsavedPlan } from './editing';
import { lpSaveLessonPlan } from './saving';
import { aimsInForm, state } from './state';

async function askForPlan(apiKey: string): Promise<LessonPlan> {
  const { ok, status, reply } = await askAi('lesson-plan-generate', {
    ...state.form,
    provider: 'google-user',
    apiKey,
  });
  const { error, success, lessonPlan: sent } = recordOf(reply);
  if (!ok) throw new Error(textOf(error || `API error: ${status}`));
  const lessonPlan = readLessonPlan(fromReply(sent));
  if (!success || !hasLesson(lessonPlan)) throw new Error('Invalid lesson plan response from server');
  return lessonPlan;
}

function askForKey(): void {
  if (page.SharedApiKey) page.SharedApiKey.openGuideModal();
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
  const aims = aimsInForm();
  try {
    const lessonPlan = await askForPlan(apiKey);
    state.usedAims = aims;
    // A saved plan may have been opened and edited meanwhile.
    if (hasUnsavedPlan()) lpSaveLessonPlan();
    Object.assign(state, { generatedLessonPlan: lessonPlan, currentSavedId: null });
    redraw();
    goToPlan();
    lpSaveLessonPlan();
  } catch (error) {
    const message = messageOf(error);
    showMessage(message ? withAdvice(message) : 'Failed to generate lesson plan. Please try again.');
  } finally {
    showBusy(false);
  }
}
