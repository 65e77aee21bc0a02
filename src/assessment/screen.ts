import { page } from '../core/page';
import { currentSession } from '../core/session/session';
import { findById, updateElementText } from '../ui/elements';

/** Whether the student sees the questions now: judged by what is rendered, whoever showed or hid it. */
export const areQuestionsOnDisplay = (): boolean =>
  Boolean(findById('assessment-section')?.getClientRects().length);

/** Clears the lesson page for the questions: every way into a running attempt does the same. */
export function showQuestionScreen(): void {
  page.stopAllVideoPlayback();
  for (const id of ['video-section', 'video-complete-section', 'materials-section']) {
    findById(id)?.toggleAttribute('hidden', true);
  }
  // A running attempt is also drawn again under an open dialog, which keeps its backdrop.
  if (!document.querySelector('.modal.active')) findById('modal-overlay')?.classList.remove('active');
  for (const button of document.querySelectorAll('[id*="take-assessment"]')) button.remove();
  updateElementText('lesson-status', 'Assessment in Progress');
  const { name, lrn } = currentSession.student ?? {};
  updateElementText('attempt-student', name || lrn || '');
  findById('assessment-section')?.toggleAttribute('hidden', false);
}

/** The class hides Logout and the phone's bottom bar, which would lead out of the attempt. */
export function enterAssessmentMode(): void {
  if (document.body.classList.contains('in-assessment')) return;
  document.body.classList.add('in-assessment');
  page.closeStudentLogoutModal?.();
}
