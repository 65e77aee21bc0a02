/*
 * Puts the next step on the lesson page: a button to the assessment, or a notice once the lesson
 * has expired. The two button functions check the expiry and fall back to the same notice. Showing
 * the notice also renews the lesson in the background, and if it turns out to be open again, the
 * whole lesson page is loaded anew.
 */
import clipboard from 'icon:clipboard-check';
import { html } from 'lit-html';
import { page } from '../../core/page';
import { isLessonExpired } from '../../core/platform-time';
import { renewLesson } from '../../core/session/renew-lesson';
import { currentSession } from '../../core/session/session';
import { formatDay, lessonEnd } from '../../domain/basics/dates';
import { block } from '../../ui/block';
import { byId, findById } from '../../ui/elements';

/**
 * Placed before the section and not inside it, so the element is visible even while the materials
 * are hidden.
 */
const placeAboveMaterials = (element: HTMLElement): void => byId('materials-section').before(element);

const takeAssessment = (id: string) =>
  block(
    id,
    'next-step',
    html`<button class="btn btn-primary btn-wide" type="button" data-action="showAssessmentInstructions">
      ${clipboard} Take Assessment
    </button>`,
  );

/** A button that stands already stays: a thumb or the focus may be on it. */
export function showTakeAssessmentButtonBelowVideo(): void {
  // Looked up before the expiry check, since both branches need it: an expired lesson loses the
  // button, an open one gets it only if it is missing.
  const button = findById('video-take-assessment-btn');
  if (isLessonExpired(currentSession.lesson)) {
    button?.remove();
    showExpiredLessonMessage();
  } else if (!button) findById('video-section')?.append(takeAssessment('video-take-assessment-btn'));
}

export function showDocumentTakeAssessmentButton(): void {
  // The old button needs no removal here, because showExpiredLessonMessage takes it away itself.
  if (isLessonExpired(currentSession.lesson)) showExpiredLessonMessage();
  else if (!findById('document-take-assessment-btn')) {
    placeAboveMaterials(takeAssessment('document-take-assessment-btn'));
  }
}

/** The teacher may have extended the lesson since this page read it. */
async function openIfExtended(): Promise<void> {
  // The session and its lesson are held from before the wait, so that the result can be compared
  // with what was there.
  const session = currentSession;
  const { lesson } = session;
  await renewLesson(session);
  // The same lesson object means that nothing new was read. The expiry check also prevents a
  // circle: loading the page for a lesson that is still expired would show the notice, which would
  // renew the lesson again.
  if (session.lesson !== lesson && !isLessonExpired(session.lesson)) page.loadLessonPage();
}

export function showExpiredLessonMessage(): void {
  // The notice takes the place of the button, and an earlier notice goes first so that repeated
  // calls leave only one.
  findById('document-take-assessment-btn')?.remove();
  findById('expired-lesson-message')?.remove();
  // Without a lesson or an end date there is nothing to format, and the notice says N/A.
  const end = currentSession.lesson && lessonEnd(currentSession.lesson);
  const message = html`
    <h2><span aria-hidden="true">📅</span> Lesson Has Expired</h2>
    <p>
      This lesson expired on <strong>${end ? formatDay(end) : 'N/A'}</strong>.<br />You can still view the
      learning materials, but the assessment is no longer available.
    </p>
    <p><strong>⚠️ Assessment Period Closed - No submissions accepted</strong></p>
  `;
  placeAboveMaterials(block('expired-lesson-message', 'notice warn plain stack', message));
  // Not awaited: the notice stands at once and stays unless the renewed lesson proves to be open.
  void openIfExtended();
}
