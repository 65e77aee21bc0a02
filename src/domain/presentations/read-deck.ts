import { groupBy } from '../basics/group-by';
import { nonBlankLines } from '../basics/text';
import { isMap, type Row } from '../basics/wire';
import { fromReply, itemsOf, recordOf } from '../documents/values';
import { labelOf, readableText } from '../readable-text';
import { onOneLine, takeAnswers, withQuestionTexts } from './answers';
import { DEFAULTS, isWorksheetSlide, type Presentation, type Slide, toText, toTexts } from './deck';
import {
  columnsOf,
  isChoice,
  isHeading,
  isNumbered,
  isTable,
  isVerdict,
  numberOf,
  numbersOf,
  plainRows,
  secondColumnAt,
  statementsOf,
} from './points';

/** Models also give notes as a list or by headings ("say", "ask"), and two right answers as a list. */
const toNotes = (value: unknown, separator = '\n'): string =>
  Array.isArray(value) ? value.map(entry => readableText(entry)).join(separator) : readableText(value);

/** A list of one record is that record. */
const withoutList = (value: unknown): unknown =>
  Array.isArray(value) && value.length === 1 && isMap(value[0]) ? value[0] : value;

/** Models also write the points as one text or record, a table's row as a list, and a concept as a record. */
function toPoints(sent: unknown): string[] {
  const value = withoutList(withQuestionTexts(sent));
  if (!Array.isArray(value))
    return nonBlankLines(readableText(value)).map(line => line.replace(/^[-•]\s+/, ''));
  return value.flatMap(point => {
    if (Array.isArray(point)) return point.map(onOneLine).join(' | ');
    if (isMap(point)) return readableText(point) || [];
    const rows = nonBlankLines(toText(point));
    return isTable(rows) ? rows : toTexts([point]);
  });
}

/** The rows of a table. All of them may have come as `{"headers": […], "rows": […]}`, or one as `{"cells": […]}`. */
function rowsIn(value: unknown): unknown[] {
  if (!isMap(value)) return [value];
  const lists = Object.values(value).filter(Array.isArray);
  const hasRows = (list: unknown[]) => typeof list[0] === 'object';
  if (!lists.some(hasRows) && lists.length < Object.keys(value).length) return [value];
  return lists.flatMap(list => (hasRows(list) ? list.flatMap(rowsIn) : [list]));
}

function tablePoints(value: unknown): string[] {
  if (typeof value === 'string') return toPoints(value);
  const rows = [value].flat().flatMap(rowsIn);
  const names = isMap(rows[0]) ? Object.keys(rows[0]).map(labelOf) : [];
  return toPoints([
    ...(names.length > 1 ? [names] : []),
    ...rows.map(row => (isMap(row) ? Object.values(row) : row)),
  ]);
}

const CONTENT_TYPES =
  'bullets numbered stepByStep callout quote equation misconceptionAlert interactiveCheckpoint conceptBreakdown caseStudy table twoColumn imageGrid'.split(
    ' ',
  );

const lettersOf = (text: string) => text.toLowerCase().replace(/[^a-z]/g, '');

/** Models also write "Two-Column" and "step_by_step". */
const toContentType = (value: unknown): string => {
  const sent = toText(value);
  return CONTENT_TYPES.find(type => lettersOf(type) === lettersOf(sent)) ?? sent;
};

/** What a slide says. A field that is missing is empty. */
type SlideTexts = Omit<Slide, 'slideNumber' | 'webResearch' | 'imageLinks' | 'researchSources' | 'typed'>;

function textsOf(sent: Row, contentPoints = toPoints(sent.contentPoints)): SlideTexts {
  return {
    part: toText(sent.part),
    title: toText(sent.title),
    contentPoints,
    visualDescription: toNotes(sent.visualDescription),
    speakerNotes: toNotes(sent.speakerNotes),
    answer: toNotes(sent.answer, ', '),
    rationale: toNotes(sent.rationale),
    contentType: isTable(contentPoints) ? 'table' : toContentType(sent.contentType),
  };
}

const SIDE =
  '(?:left|right|first|second|kaliwang?|kanang?|unang|ikalawang)(?:[ _]?(?:side|column|hanay))?|(?:column|hanay)[ _]?[12AB]';
