/*
 * Draws a content slide of the PowerPoint file. addPptxContentSlide lays the background first,
 * lets the template's contentLayout pick an arrangement for title, points and picture, then adds
 * footer, answer and notes. Shapes stack in the order they are added, so the order of calls
 * decides what covers what. The arrangements share fixed boxes and two decisions: whether the
 * slide has a slot for a picture, and whether the points need that place because the picture is
 * missing. A slide with an answer also gets shorter areas, to leave the answer box free.
 */
import { blendOver, readableTextColor } from '../../domain/basics/colors';
import { DEFAULTS, isAssessmentSlide, type Slide } from '../../domain/presentations/deck';
import { slideNotes } from '../../domain/presentations/notes';
import { type Paragraph, scaleToFit } from './fit-text';
import { type Box, box, endAbove, endBefore, inset, PAGE, percent } from './geometry';
import type { Picture } from './picture';
import { areCramped, drawPoints } from './points';
import { type SlideWriter, tryDrawing } from './slide-writer';
import { textStyles } from './text-styles';

export interface SlideContent {
  source: Slide;
  footer: string;
  visual?: Picture;
  background?: Picture;
}

/**
 * True even when the picture itself is missing: the slot then shows a placeholder, unless the
 * points need the room.
 */
export const hasPictureSlot = (source: Slide): boolean =>
  !isAssessmentSlide(source) && Boolean(source.visualDescription);

/** Where `area`, beside or above a picture, is too small to read the points in, they take the place of a missing one. */
const needPicturesPlace = ({ template }: SlideWriter, { source, visual }: SlideContent, area: Box) =>
  !visual && areCramped(source, template, area);

const OUTLINE = 'E2E8F0';
const HEADER = box(0, 0, PAGE.w, 0.9);
const FOOTER = box(0.75, 6.85, percent(90), 0.4);
/**
 * Both answer boxes end at 13 across (8.5 + 4.5 and 0.75 + 12.25) and at 6.75 down, just above the
 * footer band at 6.8.
 */
const ANSWER = box(8.5, 6, 4.5, 0.75);
/** For a sample answer to an essay, where no picture stands beside it. */
const LONG_ANSWER = box(0.75, 6, 12.25, 0.75);
/** Where cards and frames begin under the title. */
const BODY_TOP = 2.1;

/**
 * 5.95 leaves a gap of 0.05 above the answer boxes, which start at 6. A text area from 2.55 with a
 * height of 3.8 would reach 6.35 and run into them.
 */
const clearOfAnswer = ({ answer }: Slide, area: Box) => (answer.trim() ? endAbove(area, 5.95) : area);

function panel(
  slide: SlideWriter,
  area: Box,
  style: { radius: number; outline: number; shadow: number; transparency?: number },
): void {
  slide.shape(area, {
    fill: slide.template.colors.surface,
    transparency: style.transparency,
    radius: style.radius,
    outline: { color: OUTLINE, width: style.outline },
    shadow: { blur: 8, offset: 3, opacity: style.shadow },
  });
}

const FRAME = { radius: 0.12, outline: 1, shadow: 0.08 };
const CARD = { radius: 0.12, outline: 0.5, shadow: 0.06 };
/**
 * With a background picture the card is partly see-through, so the picture still shows behind it;
 * otherwise it is opaque.
 */
const cardOver = ({ background }: SlideContent) => ({ ...CARD, transparency: background ? 35 : 0 });

function partLabel(slide: SlideWriter, { part }: Slide, color: string): void {
  const label = (part || DEFAULTS.part).toUpperCase();
  slide.text(box(0.75, 0.22, percent(90), 0.5), textStyles(slide.template).heading(label, 12, { color }));
}

