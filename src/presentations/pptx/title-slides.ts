/*
 * Draws the slide that opens a deck and the slides that announce its parts. The title's texts are
 * composed once and handed to the layout that the template names, which only places and colours
 * them; dividers have a single layout. Both kinds then tell the slide whether the master's small
 * texts are hidden, and give it its notes. Boxes are x, y, width and height in inches. A shape is
 * written before the text that lies on it, because what comes later on a slide covers what came
 * earlier.
 */
import { blendOver, contrastRatio } from '../../domain/basics/colors';
import { shorten } from '../../domain/basics/text';
import { SLIDE_CONTRAST } from '../../domain/presentations/colors';
import { DEFAULTS, type Presentation } from '../../domain/presentations/deck';
import { dividerNotes, titleNotes } from '../../domain/presentations/notes';
import type { DesignTemplate } from '../../domain/presentations/templates';
import { type Box, box, PAGE, percent } from './geometry';
import type { SlideWriter } from './slide-writer';
import { BRAND, SEPARATOR, textStyles } from './text-styles';

/**
 * Filled by `addPptxTitleSlide`. The kicker arrives in capitals, while `authors` has no lead,
 * since the layouts word it differently: "Prepared by" in some, "By" in others.
 */
interface TitleTexts {
  kicker: string;
  topic: string;
  subjectLine: string;
  authors: string;
}

/**
 * Without `as const` the alignment would widen to `string` and no longer fit an option that takes
 * only certain words.
 */
const CENTRED = { align: 'center' } as const;
/** White shapes that white text lies on. */
const HAZE = 85;

/** Whether white text can still be read where it runs over the page's large oval. */
function isOvalReadable({ colors }: DesignTemplate, transparency: number): boolean {
  // A transparency of 22 is an opacity of 0.78, so the blend is the colour that the eye sees on
  // the primary page. Callers must pass the same number that they draw their oval with, or the
  // answer is about another colour.
  const oval = blendOver(colors.secondary, colors.primary, 1 - transparency / 100);
  return contrastRatio(oval, colors.white) >= SLIDE_CONTRAST;
}

/** The white oval at the left edge. Where white text would be faint on it, it ends where the texts begin. */
function smallOval(slide: SlideWriter, area: Box, textsX: number): void {
  const { primary, white } = slide.template.colors;
  const isReadable = contrastRatio(blendOver(white, primary, 1 - HAZE / 100), white) >= SLIDE_CONTRAST;
  // In `hero` the oval spans -0.7 to 1.3 and so reaches under texts that start at 0.7. Where that
  // can't be read it moves to -1.3, so that it ends at 0.7. Its size stays the same; more of it
  // hangs off the page.
  const x = isReadable ? area.x : textsX - area.w;
  slide.shape({ ...area, x }, { isOval: true, fill: white, transparency: HAZE });
}

function hero(slide: SlideWriter, { kicker, topic, subjectLine, authors }: TitleTexts): void {
  const { primary, secondary, white } = slide.template.colors;
  const { heading, body } = textStyles(slide.template);
  const light = { color: white };
  // The large oval begins at 9.2, which is just where texts that start at 0.7 end with a width of
  // 8.5. They may run across it only if white can be read there.
  const width = isOvalReadable(slide.template, 22) ? percent(90) : 8.5;
  slide.background(primary);
  slide.shape(box(9.2, 0.2, 2.8, 2.8), { isOval: true, fill: secondary, transparency: 22 });
  smallOval(slide, box(-0.7, 4.3, 2, 2), 0.7);
  slide.text(box(0.7, 1.7, width, 0.5), heading(kicker, 16, light));
  slide.text(box(0.7, 2.3, width, 1.5), heading(topic, 40, { ...light, lineSpacing: 36 }));
  slide.text(box(0.7, 4, percent(90), 0.5), body(subjectLine, 18, light));
  slide.shape(box(0.7, 4.75, 4, 0.65), { fill: white, transparency: HAZE, radius: 0.15 });
  slide.text(box(0.9, 4.8, 3.6, 0.55), body(`Prepared by ${authors}`, 13, light));
  slide.shape(box(0.7, 5.9, 1.8, 0.08), { fill: secondary });
  slide.text(box(0.7, 6.1, 2, 0.5), heading(BRAND, 22, light));
  slide.text(box(2.5, 6.15, 6.5, 0.45), body('Lesson Plan to Presentation Generator', 11, light));
}

