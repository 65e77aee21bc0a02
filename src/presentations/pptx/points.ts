/*
 * Draws a slide's points into a given area of the page. `drawPoints` first looks for a renderer of
 * the content type in `RENDERERS`; where there is none, the points are too few or the renderer
 * throws, the points become plain paragraphs. `areCramped` builds the same kind of paragraphs to
 * judge a slide before it is drawn. Sizes come from measuring the text, and the table, the card
 * grid and the plain list would rather hold points back than go far below `READABLE_SCALE`. What
 * they hold back goes to `slide.pointsLeft`.
 */
import { legibleOn, SCREEN_CONTRAST, SLIDE_CONTRAST } from '../../domain/presentations/colors';
import type { Slide } from '../../domain/presentations/deck';
import {
  filledPoints,
  hasDots,
  isChoice,
  isMyth,
  numbersOf,
  tableRows,
  twoColumns,
  withMythOrFact,
  withoutNumberPrefix,
} from '../../domain/presentations/points';
import type { DesignTemplate } from '../../domain/presentations/templates';
import { breaksWords, heightOf, largestScale, type Paragraph, scaled, scaleToFit, sum } from './fit-text';
import { type Box, box, inset, POINTS_PER_INCH } from './geometry';
import { type SlideWriter, tryDrawing } from './slide-writer';
import { textStyles } from './text-styles';

/**
 * Gets at least one point, two for two columns, and may throw: `renderRichContent` catches it and
 * the points are then drawn as paragraphs.
 */
type Renderer = (slide: SlideWriter, points: string[], area: Box) => void;

const TOP = { valign: 'top' } as const;
const CENTRED = { align: 'center' } as const;

/** Of a text's usual size. Smaller type can't be read from the last row. */
const READABLE_SCALE = 0.65;

const renderTableContent: Renderer = (slide, points, area) => {
  const { bg, muted, primary, surface, white } = slide.template.colors;
  const { body } = textStyles(slide.template);
  const allTexts = tableRows(points);
  const columns = Math.max(...allTexts.map(row => row.length));

  // Measures the table at one scale without drawing it, so it can be tried over and over. Margins
  // are inches. Those above and below shrink with the square of the scale: at 0.65 the sides keep
  // 0.065 of 0.1, the ends only about 0.021 of 0.05.
  const layOut = (texts: string[][], scale: number, leastRowHeight: number) => {
    const margins = { sides: 0.1 * scale, ends: 0.05 * scale ** 2 };
    // The text width of one cell in points: 12 inches in 4 columns at full scale give (3 - 0.2) *
    // 72 = 201.6.
    const width = (area.w / columns - 2 * margins.sides) * POINTS_PER_INCH;
    const rows = texts.map((row, index) => ({
      fill: index === 0 ? primary : index % 2 ? bg : surface,
      cells: Array.from({ length: columns }, (_, column) => {
        // Short rows are filled up with empty cells, as each row must have as many as the widest.
        const text = row[column] ?? '';
        return scaled(index ? body(text, 16) : body(text, 18, { bold: true, color: white }), scale);
      }),
    }));
    const heightNeeded = (cell: Paragraph) => heightOf([cell], width) / POINTS_PER_INCH + 2 * margins.ends;
    return {
      rows,
      margins,
      rowHeights: rows.map(({ cells }) => Math.max(leastRowHeight, ...cells.map(heightNeeded))),
      hasWholeWords: !rows.some(({ cells }) => cells.some(cell => breaksWords(cell, width))),
    };
  };
  // The small tolerance keeps rounding errors in the summed heights from rejecting a table that
  // just fits.
  const fits = (texts: string[][], scale: number, leastRowHeight: number) =>
    sum(layOut(texts, scale, leastRowHeight).rowHeights) <= area.h + 0.001;
  // The largest scale at which no word is wider than its column, taken over all rows, including
  // those that may move to another slide. The search ends at 6 / 18, even if a word is still too
  // wide there.
  const wholeWordScale = largestScale(18, tried => layOut(allTexts, tried, 0).hasWholeWords);

  // Type that can't be read from the last row helps nobody, so the rows are shared out among more slides.
  let texts = allTexts;
  // The header stays and the other rows are divided by a growing number of slides: a header with
  // 12 rows is tried with 12, then 6, then 4 of them. It ends at the latest with one row under the
  // header. Where long words already force a smaller scale, the rows are tested at that scale, so
  // they aren't split for a size they can't have.
  for (
    let slides = 2;
    texts.length > 2 && !fits(texts, Math.min(wholeWordScale, READABLE_SCALE), 0);
    slides++
  )
    texts = allTexts.slice(0, 1 + Math.ceil((allTexts.length - 1) / slides));

  // Short rows give up their spare height before the type shrinks.
  const scale = largestScale(18, tried => tried <= wholeWordScale && fits(texts, tried, 0));
  // Rows start at half an inch or an equal share of the area, whichever is less: 12 rows in 5
  // inches start at about 0.42. Rows with more text may need more, so this minimum is lowered in
  // small steps until the sum fits. At zero each row has just the height of its own text.
  let leastRowHeight = Math.min(0.5, area.h / texts.length);
  while (leastRowHeight > 0 && !fits(texts, scale, leastRowHeight)) leastRowHeight -= 0.02;
  const { rows, margins, rowHeights } = layOut(texts, scale, leastRowHeight);
  slide.table({ ...area, h: sum(rowHeights) }, rows, { rowHeights, margins, border: muted });
  if (texts.length < allTexts.length) {
    // `texts` counts the header, so the slice begins with the first row not drawn. The header is
    // repeated in front, so that the remaining rows keep their column titles.
    const rowsLeft = [allTexts[0], ...allTexts.slice(texts.length)];
    slide.pointsLeft = rowsLeft.map(row => `| ${row.join(' | ')} |`);
  }
};

