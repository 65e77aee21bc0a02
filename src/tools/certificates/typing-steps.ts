import { TEXT_FIELDS } from '../../domain/tools/certificate';
import { controlOf } from './form';

/**
 * Ctrl+Z while a text is typed takes back a word. The steps of the page list are taken when a text is entered or left,
 * and would take back all of it.
 */
let field: HTMLElement | undefined;
let text = '';
let undoTexts: string[] = [];
let redoTexts: string[] = [];
let lastInput = '';

const textOf = (element: HTMLElement) => ('value' in element ? String(element.value) : element.innerText);

const isText = (element: HTMLElement) =>
  element.matches('.cm-text') || TEXT_FIELDS.some(name => controlOf(name) === element);

function begin(element: HTMLElement): void {
  [field, text, undoTexts, redoTexts, lastInput] = [element, textOf(element), [], [], ''];
}

function onInput({ target, inputType = '', data }: InputEvent): boolean {
  if (target !== field || textOf(field) === text) return false;
  const goesOn = inputType !== '' && inputType === lastInput && !/\s/.test(data ?? '');
  if (!goesOn) undoTexts.push(text);
  redoTexts = [];
  [text, lastInput] = [textOf(field), inputType];
  return true;
}

/** Begins anew once a step of the page list has changed the field. */
export function restartTyping(): void {
  if (field?.isConnected && textOf(field) !== text) begin(field);
}

function restoreText(from: string[], to: string[]): boolean {
  if (!field || field !== document.activeElement || !from.length) return false;
  to.push(text);
  const previous = from.pop()!;
  if ('value' in field) field.value = previous;
  else {
    field.innerText = previous;
    getSelection()?.selectAllChildren(field);
    getSelection()?.collapseToEnd();
  }
  [text, lastInput] = [textOf(field), ''];
  field.dispatchEvent(new Event('input', { bubbles: true }));
  return true;
}

/** Takes back the last word of the text that has the focus. Answers whether there was one. */
export const undoTyping = (): boolean => restoreText(undoTexts, redoTexts);
/** Brings back the last word that was taken back. Answers whether there was one. */
export const redoTyping = (): boolean => restoreText(redoTexts, undoTexts);

export function watchTyping(onTyped: () => void): void {
  document.addEventListener('focusin', ({ target }) => {
    if (isText(target as HTMLElement)) begin(target as HTMLElement);
  });
  document.addEventListener('input', event => {
    if (onInput(event as InputEvent)) onTyped();
  });
}