/** Header bar, side strip and footer band. */
function bars(slide: SlideWriter, source: Slide, stripX = 0): void {
  const { footer, primary, secondary, white } = slide.template.colors;
  slide.shape(HEADER, { fill: primary });
  slide.shape(box(stripX, 0, 0.12, 6.8), { fill: secondary });
  // Down to the edge, or a background picture shows as a sliver below it.
  slide.shape(box(0, 6.8, PAGE.w, PAGE.h - 6.8), { fill: footer });
  partLabel(slide, source, white);
}

function title(
  slide: SlideWriter,
  source: Slide,
  area: Box,
  rule: { y: number; w: number },
  color?: string,
): void {
  const { secondary, text } = slide.template.colors;
  const { heading } = textStyles(slide.template);
  slide.text(area, heading(source.title || DEFAULTS.title, 36, { lineSpacing: 32, color: color ?? text }));
  slide.shape(box(area.x, rule.y, rule.w, 0.07), { fill: secondary });
}

function addVisualFallback(slide: SlideWriter, area: Box): void {
  const { surface } = slide.template.colors;
  const mark = textStyles(slide.template).body('▲', 48, { color: surface === 'FFFFFF' ? OUTLINE : surface });
  slide.text(area, mark, { align: 'center', isDecoration: true });
}

function pictureOrPlaceholder(slide: SlideWriter, { source, visual }: SlideContent, area: Box): void {
  if (visual) slide.picture(area, visual, source.visualDescription);
  else addVisualFallback(slide, area);
}

function split(slide: SlideWriter, content: SlideContent): void {
  const { source } = content;
  const area = clearOfAnswer(source, box(0.75, 2.55, percent(90), 3.8));
  // The dividing line stands at 6, so points beside a picture stop 0.1 before it.
  const beside = endBefore(area, 5.9);
  const hasSlot = hasPictureSlot(source) && !needPicturesPlace(slide, content, beside);
  bars(slide, source);
  // A box from 1.05 with a height of 1.2 would reach 2.25, into the picture frame that starts at
  // 2.1, so the title is cut off there.
  title(slide, source, endAbove(box(0.75, 1.05, percent(90), 1.2), BODY_TOP), { y: 2.35, w: percent(12) });
  drawPoints(slide, source, hasSlot ? beside : area);
  if (!hasSlot) return;
  slide.shape(box(6, BODY_TOP, 0.04, 4.55), { fill: slide.template.colors.secondary });
  const frame = clearOfAnswer(source, box(percent(52), BODY_TOP, percent(45), 4.55));
  panel(slide, frame, CARD);
  pictureOrPlaceholder(slide, content, inset(frame, percent(1), 0.15));
}

/** The slide's visual is the page itself, under a tint. */
function overPicture(slide: SlideWriter, { source, visual }: SlideContent): void {
  const { primary, surface } = slide.template.colors;
  // Text colours are judged against one flat colour, as a picture has many: primary stands for the
  // tinted picture, bg for a page without one. The shares 0.75 and 0.9 below mirror the
  // transparencies 25 and 10 of the header and the card, so they must change together.
  const base = baseColor(slide, visual);
  const card = box(0.6, 1.05, 8, 5.6);
  // Gives 7.5: the text runs from 0.85 to 8.35, which leaves 0.25 to the card's edge on both
  // sides.
  const width = card.x + card.w - 0.25 - 0.85;
  // The tint has to come before the header and the card, or it would colour them as well.
  if (visual) slide.shape(PAGE, { fill: primary, transparency: 55 });
  slide.shape(HEADER, { fill: primary, transparency: 25 });
  partLabel(slide, source, readableTextColor(blendOver(primary, base, 0.75)));
  panel(slide, card, { radius: 0.15, outline: 0.5, shadow: 0.08, transparency: 10 });
  const titleColor = readableTextColor(blendOver(surface, base, 0.9));
  title(slide, source, box(0.85, 1.15, width, 1.2), { y: 2.5, w: percent(12) }, titleColor);
  drawPoints(slide, source, clearOfAnswer(source, box(0.85, 2.65, width, 3.6)));
  // No footer band covers them here, and the footer would be printed over them.
  slide.mends.hidesMasterTexts = true;
}