interface PlacedText {
  area: Box;
  paragraphs: Paragraph[];
}

const commonScale = (texts: PlacedText[]) =>
  Math.min(...texts.map(({ area, paragraphs }) => scaleToFit(paragraphs, area)));

/** Texts that stand side by side take one size, that of the fullest. */
function writeAlike(slide: SlideWriter, texts: PlacedText[]): void {
  // An empty column has no largest size, so its scale would be NaN and spoil the common one.
  const filled = texts.filter(({ paragraphs }) => paragraphs.length);
  const scale = commonScale(filled);
  for (const { area, paragraphs } of filled) {
    // `slide.text` fits each box again by itself. Handing it type that already fits keeps it from
    // choosing a different size for each box.
    const alike = paragraphs.map(paragraph => scaled(paragraph, scale));
    slide.text(area, alike, TOP);
  }
}

const LONGEST_HEADER = 60;
const SMALLEST_HEADER = 12;

/**
 * The header bar is tried at 0.5 inches and then at 0.8. The first height at which both columns
 * have a usable header wins; otherwise the layout falls back to 0.5.
 */
const renderTwoColumnContent: Renderer = (slide, contentPoints, { x, y, w, h }) => {
  const { primary, secondary, white } = slide.template.colors;
  const { heading, body } = textStyles(slide.template);
  const width = (w - 0.3) / 2;
  const layOut = (barHeight: number) =>
    twoColumns(contentPoints).map(([first = '', ...rest], index) => {
      const bar = box(x + index * (width + 0.3), y, width, barHeight);
      const label = inset(bar, 0.1, 0.03);
      // An empty first line still gets a header, such as "Column 1". At 18 points a header may
      // shrink to two thirds before it falls below `SMALLEST_HEADER`.
      const header = heading(first.replace(/\s*:$/, '') || `Column ${index + 1}`, 18, { color: white });
      // Models often begin a column with a sentence or a whole list in place of a header.
      const isHeader =
        !first.includes('\n') &&
        header.text.length <= LONGEST_HEADER &&
        header.size * scaleToFit([header], label) >= SMALLEST_HEADER;
      // A first line that doesn't serve as a header returns to the lines below, so that no text is
      // lost.
      return {
        bar,
        label,
        header: isHeader ? header : undefined,
        lines: (isHeader ? rest : [first, ...rest]).filter(line => line.trim()),
      };
    });
  const hasHeaders = (columns: ReturnType<typeof layOut>) => columns.every(({ header }) => header);
  const columns = [0.5, 0.8].map(layOut).find(hasHeaders) ?? layOut(0.5);
  // One header is enough for both bars to be drawn, so the texts of both columns begin at the same
  // height. Without any header they begin at the top of the area.
  const top = columns.some(({ header }) => header) ? columns[0].bar.h + 0.1 : 0;
  for (const [index, { bar, label, header }] of columns.entries()) {
    if (top) slide.shape(bar, { fill: index ? secondary : primary });
    if (header) slide.text(label, header);
  }
  writeAlike(
    slide,
    columns.map(({ bar, lines }) => ({
      area: box(bar.x + 0.1, y + top, width - 0.2, h - top),
      paragraphs: lines.map(line => {
        // Those of a matching quiz have their numbers and letters.
        const hasDot = hasDots([line], 'twoColumn') && !isChoice(line, contentPoints);
        const bullet = hasDot ? 'dot' : undefined;
        return body(line, 18, { bullet, spaceAfter: 8, lineSpacing: 22 });
      }),
    })),
  );
};

