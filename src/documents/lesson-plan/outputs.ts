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
  if (await copyToClipboard(lessonPlanText(plan, state.form))) showMessage('Copied to clipboard!', 'ok');
  else showMessage('Failed to copy to clipboard.');
}

export function lpDownloadLessonPlan(): void {
  const plan = editedPlan();
  if (!plan) return;
  download(
    lessonPlanText(plan, state.form),
    lessonPlanFileName(plan, state.form),
    'text/plain;charset=utf-8',
  );
}

export function lpPrintLessonPlan(): void {
  const plan = editedPlan();
  const sheet = plan && openPrintWindow(`${plan.title || state.form.topic} - SIVRA Lesson Plan`, printStyles);
  if (!sheet) return;
  sheet.show(planView(plan, { isEditable: false }));
  setTimeout(sheet.print, 300);
}

export function lpConvertToPPT(): void {
  const plan = editedPlan();
  if (!plan) return;
  const handoff = {
    text: lessonPlanText(plan, state.form),
    subject: plan.subject || state.form.subject,
    session: plan.session || 'Session 1',
  };
  const { pptLoadLessonPlanForPPT, pptOpenGenerator }: Partial<PageOperations> = page;
  if (pptLoadLessonPlanForPPT) {
    pptLoadLessonPlanForPPT(handoff);
    return;
  }
  writeKey('sessionStorage', TEACHER_KEYS.lessonPlanHandoff, JSON.stringify(handoff));
  pptOpenGenerator?.();
  showMessage(
    'Switching to PPT generator. Please paste the lesson plan and click Generate Presentation.',
    'info',
  );
}
