import { html, type TemplateResult } from 'lit-html';
import { type Icon, icon } from './icons';
import {
  AMBER,
  BACKDROP,
  CORAL,
  EMERALD,
  GREY,
  inkOn,
  legible,
  mix,
  PANEL,
  SLATE,
  STEEL,
  shade,
  tint,
  WHITE,
} from './palette';
import {
  type Art,
  type Box,
  circle,
  columns,
  inset,
  middle,
  moving,
  nth,
  rect,
  rects,
  SMALLEST,
  text,
} from './shapes';
import '../scenes.css';

/** The whole picture, less its margin. */
export const INSIDE: Box = [8, 8, 384, 144];

export const frame = (...art: Art[]): TemplateResult =>
  html`<svg class="step-svg" viewBox="0 0 400 160">${rect([0, 0, 400, 160], BACKDROP, 8)}${art}</svg>`;

export const heading = (words: string, color = WHITE, y = 16, x = 200): Art =>
  text(x, y, words, legible(color), { size: 12.5, bold: true });

export const caption = (words: string, y = 146, color = GREY): Art => text(200, y, words, color);

export const label = (x: number, y: number, words: string, color = WHITE, size = SMALLEST): Art =>
  text(x, y, words, color, { size, bold: true });

export const smallPrint = (x: number, y: number, words: string, anchor?: 'start' | 'end'): Art =>
  text(x, y, words, GREY, { anchor });

export const panel = (box: Box, border?: string): Art =>
  rect(box, PANEL, 7, { stroke: border ?? SLATE, strokeWidth: border ? 1.5 : 0.75 });

export const well = (box: Box): Art => rect(box, BACKDROP, 4);

/** A program's window. Its content begins 24 units below the top. */
export function appWindow(title: string, color = WHITE, box = INSIDE): Art {
  const [x, y, width] = box;
  return [
    panel(box),
    [CORAL, AMBER, EMERALD].map((fill, index) => circle(x + 11 + index * 8, y + 12, 2.5, fill)),
    title ? heading(title, color, y + 12, x + width / 2) : undefined,
  ];
}

interface ButtonOptions {
  symbol?: Icon;
  size?: number;
  /** moves the shape; the label stays still */
  motion?: string;
  symbolMotion?: string;
}

/** Text can't be measured before it is drawn. These are about the widths of bold letters, in em. */
function labelWidth(words: string, size: number): number {
  const em = (letter: string) => (/[ Ifijlrt]/.test(letter) ? 0.31 : /[A-Zmw]/.test(letter) ? 0.74 : 0.58);
  return [...words].reduce((width, letter) => width + em(letter), 0) * size;
}

export function button(box: Box, words: string, fill = SLATE, options: ButtonOptions = {}): Art {
  const { symbol, size = SMALLEST, motion, symbolMotion } = options;
  const [x, y] = middle(box);
  const ink = inkOn(fill);
  const radius = Math.min(5, box[3] / 4);
  const symbolX = x - labelWidth(words, size) / 2 - 2.5;
  return [
    // Keeps the label readable while the shape over this one fades or grows.
    motion ? rect(inset(box, 0.5), ink === WHITE ? shade(fill, 0.6) : tint(STEEL, 0.28), radius) : undefined,
    rect(box, fill, radius, { motion }),
    symbol && moving(symbolMotion, icon(symbol, symbolX, y, size + 1, symbolMotion ? WHITE : ink)),
    label(symbol ? x + size * 0.75 : x, y, words, ink, size),
  ];
}

export const roundButton = (
  x: number,
  y: number,
  radius: number,
  fill: string,
  symbol: Icon,
  ink = WHITE,
): Art => [circle(x, y, radius, fill), icon(symbol, x, y, radius * 1.1, ink)];

/** `y` is the middle of the track, `part` its filled share from 0 to 1. */
export const track = (
  x: number,
  y: number,
  width: number,
  part: number,
  color: string,
  motion?: string,
): Art => [
  rect([x, y - 2.5, width, 5], SLATE, 2.5),
  rect([x, y - 2.5, width * part, 5], color, 2.5, { motion: motion && `svg-track ${motion}` }),
];

export const slider = (
  x: number,
  y: number,
  width: number,
  part: number,
  color: string,
  motion?: string,
): Art => [
  track(x, y, width, 1, STEEL),
  circle(x + width * part, y, 5, color, { stroke: WHITE, strokeWidth: 1.5, motion }),
];

/** A row of a list; the one in use has a faint strip of its color. */
export function listRow(box: Box, words: string, activeColor?: string): Art {
  const [x, y, , height] = box;
  const lettering = { anchor: 'start', bold: !!activeColor } as const;
  return [
    rect(box, activeColor ? mix(BACKDROP, activeColor, 0.4) : PANEL, 3, { stroke: activeColor }),
    text(x + 28, y + height / 2, words, activeColor ? WHITE : GREY, lettering),
  ];
}

const BAR_HEIGHTS = [
  0.35, 0.6, 0.9, 0.55, 1, 0.7, 0.45, 0.85, 0.6, 0.3, 0.5, 0.8, 0.4, 0.95, 0.65, 0.25, 0.75,
];

/** `color` may be a list that is repeated along the bars. With `series` each bar has a delay of its own. */
export function waveBars(
  box: Box,
  count: number,
  color: string | string[],
  motion?: string,
  series?: string,
): Art {
  const colors = [color].flat();
  const bars = columns(box, count, (box[2] / count) * 0.45).map(([x, y, width, room], index) => {
    const height = room * BAR_HEIGHTS[index % BAR_HEIGHTS.length];
    return rect([x, y + (room - height) / 2, width, height], colors[index % colors.length], width / 2, {
      motion: series && nth(series, index),
    });
  });
  return moving(motion, bars);
}

/** Square cells. Each letter of `pattern` is looked up in `colors`; other letters leave a hole. */
export function cellGrid(
  x: number,
  y: number,
  size: number,
  pattern: string[],
  colors: Record<string, string>,
  gap = 0,
): Art {
  const cells = pattern.flatMap((letters, row) =>
    [...letters].map((letter, column) => {
      const box: Box = [x + column * (size + gap), y + row * (size + gap), size, size];
      return { letter, box };
    }),
  );
  const painted = Object.entries(colors).map(([letter, color]) => {
    const boxes = cells.filter(cell => cell.letter === letter).map(cell => cell.box);
    if (!boxes.length) return undefined;
    return gap ? boxes.map(box => rect(box, color, gap)) : rects(boxes, color);
  });
  return moving(gap ? undefined : 'svg-pixels', painted);
}

/** A prop on a soft disc, to stand beside the main subject. */
export const emblem = (symbol: Icon, x: number, y: number, radius: number, color: string): Art => [
  circle(x, y, radius, color, { opacity: 0.15 }),
  icon(symbol, x, y, radius * 1.3, color),
];
