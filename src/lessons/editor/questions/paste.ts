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

interface Pasted {
  text: string;
  /** what a test has added beside this text */
  pages: HTMLElement[];
}
/** The texts that an area has held before and after each paste, and which of them it holds. */
const histories = new WeakMap<HTMLTextAreaElement, { texts: Pasted[]; at: number }>();
/** What was written on an added page. If somebody has changed it, it stays. */
const written = new WeakMap<HTMLElement, string>();

function swapPages(from: HTMLElement[], to: HTMLElement[]): void {
  const isUnchanged = (page: HTMLElement) =>
    page.isConnected && questionArea(page).value === written.get(page);
  for (const page of from.filter(page => !to.includes(page) && isUnchanged(page))) {
    page.remove();
    page.hidden = true;
  }
  for (const page of to.filter(page => page.hidden)) {
    pagesContainer().append(page);
    page.hidden = false;
  }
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
  const isReplaced = !(area.value.slice(0, area.selectionStart) + area.value.slice(area.selectionEnd)).trim();
  const before = area.value;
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
  const others = [...parts].map(([type, questions]) => appendPage(type, questions));
  for (const other of others) written.set(other, questionArea(other).value);

  const history = histories.get(area) ?? { texts: [{ text: before, pages: [] }], at: 0 };
  histories.set(area, history);
  const { pages } = history.texts[history.at];
  const kept = isReplaced ? [] : pages;
  if (history.texts[history.at].text !== before) history.texts[++history.at] = { text: before, pages };
  const formatted = { text: area.value, pages: [...kept, ...others] };
  history.texts.splice(++history.at, Infinity, { text: pasted, pages: kept }, formatted);
  history.at++;
  swapPages(pages, kept);
  area.oninput = event => {
    const next = history.at + ((event as InputEvent).inputType === 'historyUndo' ? -1 : 1);
    if (history.texts[next]?.text !== area.value) return;
    swapPages(history.texts[history.at].pages, history.texts[next].pages);
    history.at = next;
    switchPage(numberOf(page));
  };
  switchPage(numberOf(page));
  area.focus();
}
