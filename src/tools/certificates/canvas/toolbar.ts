/*
 * Styles one text of the canvas through a floating toolbar. Opening it for an element remembers
 * the field and fills the controls from the computed style; buttons, inputs and format shortcuts
 * then meet in saveCustomStyle, which keeps the value in the current page's customStyles, puts it
 * on the element, fits the texts again and marks the buttons. The toolbar must have been opened
 * for a text first, because activeField is unset until then.
 */
import type { TextField, TextStyle } from '../../../domain/tools/certificate';
import { TYPEFACES } from '../../../domain/tools/certificate-templates';
import { byId } from '../../../ui/elements';
import { showToastNotification } from '../../../ui/messages';
import { markChosen } from '../../controls';
import { currentPage } from '../state';
import { dockApplyWidgetIfInTheWay } from './apply-to-all';
import { textCss } from './canvas';
import { fieldOf } from './commit-text';
import { fitTexts } from './fit-texts';
import { canvasElement, floatBeside, hideFloating } from './floating';

/**
 * The state is read from computed styles, so what a template sets counts too; there `bold` reads
 * as `700`, hence the number.
 */
const TOGGLES = {
  fontWeight: { on: 'bold', off: '400', isOn: (now: CSSStyleDeclaration) => Number(now.fontWeight) >= 700 },
  fontStyle: { on: 'italic', off: 'normal', isOn: (now: CSSStyleDeclaration) => now.fontStyle === 'italic' },
  textDecoration: {
    on: 'underline',
    off: 'none',
    isOn: (now: CSSStyleDeclaration) => now.textDecorationLine === 'underline',
  },
};

/** The field, not its element: the toolbar stays open while layouts replace that. */
let activeField: TextField;

const activeText = () => canvasElement(activeField)!;
const control = (name: 'family' | 'size' | 'color') => byId<HTMLInputElement>(`cm-font-${name}`);

/** A canvas writes a colour as the field for it needs it. */
function hexColor(color: string): string {
  const context = document.createElement('canvas').getContext('2d')!;
  context.fillStyle = color;
  // Set to `rgb(255, 0, 0)`, fillStyle reads back as `#ff0000`.
  return context.fillStyle;
}

function markButtons(): void {
  const now = getComputedStyle(activeText());
  for (const [member, { isOn }] of Object.entries(TOGGLES)) {
    byId('cm-toolbar')
      .querySelector(`[data-arg="${member}"]`)!
      .setAttribute('aria-pressed', String(isOn(now)));
  }
  markChosen('cmAlignText', now.textAlign);
}

export function showTextToolbar(element: HTMLElement): void {
  const field = fieldOf(element);
  if (!field) return;
  activeField = field;
  const { fontFamily, fontSize, color } = getComputedStyle(element);
  // A computed list such as `"Times New Roman", serif` becomes Times New Roman, the name of an
  // option.
  control('family').value = fontFamily.split(',')[0].replace(/["']/g, '');
  control('size').value = String(Number.parseInt(fontSize, 10) || 14);
  control('color').value = hexColor(color);
  markButtons();
  hideFloating('hint');
  floatBeside(byId('cm-toolbar'), element, 'above', 8);
  dockApplyWidgetIfInTheWay();
}

function saveCustomStyle(member: keyof TextStyle, value: string): void {
  const { customStyles } = currentPage();
  // Copying keeps the field's other styles; for a field without any, spreading undefined adds
  // nothing.
  customStyles[activeField] = { ...customStyles[activeField], [member]: value };
  // Appended, the new declaration wins over an earlier one of the same property.
  activeText().style.cssText += textCss({ [member]: value });
  // Needs the value stored above: fitTexts leaves a size found in customStyles unshrunk.
  fitTexts();
  markButtons();
}

export function cmToggleStyle(member: keyof typeof TOGGLES): void {
  const { on, off, isOn } = TOGGLES[member];
  // Turning off a bold that comes from the template stores `400`; merely dropping the entry would
  // let the template's weight return.
  saveCustomStyle(member, isOn(getComputedStyle(activeText())) ? off : on);
}

const FORMAT_INPUTS: Record<string, keyof typeof TOGGLES> = {
  formatBold: 'fontWeight',
  formatItalic: 'fontStyle',
  formatUnderline: 'textDecoration',
};

/** The browser's own Ctrl+B would put markup into the text, which the next layout and the PDF drop. */
function onFormatInput(event: InputEvent): void {
  if (!event.inputType.startsWith('format')) return;
  // Other formats, such as `formatJustifyLeft`, are stopped as well, but change nothing.
  event.preventDefault();
  const member = FORMAT_INPUTS[event.inputType];
  if (member) cmToggleStyle(member);
}

export function cmAlignText(side: 'left' | 'center' | 'right'): void {
  saveCustomStyle('textAlign', side);
}

/** Tab would pass all later texts on its way to the toolbar, and each would take the toolbar for itself. */
function onEscape({ key, target }: KeyboardEvent): void {
  if (key !== 'Escape') return;
  const element = target as HTMLElement;
  if (element.closest('#cm-toolbar')) activeText().focus();
  else if (fieldOf(element)) {
    // Shown first, since a hidden field cannot take the focus.
    showTextToolbar(element);
    control('family').focus();
  }
}

export function setUpToolbar(): void {
  const [family, size, color] = [control('family'), control('size'), control('color')];
  byId('cm-canvas').addEventListener('beforeinput', onFormatInput);
  byId('cm-backdrop').addEventListener('keydown', onEscape);
  family.append(...Object.keys(TYPEFACES).map(name => new Option(name)));
  family.addEventListener('input', () => saveCustomStyle('fontFamily', family.value));
  color.addEventListener('input', () => saveCustomStyle('color', color.value));
  size.addEventListener('input', () => {
    // An emptied field gives NaN, and NaN > 0 is false: such values are passed over until `change`
    // restores the size in use.
    if (size.valueAsNumber > 0) saveCustomStyle('fontSize', `${size.valueAsNumber}px`);
  });
  size.addEventListener('change', () => {
    if (size.valueAsNumber > 0) return;
    size.value = String(Number.parseInt(getComputedStyle(activeText()).fontSize, 10));
    showToastNotification('The font size must be a number above 0.', 'warning');
  });
}
