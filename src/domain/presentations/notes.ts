/*
 * Builds the plain text of the speaker notes for the title slide, the divider slides and the
 * lesson slides. Each function returns one string joined with line breaks and changes nothing in
 * the deck. Optional parts are spread in as arrays, so an absent one leaves no empty line behind.
 */
import { DEFAULTS, type Presentation, type Slide } from './deck';

/** What the teacher reads under each slide of the file. */

export function titleNotes(deck: Presentation, session: string): string {
  // The one extra is the title slide. Four lesson slides make 5, and 5 × 2.5 = 12.5 is rounded up
  // to 13 minutes.
  const total = deck.slides.length + 1;
  return [
    `Lesson: ${deck.topic}`,
    `Subject: ${deck.subject}`,
    `Session: ${session || DEFAULTS.session}`,
    ...(deck.gradeLevel ? [`Grade Level: ${deck.gradeLevel}`] : []),
    ...(deck.melcCode ? [`MELC Code: ${deck.melcCode}`] : []),
    '',
    `Total slides: ${total}`,
    `Estimated duration: ~${Math.round(total * 2.5)} minutes`,
    '',
    'Tip: Review your speaker notes on each slide before presenting. Press F5 in PowerPoint to start the slideshow.',
  ].join('\n');
}

export const dividerNotes = (part: string): string =>
  [
    `Section divider for: ${part}`,
    '',
    'This is a transition slide. Use it to:',
    '- Briefly summarize what was just covered',
    "- Preview what's coming next",
    '- Give students a moment to reset',
    '',
    'Time: 1 min',
  ].join('\n');

const notesToFillIn = (title: string) => [
  `Say: (Add your narration for "${title}" here)`,
  'Ask: (Add a probing question for students)',
  'Time: 2-3 min',
  'Materials: None',
  'Tip: (Add a differentiation or classroom management tip)',
];

/**
 * The blank line belongs to the section, so a section without lines takes its heading and its
 * spacing away with it.
 */
const section = (heading: string, lines: string[]) =>
  lines.length ? ['', `--- ${heading} ---`, ...lines] : [];
const numbered = (lines: string[]) => lines.map((line, index) => `${index + 1}. ${line}`);

export function slideNotes(slide: Slide): string {
  const { answer, rationale, webResearch } = slide;
  // A rationale is printed only beside an answer, because the whole key is dropped below when the
  // answer is empty.
  const answerKey = [`Correct Answer: ${answer}`, ...(rationale ? [`Rationale: ${rationale}`] : [])];
  return [
    ...(slide.speakerNotes.trim() ? [slide.speakerNotes] : notesToFillIn(slide.title)),
    ...section('ANSWER KEY', answer ? answerKey : []),
    ...section('WEB RESEARCH (Additional Discussion Info)', webResearch.trim() ? [webResearch] : []),
    ...section('RELATED IMAGES FROM THE INTERNET', numbered(slide.imageLinks)),
    ...section('RESEARCH SOURCES', numbered(slide.researchSources)),
  ].join('\n');
}
