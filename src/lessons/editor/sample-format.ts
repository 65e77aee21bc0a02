import type { PageType } from '../../domain/question-format/question';
import { QUESTION_TYPES } from '../../domain/question-format/question-types';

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
  try {
    await navigator.clipboard.writeText(format.sample);
    if (!button) return;
    showCopied(button, true);
    setTimeout(() => showCopied(button, false), COPIED_MS);
  } catch (error) {
    console.error('❌ The clipboard refused the sample', error);
    alert('Failed to copy to clipboard. Please copy manually from the placeholder text.');
  }
}
