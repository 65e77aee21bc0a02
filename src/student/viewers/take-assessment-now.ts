/*
 * Offers the assessment beside the video and takes the student from watching to its instructions.
 * Starting clears away the offer, the playback and the lesson sections, then saves the session
 * before the instructions appear; a session with a completed result gets that shown instead.
 */
import info from 'icon:circle-info';
import clipboard from 'icon:clipboard-check';
import { html } from 'lit-html';
import { page } from '../../core/page';
import { saveSession } from '../../core/session/save-session';
import { currentSession } from '../../core/session/session';
import { block } from '../../ui/block';
import { byId, findById } from '../../ui/elements';

export function showDocumentActionButtons(): void {
  // A repeated call would otherwise leave two blocks with the same id.
  findById('take-assessment-btn-bottom')?.remove();
  const offer = html`<p>${info} You can take the assessment anytime while watching</p>
    <button class="btn btn-primary btn-wide" type="button" data-action="startAssessmentFromButton">
      ${clipboard} Take Assessment Now
    </button>`;
  byId('video-section').append(block('take-assessment-btn-bottom', 'card stack', offer));
}

export function startAssessmentFromButton(): void {
  const { showingResults, completedResult, lessonExpired } = currentSession;
  // While results are showing but no completed result is held, the click does nothing.
  if (showingResults || completedResult) {
    if (completedResult) page.showResults(completedResult, Boolean(lessonExpired));
    return;
  }
  findById('take-assessment-btn-bottom')?.remove();
  page.stopAllVideoPlayback();
  for (const id of ['video-section', 'video-complete-section', 'materials-section']) {
    findById(id)?.toggleAttribute('hidden', true);
  }
  findById('modal-overlay')?.classList.remove('active');
  currentSession.isRewatching = false;
  saveSession();
  page.showAssessmentInstructions();
}
