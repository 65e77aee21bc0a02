import { itemsOf, recordOf } from '../documents/values';
import { type Presentation, toText, words } from './deck';
import { readSlide } from './read-deck';

const CHECKED_FIELDS = words(
  'part title contentPoints visualDescription speakerNotes answer rationale contentType',
);

const isBlank = (value: unknown) => ![value].flat().join('').trim();
const isSame = (one: unknown, other: unknown) => JSON.stringify(one) === JSON.stringify(other);

/** What the server's check is to read of the deck, and the way to merge its reply, which may take minutes. */
export function prepareQualityCheck(deck: Presentation) {
  const { subject, originalWriters, topic, gradeLevel, melcCode, teacherName, schoolName } = deck;
  const heading = { subject, originalWriters, topic, gradeLevel, melcCode, teacherName, schoolName };
  // A fix belongs to the slide that was sent at its position, wherever that stands by then.
  const slides = [...deck.slides];
  const sent = structuredClone(slides).map(
    ({ webResearch: _text, imageLinks: _links, researchSources: _sources, typed: _typed, ...texts }) => texts,
  );

  /**
   * Answers how many slides it has changed; undefined for a reply with more or fewer, which would give some the texts of
   * their neighbours. What may have been typed stays, as does a slide without `typed`, and an emptied field is no correction.
   */
  function mergeFixes(checked: Record<string, unknown>): number | undefined {
    const fixes = itemsOf(checked.slides).map(recordOf);
    if (fixes.length !== sent.length) return undefined;
    const changed = slides.filter((slide, position) => {
      const filled = Object.entries(fixes[position]).filter(([, value]) => !isBlank(value));
      const fix = { ...sent[position], ...Object.fromEntries(filled) };
      // A slide that comes back as it was stays so, whatever a new one would read as.
      if (CHECKED_FIELDS.every(field => isSame(fix[field], sent[position][field]))) return false;
      const read = readSlide(fix, position);
      const fixed = CHECKED_FIELDS.filter(
        field =>
          slide.typed?.includes(field) === false &&
          !isBlank(read[field]) &&
          !isSame(read[field], sent[position][field]),
      );
      for (const field of fixed) Object.assign(slide, { [field]: read[field] });
      return fixed.length > 0;
    });
    deck.subject = toText(checked.subject) || subject;
    deck.topic = toText(checked.topic) || topic;
    return changed.length;
  }

  return { presentation: { ...heading, slides: sent }, mergeFixes };
}
