/*
 * Shows two kinds of passing notices at the end of the page: a toast with a count, and a card with
 * one student's result. Both are filled before they are appended, and go by timer or by hand.
 * Toasts can stand side by side, while a new card takes the place of the last.
 */
import check from 'icon:circle-check';
import { html, render } from 'lit-html';
import { shownUsername } from '../../core/class-data/shown-username';
import type { DashboardMessage } from '../../core/device/channel';
import { percentage } from '../../domain/results/grading';

const TOAST_MS = 5000;
const CARD_MS = 10_000;
const LEAVING_MS = 500;

/** How many students have finished since the last look. */
export function showCompletionToast(count: number): void {
  const toast = document.createElement('div');
  toast.className = 'completion-toast';
  toast.setAttribute('role', 'status');
  const text =
    count === 1
      ? '✅ 1 student completed their assessment!'
      : `✅ ${count} students completed their assessments!`;
  // The timer still runs after the button was pressed; removing an element twice does no harm.
  const close = () => toast.remove();
  render(
    html`${check} <span>${text}</span>
      <button class="btn btn-quiet btn-icon" type="button" aria-label="Close" @click=${close}>×</button>`,
    toast,
  );
  document.body.append(toast);
  setTimeout(close, TOAST_MS);
}

/**
 * Any other submission type, or none, reads as submitted by hand.
 */
const WAYS: Record<string, string> = {
  timer: '⏰ Auto-submitted (Time Expired)',
  violation: '🚨 Auto-submitted (Max Violations)',
};

/** One student's result, as their page tells it to the dashboards of the same browser. */
export function showDashboardNotification(message: DashboardMessage): void {
  // The old card's timers hold their own element, so they can't take away the new one.
  document.getElementById('dashboard-notification')?.remove();
  const card = document.createElement('div');
  card.id = 'dashboard-notification';
  card.setAttribute('role', 'status');
  // Missing numbers count as 0, and a total of 0 is left blank after the slash: "0/".
  const count = Number(message.score || 0);
  const total = Number(message.total || 0);
  render(
    html`${check}
      <div>
        <strong>Assessment Completed!</strong>
        <p>${message.studentName} (${shownUsername(String(message.studentLrn))})</p>
        <p>Score: ${percentage(count, total)}% (${count}/${total || ''})</p>
        <p>${WAYS[String(message.submissionType)] ?? '✅ Manually submitted'}</p>
      </div>`,
    card,
  );
  card.addEventListener('click', () => card.remove());
  document.body.append(card);
  // The class is set at 10 s and the card removed at 10.5 s, which leaves half a second for the
  // leaving look.
  setTimeout(() => card.classList.add('leaving'), CARD_MS);
  setTimeout(() => card.remove(), CARD_MS + LEAVING_MS);
}
