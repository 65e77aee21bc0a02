import { nonBlankLines } from '../basics/text';
import { isMap } from '../basics/wire';
import { fromReply, recordOf } from '../documents/values';
import { readableText } from '../readable-text';

export interface Slide {
  /** as the server sent it; research finds its slide by this very value */
  slideNumber: number | string;
  part: string;
  title: string;
  contentPoints: string[];
  visualDescription: string;
  speakerNotes: string;
  answer: string;
  rationale: string;
  /** how the points are laid out; an unknown type is laid out as `bullets` */
  contentType: string;
  webResearch: string;
  imageLinks: string[];
  researchSources: string[];
}

/** What the AI proposes for a deck's looks. It is kept as received and checked where it is used. */
export interface ThemePalette {
  primaryColor?: unknown;
  accentColor?: unknown;
  bgColor?: unknown;
  topicMotif?: unknown;
  recommendedTemplate?: unknown;
}

export interface Presentation {
  subject: string;
  originalWriters: string;
  topic: string;
  gradeLevel: string;
  melcCode: string;
  teacherName: string;
  schoolName: string;
  themePalette?: ThemePalette;
  slides: Slide[];
}

/** A plan that the lesson plan tab hands to the generator. */
export interface LessonPlanHandoff {
  text?: string;
  subject?: string;
  session?: string;
}

export const DEFAULTS = {
  topic: 'Untitled Lesson',
  subject: 'General Study',
  writers: 'SIVRA Teacher',
  session: 'Session 1',
  part: 'Lesson Section',
  title: 'Slide Title',
  contentType: 'bullets',
  point: 'New interactive lesson point',
};

/** Models send the answer 0 or `true` where a text is expected. Anything else that is no text is absent. */
export const toText = (value: unknown): string =>
  ['string', 'number', 'boolean'].includes(typeof value) ? String(value) : '';

/** Models also give notes as a list or by headings ("say", "ask"), and two right answers as a list. */
const toNotes = (value: unknown, separator = '\n'): string =>
  Array.isArray(value) ? value.map(entry => readableText(entry)).join(separator) : readableText(value);

export const toTexts = (value: unknown): string[] =>
  Array.isArray(value) ? value.filter(entry => entry === '' || toText(entry)).map(toText) : [];

/** Models also write the points as one text, a table's row as a list, and a myth with its fact as a record. */
export const toPoints = (value: unknown): string[] =>
  typeof value === 'string'
    ? nonBlankLines(value).map(line => line.replace(/^[-•]\s+/, ''))
    : (Array.isArray(value) ? value : [value]).flatMap(point => {
        if (Array.isArray(point)) return [point.map(cell => readableText(cell)).join(' | ')];
        return isMap(point) ? nonBlankLines(readableText(point)) : toTexts([point]);
      });

export const toSlideNumber = (value: unknown): number | string | undefined =>
  (typeof value === 'number' || typeof value === 'string') && value ? value : undefined;

const CONTENT_TYPES = [
  'bullets',
  'numbered',
  'stepByStep',
  'callout',
  'quote',
  'equation',
  'misconceptionAlert',
  'interactiveCheckpoint',
  'conceptBreakdown',
  'caseStudy',
  'table',
  'twoColumn',
  'imageGrid',
];

const lettersOf = (text: string) => text.toLowerCase().replace(/[^a-z]/g, '');

/** Models also write "Two-Column" and "step_by_step". */
export const toContentType = (value: unknown): string => {
  const sent = toText(value);
  return CONTENT_TYPES.find(type => lettersOf(type) === lettersOf(sent)) ?? sent;
};

/** The row of hyphens under the header of a Markdown table. */
const isTableRule = (point: string) => /^[\s|:]*-{3}[\s|:-]*$/.test(point);

const isTable = (points: string[]) =>
  points.some(point => point.includes('|') && isTableRule(point)) &&
  points.every(point => point.includes('|'));

function normalizeSlide(value: unknown, position: number): Slide {
  const sent = isMap(value) ? value : {};
  const contentPoints = toPoints(sent.contentPoints);
  return {
    slideNumber: toSlideNumber(sent.slideNumber) ?? position + 1,
    part: toText(sent.part) || DEFAULTS.part,
    title: toText(sent.title) || DEFAULTS.title,
    contentPoints,
    visualDescription: toNotes(sent.visualDescription),
    speakerNotes: toNotes(sent.speakerNotes),
    answer: toNotes(sent.answer, ', '),
    rationale: toNotes(sent.rationale),
    contentType: isTable(contentPoints) ? 'table' : toContentType(sent.contentType) || DEFAULTS.contentType,
    webResearch: toText(sent.webResearch),
    imageLinks: toTexts(sent.imageLinks),
    researchSources: toTexts(sent.researchSources),
  };
}

/** A deck from the server as a new, complete record. Fields that we don't know pass through. */
export function normalizePresentation(value: unknown, subject = DEFAULTS.subject): Presentation {
  const sent = recordOf(fromReply(value));
  return {
    ...sent,
    subject: toText(sent.subject) || subject,
    originalWriters: toNotes(sent.originalWriters, ', ') || DEFAULTS.writers,
    topic: toText(sent.topic) || DEFAULTS.topic,
    gradeLevel: toText(sent.gradeLevel),
    melcCode: toNotes(sent.melcCode, ', '),
    teacherName: toText(sent.teacherName),
    schoolName: toText(sent.schoolName),
    slides: Array.isArray(sent.slides) ? sent.slides.map(normalizeSlide) : [],
  };
}

