import { clipboardText } from './clipboard-text';

/** Pastes into a page's text what the plain text of the clipboard lacks. */
export function pasteQuestions(event: ClipboardEvent): void {
  const data = event.clipboardData;
  if (!data) return;
  const text = clipboardText(data);
  // By command, so that Undo takes it back.
  if (text !== data.getData('text/plain') && document.execCommand('insertText', false, text)) {
    event.preventDefault();
  }
}
