/*
 * Turns a deck into the bytes of a PowerPoint file with PptxGenJS. writePptx sets up the file and
 * its master, draws a title slide, then walks the deck in order, putting a divider before a slide
 * where the section plan has one and adding continuation slides for points that did not fit. Every
 * slide goes through the inner addSlide, which collects per-slide mends and shares one media list
 * between the writers. Both are handed to repairPackage once the library has written the package,
 * so they must be complete by then.
 */
import PptxGenJS from 'pptxgenjs';
import { shorten, xmlSafe } from '../../domain/basics/text';
import { legibleOn } from '../../domain/presentations/colors';
import type { Presentation, Slide } from '../../domain/presentations/deck';
import { planSections } from '../../domain/presentations/exports';
import type { DesignTemplate } from '../../domain/presentations/templates';
import { addPptxContentSlide, hasPictureSlot } from './content-slides';
import { scaled, scaleToFit } from './fit-text';
import { box, PAGE } from './geometry';
import { type Picture, type PictureUse, preparePicture } from './picture';
import { repairPackage, type SlideMends } from './repair-package';
import { SlideWriter } from './slide-writer';
import { BRAND, SEPARATOR, textStyles } from './text-styles';
import { addPptxDividerSlide, addPptxTitleSlide } from './title-slides';

/**
 * Entries of `pictures` line up with `presentation.slides` by index; a missing entry counts as a
 * slide without pictures.
 */
export interface DeckToWrite {
  /** a copy that nobody changes while the file is written */
  presentation: Presentation;
  session: string;
  template: DesignTemplate;
  /** the usable pictures, by slide position */
  pictures: { visual?: string; background?: string }[];
}

/**
 * PptxGenJS looks up layouts and masters by name, so each constant must serve both the definition
 * and the later use.
 */
const LAYOUT = 'SIVRA_WIDE';
const MASTER = 'SIVRA_MASTER';
const SLIDE_NUMBER = box(12.5, 7, 0.8, 0.4);

/**
 * Serves the master, with its plain background, and each numbered slide, whose ground may be
 * several colors.
 */
const slideNumberOn = (
  ground: string | string[],
  { colors, fonts }: DesignTemplate,
): PptxGenJS.SlideNumberProps => ({
  ...SLIDE_NUMBER,
  fontSize: 10,
  fontFace: fonts.body,
  color: legibleOn(ground, colors.muted),
  align: 'right',
});

function newFile({ presentation: deck, template }: DeckToWrite): PptxGenJS {
  const file = new PptxGenJS();
  file.defineLayout({ name: LAYOUT, width: PAGE.w, height: PAGE.h });
  file.layout = LAYOUT;
  file.title = xmlSafe(deck.topic);
  file.subject = xmlSafe(deck.subject);
  file.author = xmlSafe(deck.originalWriters);

  const { bg, muted } = template.colors;
  const { heading, body } = textStyles(template);
  // Both texts share the row of the slide number: the brand spans 0.5 to 2.0, the topic 2.2 to
  // 10.2, and the number starts at 12.5, so none overlap.
  const texts = [
    { area: box(0.5, 7, 1.5, 0.4), paragraph: heading(BRAND, 10) },
    { area: box(2.2, 7, 8, 0.4), paragraph: body(xmlSafe(deck.topic), 10) },
  ];
  file.defineSlideMaster({
    title: MASTER,
    background: { color: bg },
    objects: texts.map(({ area, paragraph }) => {
      // Fitted here because a topic can have any length while its box is fixed.
      const { text, face, size, bold } = scaled(paragraph, scaleToFit([paragraph], area));
      return {
        text: {
          text,
          options: { ...area, fontFace: face, fontSize: size, bold, color: legibleOn(bg, muted) },
        },
      };
    }),
    slideNumber: slideNumberOn(bg, template),
  });
  return file;
}

/** A picture that can't be read costs its slide the picture, not the teacher the file. */
async function readable(
  entry: string | undefined,
  failure: string,
  use: PictureUse,
): Promise<Picture | undefined> {
  // Failures are caught here and become undefined, so a decode that was started early can't reject
  // before anyone awaits it.
  if (!entry) return undefined;
  return preparePicture(entry, use).catch(error => void console.warn(failure, error));
}

