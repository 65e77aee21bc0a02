import type PptxGenJS from 'pptxgenjs';
import { blendOver } from '../../domain/basics/colors';
import { xmlSafe } from '../../domain/basics/text';
import { legibleOn } from '../../domain/presentations/colors';
import type { DesignTemplate } from '../../domain/presentations/templates';
import { bulletIndent, lineSpacingOf, marginsOf, type Paragraph, scaled, scaleToFit } from './fit-text';
import { type Box, cellsUnder, contain, coversCentre, PAGE } from './geometry';
import type { Picture } from './picture';
import type { SlideMends } from './repair-package';

/** Draws what a slide can do without: a failure is logged under `warning` and costs only this element. */
export function tryDrawing(warning: string, draw: () => void): boolean {
  try {
    draw();
    return true;
  } catch (error) {
    console.warn(warning, error);
    return false;
  }
}

export interface ShapeStyle {
  fill: string;
  /** per cent; 0 is opaque */
  transparency?: number;
  outline?: { color: string; width: number };
  /** makes it a rounded rectangle */
  radius?: number;
  isOval?: boolean;
  shadow?: { blur: number; offset: number; opacity: number };
}

export interface TextLayout {
  align?: 'left' | 'center';
  valign?: 'top' | 'middle';
  /** keeps its colour however faint it is */
  isDecoration?: boolean;
}

export interface TableLayout {
  rowHeights: number[];
  /** inches */
  margins: { sides: number; ends: number };
  border: string;
}

/** One colour, or a picture's colour in each cell of the page. */
type Fill = string | string[];

/** The library drops or misplaces an object without a size. */
const sized = ({ x, y, w, h }: Box): Box => ({ x, y, w: Math.max(w, 0.01), h: Math.max(h, 0.01) });

/**
 * Wraps one slide of the library and keeps the rules that it doesn't: every text fits its box and can
 * be read on what lies under it. Each call builds new options, because the library changes what it is given.
 */
export class SlideWriter {
  readonly mends: SlideMends = {};
  /** what found no room here and goes on a slide of its own */
  pointsLeft?: string[];
  private pageFill: Fill;
  private readonly layers: { area: Box; fill: Fill; opacity: number }[] = [];

  constructor(
    private readonly slide: PptxGenJS.Slide,
    readonly template: DesignTemplate,
    private readonly media: Uint8Array[],
  ) {
    this.pageFill = template.colors.bg;
  }

  /** The colours seen behind `area`: one, unless a picture shows through. */
  groundAt(area: Box): string[] {
    const layers = this.layers.filter(layer => coversCentre(layer.area, area));
    const seenIn = (cell: number) => {
      const colorOf = (fill: Fill) => (Array.isArray(fill) ? fill[cell] : fill);
      return layers.reduce(
        (below, { fill, opacity }) => blendOver(colorOf(fill), below, opacity),
        colorOf(this.pageFill),
      );
    };
    const isPictured = [this.pageFill, ...layers.map(({ fill }) => fill)].some(Array.isArray);
    return [...new Set((isPictured ? cellsUnder(area) : [0]).map(seenIn))];
  }

  /**
   * The library decodes and checksums a picture slowly, and the repair would pack it a second time. So it gets
   * the picture's place in `media` for a picture, and `repairPackage` puts the bytes in.
   */
  private standIn({ bytes, type }: Picture): string {
    return `data:image/${type};base64,${btoa(String(this.media.push(bytes) - 1))}`;
  }

  background(color: string): void {
    this.pageFill = color;
    this.slide.background = { color };
  }

  backgroundPicture(picture: Picture): void {
    this.pageFill = picture.cellColors;
    // The library takes the picture's type from this name.
    this.slide.background = { data: this.standIn(picture), path: `background.${picture.type}` };
  }

  shape(area: Box, { fill, transparency = 0, outline, radius, isOval, shadow }: ShapeStyle): void {
    if (!isOval) this.layers.push({ area, fill, opacity: 1 - transparency / 100 });
    // A shape without a text body makes PowerPoint offer a repair.
    this.slide.addText(' ', {
      ...sized(area),
      shape: isOval ? 'ellipse' : radius ? 'roundRect' : 'rect',
      fill: { color: fill, transparency },
      ...(radius && { rectRadius: radius }),
      ...(outline && { line: { ...outline } }),
      ...(shadow && { shadow: { type: 'outer', color: '000000', angle: 90, ...shadow } }),
      fontSize: 1,
      margin: 0,
    });
  }

