/*
 * Starts the weekly plan page: it publishes the handlers, sets up the engine and the attachments,
 * redraws the matrix as details are typed, and guards against losing work. Kept work is brought
 * back last, when the controls are ready.
 */
import { keepWhileHidden } from '../../core/device/keep-while-hidden';
import { TEACHER_KEYS } from '../../core/device/teacher-keys';
import { publish } from '../../core/page';
import { weeklyHeading } from '../../domain/documents/weekly-plan';
import { askBeforeLeaving } from '../../ui/ask-before-leaving';
import { byId } from '../../ui/elements';
import { namePrints } from '../../ui/print/print-title';
import { clearFile, removeRefImage, startAttachments } from './attachments';
import { closeApiModal, openApiModal, startEngine, toggleProviderUI, toggleShowKey } from './engine';
import { exportToWord } from './export';
import { bringBack, handleGenerate, workToKeep } from './generate';
import { drawRows } from './matrix';
import { isTyped, keepPlanDetails, planDetails, state } from './state';

publish({
  handleGenerate,
  exportToWord,
  toggleProviderUI,
  toggleShowKey,
  openApiModal,
  closeApiModal,
  clearFile,
  removeRefImage,
});

export function startWeeklyPlan(): void {
  startEngine();
  startAttachments();
  for (const detail of document.querySelectorAll('[id^="f-"]')) detail.addEventListener('input', drawRows);
  byId('f-competency').addEventListener('change', keepPlanDetails);
  namePrints(
    () => state.generatedData && `${weeklyHeading(planDetails())} - ${state.generatedData.lessonName}`,
  );
  // Leaving is questioned while a request runs too, since its reply would be lost.
  askBeforeLeaving(() => state.isUnsaved || state.status === 'generating' || isTyped());
  const kept = keepWhileHidden(TEACHER_KEYS.weeklyPlan, workToKeep);
  // Filling the fields by script fires no input event, so the listeners above don't draw the plan;
  // bringBack does that itself.
  if (kept) bringBack(kept);
}
