import { nothing, svg, type TemplateResult } from 'lit-html';
import { WHITE } from './palette';

export type Art = TemplateResult | undefined | readonly Art[];
export type Box = readonly [x: number, y: number, width: number, height: number];

/** Attributes only: the Content-Security-Policy refuses inline styles. */
interface Look {
  stroke?: string;
  strokeWidth?: number;
  opacity?: number;
  dash?: string;
  /** class names that the style sheets animate */
  motion?: string;
}

export const rect = ([x, y, width, height]: Box, fill: string, radius = 0, look: Look = {}): Art =>
  svg`<rect x=${x} y=${y} width=${width} height=${height} rx=${radius} fill=${fill}
    stroke=${look.stroke ?? nothing} stroke-width=${look.strokeWidth ?? nothing}
    opacity=${look.opacity ?? nothing} class=${look.motion ?? nothing} />`;

export const circle = (x: number, y: number, radius: number, fill: string, look: Look = {}): Art =>
  svg`<circle cx=${x} cy=${y} r=${radius} fill=${fill}
    stroke=${look.stroke ?? nothing} stroke-width=${look.strokeWidth ?? nothing}
    opacity=${look.opacity ?? nothing} class=${look.motion ?? nothing} />`;

export const path = (outline: string, fill: string, look: Look = {}): Art =>
  svg`<path d=${outline} fill=${fill} stroke=${look.stroke ?? nothing}
    stroke-width=${look.strokeWidth ?? nothing} stroke-dasharray=${look.dash ?? nothing}
    opacity=${look.opacity ?? nothing} />`;

/** Many plain rectangles as one shape: a sprite has a hundred, and every element costs time to draw. */
export const rects = (boxes: Box[], fill: string): Art =>
  path(boxes.map(([x, y, width, height]) => `M${x} ${y}h${width}v${height}h${-width}z`).join(''), fill);

export const line = (outline: string, stroke: string, strokeWidth = 2, look: Look = {}): Art =>
  path(outline, 'none', { stroke, strokeWidth, ...look });

export const ring = (x: number, y: number, radius: number, stroke: string, strokeWidth = 2): Art =>
  circle(x, y, radius, 'none', { stroke, strokeWidth });

/** In units. A phone of 360 px shows it at 10 px; nothing is lettered smaller. */
export const SMALLEST = 11.2;

interface Lettering {
  size?: number;
  bold?: boolean;
  anchor?: 'start' | 'middle' | 'end';
}

/** `y` is the middle of the line, not its baseline. */
export const text = (
  x: number,
  y: number,
  words: string,
  fill = WHITE,
  { size = SMALLEST, bold = false, anchor = 'middle' }: Lettering = {},
): Art =>
  svg`<text x=${x} y=${y + size * 0.35} fill=${fill} font-size=${size} font-weight=${bold ? 700 : 400}
    text-anchor=${anchor}>${words}</text>`;

/** Has no transform of its own, which a keyframe would replace: place it with `at`. */
export const moving = (motion: string | undefined, ...art: Art[]): Art =>
  svg`<g class=${motion ?? nothing}>${art}</g>`;

export const at = (x: number, y: number, scale: number, ...art: Art[]): Art =>
  svg`<g transform="translate(${x} ${y}) scale(${scale})">${art}</g>`;

export const turned = (degrees: number, ...art: Art[]): Art =>
  svg`<g transform="rotate(${degrees})">${art}</g>`;

export const faded = (opacity: number, ...art: Art[]): Art => svg`<g opacity=${opacity}>${art}</g>`;

/** The classes of one of a series: the series' own, its numbered one, and the one that sets `--order`. */
export const nth = (series: string, index: number): string =>
  `${series.replace(/-$/, '')} ${series}${index + 1} svg-order-${index}`;

/** Defines the paint `url(#id)`. Ids are page-wide, so each scene needs its own. */
export const gradient = (id: string, colors: string[], direction: 'right' | 'down' = 'right'): Art =>
  svg`<defs><linearGradient id=${id} x2=${direction === 'right' ? 1 : 0} y2=${direction === 'down' ? 1 : 0}>
    ${colors.map((color, index) => svg`<stop offset=${index / (colors.length - 1)} stop-color=${color} />`)}
  </linearGradient></defs>`;

export const middle = ([x, y, width, height]: Box): [x: number, y: number] => [x + width / 2, y + height / 2];

export const inset = ([x, y, width, height]: Box, by: number): Box => [
  x + by,
  y + by,
  width - 2 * by,
  height - 2 * by,
];

/** Divides a box into so many equal columns, or into columns of the given proportions. */
export function columns([x, y, width, height]: Box, parts: number | number[], gap = 8): Box[] {
  const shares = typeof parts === 'number' ? Array<number>(parts).fill(1) : parts;
  const sum = (count: number) => shares.slice(0, count).reduce((total, share) => total + share, 0);
  const unit = (width - gap * (shares.length - 1)) / sum(shares.length);
  return shares.map((share, index) => [x + sum(index) * unit + index * gap, y, share * unit, height]);
}

export const rows = ([x, y, width, height]: Box, count: number, gap = 8): Box[] =>
  columns([y, x, height, width], count, gap).map(([top, , tall]) => [x, top, width, tall]);
