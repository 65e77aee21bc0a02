import { byId } from '../../../ui/elements';
import { controlOf, setField } from '../form';
import { pushHistory, recordBeforeFirstEdit } from '../history';
import { cmRemoveLogo, cmUploadLogo } from '../logos';
import { currentPage } from '../state';
import { onChanged } from './apply-to-all';
import { canvasState, cmRebuildCanvas } from './canvas';
import { commitEditedText, fieldOf } from './commit-text';
import { makeDraggable } from './drag';
import { fitTexts } from './fit-texts';
import { canvasElement, canvasElementAt, floatBeside, hideFloating } from './floating';
import { showTextToolbar } from './toolbar';

/** A press that moves further is a drag, and opens no menu. */
const CLICK_SLACK = 5;

let menuKey = '';

const slotOf = (logo: HTMLElement) => logo.dataset.key!.slice('logo_'.length);

function deleteCanvasElement(element: HTMLElement): void {
  const field = fieldOf(element);
  if (!field) {
    cmRemoveLogo(slotOf(element));
    return;
  }
  commitEditedText(element);
  pushHistory();
  const control = controlOf(field);
  setField(field, control instanceof HTMLSelectElement ? control.options[0].value : '');
  cmRebuildCanvas();
}

export function cmElementMenu(choice: 'edit' | 'delete' | 'save'): void {
  hideFloating('menu', 'toolbar');
  const element = canvasElement(menuKey);
  if (!element) return;
  if (choice === 'delete') deleteCanvasElement(element);
  else if (choice === 'save') element.blur();
  else if (!fieldOf(element)) cmUploadLogo(slotOf(element));
  else {
    element.focus();
    showTextToolbar(element);
  }
}

function onTextLeft(event: FocusEvent): void {
  const element = canvasElementAt(event);
  const field = fieldOf(element);
  if (!field || canvasState.isLayingOut || !element?.isConnected) return;
  const before = currentPage()[field];
  if (commitEditedText(element)) onChanged(field, before);
  fitTexts();
  pushHistory();
}

function listenForClicks(canvas: HTMLElement): void {
  let press: PointerEvent | undefined;
  canvas.addEventListener('pointerdown', event => {
    press = event;
    hideFloating('hint');
  });
  canvas.addEventListener('click', event => {
    const { pageX, pageY } = press ?? event;
    press = undefined;
    if (Math.max(Math.abs(event.pageX - pageX), Math.abs(event.pageY - pageY)) > CLICK_SLACK) return;
    const element = canvasElementAt(event);
    if (!element) return hideFloating('menu', 'toolbar');
    menuKey = element.dataset.key!;
    showTextToolbar(element);
    const [menu, toolbar] = [byId('cm-menu'), byId('cm-toolbar')];
    floatBeside(menu, element, 'below', 6);
    // Near an edge both are on the same side of the text; the menu then goes beyond the toolbar.
    const isAbove = (part: HTMLElement) =>
      part.getBoundingClientRect().top < element.getBoundingClientRect().top;
    if (fieldOf(element) && isAbove(menu) === isAbove(toolbar)) {
      floatBeside(menu, toolbar, isAbove(toolbar) ? 'above' : 'below', 6);
    }
  });
}

function listenForHover(canvas: HTMLElement): void {
  canvas.addEventListener('pointerover', event => {
    const element = canvasElementAt(event);
    const wantsHint = event.pointerType === 'mouse' && !event.buttons && element !== document.activeElement;
    if (element && fieldOf(element) && wantsHint) floatBeside(byId('cm-hint'), element, 'above', 4);
    else hideFloating('hint');
  });
  canvas.addEventListener('pointerleave', () => hideFloating('hint'));
}

/** Some phones keep the caret in a text when a button is pressed; what was typed would miss the page. */
export function onPressOutsideCanvas({ target }: PointerEvent): void {
  if ((target as Element).closest('#cm-canvas, #cm-toolbar, #cm-menu')) return;
  hideFloating('toolbar');
  if (fieldOf(document.activeElement)) (document.activeElement as HTMLElement).blur();
}

export function setUpEditing(): void {
  const canvas = byId('cm-canvas');
  canvas.addEventListener('focusin', ({ target }) => {
    if (!fieldOf(target as HTMLElement)) return hideFloating('toolbar');
    recordBeforeFirstEdit();
    showTextToolbar(target as HTMLElement);
  });
  canvas.addEventListener('focusout', onTextLeft);
  canvas.addEventListener('drop', event => event.preventDefault());
  canvas.addEventListener('paste', event => {
    event.preventDefault();
    document.execCommand('insertText', false, event.clipboardData?.getData('text/plain'));
  });
  // Enter would begin a block, and `innerText` counts an empty block as two line breaks.
  canvas.addEventListener('beforeinput', event => {
    if (event.inputType !== 'insertParagraph') return;
    event.preventDefault();
    document.execCommand('insertLineBreak');
  });
  listenForClicks(canvas);
  listenForHover(canvas);
  makeDraggable(canvas, element => {
    commitEditedText(element);
    pushHistory();
    hideFloating('menu');
    if (element !== document.activeElement) return;
    showTextToolbar(element);
    // The first pixels of a drag select a letter, which the next key would replace.
    if (getSelection()?.rangeCount) getSelection()?.collapseToStart();
  });
  // Their buttons act on the text that is being edited, so they leave the focus there.
  for (const id of ['cm-toolbar', 'cm-menu']) {
    byId(id).addEventListener('mousedown', event => {
      if (!(event.target as Element).closest('input, select')) event.preventDefault();
    });
  }
}
