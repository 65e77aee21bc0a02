import { KEY_SIGN } from '../../../domain/question-format/printed-tests/choices';
import { readPrintedTest, withAnswerKey } from '../../../domain/question-format/printed-tests/printed-test';
import { hasKeyword } from '../../../domain/question-format/question-types';
import { escapeHtml } from '../../../ui/helpers';
import { areaType, numberOf, pagesContainer, questionArea, typeOf } from './builder-pages';
import { clipboardText } from './clipboard-text';
import { appendPage, choosePageType, switchPage } from './page-builder';

/**
 * By command, so that Undo takes it back. In Chromium `insertText` takes a second for each hundred lines; as HTML the same
 * text is there at once.
 */
function insert(text: string): boolean {
  // A line break at the end counts for nothing in HTML.
  const html = escapeHtml(text).replace(/\n/g, '<br>').replace(/<br>$/, '$&$&');
  return (
    document.execCommand(text ? 'insertHTML' : 'delete', false, html) ||
    document.execCommand('insertText', false, text)
  );
}

/**
 * Pastes into a page's questions what the clipboard's plain text lacks, and puts a printed test into the text format.
 * The test is pasted first, so that Undo brings it back as it was written.
 */
export function pasteQuestions(event: ClipboardEvent): void {
  const data = event.clipboardData;
  let area = event.target as HTMLTextAreaElement;
  const page = area.closest<HTMLElement>('.assessment-page');
  if (!data || !page || !area.matches('textarea')) return;
  const copied = clipboardText(data).replace(/\r\n?/g, '\n');
  const text = copied.replaceAll(KEY_SIGN, '');
  const keyed = withAnswerKey(area.value, text);
  if (keyed) {
    event.preventDefault();
    area.select();
    insert(keyed);
    return;
  }
  const isNewLine = /(^|\n)\s*$/.test(area.value.slice(0, area.selectionStart));
  const isBetweenLines = isNewLine || /^\s*(\n|$)/.test(area.value.slice(area.selectionEnd));
  const parts =
    isBetweenLines && !hasKeyword(text) ? readPrintedTest(copied, areaType(typeOf(page))) : new Map();
  if (!parts.size && text === data.getData('text/plain').replace(/\r\n?/g, '\n')) return;

  const [first] = parts.keys();
  if (first && !parts.has(areaType(typeOf(page))) && !area.value.trim()) {
    choosePageType(page, first);
    area = questionArea(page);
    area.focus();
  }
  const above = parts.size && !isNewLine ? '\n\n' : '';
  const start = area.selectionStart + above.length;
  area.oninput = null;
  if (!insert(above + text)) return;
  event.preventDefault();
  if (!parts.size) return;
  const pasted = area.value;
  const own = areaType(typeOf(page));
  area.setSelectionRange(start, start + text.trimEnd().length);
  insert(parts.get(own) ?? '');
  const end = area.selectionEnd + text.length - text.trimEnd().length;
  area.setSelectionRange(end, end);
  parts.delete(own);
  const others = [...parts].map(([type, written]) => appendPage(type, written));
  const formatted = area.value;
  let undone: HTMLElement[] = [];
  // Who pastes a test again after Undo must not get its other pages twice.
  area.oninput = () => {
    if (area.value === pasted && !undone.length) {
      undone = others.filter(other => questionArea(other).value === parts.get(typeOf(other)));
      for (const other of undone) other.remove();
    } else if (area.value === formatted) pagesContainer().append(...undone.splice(0));
    else return;
    switchPage(numberOf(page));
  };
  switchPage(numberOf(page));
  area.focus();
}
