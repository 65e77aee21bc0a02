import { KEY_SIGN } from '../../../domain/question-format/printed-tests/choices';
import { readPrintedTest, withAnswerKey } from '../../../domain/question-format/printed-tests/printed-test';
import { hasKeyword } from '../../../domain/question-format/question-types';
import { escapeHtml } from '../../../ui/helpers';
import { areaType, builderPages, numberOf, pagesContainer, questionArea, typeOf } from './builder-pages';
import { clipboardText } from './clipboard-text';
import { appendPage, choosePageType, switchPage } from './page-builder';

/** By command, so that Undo takes it back, and as HTML: Chromium's `insertText` takes a second for each hundred lines. */
function insert(text: string): boolean {
  // A line break at the end counts for nothing in HTML.
  const html = escapeHtml(text).replace(/\n/g, '<br>').replace(/<br>$/, '$&$&');
  return (
    document.execCommand(text ? 'insertHTML' : 'delete', false, html) ||
    document.execCommand('insertText', false, text)
  );
}

/** The pages that pasted tests have added, each with the area they were pasted into and what pasting has written there. */
const added = new WeakMap<HTMLElement, { beside: HTMLTextAreaElement; texts: string[] }>();
/** If somebody has changed such a page, it stays. */
const isUnchanged = (page: HTMLElement) => added.get(page)?.texts.includes(questionArea(page).value) === true;

/** The questions of a text with their choices, but without their answers */
const questionsIn = (text: string): string[] =>
  text.replace(/\s*\[correct\]$/gim, '').match(/^(?:Q|ID|FILL|ENUM):.*(?:\n[A-H]\).*)*/gim) ?? [];

/** A lesson that was opened again doesn't know which of its pages came from one test, so the last copy can still be there. */
function warnOfRepeats(pasted: string[], elsewhere: Map<HTMLElement, string>): void {
  const repeats = [...elsewhere].filter(([, text]) => questionsIn(text).some(one => pasted.includes(one)));
  const names = repeats.map(([page]) => `Page ${numberOf(page)}`).join(', ');
  if (names)
    alert(
      `⚠️ Students would get some questions twice: ${names} had them already.\n\nRemove there what you don't need.`,
    );
}

/** Pastes what the clipboard's plain text lacks, and puts a printed test into the text format. Undo brings it back. */
export function pasteQuestions(event: ClipboardEvent): void {
  const data = event.clipboardData;
  let area = event.target as HTMLTextAreaElement;
  const page = area.closest<HTMLElement>('.assessment-page');
  if (!data || !page || !area.matches('textarea')) return;
  const copied = clipboardText(data).replace(/\r\n?/g, '\n');
  const text = copied.replaceAll(KEY_SIGN, '');
  const keyed = withAnswerKey(area.value, text, reason => {
    event.preventDefault();
    const count = questionsIn(area.value).length;
    const here =
      typeOf(page) === 'enumeration'
        ? 'write the answers below their questions'
        : `paste “Answer Key” and below it one answer for each of the ${count} questions of this page`;
    // A test that is pasted beside its first copy would ask everything twice.
    const how = `Delete the test from all pages and paste it again with its key below it, or ${here}.`;
    alert(`⚠️ This key was not used: ${reason}.\n\n${how}`);
  });
  if (event.defaultPrevented) return;
  if (keyed) {
    event.preventDefault();
    const isAsPasted = isUnchanged(page);
    area.select();
    insert(keyed);
    if (isAsPasted) added.get(page)!.texts.push(area.value);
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
  const kept = area.value.slice(0, area.selectionStart) + area.value.slice(area.selectionEnd);
  const replaced = kept.trim() ? [] : builderPages().filter(other => added.get(other)?.beside === area);
  // Chromium can't redo a text that ends with a line break and stands in another's place.
  const pasted = area.value && !kept.trim() ? text.trimEnd() : text;
  const texts = [area.value];
  area.oninput = null;
  if (!insert(above + pasted)) return;
  event.preventDefault();
  if (!parts.size) return;
  texts.push(area.value);
  const own = areaType(typeOf(page));
  area.setSelectionRange(start, start + pasted.trimEnd().length);
  insert(parts.get(own) ?? '');
  const end = area.selectionEnd + pasted.length - pasted.trimEnd().length;
  area.setSelectionRange(end, end);
  texts.push(area.value);
  const questions = [...parts.values()].flatMap(questionsIn);
  parts.delete(own);
  const others = [...parts].map(([type, text]) => appendPage(type, text));
  for (const other of others) added.set(other, { beside: area, texts: [questionArea(other).value] });

  /** The pages that belong to each of the texts. */
  const pages = [replaced, [], others];
  let shown = 0;
  const show = (next: number) => {
    for (const other of pages[shown].filter(isUnchanged)) other.remove();
    pagesContainer().append(...pages[next].filter(other => !other.isConnected));
    shown = next;
    switchPage(numberOf(page));
  };
  show(2);
  area.oninput = event => {
    const next = shown + ((event as InputEvent).inputType === 'historyUndo' ? -1 : 1);
    if (texts[next] === area.value) show(next);
  };
  area.focus();
  const earlier = builderPages().filter(other => !others.includes(other));
  warnOfRepeats(questions, new Map(earlier.map(one => [one, one === page ? kept : questionArea(one).value])));
}
