import { asksForUnderlined } from '../../../domain/html-tags';
import {
  areAnswers,
  isAnswerKey,
  isStory,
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
function insert(text: string): boolean {
  // A line break at the end counts for nothing in HTML.
  const html = escapeHtml(text).replace(/\n/g, '<br>').replace(/<br>$/, '$&$&');
  return document.execCommand('insertHTML', false, html) || document.execCommand('insertText', false, text);
}

/** Chromium's Redo loses a text that was replaced whole, so only what changes is. */
function replaceText(area: HTMLTextAreaElement, text: string): void {
  const { value } = area;
  const shorter = Math.min(value.length, text.length);
  let start = 0;
  while (start < shorter && value[start] === text[start]) start += 1;
  let end = 0;
  while (end < shorter - start && value.at(-1 - end) === text.at(-1 - end)) end += 1;
  area.setSelectionRange(start, value.length - end);
  const inserted = text.slice(start, text.length - end);
  // Nor does its Undo take a line break back that comes to stand at the very end in place of something else.
  insert(end || start === value.length ? inserted : inserted.trimEnd());
}

/** The texts at whose ends pastes have left the cursor. The next piece begins a line there, unless somebody moves it first. */
const leftAtEnd = new WeakMap<HTMLTextAreaElement, string[]>();

function leaveAtEnd(area: HTMLTextAreaElement): void {
  area.setSelectionRange(area.value.length, area.value.length);
  // Undo can bring each of them back.
  leftAtEnd.set(area, [...(leftAtEnd.get(area) ?? []), area.value]);
  area.onclick = () => void leftAtEnd.delete(area);
  area.onkeydown = ({ key }) => {
    if (/^(?:Arrow|End|Home|Page)/.test(key)) leftAtEnd.delete(area);
  };
}

/** What stood in the areas before and after each key. */
const aroundKeys: string[] = [];

/** Whatever comes next belongs below the last question, also once Undo has selected what the key had replaced. */
function pasteKey(area: HTMLTextAreaElement, keyed: string): void {
  aroundKeys.push(area.value);
  replaceText(area, keyed);
  aroundKeys.push(area.value);
  leaveAtEnd(area);
  let last = area.value;
  area.oninput = () => {
    // Only Undo and Redo lead from the one to the other.
    if (last !== area.value && [last, area.value].every(text => aroundKeys.includes(text))) leaveAtEnd(area);
    last = area.value;
  };
}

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
  const text = withoutKeyTitle(copied, type);

  const before = area.value.slice(0, area.selectionStart);
  const after = area.value.slice(area.selectionEnd);
  const heading = before.slice(before.trimEnd().lastIndexOf('\n') + 1);
  const isBelowHeading = isAnswerKey(heading) && !/\d[.)]\s*\S/.test(heading);
  const lacksAnswers = pageReading(page).problems.some(({ isUnanswered }) => isUnanswered);
  const isKey = isAnswerKey(text) || (isBelowHeading && areAnswers(text, type, lacksAnswers));
  if (isKey && takesPrintedTest(type)) {
    event.preventDefault();
    const questions = isBelowHeading ? before.slice(0, -heading.length) + after : area.value;
    pasteKey(area, withAnswerKey(questions, isAnswerKey(text) ? text : `${heading.trim()}\n${text}`));
    return;
  }

  const line = before.slice(before.lastIndexOf('\n') + 1).trim();
  const { keyword } = QUESTION_TYPES[type];
  const hasSentence = /\n|[.!?]["”]?$/.test(text);
  if (line.toUpperCase() === keyword && /^.*\S/.test(after) && hasSentence && isStory(text)) {
    // A question is one line.
    if (insert(oneLine(text) + (/^[\s,.:;!?]/.test(after) ? '' : ' '))) event.preventDefault();
    return;
  }

  const startsLine = /(^|\n)\s*$/.test(before);
  const endsLine = /^\s*(\n|$)/.test(after);
  const written = startsLine || endsLine ? readPrintedTest(text, type) : text;
  const above = startsLine ? '' : '\n\n';
  if (written === text) {
    const isQuestion = begins(text.trim(), keyword);
    const isNextPiece = isQuestion || leftAtEnd.get(area)?.includes(before);
    let piece = isNextPiece ? above + text.trimStart() : text;
    if (isQuestion && begins(after, keyword)) piece = `${piece.trimEnd()}\n\n`;
    if (piece === plain || !insert(piece)) return;
    event.preventDefault();
    if (isNextPiece && !after) leaveAtEnd(area);
    return;
  }
  const below = endsLine ? '' : '\n\n';
  if (!insert(above + text.trim() + below)) return;
  event.preventDefault();
  // In a second step, so that Undo brings back what was pasted.
  area.setSelectionRange((before + above).length, area.value.length - (below + after).length);
  insert(written.trim());
  if (!after) leaveAtEnd(area);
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
