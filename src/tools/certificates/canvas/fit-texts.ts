import type { TextField, TextStyle } from '../../../domain/tools/certificate';
import {
  type LaidOutText,
  layOutCertificate,
  SIGNATORY_HEIGHT,
} from '../../../domain/tools/certificate-layout';
import { currentPage } from '../state';
import { canvasElement } from './floating';

const LEAST_FONT_SIZES: Partial<Record<TextField, number>> = { type: 14, name: 14, desc: 9 };
const LEAST_FONT_SIZE = 7;

/** Both heights are rounded, and may be a pixel apart. */
const overflows = (element: HTMLElement) => element.scrollHeight > element.clientHeight + 1;

function fitText({ key, style, widest }: LaidOutText, chosen: TextStyle = {}): void {
  const element = canvasElement(key)!;
  // An earlier fitting may have measured another text, or a stand-in for a typeface that was still loading.
  const { fontSize, letterSpacing = '', lineHeight = '' } = style;
  Object.assign(element.style, { fontSize, letterSpacing, lineHeight });

  if (widest && overflows(element)) {
    const { left, width } = element.style;
    element.style.left = `${Number.parseFloat(left) - (widest - Number.parseFloat(width)) / 2}px`;
    element.style.width = `${widest}px`;
  }
  const reduce = (property: 'letterSpacing' | 'lineHeight' | 'fontSize', least: number, unit: string) => {
    let value = chosen[property] ? least : Number.parseFloat(element.style[property]);
    while (value > least && overflows(element)) {
      value = Math.max(least, 0.96 * value);
      element.style[property] = value + unit;
    }
  };
  reduce('letterSpacing', 0.5, 'px');
  reduce('lineHeight', 1.35, '');
  reduce('fontSize', LEAST_FONT_SIZES[key] ?? LEAST_FONT_SIZE, 'px');
}

/** Sets long texts tighter and smaller, unless the teacher chose their size: clipped, a name loses its surname. */
export function fitTexts(): void {
  const page = currentPage();
  for (const text of layOutCertificate(page).texts) fitText(text, page.customStyles[text.key]);
  for (const key of ['sig1', 'sig2'] as const) {
    const [name, title] = [canvasElement(key)!, canvasElement(`${key}t`)!];
    // A title under a name that had to shrink would outdo it.
    const nameSize = Number.parseFloat(name.style.fontSize);
    if (!page.customStyles[`${key}t`]?.fontSize && Number.parseFloat(title.style.fontSize) > nameSize)
      title.style.fontSize = `${nameSize}px`;
    // A name that was made larger pushes the title down.
    const growth = name.offsetHeight - SIGNATORY_HEIGHT;
    title.style.transform = growth ? `translateY(${growth}px)` : '';
  }
}

export const hasClippedText = (): boolean =>
  layOutCertificate(currentPage()).texts.some(({ key }) => overflows(canvasElement(key)!));