function centered(slide: SlideWriter, { kicker, topic, subjectLine, authors }: TitleTexts): void {
  const { bg, primary, secondary, surface } = slide.template.colors;
  const { heading, body } = textStyles(slide.template);
  // The card spans 1 to 12.3, and these lines stay inside it with about the same middle. The short
  // bar below them is centred by its numbers too (5.3 + 2.7 / 2 = 6.65), so moving the card means
  // moving all of them.
  const line = (y: number, h: number) => box(1.3, y, 10.75, h);
  slide.background(bg);
  slide.shape(box(1, 1.2, 11.3, 4.8), { fill: surface, shadow: { blur: 10, offset: 4, opacity: 0.08 } });
  slide.shape(box(1, 1.2, 11.3, 0.15), { fill: primary });
  slide.text(line(1.5, 0.4), heading(kicker, 12), CENTRED);
  slide.text(line(2.2, 1.4), heading(topic, 36, { lineSpacing: 32 }), CENTRED);
  slide.text(line(3.7, 0.5), body(subjectLine, 18), CENTRED);
  slide.text(line(4.5, 0.4), body(`Prepared by ${authors}`, 12), CENTRED);
  slide.shape(box(5.3, 5.2, 2.7, 0.06), { fill: secondary });
  slide.text(box(0.7, 6.3, 2, 0.5), heading(BRAND, 18));
}

function split(slide: SlideWriter, { kicker, topic, subjectLine, authors }: TitleTexts): void {
  const { bg, light, primary, secondary, white } = slide.template.colors;
  const { heading, body } = textStyles(slide.template);
  // These lines end left of the coloured panel that starts at 55 percent, which is why they can
  // keep the template's own text colour.
  const line = (y: number, h: number) => box(0.75, y, percent(48), h);
  slide.background(bg);
  slide.shape(box(percent(55), 0, percent(45), PAGE.h), { fill: primary });
  slide.shape(box(percent(72), 2.5, 2.5, 2.5), { isOval: true, fill: secondary, transparency: 25 });
  slide.shape(box(percent(62), 1.2, 1.5, 1.5), { isOval: true, fill: white, transparency: 12 });
  slide.text(line(1.7, 0.5), heading(kicker, 14));
  slide.text(line(2.3, 1.6), heading(topic, 34, { lineSpacing: 34 }));
  slide.text(line(4.1, 0.5), body(subjectLine, 16));
  slide.shape(box(0.75, 4.8, 4, 0.6), { fill: light, radius: 0.12 });
  slide.text(box(0.95, 4.85, 3.6, 0.5), body(`By ${authors}`, 12));
  slide.text(box(0.75, 6.3, 2, 0.5), heading(BRAND, 20));
}

function banner(slide: SlideWriter, { kicker, topic, subjectLine, authors }: TitleTexts): void {
  const { bg, primary, secondary, white } = slide.template.colors;
  const { heading, body } = textStyles(slide.template);
  const line = (y: number, h: number) => box(0.75, y, percent(90), h);
  slide.background(bg);
  slide.shape(box(0, 0, PAGE.w, 1), { fill: primary });
  // The kicker lies inside the primary band, which is 1 high, so it is white; the topic and
  // subject below stand on the plain page and keep the text colour.
  slide.text(line(0.25, 0.5), heading(kicker, 14, { color: white }));
  slide.text(line(1.7, 1.4), heading(topic, 44, { lineSpacing: 38 }));
  slide.shape(box(0.75, 3.1, percent(15), 0.08), { fill: secondary });
  slide.text(line(3.4, 0.5), body(subjectLine, 20));
  slide.shape(box(1.5, 5.5, 10.3, 1.4), { fill: primary, radius: 0.15 });
  slide.text(box(1.7, 5.75, 9.9, 0.6), body(`Prepared by ${authors}`, 16, { color: white }), CENTRED);
  slide.text(box(0.75, 6.85, 2, 0.4), heading(BRAND, 14));
}

