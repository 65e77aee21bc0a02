import { clamp } from './clamp';

/** Colours are six hexadecimal digits: read with or without "#", and written without, as the PPTX format has them. */

export function toHexColor(value: unknown): string | undefined {
  const color = typeof value === 'string' ? value.replaceAll('#', '').trim() : '';
  return /^[\da-f]{6}$/i.test(color) ? color : undefined;
}

/** What is no colour counts as white. */
function hexToRgb(color: string): { r: number; g: number; b: number } {
  const value = Number.parseInt(toHexColor(color) ?? 'ffffff', 16);
  return { r: value >> 16, g: (value >> 8) & 255, b: value & 255 };
}

export const rgbToHex = (channels: number[]): string =>
  channels.map(channel => Math.round(channel).toString(16).padStart(2, '0')).join('');

/** As WCAG 2.1 defines it. */
function relativeLuminance(color: string): number {
  const [r, g, b] = Object.values(hexToRgb(color)).map(channel => {
    const share = channel / 255;
    return share <= 0.03928 ? share / 12.92 : ((share + 0.055) / 1.055) ** 2.4;
  });
  return 0.2126 * r + 0.7152 * g + 0.0722 * b;
}

export function contrastRatio(one: string, other: string): number {
  const luminances = [relativeLuminance(one), relativeLuminance(other)];
  return (Math.max(...luminances) + 0.05) / (Math.min(...luminances) + 0.05);
}

export const readableTextColor = (ground: string): string =>
  contrastRatio(ground, '000000') >= contrastRatio(ground, 'FFFFFF') ? '000000' : 'FFFFFF';

/** The colour seen where a translucent colour lies over another. */
export function blendOver(foreground: string, background: string, opacity: number): string {
  const share = clamp(opacity, 0, 1);
  const below = Object.values(hexToRgb(background));
  return rgbToHex(
    Object.values(hexToRgb(foreground)).map((above, i) => above * share + below[i] * (1 - share)),
  );
}
