/*
 * Shows one status line with an icon, and marks a button and that line as busy while a piece of
 * work runs. Messages share one element and one pending hide, so a new message replaces the old
 * one along with its timer.
 */
import check from 'icon:circle-check';
import information from 'icon:circle-info';
import cross from 'icon:circle-xmark';
import warning from 'icon:triangle-exclamation';
import { html, render } from 'lit-html';
import { byId } from '../../ui/elements';
import { busyButton } from '../../ui/waiting/submit-button';
import { whenSeenFor } from '../../ui/when-seen';

export const spinner = html`<span class="spinner" aria-hidden="true"></span>`;

const LOOKS = {
  success: { look: 'ok', icon: check },
  warning: { look: 'warn', icon: warning },
  error: { look: 'danger', icon: cross },
  info: { look: 'info', icon: information },
  busy: { look: 'info', icon: spinner },
};

let cancelHiding = () => {};

function hideStatus(): void {
  byId('status-indicator').hidden = true;
}

/** A `busy` line stays until the next message; every other goes after five seconds. */
export function showStatusMessage(message: string, type: keyof typeof LOOKS = 'info'): void {
  const line = byId('status-indicator');
  line.className = `notice ${LOOKS[type].look}`;
  line.hidden = false;
  render(html`${LOOKS[type].icon}<span>${message}</span>`, line);
  // Otherwise the five seconds of the message before could run out and hide this one early.
  cancelHiding();
  if (type !== 'busy') cancelHiding = whenSeenFor(5000, hideStatus);
}

/** Shows on a button and in the status line that its work is running. */
export async function whileLoading<T>(
  id: string,
  message: string,
  work: () => Promise<T>,
  label = message,
): Promise<T> {
  const release = busyButton(byId<HTMLButtonElement>(id), label);
  showStatusMessage(message, 'busy');
  try {
    // Without the await, the button would be released and the line hidden while the work still
    // runs.
    return await work();
  } finally {
    release();
    // This also hides a message that the work itself has shown, so a caller reports the outcome
    // after whileLoading has settled.
    hideStatus();
  }
}