const IS_SIDE = new RegExp(`^(?:${SIDE})$`, 'i');
const SIDE_LABEL = new RegExp(String.raw`^(?:${SIDE})\s*[:–-]\s*(?=\S)(.*?):?$`, 'i');
const LABEL = /^[^:\n]{1,40}:\s+(?=\S)/;

/** A colon tells a heading from the points, also where both stand in one list. */
const withHeading = ([heading, ...points]: string[]) => [`${heading.replace(/\s*:$/, '')}:`, ...points];

/** A column that came as a record or a list. */
function columnLines(column: object, at: number): string[] {
  const values: unknown[] = Object.values(column);
  if (isMap(column) && values.length === 1) values.unshift(labelOf(Object.keys(column)[0]));
  const lines = values
    .flatMap(value => nonBlankLines(readableText(value)))
    .filter(line => !IS_SIDE.test(line.replace(/:$/, '')));
  return withHeading(isHeading(lines[0] ?? '') ? lines : [`Column ${at + 1}`, ...lines]);
}

const isRow = (point: string) => / \| /.test(point);

function columnPoints(sent: unknown): string[] {
  const value = withoutList(sent);
  const columns = isMap(value)
    ? Object.entries(value).map(([name, column]) => (IS_SIDE.test(name) ? column : { [name]: column }))
    : value;
  if (
    Array.isArray(columns) &&
    columns.length === 2 &&
    columns.every(column => typeof column === 'object' && column)
  )
    return columns.flatMap(columnLines);
  const points = nonBlankLines(toPoints(value).join('\n'));
  const [left, right, ...rows] = points;
  if (rows.length && rows.every(isRow) && !isRow(left)) return [`${left} | ${right}`, ...rows];
  // "Mitosis: two cells", "Meiosis: four cells", "Mitosis: identical"
  const labelled = groupBy(points, point => LABEL.exec(point)?.[0]);
  if (labelled.size === 2 && !labelled.has(undefined))
    return [...labelled].flatMap(([label, own], at) =>
      columnLines([label, ...own.map(point => point.replace(LABEL, ''))], at),
    );
  return points.map(point => point.replace(SIDE_LABEL, '$1:'));
}

/** A record may tell in one field whether the other is a myth: `{"statement": …, "isTrue": false}`. */
function statementText(point: unknown): unknown {
  const [name, value] =
    Object.entries(recordOf(point)).find(
      ([field, inner]) => isVerdict(String(inner)) || /^is_?(?:myth|fact|true)$/i.test(field),
    ) ?? [];
  if (!name) return point;
  const { [name]: _verdict, ...rest } = recordOf(point);
  const isMyth = String(value) === String(/myth/i.test(name));
  return `${typeof value === 'boolean' ? (isMyth ? 'Myth' : 'Fact') : value}: ${readableText(rest)}`;
}

/** Lists mark and number a question, and not its choices. */
function withChoices(points: string[]): string[] {
  const questions: string[] = [];
  for (const point of points) {
    const last = questions.at(-1) ?? '';
    const isOfLast = isChoice(point) && !isChoice(last) && (isNumbered(last) || /[?_]|:\s*$/m.test(last));
    questions.push(isOfLast ? `${questions.pop()}\n${point.trim()}` : point);
  }
  return questions;
}

/** Events to be put in order have their numbers mixed, and a list would draw its own. */
const isCounted = (points: string[]) =>
  points.some(isNumbered) &&
  numbersOf(points).every((number, at) => !number || numberOf(points[at]) === number);

const STEP_ALONE = /^(?:step|hakbang) ?\d+\W*$/i;
const THINK_PAIR_SHARE = /^[^\p{L}]*think[ ,-]*pair[ ,-]*share\s*(?:[:–-]\s*|$)|^[💡👉\s]+/iu;

/** All other types are lists. */
const READERS = new Map([
  ['misconceptionAlert', (value: unknown) => toPoints([value].flat().map(statementText))],
  ['twoColumn', columnPoints],
  ['table', tablePoints],
]);

/** Such a slide also shows questions before their answers. */
const ASKS_CLASS = /review|balik-? ?aral|drill|true or false|tama o mali/i;

