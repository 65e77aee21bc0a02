import type { Row } from '../basics/wire';
import { MATATAG_SUBJECTS } from '../documents/matatag-subjects';
import { withoutMarkdown } from '../markdown';

type Words<Text extends string> = Text extends `${infer First} ${infer Rest}` ? First | Words<Rest> : Text;

/** A list of names that the compiler knows, too. */
export const words = <Text extends string>(text: Text): Words<Text>[] => text.split(' ') as Words<Text>[];

export const CONTENT_TYPES = words(
  'bullets numbered stepByStep callout quote equation misconceptionAlert interactiveCheckpoint conceptBreakdown caseStudy table twoColumn imageGrid',
);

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
  /** how the points are laid out */
  contentType: (typeof CONTENT_TYPES)[number];
  webResearch: string;
  imageLinks: string[];
  researchSources: string[];
  /** the fields that the teacher has typed, which no check changes; unknown in decks of older versions */
  typed?: string[];
}

/** An answer is right only for the question and the choices that it was typed for. */
const ANSWERED = ['title', 'contentPoints', 'contentType', 'answer', 'rationale'];

/** Notes that the teacher has written a field: no check changes it, not even one that was asked before. */
export function markTyped(slide: Slide, field: keyof Slide): void {
  const fields = ['contentPoints', 'answer', 'rationale'].includes(field) ? ANSWERED : [field];
  slide.typed = slide.typed && [...new Set([...slide.typed, ...fields])];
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
  /** the AI's check has read it since its last edit */
  isChecked?: boolean;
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
  point: 'New interactive lesson point',
};

export const newSlide = (position: number): Slide => ({
  slideNumber: position + 1,
  part: 'Discussion',
  title: 'Interactive Lesson Concept',
  contentPoints: ['New educational notes added here.'],
  visualDescription: 'Engaged learners studying around a classroom desk, modern clean educational vectors.',
  speakerNotes: '',
  answer: '',
  rationale: '',
  contentType: 'bullets',
  webResearch: '',
  imageLinks: [],
  researchSources: [],
  typed: [],
});

/** Models send the answer 0 or `true` where a text is expected. Anything else that is no text is absent. */
export const toText = (value: unknown): string =>
  ['string', 'number', 'boolean'].includes(typeof value) ? String(value) : '';

export const toTexts = (value: unknown): string[] =>
  Array.isArray(value) ? value.filter(entry => entry === '' || toText(entry)).map(toText) : [];

const SUBJECT_KEYWORDS: [RegExp, string][] = [
  [/\b(?:science|experiment|planet|organism|biodiversity)s?\b/i, 'Science'],
  [/\b(?:math(?:ematics)?|fraction|multiplication|number|addition)s?\b/i, 'Mathematics'],
  [/\b(?:english|reading|vocabulary|story|noun|verb)s?\b/i, 'English/Reading'],
  [/\b(?:social studies|history|araling panlipunan|pilipinas|sibika)\b/i, 'Social Studies/History'],
];

/** A plan from the lesson plan tab begins with its title and "Filipino • Grade 8 • 4 sessions". */
const PLAN_SUBJECT = /^.*\n(.+?) •.* \d+ sessions?\b/;

/** On the label's line or in the next cell, which a PDF sets off by blanks. What a colon follows is the next label. */
const FORM_SUBJECT =
  /\b(?:learning\s+area\s*[:\t|]|subject:)[\s|]*([^\s|:][^\n\t|:]*?)(?=\s*(?:[\n\t|]|$)|\s{2})/i;

const SHORT_NAMES = ['AP', 'EsP', 'EPP', 'MTB-MLE', 'PE', 'Math', 'Music', 'Arts', 'Health'];
const OLDER_NAMES = [
  'Edukasyon sa Pagpapakatao',
  'Edukasyong Pantahanan at Pangkabuhayan',
  'Technology and Livelihood Education',
  'Physical Education',
  'Social Studies',
  'Mother Tongue',
];
// Backwards, "Filipino sa Piling Larang" comes before "Filipino".
const AREAS = [...Object.values(MATATAG_SUBJECTS), SHORT_NAMES, OLDER_NAMES].flat().sort().reverse();
/** In the next cell, a line below in Word and some blanks apart in a PDF, or in "Lesson Plan in Music". */
const KNOWN_SUBJECT = new RegExp(
  String.raw`\b(?:(?:learning|subject) area(?:/s)?|subject|asignatura|lesson (?:plan in|exemplar for)|aralin sa) (${AREAS.join('|')})\b`,
  'i',
);

export function detectSubject(plan: string): string {
  const text = withoutMarkdown(plan);
  return (
    PLAN_SUBJECT.exec(text)?.[1] ??
    FORM_SUBJECT.exec(text)?.[1] ??
    KNOWN_SUBJECT.exec(text.replace(/[\s:|]+/g, ' '))?.[1] ??
    SUBJECT_KEYWORDS.find(([keywords]) => keywords.test(text))?.[1] ??
    DEFAULTS.subject
  );
}

/** A Filipino lesson's deck names its parts in Filipino. */
export const isDiscussionSlide = ({ part }: Pick<Slide, 'part'>): boolean => /discussion|talakay/i.test(part);

const ASSESSMENT = /assessment|quiz|\b(?:pre-?|post-?)?tests?\b|pagtataya|pagsusulit/i;

/** The score's test: only the part decides. A lesson on evaluating expressions has the word in its titles. */
export const isAssessmentPart = ({ part }: Pick<Slide, 'part'>): boolean =>
  ASSESSMENT.test(part) || /assess|evaluat|seatwork/i.test(part);

/** The test for pictures, which the title passes too: such a slide has no visual. */
export const isAssessmentSlide = (slide: Slide): boolean =>
  isAssessmentPart(slide) || ASSESSMENT.test(slide.title) || /check for understanding/i.test(slide.title);

export const isAnswerKeySlide = ({ part, title }: Pick<Slide, 'part' | 'title'>): boolean =>
  /answer key|susi sa pagwawasto|mga (?:tamang )?sagot/i.test(`${part} ${title}`);

/** What pupils work on. The key to it may be a slide of the same part. */
export const isWorksheetSlide = (slide: Pick<Slide, 'part' | 'title'>): boolean =>
  (isAssessmentPart(slide) || /activit|practice|gawain|pagsasanay/i.test(slide.part)) &&
  !isAnswerKeySlide(slide);

/** A model's record without fields that say "N/A" or "None". But pupils may be asked how many corners a circle has. */
export function filledFields(sent: Row): Row {
  const asksPupils = isWorksheetSlide({ part: toText(sent.part), title: toText(sent.title) });
  const isFilled = ([name, value]: [string, unknown]) => {
    const text = toText(value).trim().toLowerCase();
    return text !== 'n/a' && (text !== 'none' || (asksPupils && name === 'answer'));
  };
  return Object.fromEntries(Object.entries(sent).filter(isFilled));
}