const baseColor = ({ template: { colors } }: SlideWriter, visual?: Picture) =>
  visual ? colors.primary : colors.bg;

function card(slide: SlideWriter, content: SlideContent): void {
  const { source } = content;
  const textArea = (share: number) => clearOfAnswer(source, box(0.85, 2.55, percent(share), 3.8));
  // Tested with the narrow area the points would get beside a picture; if a missing picture leaves
  // them cramped there, they get the wide one.
  const hasSlot = hasPictureSlot(source) && !needPicturesPlace(slide, content, textArea(53));
  bars(slide, source);
  panel(slide, box(0.5, 1, 12.3, 5.65), { ...cardOver(content), radius: 0.15 });
  // Beside a frame the title ends at 7.95, just short of the frame's left edge at 8.
  title(slide, source, box(0.75, 1.05, hasSlot ? 7.2 : 11.8, 1.2), {
    y: 2.35,
    w: percent(hasSlot ? 24 : 12),
  });
  drawPoints(slide, source, textArea(hasSlot ? 53 : 86));
  if (!hasSlot) return;
  // The frame ends at 5.2, well above the answer box at 6, so it needs no shortening.
  panel(slide, box(8, 1.2, 4, 4), FRAME);
  slide.shape(box(8, 1.2, 4, 0.25), { fill: slide.template.colors.primary });
  pictureOrPlaceholder(slide, content, box(8.05, 1.55, 3.9, 3.5));
}

/** The text on a card, with the picture to its right, to its left or below it. */
function standard(slide: SlideWriter, content: SlideContent): void {
  const { source } = content;
  const isLeft = slide.template.contentLayout === 'leftImage';
  // The size depends on the place alone, and x just shifts the area. That is why the test for
  // cramped points can use the default x, even for a picture on the left.
  const textArea = (place: 'beside' | 'above' | 'alone', x = 0.85) =>
    clearOfAnswer(source, box(x, 2.55, percent(place === 'beside' ? 53 : 86), place === 'above' ? 2.2 : 3.8));
  const besidePicture = hasPictureSlot(source) ? 'beside' : 'alone';
  // For bottomImage the points start out above, whether or not the slide has a slot; they get the
  // full height if they are cramped there and no picture exists.
  const usual = slide.template.contentLayout === 'bottomImage' ? 'above' : besidePicture;
  const place = needPicturesPlace(slide, content, textArea(usual)) ? 'alone' : usual;
  const hasSlot = hasPictureSlot(source) && place !== 'alone';
  const isBeside = place === 'beside';
  const isBottom = place === 'above';
  // With the picture on the left, its frame takes 4 to 36 percent and the card 40 to 98, with
  // title and text set slightly inside the card.
  const x =
    isBeside && isLeft
      ? { title: percent(42), card: percent(40), text: percent(41.5) }
      : { title: 0.75, card: 0.6, text: 0.85 };

  // The side strip moves to the right edge when the picture is on the left.
  bars(slide, source, isLeft ? percent(98.88) : 0);
  // The card comes first: it would cover the title's rule.
  panel(slide, box(x.card, BODY_TOP, percent(isBeside ? 58 : 90), isBottom ? 2.8 : 4.55), cardOver(content));
  const titleBox = endAbove(box(x.title, 1.05, percent(isBeside ? (isLeft ? 50 : 55) : 90), 1.2), BODY_TOP);
  title(slide, source, titleBox, { y: 2.35, w: percent(isBeside ? 24 : 12) });
  drawPoints(slide, source, textArea(place, x.text));
  if (!hasSlot) return;

  // The card above ends at 4.9 (2.1 + 2.8), so the picture starts at 5 and ends at 6.6, before the
  // footer band.
  const below = box(percent(35), 5, percent(30), 1.6);
  const beside = box(percent(isLeft ? 4 : 64), BODY_TOP, percent(32), 4.55);
  // The answer box beside a picture starts at 8.5, on the right, so a frame on the left keeps its
  // full height. The long answer box can't meet a frame: it is used for slides without a slot.
  let frame = isLeft ? beside : clearOfAnswer(source, beside);
  // A picture at the bottom shares its height with the answer, so it is made narrower instead of
  // shorter.
  if (isBottom) frame = source.answer.trim() ? inset(below, 0.25, 0) : below;
  panel(slide, frame, FRAME);
  pictureOrPlaceholder(slide, content, inset(frame, isBottom ? 0 : percent(1), 0.15));
}

