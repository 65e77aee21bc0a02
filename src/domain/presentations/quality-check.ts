import { searchText } from '../basics/text';
import { isMap } from '../basics/wire';
import { itemsOf, recordOf } from '../documents/values';
import { type Presentation, toText } from './deck';
import { readSlide } from './read-deck';

/** What the server's check is to read of the deck, and the way to merge its reply, which may take minutes. */
export function prepareQualityCheck(deck: Presentation) {
  const { subject, originalWriters, topic, gradeLevel, melcCode, teacherName, schoolName } = deck;
  const heading = { subject, originalWriters, topic, gradeLevel, melcCode, teacherName, schoolName };
  // The reply is matched to the slides as they stand now.
  const slides = [...deck.slides];
  const sent = slides.map(
    ({ webResearch: _text, imageLinks: _links, researchSources: _sources, typed: _typed, ...texts }) => texts,
  );
  const isTitled = slides.map(slide => slide.typed?.includes('title'));

  function mergeFixes(checked: Record<string, unknown>): void {
    const fixes = itemsOf(checked.slides);
    const [ours, theirs] = [sent, fixes].map(list => list.map(slide => searchText(recordOf(slide).title)));
    // Behind a slide that the model has split or merged, each one would take the texts of its neighbour.
    const isShifted =
      fixes.length !== sent.length || theirs.some((title, at) => title !== ours[at] && ours.includes(title));
    slides.forEach((slide, position) => {
      const title = ours[position];
      const isOnly = [ours, theirs].every(titles => titles.indexOf(title) === titles.lastIndexOf(title));
      // A title that was typed stays, and must not come to stand over another slide's points.
      const isLost = isShifted || (isTitled[position] && ![title, ''].includes(theirs[position]));
      const found = isLost ? isOnly && fixes[theirs.indexOf(title)] : fixes[position];
      if (!isMap(found)) return;
      const { slideNumber: _number, ...read } = readSlide({ ...sent[position], ...found }, position);
      if (isLost && read.contentPoints.length !== sent[position].contentPoints.length) return;
      // An emptied field is no correction.
      const isFix = ([field, value]: [string, string | string[]]) =>
        field in sent[position] && slide.typed?.includes(field) === false && [value].flat().join('').trim();
      Object.assign(slide, Object.fromEntries(Object.entries(read).filter(isFix)));
    });
    deck.subject = toText(checked.subject) || subject;
    deck.topic = toText(checked.topic) || topic;
    deck.isChecked = true;
  }

  return { presentation: { ...heading, slides: sent }, mergeFixes };
}