/** A slide as a model sends it: each text goes where it belongs, and none keeps a label that we write anyway. */
export function readSlide(value: unknown): SlideTexts {
  const sent = recordOf(value);
  const type = toContentType(sent.contentType);
  const readPoints = READERS.get(type) ?? toPoints;
  const texts = textsOf(sent, readPoints(sent.contentPoints));
  texts.title = texts.title.replace(/^slide \d+\s*[:.–-]\s*/i, '');
  Object.assign(
    texts,
    takeAnswers(texts, isWorksheetSlide(texts) || ASKS_CLASS.test(`${texts.part} ${texts.title}`)),
  );

  const points = texts.contentPoints;
  switch (type) {
    case 'misconceptionAlert':
    case 'twoColumn':
      if (points.length > 1 && points.every(isRow)) texts.contentType = 'table';
      else if (type === 'misconceptionAlert') texts.contentPoints = statementsOf(points);
      else if (secondColumnAt(texts)) texts.contentPoints = columnsOf(texts).flatMap(withHeading);
      break;
    case 'stepByStep':
      texts.contentPoints = points.filter(point => !STEP_ALONE.test(point));
      break;
    case 'interactiveCheckpoint':
      texts.contentPoints = points.map(point => point.replace(THINK_PAIR_SHARE, '')).filter(Boolean);
      break;
    case '':
    case 'bullets':
    case 'numbered':
      texts.contentPoints = withChoices(points);
      if (isCounted(texts.contentPoints)) texts.contentType = 'numbered';
      // The list would number the choices, too.
      else if (texts.contentPoints.some(isChoice)) texts.contentType = 'bullets';
  }
  if (texts.contentType === 'table') texts.contentPoints = plainRows(texts.contentPoints);
  return texts;
}

const slideOf = (texts: SlideTexts, sent: Row, position: number): Slide => ({
  slideNumber: (['number', 'string'].includes(typeof sent.slideNumber) && sent.slideNumber) || position + 1,
  ...texts,
  part: texts.part || DEFAULTS.part,
  title: texts.title || DEFAULTS.title,
  contentType: texts.contentType || DEFAULTS.contentType,
  webResearch: toText(sent.webResearch),
  imageLinks: toTexts(sent.imageLinks),
  researchSources: toTexts(sent.researchSources),
  typed: [],
});

/** What models write where the lesson plan names nobody. */
const NO_AUTHOR =
  /^\W*(?:n\/?a|none|unknown|anonymous|not (?:specified|provided|stated|indicated|given|mentioned)\b.*|(?:the |sivra |subject )?(?:teacher|guro)(?:'s name)?|wala\b.*|hindi .*)?\W*$/i;

/** A deck from the server as a new, complete record. Fields that we don't know pass through. */
export function normalizePresentation(
  value: unknown,
  subject = DEFAULTS.subject,
  author = '',
  readTexts: (slide: Row) => SlideTexts = readSlide,
): Presentation {
  const sent = recordOf(fromReply(value));
  const writers = toNotes(sent.originalWriters, ', ');
  const slides = itemsOf(sent.slides).map(recordOf);
  return {
    ...sent,
    subject: toText(sent.subject) || subject,
    originalWriters: NO_AUTHOR.test(writers) ? author || DEFAULTS.writers : writers,
    topic: toText(sent.topic) || DEFAULTS.topic,
    gradeLevel: toText(sent.gradeLevel).replace(/^\d+$/, 'Grade $&'),
    melcCode: toNotes(sent.melcCode, ', '),
    teacherName: toText(sent.teacherName),
    schoolName: toText(sent.schoolName),
    slides: slides.map((slide, position) => slideOf(readTexts(slide), slide, position)),
  };
}

/** The same for a stored deck, whose texts stay as the teacher left them, also where she emptied a title or a part. */
export function restorePresentation(value: unknown): Presentation {
  const deck = normalizePresentation(value, undefined, undefined, textsOf);
  deck.slides.forEach((slide, position) => {
    const stored = (value as Presentation).slides[position];
    if (stored?.title === '') slide.title = '';
    if (stored?.part === '') slide.part = '';
    slide.typed = stored?.typed && toTexts(stored.typed);
  });
  return deck;
}

export const newSlide = (position: number): Slide =>
  slideOf(
    textsOf({
      part: 'Discussion',
      title: 'Interactive Lesson Concept',
      contentPoints: ['New educational notes added here.'],
      visualDescription:
        'Engaged learners studying around a classroom desk, modern clean educational vectors.',
    }),
    {},
    position,
  );