/** Models may describe no picture, and a teacher has one drawn all the same: only a described one gets a frame. */
const describePicture = (slide: Slide, visual?: string): Slide =>
  visual && !slide.visualDescription ? { ...slide, visualDescription: slide.title || 'Slide visual' } : slide;

/** The picture stands on the first of the slides, and the answer on the last. */
const continuationOf = (source: Slide, contentPoints: string[]): Slide => ({
  ...source,
  title: `${source.title} (continued)`,
  contentPoints,
  visualDescription: '',
});

/** `onSlide` hears how many of the deck's slides are drawn. */
export async function writePptx(
  deck: DeckToWrite,
  onSlide: (done: number) => void = () => {},
): Promise<ArrayBuffer> {
  const { presentation, session, template, pictures } = deck;
  const slides = presentation.slides.map((slide, position) =>
    describePicture(slide, pictures[position]?.visual),
  );
  const file = newFile(deck);
  const mends: SlideMends[] = [];
  const media: Uint8Array[] = [];
  const sections = new Set<string>();

  function addSlide(section: string, isNumbered: boolean, draw: (slide: SlideWriter) => void): void {
    // The set keeps a section from being added twice when several slides, or a divider and its
    // slides, belong to it.
    if (!sections.has(section)) file.addSection({ title: section });
    sections.add(section);
    const slide = file.addSlide({ masterName: MASTER, sectionTitle: section });
    const writer = new SlideWriter(slide, template, media);
    // Drawing comes before the slide number, whose color depends on the ground that the writer
    // reports at that spot.
    draw(writer);
    // The library's types don't know that null switches the number off.
    slide.slideNumber = isNumbered ? slideNumberOn(writer.groundAt(SLIDE_NUMBER), template) : (null as never);
    // One entry for each slide of the file in file order, title, divider and continuation slides
    // included.
    mends.push(writer.mends);
  }

  // Part names become section titles in the file, so they are made XML-safe before the plan is
  // built from them.
  const plan = planSections(slides.map(slide => ({ ...slide, part: xmlSafe(slide.part) })));
  const isOverPicture = template.contentLayout === 'background';
  const picturesAt = (position: number) => {
    // The loop also asks for the position after the last slide; the empty fallback then yields two
    // undefined pictures.
    const { visual, background } = pictures[position] ?? {};
    // Without a place for the visual it is not decoded at all.
    const isShown = visual && (isOverPicture || hasPictureSlot(slides[position]));
    return Promise.all([
      readable(
        isShown ? visual : undefined,
        'Failed adding base64 image to slide. Falling back to layout box.',
        isOverPicture ? 'page' : 'frame',
      ),
      readable(background, 'Background image failed in PPTX:', 'veil'),
    ]);
  };
  // The browser decodes the next slide's pictures while this one is drawn.
  let upcoming = picturesAt(0);
  addSlide(plan[0].section, false, slide => addPptxTitleSlide(slide, presentation, session));
  for (const [position, source] of slides.entries()) {
    const { section, divider } = plan[position];
    if (divider) {
      addSlide(section, false, slide =>
        addPptxDividerSlide(slide, presentation, session, { name: source.part, ...divider }),
      );
    }
    // The current promise is taken before `upcoming` is overwritten, and the next decode starts
    // before this one is awaited.
    const decoded = upcoming;
    upcoming = picturesAt(position + 1);
    const [visual, background] = await decoded;
    const footer = [
      shorten(presentation.topic, 40),
      session,
      `Slide ${position + 1} of ${slides.length}`,
    ].join(SEPARATOR);
    // `draw` runs synchronously, so `shown` is set again before the loop tests it, and the loop
    // ends once no points are left. Continuations are built from `source`, so "(continued)" is
    // added once however many there are, and all of them keep the same footer number.
    for (let shown: Slide | undefined = source; shown; ) {
      const content = { source: shown, footer, visual, background };
      shown = undefined;
      addSlide(section, true, slide => {
        addPptxContentSlide(slide, content);
        if (slide.pointsLeft) shown = continuationOf(source, slide.pointsLeft);
      });
    }
    onSlide(position + 1);
  }
  return repairPackage((await file.write({ outputType: 'arraybuffer' })) as ArrayBuffer, mends, media);
}