/** The same for a stored deck, where a title or part that the teacher emptied stays empty. */
export function restorePresentation(value: unknown): Presentation {
  const deck = normalizePresentation(value);
  deck.slides.forEach((slide, position) => {
    const stored = (value as Presentation).slides[position];
    if (stored?.title === '') slide.title = '';
    if (stored?.part === '') slide.part = '';
  });
  return deck;
}

export const newSlide = (position: number): Slide =>
  normalizeSlide(
    {
      part: 'Discussion',
      title: 'Interactive Lesson Concept',
      contentPoints: ['New educational notes added here.'],
      visualDescription:
        'Engaged learners studying around a classroom desk, modern clean educational vectors.',
    },
    position,
  );

const SUBJECT_KEYWORDS: [RegExp, string][] = [
  [/science|experiment|planet|organism|biodiversity/i, 'Science'],
  [/math|fraction|multiplication|number|addition/i, 'Mathematics'],
  [/english|reading|vocabulary|story|noun|verb/i, 'English/Reading'],
  [/social\s+studies|history|araling\s+panlipunan|pilipinas|sibika/i, 'Social Studies/History'],
];

/** A plan from the lesson plan tab begins with its title and "Filipino • Grade 8 • 4 sessions". */
const PLAN_SUBJECT = /^.*\n(.+?) •.* \d+ sessions?\b/;

export const detectSubject = (text: string): string =>
  PLAN_SUBJECT.exec(text)?.[1] ??
  SUBJECT_KEYWORDS.find(([keywords]) => keywords.test(text))?.[1] ??
  DEFAULTS.subject;

/** A Filipino lesson's deck names its parts in Filipino. */
export const isDiscussionSlide = ({ part }: Slide): boolean => /discussion|talakay/i.test(part);

const ASSESSMENT = /assessment|quiz|test|pagtataya|pagsusulit/i;

/** The score's test: only the part decides. */
export const isAssessmentPart = ({ part }: Slide): boolean => ASSESSMENT.test(part);

/** The test for pictures, which the title passes too: such a slide has no visual. */
export const isAssessmentSlide = (slide: Slide): boolean =>
  isAssessmentPart(slide) || ASSESSMENT.test(slide.title) || /check for understanding/i.test(slide.title);

export const isWorksheetSlide = ({ part }: Slide): boolean =>
  /activit|assessment|practice|gawain|pagsasanay|pagtataya|pagsusulit/i.test(part);

/** Without a keyword the lines alternate, a myth first. */
export const isMyth = (point: string, position: number): boolean =>
  !/^\W*(?:fact|truth|reality)\b/i.test(point) && (position % 2 === 0 || /myth|misconception/i.test(point));

/** A line of a "misconceptionAlert" slide where neither colour nor mark tells a myth from a fact. */
export const withMythLabel = (point: string, position: number): string =>
  /^\W*(?:common\s+)?(?:myth|misconception|fact|truth|reality)\b/i.test(point)
    ? point
    : `${isMyth(point, position) ? 'Myth' : 'Fact'}: ${point}`;

/**
 * A row may come as Markdown writes it: with bars at its ends too, and a row of hyphens under the header. Rows pasted
 * from a spreadsheet come together, with tabs between their cells.
 */
export const tableRows = (points: string[]): string[][] =>
  points
    .flatMap(point => (/^[^|]*\t[^|]*$/.test(point) ? nonBlankLines(point.replaceAll('\t', ' | ')) : point))
    .filter(point => !isTableRule(point))
    .map(point => point.trim().replace(/^\|(.*)\|$/, '$1'))
    .map(row => row.split('|').map(cell => cell.trim()));

const HAS_FIXED_PLACES = ['twoColumn', 'misconceptionAlert'];

/** A teacher may empty a point in place of removing it. Some types tell by its place what the others are. */
export const filledPoints = ({ contentType, contentPoints }: Slide): string[] =>
  HAS_FIXED_PLACES.includes(contentType) ? contentPoints : contentPoints.filter(point => point.trim());

/** A slide's points where they stand as a list. */
export const listedPoints = (slide: Slide): string[] => {
  const points = filledPoints(slide);
  return slide.contentType === 'table' ? tableRows(points).map(row => row.join(' | ')) : points;
};

/** A slide's points for paper and for plain text. */
export const printedPoints = (slide: Slide): string[] =>
  slide.contentType === 'misconceptionAlert' ? slide.contentPoints.map(withMythLabel) : listedPoints(slide);

/** A point without the "1." or "1)" that its list draws anyway. "3.14 m" has none. */
export const withoutNumberPrefix = (point: string): string => point.replace(/^\s*\d+(\.(?!\d)|\))\s*/, '');

export const shorten = (text: string, length: number): string =>
  text.length > length ? `${text.slice(0, length)}...` : text;