/** The one line that the slide is about. Models put the meaning of a formula's letters, or who said it, under it. */
function writeStatement(
  slide: SlideWriter,
  [statement, ...others]: string[],
  area: Box,
  size: number,
  spacing: Partial<Paragraph>,
): void {
  const { heading, body } = textStyles(slide.template);
  const below = others.map(point => body(point, 20, { spaceAfter: 8 }));
  // All lines go into one text box and so shrink by the same scale, which keeps the statement
  // larger than what is under it.
  slide.text(area, [heading(statement, size, spacing), ...below], CENTRED);
}

const renderCalloutContent: Renderer = (slide, points, area) => {
  const { light, primary } = slide.template.colors;
  // The card must come before its text: it lies beneath, and `slide.text` picks legible colours
  // from the shapes drawn so far.
  slide.shape(inset(area, 0, 0.3), {
    fill: light,
    outline: { color: primary, width: 2 },
    radius: 0.15,
    shadow: { blur: 8, offset: 3, opacity: 0.08 },
  });
  writeStatement(slide, points, inset(area, 0.3, 0.5), 26, { lineSpacing: 30, spaceAfter: 14 });
};

const renderQuoteContent: Renderer = (slide, points, { x, y, w, h }) => {
  const { bg, secondary } = slide.template.colors;
  const { body } = textStyles(slide.template);
  slide.shape(box(x, y + 0.2, 0.08, h - 0.4), { fill: secondary });
  // The panel gives the text a plain ground even where a picture covers the page.
  slide.shape(box(x + 0.15, y + 0.2, w - 0.15, h - 0.4), { fill: bg });
  const lines = points.map(point => body(point, 22, { italic: true, spaceAfter: 10, lineSpacing: 30 }));
  slide.text(box(x + 0.4, y + 0.4, w - 0.6, h - 0.8), lines, TOP);
};

/**
 * Inches; below this height the grid takes another column.
 */
const LOWEST_CARD = 0.45;

const renderImageGridContent: Renderer = (slide, points, { x, y, w, h }) => {
  const { accent, surface } = slide.template.colors;
  const { body } = textStyles(slide.template);
  const layOut = (shown: string[]) => {
    // Cards are at most 2 inches high, with 0.15 between rows. For 20 points in 5 inches, two
    // columns make 10 rows of 0.35, which is too low; three make 7 rows of about 0.56.
    const heightWith = (columns: number) => Math.min(h / Math.ceil(shown.length / columns) - 0.15, 2);
    let columns = 2;
    while (heightWith(columns) < LOWEST_CARD && columns < shown.length) columns++;
    const [width, height] = [w / columns - 0.2, heightWith(columns)];
    return shown.map((point, index) => {
      const card = box(
        x + (index % columns) * (width + 0.2),
        y + Math.floor(index / columns) * (height + 0.15),
        width,
        height,
      );
      const area = inset(card, columns > 2 ? 0 : 0.15, height < 0.8 ? 0.05 : 0.1);
      return { card, area, paragraphs: [body(point, 16)] };
    });
  };

  // One long point would leave all cards in type that can't be read from the last row.
  let cards = layOut(points);
  // Each try lays the cards out anew, since fewer points get larger cards. Nine points become 5,
  // then 3, then 2, and two cards stay however small their type.
  for (let slides = 2; cards.length > 2 && commonScale(cards) < READABLE_SCALE; slides++)
    cards = layOut(points.slice(0, Math.max(2, Math.ceil(points.length / slides))));
  if (cards.length < points.length) slide.pointsLeft = points.slice(cards.length);

  for (const { card } of cards) {
    slide.shape(card, {
      fill: surface,
      outline: { color: accent, width: 1 },
      radius: 0.08,
      shadow: { blur: 3, offset: 1, opacity: 0.05 },
    });
  }
  writeAlike(slide, cards);
};

