import { asksForUnderlined } from '../../../domain/html-tags';
import {
  areAnswers,
  isAnswerKey,
  readPrintedTest,
  takesPrintedTest,
  withAnswerKey,
  withoutKeyTitle,
} from '../../../domain/question-format/printed-test';
import { QUESTION_TYPES } from '../../../domain/question-format/question-types';
import { begins, oneLine } from '../../../domain/question-format/reading';
import { escapeHtml } from '../../../ui/helpers';
import { pageReading, typeOf } from './builder-pages';
import { clipboardText } from './clipboard-text';

/** By command, so that Undo takes it back, and as HTML: Chromium's `insertText` takes a second for each hundred lines. */
function insert(area: HTMLTextAreaElement, text: string): boolean {
  const html = escapeHtml(text).replace(/\n/g, '<br>').replace(/<br>$/, '$&$&');
  // A line break at the end counts for nothing in HTML, and Chromium can't undo two at the end of the whole text.
  const endsText = text.endsWith('\n') && area.selectionEnd === area.value.length;
  if (!endsText && document.execCommand('insertHTML', false, html)) return true;
  // Chromium's Undo takes back in one step what is typed and inserted, until something sets the selection.
  const beginUndoStep = () => area.setSelectionRange(area.selectionStart, area.selectionEnd);
  beginUndoStep();
  const isInserted = document.execCommand('insertText', false, text);
  beginUndoStep();
  return isInserted;
}

/** Chromium's Redo loses a text that is replaced whole, and its Undo mixes up one without a line break behind it. */
function pasteKey(area: HTMLTextAreaElement, keyed: string): void {
  area.selectionStart = area.value.length;
  if (!area.value.endsWith('\n')) insert(area, '\n');
  const { value } = area;
  const end = value.trimEnd().length;
  let start = 0;
  while (start < end && value[start] === keyed[start]) start += 1;
  area.setSelectionRange(start, end);
  insert(area, keyed.slice(start).trimEnd());
  area.selectionStart = area.value.length;
  // Undo selects what it brings back, and the next paste would replace that.
  area.addEventListener('input', () => {
    const selected = area.selectionEnd - area.selectionStart;
    if (selected && selected === end - start && area.value === value) area.selectionStart = value.length;
  });
}

/** What lines of a test begin with, unlike "3.5" and "a.m.". A story has none such. */
const LINE_OF_A_TEST = /^\W*(?:(?:\d{1,3}|[a-e]|[IVX]+)[.)](?!\d|\w\.)|(?:Q|ID|FILL|ESSAY|ANSWER):)/im;