/**
 * Keyed by the template's contentLayout; the last three share one function, which reads the layout
 * again to place the picture.
 */
const ARRANGEMENTS = {
  split,
  background: overPicture,
  card,
  rightImage: standard,
  leftImage: standard,
  bottomImage: standard,
};

/** Of its usual size: a longer rationale would leave the answer itself too small. */
const SMALLEST_KEY_SCALE = 0.7;

/** Green in every template, so that learners know it. */
function addAnswerReveal(slide: SlideWriter, source: Slide): void {
  const [answer, rationale] = [source.answer.trim(), source.rationale.trim()];
  if (!answer) return;
  const { heading, body } = textStyles(slide.template);
  const label = heading('ANSWER: ', 14, { color: '047857' });
  const key = body(answer, 14, { label, bold: true, color: '065F46', lineSpacing: 14 });
  // Measures with the same inset that the text is drawn with, or the result would not hold for the
  // drawn text. The scale must lie above 0.7, at which size 14 is down to 9.8.
  const hasRoom = (paragraphs: Paragraph[], frame: Box) =>
    scaleToFit(paragraphs, inset(frame, 0.15, 0.05)) > SMALLEST_KEY_SCALE;
  // A slide with a slot keeps the small box even if the answer must shrink, since the long one
  // would run under the picture. Without a slot, an answer that does not fit the small box gets
  // the long one.
  const frame = hasPictureSlot(source) || hasRoom([key], ANSWER) ? ANSWER : LONG_ANSWER;
  slide.shape(frame, {
    fill: 'D1FAE5',
    outline: { color: '10B981', width: 1.5 },
    radius: 0.1,
    shadow: { blur: 4, offset: 2, opacity: 0.06 },
  });
  const reason = body(rationale, 10, { italic: true, color: '065F46', lineSpacing: 11 });
  // The notes have the rationale too.
  const isShort = rationale && hasRoom([key, reason], frame);
  slide.text(inset(frame, 0.15, 0.05), isShort ? [key, reason] : key);
}

export function addPptxContentSlide(slide: SlideWriter, content: SlideContent): void {
  const { source, footer, visual, background } = content;
  const { colors, contentLayout } = slide.template;
  const isOverPicture = contentLayout === 'background';
  // In the background layout the visual fills the page, so the arrangement adds no frame or
  // placeholder for it; without a visual the page gets the plain colour.
  if (isOverPicture && visual) slide.backgroundPicture(visual);
  else slide.background(colors.bg);
  if (background) slide.veil(background, 55, `Background illustration for ${source.title || 'this slide'}`);

  ARRANGEMENTS[contentLayout](slide, content);
  // That layout has no footer band, so the footer's colour must be readable on the page itself.
  const color = isOverPicture ? readableTextColor(baseColor(slide, visual)) : colors.text;
  slide.text(FOOTER, textStyles(slide.template).body(footer, 12, { color }));
  // pointsLeft is read after the arrangement has drawn the points; while it is set, the answer is
  // left out.
  if (!slide.pointsLeft) tryDrawing('Failed to add answer reveal:', () => addAnswerReveal(slide, source));
  slide.notes(slideNotes(source), 'Failed to add speaker notes:');
}
