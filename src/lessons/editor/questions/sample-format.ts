import { copyToClipboard } from '../../../core/files/clipboard';
import type { PageType } from '../../../domain/question-format/question';
import { QUESTION_TYPES } from '../../../domain/question-format/question-types';

const COPIED_MS = 2000;

/** The button holds both its labels. */
function showCopied(button: HTMLElement, isCopied: boolean): void {
  const [label, copied] = button.children as HTMLCollectionOf<HTMLElement>;
  label.hidden = isCopied;
  copied.hidden = !isCopied;
  button.classList.toggle('ok', isCopied);
}

/** Puts a sample of the question text on the clipboard; the button that was pressed tells when it is there. */
export async function copySampleFormat(type: string, button?: HTMLElement): Promise<void> {
  const format = QUESTION_TYPES[type as PageType];
  if (!format) {
    alert('Sample format not found!');
    return;
  }
  if (!(await copyToClipboard(format.sample))) {
    alert('Failed to copy to clipboard. Please copy manually from the placeholder text.');
  } else if (button) {
    showCopied(button, true);
    setTimeout(() => showCopied(button, false), COPIED_MS);
  }
}