/** The end of a whole line, unlike that of "A) Jose ", "Rizal/", 'said "', "B)" and "ANSWER:" */
const FINISHED_LINE = /(?<!\s|\S[/|]|[(“‘]|\s["']|(?:^|\n)\W*(?:\w{1,2}[.)]+|\w+:))$/;
/** A word can belong to "Solve:", "re-", "y =" and "₱", but not to a choice that is a sign: "A) –" */
const OPEN_END = /(?<!\n\w[.)]\s*)[,:;=+–—-]$|[₱$]$/;
/** What can stand on a line of its own, unlike "²", "/warm", " or snow" and "[correct]" */
const NEXT_LINE = /^(?=.{5})(?! \S|[/,.;:!?)%°=+×]|\[correct)/s;

/** Pastes what the clipboard's plain text lacks too, and puts a printed test into the text format. */
export function pasteQuestions(event: ClipboardEvent): void {
  const data = event.clipboardData;
  const area = event.target as HTMLTextAreaElement;
  const page = area.closest<HTMLElement>('.assessment-page');
  if (!data || !page || !area.matches('textarea')) return;
  const plain = data.getData('text/plain').replace(/\r\n?/g, '\n');
  const type = typeOf(page);
  const copied = clipboardText(plain, data.getData('text/html'), {
    withUnderlined: asksForUnderlined(area.value + plain),
    // Even one word brings the list along that it was copied from, and the lines of an enumeration are answers.
    withNumbers: plain.trim().includes('\n') && type !== 'enumeration',
  });
  const text = takesPrintedTest(type) ? withoutKeyTitle(copied) : copied;

  const before = area.value.slice(0, area.selectionStart);
  const after = area.value.slice(area.selectionEnd);
  const heading = before.slice(before.trimEnd().lastIndexOf('\n') + 1);
  const isBelowHeading = isAnswerKey(heading) && !/\d[.)]\s*\S/.test(heading);
  const lacksAnswers = pageReading(page).problems.some(({ isUnanswered }) => isUnanswered);
  const isKey = isAnswerKey(text) || (isBelowHeading && areAnswers(text, type, lacksAnswers));
  if (isKey && takesPrintedTest(type)) {
    event.preventDefault();
    const questions = isBelowHeading ? (before.slice(0, -heading.length) + after).trimEnd() : area.value;
    pasteKey(area, withAnswerKey(questions, isAnswerKey(text) ? text : `${heading.trim()}\n${text}`));
    return;
  }

  const line = before.slice(before.lastIndexOf('\n') + 1).trim();
  const { keyword } = QUESTION_TYPES[type];
  const hasSentence = /\n|[.!?]["”]?$/.test(text);
  if (line.toUpperCase() === keyword && /^.*\S/.test(after) && hasSentence && !LINE_OF_A_TEST.test(text)) {
    // A question is one line.
    if (insert(area, oneLine(text) + (/^[\s,.:;!?]/.test(after) ? '' : ' '))) event.preventDefault();
    return;
  }

  const startsLine = /(^|\n)\s*$/.test(before);
  const endsLine = /^\s*(\n|$)/.test(after);
  const written = startsLine || endsLine ? readPrintedTest(text, type) : text;
  const above = startsLine ? '' : '\n\n';
  if (written === text) {
    const isQuestion = begins(text.trim(), keyword);
    // Word ends a whole line in a line break, but sheets do so with a cell's words. A line begins with a capital letter.
    const isWholeLine = LINE_OF_A_TEST.test(text) || /^[\W\d_]*[A-Z].{4,}\n/.test(text);
    const beginsLine = isWholeLine || (!OPEN_END.test(before) && NEXT_LINE.test(text));
    const isNextLine = endsLine && FINISHED_LINE.test(before) && beginsLine;
    let piece = isQuestion || isNextLine ? above + text.trimStart() : text;
    if (isQuestion && begins(after, keyword)) piece = `${piece.trimEnd()}\n\n`;
    if (piece !== plain && insert(area, piece)) event.preventDefault();
    return;
  }
  const below = endsLine ? '' : '\n\n';
  if (!insert(area, above + text.trim() + below)) return;
  event.preventDefault();
  // In a second step, so that Undo brings back what was pasted.
  area.setSelectionRange((before + above).length, area.value.length - (below + after).length);
  insert(area, written.trim());
}

/** The field of the form that a dragged text comes from. What is moved within it is no paste. */
let draggedFrom: EventTarget | null = null;

export function noteDragSource({ type, target }: DragEvent): void {
  draggedFrom = type === 'dragstart' ? target : null;
}

let droppedHtml = '';

/** Only the drop itself shows the HTML; where the text goes is known a moment later. */
export function readDrop({ dataTransfer }: DragEvent): void {
  droppedHtml = dataTransfer!.getData('text/html');
}

/** Phone keyboards type a copied text all at once, without a paste. One from elsewhere may be dropped. */
export function pasteInsertedText(event: InputEvent): void {
  const isDropped = event.inputType === 'insertFromDrop' && event.target !== draggedFrom;
  if (!event.data || !(isDropped || (event.inputType === 'insertText' && event.data.includes('\n')))) return;
  const clipboardData = new DataTransfer();
  clipboardData.setData('text/plain', event.data);
  if (isDropped) clipboardData.setData('text/html', droppedHtml);
  const paste = new ClipboardEvent('paste', { clipboardData, bubbles: true, cancelable: true });
  if (!event.target!.dispatchEvent(paste)) event.preventDefault();
}
