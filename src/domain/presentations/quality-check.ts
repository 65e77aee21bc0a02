import { isMap, type Row } from '../basics/wire';
import { type Presentation, type Slide, toText } from './deck';
import { readSlide, toSlideNumber } from './read-deck';

const FIELDS = [
  'slideNumber',
  'part',
  'title',
  'contentPoints',
  'visualDescription',
  'speakerNotes',
  'answer',
  'rationale',
  'contentType',
] as const;

/** An answer is right only for the question and the choices that it was typed for. */
const ANSWERED = ['title', 'contentPoints', 'contentType', 'answer', 'rationale'];

/** Notes that the teacher has written a field. */
export function markTyped(slide: Slide, field: keyof Slide): void {
  const fields = ['contentPoints', 'answer', 'rationale'].includes(field) ? ANSWERED : [field];
  slide.typed = slide.typed && [...new Set([...slide.typed, ...fields])];
}

/** Takes a fix unless it is missing, or the field has changed since it was sent. */
function fix<Item, Field extends keyof Item>(
  item: Item,
  field: Field,
  sent: Item[Field],
  fixed?: Item[Field],
): void {
  if (fixed && JSON.stringify(item[field]) === JSON.stringify(sent)) item[field] = fixed;
}

/**
 * A copy of the deck for the server's check, and the way to merge its reply. The reply may take minutes, so
 * it is matched to the slides as they stood when they were sent.
 */
export function prepareQualityCheck(deck: Presentation) {
  const { subject, originalWriters, topic, gradeLevel, melcCode, teacherName, schoolName } = deck;
  const slides = [...deck.slides];
  const sent = slides.map(
    slide =>
      structuredClone(Object.fromEntries(FIELDS.map(field => [field, slide[field]]))) as Pick<
        Slide,
        (typeof FIELDS)[number]
      >,
  );

  function mergeFixes(checked: Row): void {
    const fixes = Array.isArray(checked.slides) ? checked.slides : [];
    // A model that leaves a slide out would have each later one take the texts of its neighbour.
    const isNumbered =
      fixes.length !== slides.length && fixes.every(fixed => isMap(fixed) && fixed.slideNumber);
    slides.forEach((slide, position) => {
      const before = sent[position];
      const found = isNumbered
        ? fixes.find(({ slideNumber }) => String(slideNumber) === String(before.slideNumber))
        : fixes[position];
      if (!isMap(found)) return;
      const { contentPoints, ...texts } = readSlide({ ...before, ...found });
      const fixed = {
        ...texts,
        slideNumber: toSlideNumber(found.slideNumber),
        // An emptied slide is no correction.
        contentPoints: contentPoints.some(point => point.trim()) ? contentPoints : undefined,
      };
      for (const field of FIELDS)
        if (slide.typed?.includes(field) === false) fix(slide, field, before[field], fixed[field]);
    });
    fix(deck, 'subject', subject, toText(checked.subject));
    fix(deck, 'topic', topic, toText(checked.topic));
    deck.isChecked = true;
  }

  return {
    presentation: {
      subject,
      originalWriters,
      topic,
      gradeLevel,
      melcCode,
      teacherName,
      schoolName,
      slides: sent,
    },
    mergeFixes,
  };
}