function chalkboard(slide: SlideWriter, { kicker, topic, subjectLine, authors }: TitleTexts): void {
  const { light, primaryDark, secondary, surface, white } = slide.template.colors;
  const { heading, body } = textStyles(slide.template);
  const line = (y: number, h: number) => box(0.9, y, 11.5, h);
  slide.background(primaryDark);
  slide.shape(box(0.5, 0.6, 12.3, 5.6), {
    fill: surface,
    radius: 0.08,
    outline: { color: secondary, width: 2 },
  });
  slide.text(line(0.85, 0.5), heading(kicker, 14), CENTRED);
  slide.text(line(1.8, 1.8), heading(topic, 38, { lineSpacing: 36 }), CENTRED);
  slide.text(line(3.7, 0.5), body(subjectLine, 18), CENTRED);
  slide.shape(box(4.2, 4.6, 4.9, 0.7), { fill: light, radius: 0.15 });
  slide.text(box(4.4, 4.65, 4.5, 0.6), body(`By ${authors}`, 13), CENTRED);
  // The framed board ends at 6.2, so the brand stands on the dark page itself and needs white,
  // unlike the texts on the board.
  slide.text(box(0.75, 6.5, 2, 0.45), heading(BRAND, 20, { color: white }));
}

/**
 * The keys are the values of a template's `titleLayout`. A new layout needs the same two
 * parameters and an entry here.
 */
const TITLE_LAYOUTS = { hero, centered, split, banner, chalkboard };

export function addPptxTitleSlide(slide: SlideWriter, deck: Presentation, session: string): void {
  const { titleLayout } = slide.template;
  // An empty grade level or code is filtered out before joining, so no separator is left dangling:
  // with no code, "Grade 7" gives "GRADE 7  •  LESSON PRESENTATION". An empty session falls back
  // to the default one.
  TITLE_LAYOUTS[titleLayout](slide, {
    kicker: [deck.gradeLevel, deck.melcCode, 'Lesson Presentation']
      .filter(Boolean)
      .join(SEPARATOR)
      .toUpperCase(),
    topic: deck.topic,
    subjectLine: `${deck.subject}${SEPARATOR}${session || DEFAULTS.session}`,
    authors: deck.originalWriters,
  });
  // The master's small texts are coloured for the plain page; elsewhere they would be faint, cut or overprinted.
  slide.mends.hidesMasterTexts = titleLayout !== 'centered';
  slide.notes(titleNotes(deck, session), 'Title notes failed:');
}

export function addPptxDividerSlide(
  slide: SlideWriter,
  deck: Presentation,
  session: string,
  part: { name: string; number: number; of: number },
): void {
  const { primary, secondary, white } = slide.template.colors;
  const { heading, body } = textStyles(slide.template);
  const light = { color: white };
  // As in `hero`, the texts are narrowed where white would be faint on the oval; 30 must match the
  // transparency of the oval drawn below.
  const line = (y: number, h: number) => box(1, y, isOvalReadable(slide.template, 30) ? percent(80) : 8.6, h);
  slide.background(primary);
  slide.shape(box(9.5, 0.5, 3.5, 3.5), { isOval: true, fill: secondary, transparency: 30 });
  smallOval(slide, box(-1, 4.5, 2.5, 2.5), 1);
  slide.text(line(2.5, 0.6), heading(`PART ${part.number} OF ${part.of}`, 20, light));
  slide.text(line(3.2, 1.5), heading(part.name.toUpperCase(), 48, { ...light, lineSpacing: 42 }));
  // With no session the divider shows the shortened topic, not the default session that the title
  // slide falls back to.
  slide.text(line(5, 0.5), body(session || shorten(deck.topic, 50), 16, light));
  slide.shape(box(1, 5.7, 2.5, 0.08), { fill: secondary });
  slide.text(box(1, 6.2, 2, 0.5), heading(BRAND, 18, light));
  slide.mends.hidesMasterTexts = true;
  slide.notes(dividerNotes(part.name), 'Divider notes failed:');
}
