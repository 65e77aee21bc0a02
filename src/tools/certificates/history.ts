import { deserializeState, serializeState } from '../../domain/tools/certificate';
import { byId } from '../../ui/elements';
import { showCurrentPage } from './canvas/canvas';
import { commitEditedText } from './canvas/commit-text';
import { certificates, keepCurrentInRange } from './state';
import { redoTyping, restartTyping, undoTyping } from './typing-steps';

const MAX_HISTORY = 50;

/** Snapshots of the pages. */
const undoStack: string[] = [];
const redoStack: string[] = [];
/** Every logo that a snapshot has named, once. */
const pictures: string[] = [];
/** The pages as they were at the start or at the last export. */
let savedSnapshot = '';
let isExported = false;

function snapshot(): string {
  // What is still being typed on the canvas belongs to it.
  commitEditedText(document.activeElement);
  return serializeState(certificates.pages, pictures);
}

function updateButtons(): void {
  const [undo, redo] = ['cm-undo', 'cm-redo'].map(byId<HTMLButtonElement>);
  const focused = document.activeElement;
  undo.disabled = !undoStack.length;
  redo.disabled = !redoStack.length;
  if (focused === undo && undo.disabled) redo.focus();
  if (focused === redo && redo.disabled) undo.focus();
}

export function pushHistory(): void {
  if (undoStack.push(snapshot()) > MAX_HISTORY) undoStack.shift();
  redoStack.length = 0;
  updateButtons();
}

/** Redo would put the texts from before the undo over what has been typed since. */
export function forgetRedo(): void {
  redoStack.length = 0;
  updateButtons();
}

/** A canvas text is recorded when it is left, edit included. The first one needs a state to go back to. */
export function recordBeforeFirstEdit(): void {
  if (!undoStack.length) pushHistory();
}

export function markSaved(): void {
  savedSnapshot = snapshot();
}

/** A phone hides the page to show the file, and may drop it: an exported set is kept too, unlike an untouched page. */
export function markExported(): void {
  isExported = true;
  markSaved();
}

export const hasUnsavedChanges = (): boolean => snapshot() !== savedSnapshot;

export function clearHistory(): void {
  undoStack.length = redoStack.length = pictures.length = 0;
  isExported = false;
  markSaved();
  updateButtons();
}

function restore(from: string[], to: string[]): void {
  if (!from.length) return;
  to.push(snapshot());
  certificates.pages = deserializeState(from.pop()!, pictures);
  keepCurrentInRange();
  showCurrentPage();
  restartTyping();
  updateButtons();
}

/** What brings the set back in a page that is loaded anew, perhaps by another release. Whoever leaves an exported one is done. */
export function workToKeep() {
  const isSaved = !hasUnsavedChanges();
  if (isSaved && !(isExported && document.hidden)) return false;
  return { step: { pages: snapshot() }, pictures, current: certificates.current, isSaved };
}

export function bringBack(work: Exclude<ReturnType<typeof workToKeep>, false>): void {
  pictures.push(...work.pictures);
  certificates.current = work.current;
  restore([work.step.pages], []);
  if (work.isSaved) markExported();
}

export const cmUndo = (): void => restore(undoStack, redoStack);
export const cmRedo = (): void => restore(redoStack, undoStack);

export function onHistoryKey(event: KeyboardEvent): void {
  if (!event.ctrlKey && !event.metaKey) return;
  const key = event.key.toLowerCase();
  if (key !== 'z' && key !== 'y') return;
  event.preventDefault();
  if (certificates.isExporting) return;
  const isRedo = key === 'y' || event.shiftKey;
  // What was typed last is newer than the last snapshot: it is undone first, and redone last.
  if (isRedo && redoStack.length) cmRedo();
  else if (isRedo) redoTyping();
  else if (!undoTyping()) cmUndo();
}