  text(area: Box, content: Paragraph | Paragraph[], layout: TextLayout = {}): void {
    const { align = 'left', valign = 'middle', isDecoration } = layout;
    // A tab reaches to the next inch, which nobody has measured.
    const paragraphs = [content]
      .flat()
      .map(paragraph => ({ ...paragraph, text: xmlSafe(paragraph.text).replaceAll('\t', '   ') }));
    if (!paragraphs.length) return;
    const scale = scaleToFit(paragraphs, area);
    const ground = isDecoration ? undefined : this.groundAt(area);
    const { sides, ends } = marginsOf(area);
    this.slide.addText(
      paragraphs.flatMap(paragraph => runsOf(scaled(paragraph, scale), paragraphs.length, ground)),
      { ...sized(area), align, valign, fit: 'shrink', margin: [sides, sides, ends, ends] },
    );
  }

  table(area: Box, rows: { cells: Paragraph[]; fill: string }[], layout: TableLayout): void {
    const { rowHeights, margins, border } = layout;
    const columns = rows[0].cells.length;
    this.slide.addTable(
      rows.map(({ cells, fill }) =>
        cells.map(({ text, face, size, color, bold }) => ({
          text: xmlSafe(text) || ' ',
          options: {
            fontFace: face,
            fontSize: size,
            bold,
            color: legibleOn(fill, color),
            fill: { color: fill },
            align: 'center',
            valign: 'middle',
            margin: [margins.ends, margins.sides, margins.ends, margins.sides],
            border: { type: 'solid', pt: 1, color: border },
          },
        })),
      ),
      { ...sized(area), colW: Array(columns).fill(area.w / columns), rowH: [...rowHeights], autoPage: false },
    );
  }

  picture(area: Box, picture: Picture, altText: string): void {
    this.slide.addImage({
      ...sized(contain(area, picture.ratio)),
      data: this.standIn(picture),
      altText: xmlSafe(altText),
    });
  }

  /** A translucent picture that covers the page. */
  veil(picture: Picture, transparency: number, altText: string): void {
    this.layers.push({ area: PAGE, fill: picture.cellColors, opacity: 1 - transparency / 100 });
    this.slide.addImage({
      ...PAGE,
      // The library reads the picture's own proportions from `w` and `h`.
      h: PAGE.w / picture.ratio,
      sizing: { type: 'cover', w: PAGE.w, h: PAGE.h },
      data: this.standIn(picture),
      transparency,
      altText: xmlSafe(altText),
    });
  }

  notes(text: string, warning: string): void {
    tryDrawing(warning, () => this.slide.addNotes(xmlSafe(text)));
  }
}

/** Arabic, which is also taught, is written from the right. */
const isFromRight = (text: string) => /^\P{L}*\p{Script=Arabic}/u.test(text);

/** A line break stays inside its paragraph; the library would start a new one, with a bullet of its own. */
function runsOf(paragraph: Paragraph, count: number, ground?: string[]): PptxGenJS.TextProps[] {
  const { label, bullet, size, spaceAfter, startAt } = paragraph;
  const lines = paragraph.text.split('\n').map((text, index) => ({ ...paragraph, text, isBreak: index > 0 }));
  const runs = label ? [{ ...label, isBreak: false }, ...lines] : lines;
  const indent = bulletIndent(paragraph, count);
  return runs.map(({ text, face, color, bold, italic, isBreak }, index) => ({
    text: text || ' ',
    options: {
      fontFace: face,
      fontSize: size,
      color: ground ? legibleOn(ground, color) : color,
      bold,
      italic,
      lineSpacing: lineSpacingOf(paragraph),
      paraSpaceAfter: spaceAfter,
      softBreakBefore: isBreak,
      breakLine: index === runs.length - 1,
      // A title stays at its rule.
      ...(isFromRight(runs[0].text) && { rtlMode: true, ...(bullet && { align: 'right' }) }),
      ...(bullet && {
        bullet:
          bullet === 'dot' ? { code: '25CF', indent } : { type: 'number', indent, numberStartAt: startAt },
      }),
    },
  }));
}
