import type { Row } from '../basics/wire';
import { itemsOf, recordOf } from '../documents/values';
import { readableText } from '../readable-text';
import {
  CONTENT_TYPES,
  DEFAULTS,
  filledFields,
  isAnswerKeySlide,
  type Presentation,
  type Slide,
  toTexts,
} from './deck';
import { isTable, plainRows } from './points';

/** Models also send lists and records where a text was asked for. */
const plainTextOf = (value: unknown, separator = '\n'): string =>
  [value]
    .flat()
    .map(item => readableText(item))
    .join(separator);

/** A table's row may come as a list. Within another list, its cells get bars between them. */
const pointOf = (sent: unknown): string => (typeof sent === 'string' ? sent : readableText([sent]));

/** A slide with every field in its type. One that is missing is empty. */
function slideOf(sent: Row, position: number): Slide {
  const points = [sent.contentPoints || []].flat().map(pointOf);
  const rows = points.join('\n').split('\n');
  const hasTable = isTable(rows);
  return {
    slideNumber: (['number', 'string'].includes(typeof sent.slideNumber) && sent.slideNumber) || position + 1,
    part: plainTextOf(sent.part),
    title: plainTextOf(sent.title),
    contentPoints: hasTable ? rows : points,
    visualDescription: plainTextOf(sent.visualDescription),
    speakerNotes: plainTextOf(sent.speakerNotes),
    answer: plainTextOf(sent.answer, '; '),
    rationale: plainTextOf(sent.rationale),
    contentType: hasTable ? 'table' : (CONTENT_TYPES.find(type => type === sent.contentType) ?? 'bullets'),
    webResearch: plainTextOf(sent.webResearch),
    imageLinks: toTexts(sent.imageLinks),
    researchSources: toTexts(sent.researchSources),
    typed: [],
  };
}

const PREFIXES = 'Correct CORRECT Expected Possible Sample Suggested Mga MGA Tamang TAMANG'.split(' ');
/** "Answer:", "Possible answers:", "Answer Key:", "Mga Tamang Sagot:" */
const LABEL = String.raw`(?=[A-Z])(?:(?:${PREFIXES.join('|')})\s)*(?:[Aa]nswers?|ANSWERS?|[Ss]agot|SAGOT)(?: [Kk]ey| KEY)?: *`;
/** "5 + 3 = ? (Answer: 8)", also with brackets in the answer */
const ANSWER_IN_BRACKETS = new RegExp(
  String.raw`\s*[([]${LABEL}(?=[^\s_])((?:[^()[\]]|\([^()]*\))+)[)\]]`,
  'gi',
);
const BEFORE_LABEL = [
  // "• Answer: B"
  String.raw`^[^\p{L}\d_\n]*`,
  // "2 + 2 = ? – Answer: 4"
  String.raw`\s*[–—→-]\s+`,
  // "Half of 0.1? Answer: .05", "Which one? A. Sun B. Fog Answer: B", but not "2. Short Answer: Define force."
  String.raw`(?<=[.?!)_"”]\s*|[?_].*)\s*\b`,
].join('|');
/** A text, but no "____" to write on */
const ANSWER_TEXT = String.raw`(?=[^\s._]|\.\d)(?!.*__)(.+)`;
/** A capital tells it from "1. Choose the correct answer: A or B". */
const ANSWER = new RegExp(`(?:${BEFORE_LABEL})${LABEL}${ANSWER_TEXT}`, 'gmu');
/** Behind an answer. Elsewhere, "Claim: …", "Evidence: …" and "Explanation: …" are what a slide is about. */
const REASON = new RegExp(
  `(?:${BEFORE_LABEL})(?:Rationale|RATIONALE|Explanation|EXPLANATION|Paliwanag|PALIWANAG): *${ANSWER_TEXT}`,
  'gmu',
);

const wordsIn = (text: string): string[] => text.toLowerCase().match(/[^\s.,;:()]+/g) ?? [];

/** Many models give an answer and its reason in both places. */
function withFound(own: string, found: string[], separator: string): string {
  const words = wordsIn(found.join(' '));
  const isGiven = words.length && words.every(word => wordsIn(own).includes(word));
  return (isGiven ? [own] : [own, ...found]).filter(Boolean).join(separator);
}

/** Pupils would read on their worksheet what a point calls its answer, so it goes to the slide's own, as does its reason. */
function withoutAnswers(slide: Slide): Slide {
  const [answers, reasons]: string[][] = [[], []];
  const takeTo = (found: string[]) => (_found: string, text: string) => {
    found.push(text.trim());
    return '';
  };
  const contentPoints = slide.contentPoints.flatMap(point => {
    const asked = point.replace(ANSWER_IN_BRACKETS, takeTo(answers)).replace(ANSWER, takeTo(answers));
    const takesReasons = answers.length && !isAnswerKeySlide(slide);
    const rest = takesReasons ? asked.replace(REASON, takeTo(reasons)) : asked;
    // Nothing is left of "1. Answer: B" but its number. The answer key consists of such points.
    return rest === point
      ? point
      : rest.trim().replace(/^\d+[.)]+$/, '') || (isAnswerKeySlide(slide) ? point : []);
  });
  return {
    ...slide,
    contentPoints,
    answer: withFound(slide.answer, answers, '; '),
    rationale: withFound(slide.rationale, reasons, '\n'),
  };
}

/** A slide as a model sends it. */
export function readSlide(sent: Row, position: number): Slide {
  const slide = withoutAnswers(slideOf(filledFields(sent), position));
  return slide.contentType === 'table' ? { ...slide, contentPoints: plainRows(slide.contentPoints) } : slide;
}

function readSlideWithDefaults(sent: Row, position: number): Slide {
  const slide = readSlide(sent, position);
  return { ...slide, part: slide.part || DEFAULTS.part, title: slide.title || DEFAULTS.title };
}

/** A deck as a new, complete record. Fields that we don't know pass through. */
function presentationOf(
  sent: Row,
  read: typeof readSlide,
  subject = DEFAULTS.subject,
  author = '',
): Presentation {
  return {
    ...sent,
    subject: plainTextOf(sent.subject, ', ') || subject,
    originalWriters: plainTextOf(sent.originalWriters, ', ') || author || DEFAULTS.writers,
    topic: plainTextOf(sent.topic) || DEFAULTS.topic,
    gradeLevel: plainTextOf(sent.gradeLevel),
    melcCode: plainTextOf(sent.melcCode, ', '),
    teacherName: plainTextOf(sent.teacherName),
    schoolName: plainTextOf(sent.schoolName),
    slides: itemsOf(sent.slides).map((slide, position) => read(recordOf(slide), position)),
  };
}

/** A deck from the server. */
export const normalizePresentation = (value: unknown, subject?: string, author?: string): Presentation =>
  presentationOf(filledFields(recordOf(value)), readSlideWithDefaults, subject, author);

/** A stored deck, whose texts stay as the teacher left them. */
export const restorePresentation = (value: unknown): Presentation =>
  presentationOf(recordOf(value), (slide, position) => ({
    ...slideOf(slide, position),
    typed: slide.typed ? toTexts(slide.typed) : undefined,
  }));
