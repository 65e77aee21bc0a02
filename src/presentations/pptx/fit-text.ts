import { type Box, POINTS_PER_INCH } from './geometry';

/**
 * "Shrink on overflow" is only a flag, which PowerPoint heeds after the next edit. So the sizes are chosen
 * here, by wrapping the text as a reader would.
 */

export interface Run {
  text: string;
  face: string;
  size: number;
  color: string;
  bold?: boolean;
  italic?: boolean;
}

export interface Paragraph extends Run {
  /** stands before the text on its first line, in the same size */
  label?: Omit<Run, 'size'>;
  bullet?: 'dot' | 'number';
  /** the number from which the list counts */
  startAt?: number;
  lineSpacing?: number;
  spaceAfter?: number;
}

const SMALLEST_SIZE = 6;
/** The face may be missing here, or be replaced by a wider one where the file is shown. */
const ALLOWANCE = 1.1;
/** Above this size we rather shrink a long word than let it be broken. */
const BREAK_WORDS_BELOW = 14;
const MEASURED_SIZE = 100;

let context: CanvasRenderingContext2D | undefined;

function widthsOf(words: string[], { face, size, bold, italic }: Run): number[] {
  context ??= document.createElement('canvas').getContext('2d')!;
  // Verdana is far wider than the usual stand-in, so it gets one of its own build.
  const standIn = /Verdana|Comic|Segoe/.test(face) ? 'Verdana, "DejaVu Sans", sans-serif' : 'sans-serif';
  context.font = `${italic ? 'italic' : ''} ${bold ? 'bold' : ''} ${MEASURED_SIZE}px "${face}", ${standIn}`;
  return words.map(word => (context!.measureText(word).width * size * ALLOWANCE) / MEASURED_SIZE);
}

function countLines(text: string, run: Run, width: number): number {
  const [blank, ...words] = widthsOf([' ', ...text.split(' ')], run);
  let lines = 1;
  let used = -blank;
  for (const word of words) {
    if (word > width && run.size > BREAK_WORDS_BELOW) return Number.POSITIVE_INFINITY;
    if (used + blank + word <= width) used += blank + word;
    else {
      lines += Math.ceil(word / width) - (used > 0 ? 0 : 1);
      used = word % width;
    }
  }
  return lines;
}

/** Whether a word is wider than the line, and would be broken. */
export const breaksWords = (run: Run, width: number): boolean =>
  widthsOf(run.text.split(/\s/), run).some(word => word > width);

export const bulletIndent = ({ bullet, size }: Paragraph, count: number): number =>
  bullet ? Math.round(size * (bullet === 'dot' ? 1.2 : 1 + 0.6 * String(count).length)) : 0;

/** Never less than the type's size: the lines of a long title would run into each other. */
export const lineSpacingOf = ({ lineSpacing, size }: Paragraph): number | undefined =>
  lineSpacing && Math.max(lineSpacing, size);

/** How many points the paragraphs need, wrapped at `width` points. */
export function heightOf(paragraphs: Paragraph[], width: number): number {
  const heights = paragraphs.map(paragraph => {
    const { label, text, size, spaceAfter = 0 } = paragraph;
    const lineSpacing = lineSpacingOf(paragraph) ?? size * 1.2;
    const room = Math.max(size, width - bulletIndent(paragraph, paragraphs.length));
    const lines = `${label?.text ?? ''}${text}`.split('\n').map(line => countLines(line, paragraph, room));
    // LibreOffice counts the space after the last one, too, and would shrink what doesn't leave it.
    return sum(lines) * lineSpacing + spaceAfter;
  });
  return sum(heights);
}

export const sum = (values: number[]): number => values.reduce((total, value) => total + value, 0);

/** Line and paragraph spacing shrink in step with the type. */
export function scaled(paragraph: Paragraph, scale: number): Paragraph {
  const size = Math.max(SMALLEST_SIZE, Math.round(paragraph.size * scale * 2) / 2);
  const inStep = (points?: number) => points && (points * size) / paragraph.size;
  return {
    ...paragraph,
    size,
    lineSpacing: inStep(paragraph.lineSpacing),
    spaceAfter: inStep(paragraph.spaceAfter),
  };
}

/** Steps down from `size` until `fits`, to the smallest size at the least, and answers the share that is left. */
export function largestScale(size: number, fits: (scale: number) => boolean): number {
  let tried = size;
  while (tried > SMALLEST_SIZE && !fits(tried / size)) tried -= tried > 12 ? 1 : 0.5;
  return tried / size;
}

/** A text box's inner margins in points; a low box has none to spare above and below. */
export const marginsOf = ({ h }: Box) => ({ sides: 7.2, ends: h < 0.7 ? 0 : 3.6 });

export function scaleToFit(paragraphs: Paragraph[], area: Box): number {
  const { sides, ends } = marginsOf(area);
  const width = area.w * POINTS_PER_INCH - 2 * sides;
  const height = area.h * POINTS_PER_INCH - 2 * ends;
  const largest = Math.max(...paragraphs.map(({ size }) => size));
  return largestScale(
    largest,
    scale =>
      heightOf(
        paragraphs.map(paragraph => scaled(paragraph, scale)),
        width,
      ) <= height,
  );
}
