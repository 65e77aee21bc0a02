/*
 * Sends the open plan out as copied text, a text file, a printed sheet or material for the
 * presentation generator. Each way starts from editedPlan, so text in open editors is included
 * without being saved, and nothing happens when no plan is open. The form the plan was made from
 * goes along to supply details.
 */
import { writeKey } from '../../core/device/browser-storage';
import { TEACHER_KEYS } from '../../core/device/teacher-keys';
import { copyToClipboard } from '../../core/files/clipboard';
import { download } from '../../core/files/download';
import { type PageOperations, page } from '../../core/page';
import { lessonPlanFileName, lessonPlanText } from '../../domain/documents/lesson-plan';
import { openPrintWindow } from '../../ui/print/print-window';
import { showMessage } from './draw';
import { editedPlan } from './editing';
import { planView } from './plan-view';
import printStyles from './print.css?inline';
import { state } from './state';

export async function lpCopyLessonPlan(): Promise<void> {
  const plan = editedPlan();
  if (!plan) return;
  if (await copyToClipboard(lessonPlanText(plan, state.planForm))) showMessage('Copied to clipboard!', 'ok');
  else showMessage('Failed to copy to clipboard.');
}

export function lpDownloadLessonPlan(): void {
  const plan = editedPlan();
  if (!plan) return;
  download(
    lessonPlanText(plan, state.planForm),
    lessonPlanFileName(plan, state.planForm),
    'text/plain;charset=utf-8',
  );
}

export function lpPrintLessonPlan(): void {
  const plan = editedPlan();
  const sheet =
    plan && openPrintWindow(`${plan.title || state.planForm.topic} - SIVRA Lesson Plan`, printStyles);
  if (!sheet) return;
  sheet.show(planView(plan, { isEditable: false }));
  // The timer calls print without its sheet, so print must not depend on "this".
  setTimeout(sheet.print, 300);
}

export function lpConvertToPPT(): void {
  const plan = editedPlan();
  if (!plan) return;
  const handoff = {
    text: lessonPlanText(plan, state.planForm),
    subject: plan.subject || state.planForm.subject,
    session: plan.session || 'Session 1',
  };
  // Partial because the presentation generator may not have published its operations yet.
  const { pptLoadLessonPlanForPPT, pptOpenGenerator }: Partial<PageOperations> = page;
  if (pptLoadLessonPlanForPPT) {
    pptLoadLessonPlanForPPT(handoff);
    return;
  }
  // Stored before the generator opens, so that the plan is already there when it starts.
  writeKey('sessionStorage', TEACHER_KEYS.lessonPlanHandoff, JSON.stringify(handoff));
  pptOpenGenerator?.();
  showMessage(
    'Switching to PPT generator. Please paste the lesson plan and click Generate Presentation.',
    'info',
  );
}
