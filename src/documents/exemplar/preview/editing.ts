import { isMap } from '../../../domain/basics/wire';
import { readField, writeField } from '../../../domain/documents/exemplar';
import { type Fields, recordOf, STORAGE_FULL, textOf } from '../../../domain/documents/values';
import { byId } from '../../../ui/elements';
import { getSavedExemplars, type SavedExemplar, storeExemplars } from '../saved-exemplars';
import { setUnsaved, state } from '../state';
import { showStatusMessage } from '../status';

const EDIT_MARKS = { contenteditable: 'true', role: 'textbox', 'aria-multiline': 'true' };

export function markCell(cell: HTMLElement, isEditable: boolean): void {
  for (const [name, value] of Object.entries({ ...EDIT_MARKS, 'aria-label': cell.dataset.label! })) {
    if (isEditable) cell.setAttribute(name, value);
    else cell.removeAttribute(name);
  }
}

/** Not `innerText`: it counts a typed blank line twice, and drops the line breaks of a cell in a hidden tab. */
function cellText(cell: HTMLElement): string {
  let text = '';
  const endLine = () => {
    if (/[^\n]$/.test(text)) text += '\n';
  };
  const appendText = (node: Node) => {
    const isBlock = node instanceof Element && node.matches('div, p, li');
    if (isBlock) endLine();
    if (node instanceof Text) text += node.data;
    else if (node instanceof HTMLBRElement) text += '\n';
    else node.childNodes.forEach(appendText);
    if (isBlock) endLine();
  };
  appendText(cell);
  return text.trimEnd();
}

/** The cell with the focus, its text when it got it, and the placeholder that made way for the typing. */
let editing: { cell: HTMLElement; before: string; placeholder: Element | null } | undefined;

function beginEdit({ target }: Event): void {
  const cell = target as HTMLElement;
  if (!cell.matches('.editable-cell[contenteditable]')) return;
  const placeholder = cell.querySelector('.ex-none');
  if (placeholder) {
    // The press would have put the caret into the placeholder; an empty line keeps a place for it.
    placeholder.replaceWith(document.createElement('br'));
    getSelection()?.collapse(cell);
  }
  editing = { cell, before: cellText(cell), placeholder };
}

/** The cover and the bar name the quarter and the lesson too. */
function showInCopies(cell: HTMLElement): void {
  for (const copy of document.querySelectorAll(`[data-copy="${cell.dataset.field}"]`))
    copy.textContent = cellText(cell);
}

/** Where two tabs changed the same cell, both versions stay. */
function saveAsOwnEntry(savedEntry: SavedExemplar, history: SavedExemplar[]): void {
  const now = new Date();
  const id = String(now.getTime());
  const newEntry = { ...savedEntry, id, data: state.currentExemplarData, createdAt: now.toISOString() };
  const isStored = storeExemplars([newEntry, ...history]);
  setUnsaved(!isStored);
  if (isStored) state.savedId = id;
  showStatusMessage(
    isStored
      ? 'The same part was changed in another tab too. Both exemplars are under "Recent Lesson Exemplars".'
      : STORAGE_FULL,
    'warning',
  );
}

/**
 * The history's entry follows the edits: a reload, or loading another exemplar, costs none. `earlierText` is what the cell
 * held in this tab until now.
 */
function saveEdit(path: string, text: string, earlierText: string): void {
  const { savedId, currentExemplarData, isUnsaved } = state;
  const history = getSavedExemplars();
  const savedEntry = history.find(({ id }) => id === savedId);
  setUnsaved(true);
  // Deleted, perhaps in another tab.
  if (!savedEntry) return;
  const valueIn = (data: unknown) => textOf(readField(recordOf(data), path));
  if (!isUnsaved && ![earlierText, valueIn(currentExemplarData)].includes(valueIn(savedEntry.data))) {
    saveAsOwnEntry(savedEntry, history);
    return;
  }
  // Only this cell: another tab may have edited others.
  if (isMap(savedEntry.data) && !isUnsaved) writeField(savedEntry.data, path, text);
  else savedEntry.data = currentExemplarData;
  setUnsaved(!storeExemplars(history));
  if (state.isUnsaved) showStatusMessage(STORAGE_FULL, 'warning');
}

/** Changes one text of the held exemplar, and of its entry in the history. */
export function writeHeld(held: Fields, path: string, text: string): void {
  const earlierText = textOf(readField(held, path));
  writeField(held, path, text);
  saveEdit(path, text, earlierText);
}

/** The quarter, lesson and week stand in one line. */
const isInLine = (cell: HTMLElement) => cell.matches('[data-field^="meta."]');

/** The document always names them: once emptied, they stay as they were. */
const isMissing = (cell: HTMLElement) => isInLine(cell) && !cellText(cell);

/** Enter is how people end a line; a break there would be in the Word file's pictures. */
function endLine(event: InputEvent): void {
  const cell = event.target as HTMLElement;
  if (!isInLine(cell) || !/^insert(Paragraph|LineBreak)$/.test(event.inputType)) return;
  event.preventDefault();
  cell.blur();
}

let onCorrection = (_path: string, _text: string): void => {};

function writeCell(cell: HTMLElement): void {
  if (!isMap(state.currentExemplarData) || isMissing(cell)) return;
  const text = cellText(cell);
  writeHeld(state.currentExemplarData, cell.dataset.field!, text);
  onCorrection(cell.dataset.field!, text);
}

/** Writes the cell that is being edited into the held exemplar, if its text changed. */
export function writeEdit(): void {
  // The document may have been replaced while the cell had the focus. Its text must not go into the new exemplar.
  if (!editing?.cell.isConnected) return;
  const text = cellText(editing.cell);
  if (text === editing.before || isMissing(editing.cell)) return;
  editing.before = text;
  writeCell(editing.cell);
}

function followTyping({ target }: Event): void {
  const cell = target as HTMLElement;
  showInCopies(cell);
  // Undo goes on in the cells that were left before, and moves the focus later or not at all.
  if (cell !== editing?.cell) writeCell(cell);
}

function endEdit(): void {
  writeEdit();
  const { cell, before, placeholder } = editing ?? {};
  if (placeholder && !before) cell?.replaceChildren(placeholder);
  if (cell && isMissing(cell)) {
    cell.textContent = before!;
    showInCopies(cell);
  }
  editing = undefined;
}

/** No cell is editable while a request runs: its reply would silently replace what was typed. */
export function markEditableCells(): void {
  // Safari leaves the focus in the cell when a button is pressed.
  endEdit();
  for (const cell of byId('generated-output').querySelectorAll<HTMLElement>('.editable-cell')) {
    markCell(cell, state.isEditMode && !state.isGenerating);
  }
}

function pastePlainText(event: ClipboardEvent): void {
  if (!editing) return;
  event.preventDefault();
  // The only way to insert text that the browser's undo knows about.
  document.execCommand('insertText', false, event.clipboardData?.getData('text/plain'));
}

/** `followCorrection` hears of each text that was changed in the document. */
export function startEditing(followCorrection: typeof onCorrection): void {
  onCorrection = followCorrection;
  const output = byId('generated-output');
  output.addEventListener('focusin', beginEdit);
  output.addEventListener('focusout', endEdit);
  output.addEventListener('beforeinput', endLine);
  output.addEventListener('input', followTyping);
  output.addEventListener('paste', pastePlainText);
  // A phone may end a hidden page without any further event.
  document.addEventListener('visibilitychange', writeEdit);
  addEventListener('pagehide', writeEdit);
}
