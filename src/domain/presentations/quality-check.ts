import { isMap, type Row } from '../basics/wire';
import { type Presentation, type Slide, toText } from './deck';
import { readSlide } from './read-deck';

/** An answer is right only for the question and the choices that it was typed for. */
const ANSWERED = ['title', 'contentPoints', 'contentType', 'answer', 'rationale'];

/** Notes that the teacher has written a field: no check changes it, not even one that was asked before. */
export function markTyped(slide: Slide, field: keyof Slide): void {
  const fields = ['contentPoints', 'answer', 'rationale'].includes(field) ? ANSWERED : [field];
  slide.typed = slide.typed && [...new Set([...slide.typed, ...fields])];
}

/** What the server's check is to read of the deck, and the way to merge its reply, which may take minutes. */
export function prepareQualityCheck(deck: Presentation) {
  const { subject, originalWriters, topic, gradeLevel, melcCode, teacherName, schoolName } = deck;
  const heading = { subject, originalWriters, topic, gradeLevel, melcCode, teacherName, schoolName };
  // The reply is matched to the slides as they stand now.
  const slides = [...deck.slides];
  const sent = slides.map(
    ({ webResearch: _text, imageLinks: _links, researchSources: _sources, typed: _typed, ...texts }) => texts,
  );

  function mergeFixes(checked: Row): void {
    const fixes = Array.isArray(checked.slides) ? checked.slides : [];
    // A model that leaves a slide out would have each later one take the texts of its neighbour.
    const isNumbered =
      fixes.length !== slides.length && fixes.every(fixed => isMap(fixed) && fixed.slideNumber);
    slides.forEach((slide, position) => {
      const found = isNumbered
        ? fixes.find(({ slideNumber }) => String(slideNumber) === String(sent[position].slideNumber))
        : fixes[position];
      if (!isMap(found)) return;
      const fixed = Object.entries(readSlide({ ...sent[position], ...found })).filter(
        // An emptied field is no correction.
        ([field, value]) =>
          slide.typed?.includes(field) === false && [value].flat().some(text => text.trim()),
      );
      Object.assign(slide, Object.fromEntries(fixed));
    });
    deck.subject = toText(checked.subject) || subject;
    deck.topic = toText(checked.topic) || topic;
    deck.isChecked = true;
  }

  return { presentation: { ...heading, slides: sent }, mergeFixes };
}
