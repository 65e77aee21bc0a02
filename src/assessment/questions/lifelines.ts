/*
 * Lets a student spend a credit to change an answer that has been locked. The request and its
 * confirmation are two separate steps joined by the pending index on page: the first stores it and
 * opens the dialog, the second reads it, takes the credit, unlocks the answer and draws the
 * question page again. Closing the dialog clears the index, so a cancelled request leaves nothing
 * to confirm.
 */
import heart from 'icon:heart';
import { html, render } from 'lit-html';
import { page } from '../../core/page';
import { saveQuickly } from '../../core/session/save-session';
import { currentSession } from '../../core/session/session';
import { unlock } from '../../domain/attempts/attempt';
import { hideDialog, showDialog } from '../../ui/dialogs/dialog';
import { byId, findById, updateElementText } from '../../ui/elements';
import { showToastNotification } from '../../ui/messages';
import { noteChange } from '../attempt/save-state';

declare module '../../core/page' {
  interface PageOperations {
    /** the question whose lifeline is being asked for */
    _pendingLifelineIndex: number | null;
  }
}

page._pendingLifelineIndex = null;

export function updateLifelineDisplay(): void {
  const holder = findById('lifeline-counter-container');
  if (!holder) return;
  const { assessmentStarted, showingResults, lifelineCredits: creditsLeft } = currentSession;
  holder.hidden = !assessmentStarted || showingResults;
  if (holder.hidden) return;
  render(
    html`<span
      id="lifeline-counter"
      class="badge ${creditsLeft > 0 ? 'danger' : ''}"
      title="${creditsLeft} Lifeline Credit(s) remaining to change locked answers"
      >${heart} Lifelines: <span id="lifeline-count-num">${creditsLeft}</span></span
    >`,
    holder,
  );
}

/** Asks in a dialog of the page: a box of the browser would take the focus, and count as a violation. */
export function useLifelineToUnlock(globalIndex: number): void {
  const creditsLeft = currentSession.lifelineCredits;
  if (creditsLeft <= 0) {
    showToastNotification('🚫 You have 0 Lifelines left! Locked answers cannot be changed.', 'error');
    return;
  }
  page._pendingLifelineIndex = globalIndex;
  updateElementText('lc-question-num', `Q${globalIndex + 1}`);
  // Shows what would remain, not what is there: with 3 credits the dialog says "2 left". Nothing
  // is deducted until the student confirms.
  updateElementText('lc-credits-after', `${creditsLeft - 1} left`);
  showDialog(byId('lifeline-confirm-modal'));
}

export function closeLifelineModal(): void {
  hideDialog(findById('lifeline-confirm-modal'));
  page._pendingLifelineIndex = null;
}

/** The answer stays, so that it can be set again unchanged. */
export function confirmUseLifeline(): void {
  // Read before the dialog is closed, because closing sets it back to null.
  const globalIndex = page._pendingLifelineIndex;
  closeLifelineModal();
  // Compared with null rather than tested for truth, since 0 is the index of the first question.
  if (globalIndex === null) return;
  const session = currentSession;
  const creditsLeft = session.lifelineCredits - 1;
  // Credits are counted again at confirmation. With 1 left the result is 0 and goes through; with
  // 0 it is -1 and nothing is changed.
  if (creditsLeft < 0) {
    showToastNotification('🚫 You have 0 Lifelines left!', 'error');
    return;
  }
  session.lifelineCredits = creditsLeft;
  session.lockedAnswers = unlock(session.lockedAnswers, globalIndex);
  updateLifelineDisplay();
  saveQuickly();
  noteChange();
  page.loadQuizPage(session.currentQuizPage || 1);
  // Looked up after the page has been loaded again, so that the focus goes to the card now in the
  // document.
  const card = findById(`question-card-${globalIndex}`);
  (
    card?.querySelector<HTMLElement>('input:checked') ?? card?.querySelector<HTMLElement>('input, textarea')
  )?.focus();
  showToastNotification(
    `❤️ 1 Lifeline Credit used. You can now change your answer for Question ${globalIndex + 1} (${creditsLeft} left).`,
    'info',
  );
}
