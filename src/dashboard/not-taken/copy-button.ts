/*
 * Copies a text and reports the outcome in a toast and, if a button is given, on the button
 * itself. The button's label is parked in a detached span while "Copied!" stands in its place,
 * then moved back.
 */
import check from 'icon:check';
import { html, render } from 'lit-html';
import { copyToClipboard } from '../../core/files/clipboard';
import { showToastNotification } from '../../ui/messages';

const SHOWN_MS = 2200;

interface Feedback {
  /** the button's own label, kept whole because a template may still write to it */
  label: HTMLElement;
  timer?: ReturnType<typeof setTimeout>;
}

const feedbackOn = new WeakMap<HTMLElement, Feedback>();

function showCopied(button: HTMLElement): void {
  let feedback = feedbackOn.get(button);
  if (!feedback) {
    const copied = document.createElement('span');
    render(html`${check} <span class="copied-text">Copied!</span>`, copied);
    feedback = { label: document.createElement('span') };
    // Moves the nodes themselves, so listeners and template bindings on them survive.
    feedback.label.append(...button.childNodes);
    button.append(copied);
    button.classList.add('copied');
    feedbackOn.set(button, feedback);
  }
  // Another press restarts the wait but keeps the parked label; otherwise "Copied!" would be saved
  // as the label.
  clearTimeout(feedback.timer);
  feedback.timer = setTimeout(() => {
    button.replaceChildren(...feedback.label.childNodes);
    button.classList.remove('copied');
    feedbackOn.delete(button);
  }, SHOWN_MS);
}

/** Puts a text on the clipboard, and says whether it got there. */
export async function copyTextWithFeedback(
  text: string,
  button?: HTMLElement | null,
  message = 'Copied to clipboard!',
): Promise<void> {
  if (!(await copyToClipboard(text))) {
    showToastNotification('Nothing was copied: this browser refused the clipboard.', 'error');
    return;
  }
  if (button) showCopied(button);
  showToastNotification(`📋 ${message}`, 'success');
}
