/*
 * Builds the notice above the score that tells a student whether the teacher has the result. The
 * session's completed result is looked up among the unsent ones: one found there gives a sending,
 * waiting or refused notice, and one not found there counts as arrived. `lastWaiting` carries over
 * from one call to the next, so that an arrival after a wait is announced more fully. Each
 * `unsent-changed` event draws the notice again.
 */
import { html, nothing, render, type TemplateResult } from 'lit-html';
import { isBeingSent, isOnDevice, type Unsent } from '../../core/outbox/outbox';
import { UNSENT_RESULT, type UnsentResult, unsentResultOf } from '../../core/outbox/unsent-result';
import { currentSession } from '../../core/session/session';
import type { Result } from '../../domain/results/result-types';

/** The result that was last seen waiting: its arrival is news. */
let lastWaiting: Result | null = null;

const whereKept = (id: string): string =>
  isOnDevice(UNSENT_RESULT, id)
    ? 'Your answers are safe on this device, also after you log out.'
    : 'This device could not store your answers: keep this page open until your teacher has them.';

function waitingNotice({ id, refused }: Unsent<UnsentResult>): TemplateResult {
  if (refused) {
    return html`<div class="notice danger">
      <strong>Your teacher does not have this result yet</strong>
      <p>It was refused: ${refused}</p>
      <p>It is kept on this device. Please show this page to your teacher.</p>
    </div>`;
  }
  return html`<div class="notice warn">
    <strong>Not sent yet</strong>
    <p>${whereKept(id)} They are sent when Ovrana Online is open here and you are online.</p>
  </div>`;
}

function notice(result: Result): TemplateResult | typeof nothing {
  if (result.isReset) {
    return html`<p class="notice info">
      Your teacher has reset this attempt. Log out and enter the lesson again to take it once more.
    </p>`;
  }
  const unsent = unsentResultOf(result.studentLrn, result.lessonId);
  if (unsent) {
    // After a failed try `cloudSaved` is false, so a retry keeps the waiting notice instead of
    // switching back to the spinner.
    if (isBeingSent(UNSENT_RESULT, unsent.id) && result.cloudSaved !== false) {
      return html`<p class="notice info">
        <span class="spinner" aria-hidden="true"></span> Sending your answers to your teacher… ${whereKept(unsent.id)}
      </p>`;
    }
    lastWaiting = result;
    return waitingNotice(unsent);
  }
  // Compares the object itself, not its contents: a result that was replaced by a copy, or a page
  // loaded again, gets the plain line below.
  if (lastWaiting === result) {
    return html`<div class="notice ok">
      <strong>✅ Automatically Synced!</strong>
      <p>Your score has been successfully saved to the cloud database.<br />Your teacher can now view your results.</p>
    </div>`;
  }
  return html`<p class="notice ok">Your teacher has your answers.</p>`;
}

/** Says above the score whether the teacher has the result. */
export function showSaveNotice(): void {
  const place = document.getElementById('cloud-save-warning');
  const { completedResult } = currentSession;
  // Rendering `nothing` clears an earlier notice once the session has no result.
  if (place) render(completedResult ? notice(completedResult) : nothing, place);
}

document.addEventListener('unsent-changed', showSaveNotice);