const renderEquationContent: Renderer = (slide, points, area) =>
  writeStatement(slide, points, area, 40, { spaceAfter: 18 });

/**
 * Content types that aren't listed here are drawn as paragraphs.
 */
const RENDERERS = new Map<Slide['contentType'], [render: Renderer, warning: string]>([
  ['table', [renderTableContent, 'Table render failed:']],
  ['twoColumn', [renderTwoColumnContent, 'Two-column render failed:']],
  ['callout', [renderCalloutContent, 'Callout render failed:']],
  ['quote', [renderQuoteContent, 'Quote render failed:']],
  ['imageGrid', [renderImageGridContent, 'imageGrid card render failed:']],
  ['equation', [renderEquationContent, 'Equation render failed:']],
]);

/** Answers whether the points are drawn; otherwise they become paragraphs. */
function renderRichContent(slide: SlideWriter, { contentType, contentPoints }: Slide, area: Box): boolean {
  const renderer = RENDERERS.get(contentType);
  if (!renderer || contentPoints.length < (contentType === 'twoColumn' ? 2 : 1)) return false;
  const [render, warning] = renderer;
  return tryDrawing(warning, () => render(slide, contentPoints, area));
}

const hasAccentDots = (type: Slide['contentType']) => type === 'conceptBreakdown' || type === 'caseStudy';

const isSmaller = (type: Slide['contentType']) =>
  hasAccentDots(type) || type === 'stepByStep' || type === 'misconceptionAlert';

const withNumber = (point: string, number?: number) =>
  number ? `${number}. ${withoutNumberPrefix(point)}` : point;

/**
 * Gives one paragraph for each point, in the same order; `countShown` and `drawPoints` rely on
 * equal positions. Only an empty list differs, with one placeholder. `ground` holds the colours
 * behind the text and matters only for myths and facts.
 */
function buildContentObjects(
  { contentType, contentPoints }: Slide,
  template: DesignTemplate,
  ground: string[],
): Paragraph[] {
  const { body } = textStyles(template);
  if (!contentPoints.length) return [body('No notes provided for this slide.', 18, { italic: true })];
  const numbers = numbersOf(contentPoints, contentType);
  const dot = hasDots(contentPoints, contentType) ? 'dot' : undefined;
  // LibreOffice counts on where a second part begins with 1 again, or events to be put in order have their numbers mixed.
  const isMixed = numbers.some((number, at) => numbers.slice(0, at).some(earlier => earlier! >= number!));
  // Choices would stand to the left of a question whose number the program draws.
  const isWritten = isMixed || contentPoints.some(point => isChoice(point, contentPoints));
  let startAt: number | undefined;

  return contentPoints.map((point, position) => {
    const number = numbers[position];
    // A run of consecutive numbers shares the number it starts from: 1, 2, 5, 6 get 1, 1, 5, 5.
    // After a point without a number the next one starts afresh, so 1, none, 2 goes on with 2
    // rather than 1.
    if (number !== numbers[position - 1]! + 1) startAt = number;
    // Choices stand close under their question.
    const spaceAfter = isChoice(contentPoints[position + 1] ?? '', contentPoints) ? 0 : 12;
    const line = (text: string, more?: Partial<Paragraph>) =>
      body(text, isSmaller(contentType) ? 20 : 22, { startAt, lineSpacing: 24, spaceAfter, ...more });
    switch (contentType) {
      case 'misconceptionAlert': {
        const bold = isMyth(point, position);
        const colors = bold ? ['b91c1c', 'fca5a5'] : ['15803d', '86efac'];
        // Both shades are tried against the stricter or looser first limit before the second one
        // is considered. A shade counts as legible when `legibleOn` gives it back unchanged.
        const color = [SCREEN_CONTRAST, SLIDE_CONTRAST]
          .flatMap(least => colors.filter(tried => legibleOn(ground, tried, least) === tried))
          .at(0);
        // Where neither shade can be read, colour can't tell myth from fact, so the words have to.
        return line(color ? point : withMythOrFact(point, position), { color, bold });
      }
      case 'interactiveCheckpoint':
        return line(`${position ? '👉' : '💡 THINK-PAIR-SHARE:'} ${point}`, {
          color: template.colors.primaryDark,
          bold: !position,
          spaceAfter: 14,
        });
      default:
        if (!number) return line(point, { bullet: dot });
        // Numbers such as 1, 2, 1 are mixed, so they are written into the text. Otherwise the
        // prefix is removed, because the list draws its own number.
        return isWritten
          ? line(withNumber(point, number))
          : line(withoutNumberPrefix(point), { bullet: 'number' });
    }
  });
}

