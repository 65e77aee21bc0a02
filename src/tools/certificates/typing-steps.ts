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

/** After another step has changed the field, or may have. */
export function renewTyping(): void {
  if (field?.isConnected && textOf(field) !== text) begin(field);
}

/** Answers whether there was a step to take in the text that has the focus. */
export function stepTyping(isRedo: boolean): boolean {
  const [from, to] = isRedo ? [redoTexts, undoTexts] : [undoTexts, redoTexts];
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

export function watchTyping(onTyped: () => void): void {
  document.addEventListener('focusin', ({ target }) => {
    if (isText(target as HTMLElement)) begin(target as HTMLElement);
  });
  document.addEventListener('input', event => {
    if (onInput(event as InputEvent)) onTyped();
  });
}
