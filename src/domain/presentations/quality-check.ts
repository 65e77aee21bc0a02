import { isMap } from '../basics/wire';
import { type Presentation, toContentType, toPoints, toSlideNumber, toText } from './deck';

const TEXT_FIELDS = ['part', 'title', 'visualDescription', 'speakerNotes', 'answer', 'rationale'] as const;

/** Takes a fix unless it is missing, or the teacher has changed the field since it was sent. */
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
  const sent = slides.map(slide => {
    const { slideNumber, part, title, visualDescription, speakerNotes, answer, rationale, contentType } =
      slide;
    const contentPoints = [...slide.contentPoints];
    return {
      slideNumber,
      part,
      title,
      contentPoints,
      visualDescription,
      speakerNotes,
      answer,
      rationale,
      contentType,
    };
  });

  function mergeFixes(checked: Record<string, unknown>): void {
    const fixes = Array.isArray(checked.slides) ? checked.slides : [];
    // A model that leaves a slide out would have each later one take the texts of its neighbour.
    const isNumbered =
      fixes.length !== slides.length && fixes.every(fixed => isMap(fixed) && fixed.slideNumber);
    slides.forEach((slide, position) => {
      const before = sent[position];
      const fixed = isNumbered
        ? fixes.find(({ slideNumber }) => String(slideNumber) === String(before.slideNumber))
        : fixes[position];
      if (!isMap(fixed)) return;
      for (const field of TEXT_FIELDS) fix(slide, field, before[field], toText(fixed[field]));
      fix(slide, 'contentType', before.contentType, toContentType(fixed.contentType));
      fix(slide, 'slideNumber', before.slideNumber, toSlideNumber(fixed.slideNumber));
      const points = toPoints(fixed.contentPoints);
      // An emptied slide is no correction.
      if (points.some(point => point.trim())) fix(slide, 'contentPoints', before.contentPoints, points);
    });
    fix(deck, 'subject', subject, toText(checked.subject));
    fix(deck, 'topic', topic, toText(checked.topic));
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