/** Inches. */
const NARROWEST_COLUMN = 1.3;

/** Whether the points would be too small to read in `area`. All content types take about the room of a list. */
export function areCramped(source: Slide, template: DesignTemplate, area: Box): boolean {
  const contentPoints = filledPoints(source);
  const isFramed = source.contentType === 'callout' || source.contentType === 'quote';
  const rows = source.contentType === 'table' ? tableRows(contentPoints) : [];
  // Nothing is drawn yet, so the template's background stands for the ground.
  const list = buildContentObjects({ ...source, contentPoints }, template, [template.colors.bg]);
  // A table is also cramped when its columns get too narrow: 5 columns in 6 inches have 1.2 each,
  // 4 have 1.5.
  return (
    rows.some(row => area.w / row.length < NARROWEST_COLUMN) ||
    scaleToFit(list, isFramed ? inset(area, 0.3, 0.4) : area) < READABLE_SCALE
  );
}

/** How many points stay on this slide. A question keeps its choices, and in some lists a point's place tells what it is. */
function countShown(
  { answer, contentPoints }: Slide,
  all: Paragraph[],
  numbers: (number | undefined)[],
  area: Box,
): number {
  const isChoiceAt = (at: number) => isChoice(contentPoints[at], contentPoints);
  const isBehindChoices = (at: number) => isChoiceAt(at - 1) && !isChoiceAt(at);
  // The positions at which the next slide may begin: numbered points, the first point after a
  // group of choices, and bulleted points if the slide has no answer. Position 0 is left out, so
  // at least one point stays here.
  const ends = [...all.keys()]
    .slice(1)
    .filter(at => numbers[at] || isBehindChoices(at) || (all[at].bullet && !answer.trim()));
  let count = all.length;
  // Without a permitted break everything stays, however small. Otherwise the last break within an
  // equal share is taken, or the first one if none lies within it: with 12 points and breaks at 4
  // and 8, half is 6, so 4 stay.
  for (let slides = 2; count > (ends[0] ?? count); slides++) {
    if (scaleToFit(all.slice(0, count), area) >= READABLE_SCALE) break;
    count = ends.filter(end => end <= Math.ceil(all.length / slides)).at(-1) ?? ends[0];
  }
  return count;
}

/** Draws a slide's points into `area`, in the form that its content type asks for. */
export function drawPoints(slide: SlideWriter, { ...source }: Slide, area: Box): void {
  // `source` is a copy made in the parameter list, so the caller's slide keeps its own points.
  source.contentPoints = filledPoints(source);
  if (renderRichContent(slide, source, area)) return;
  if (hasAccentDots(source.contentType)) slide.mends.dotColor = slide.template.colors.accent;
  const all = buildContentObjects(source, slide.template, slide.groundAt(area));
  const numbers = numbersOf(source.contentPoints, source.contentType);
  const count = countShown(source, all, numbers, area);
  // Numbers are written into the points before the cut, while positions still match, so that the
  // next slide can count on from here.
  if (count < all.length)
    slide.pointsLeft = source.contentPoints.map((point, at) => withNumber(point, numbers[at])).slice(count);
  slide.text(area, all.slice(0, count), TOP);
}
