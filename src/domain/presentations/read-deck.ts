import { nonBlankLines } from '../basics/text';
import { isMap, type Row } from '../basics/wire';
import { fromReply, itemsOf, recordOf, textOf } from '../documents/values';
import { labelOf, readableText } from '../readable-text';
import { isNothing, isQuestion, isQuestionField, PLACES, placeFields } from '../reply-fields';
import { takeAnswers, withQuestionTexts } from './answers';
import { CONTENT_TYPES, DEFAULTS, type Presentation, type Slide, toText, toTexts } from './deck';
import { isVerdict, statementsOf } from './myths';
import { isChoice, isHeading, isNumbered, isTable, plainRows, secondColumnAt, twoColumns } from './points';

/** A list of one record is that record. */
const withoutList = (value: unknown): unknown =>
  Array.isArray(value) && value.length === 1 && isMap(value[0]) ? value[0] : value;

/** Models also write the points as one text or record, a table's row as a list, and a concept as a record. */
function toPoints(sent: unknown): string[] {
  const value = withoutList(withQuestionTexts(sent));
  if (!Array.isArray(value))
    return nonBlankLines(readableText(value)).map(line => line.replace(/^[-•]\s+/, ''));
  return value.flatMap(point => {
    if (point instanceof Object) return readableText([point]) || [];
    const rows = nonBlankLines(toText(point));
    return isTable(rows) ? rows : toTexts([point]);
  });
}

/** A row may have come by the names of its columns, or as `{"cells": […]}`. */
function tablePoints(sent: unknown): string[] {
  const rows = withoutList(sent);
  if (!Array.isArray(rows)) return toPoints(rows);
  const names = isMap(rows[0]) ? Object.keys(rows[0]).map(labelOf) : [];
  const cells = rows.map(row => (isMap(row) ? Object.values(row).flat() : row));
  return toPoints(names.length > 1 ? [names, ...cells] : cells);
}

/** Models also write "Two-Column" and "step_by_step". What we don't know is a list. */
const toContentType = (sent: unknown): Slide['contentType'] => {
  const name = textOf(sent).replace(/[ _-]/g, '');
  return CONTENT_TYPES.find(type => new RegExp(`^${type}$`, 'im').test(name)) ?? 'bullets';
};

/** A slide with every field in its type. One that is missing is empty. */
function slideOf(sent: Row, position: number, contentPoints = toPoints(sent.contentPoints)): Slide {
  return {
    slideNumber: (['number', 'string'].includes(typeof sent.slideNumber) && sent.slideNumber) || position + 1,
    part: textOf(sent.part, ': '),
    title: textOf(sent.title, ': '),
    contentPoints,
    visualDescription: textOf(sent.visualDescription),
    speakerNotes: textOf(sent.speakerNotes),
    answer: textOf(sent.answer, ', '),
    rationale: textOf(sent.rationale),
    contentType: isTable(contentPoints) ? 'table' : toContentType(sent.contentType),
    webResearch: toText(sent.webResearch),
    imageLinks: toTexts(sent.imageLinks),
    researchSources: toTexts(sent.researchSources),
    typed: [],
  };
}

const SLIDE_PLACES = {
  /** read as they are */
  known: /^(?:slide_?(?:number|no)?|webResearch|imageLinks|researchSources)$/i,
  part: /part$|^(?:section|phase)$/i,
  title: /^(?:slide_?)?title$|^heading$/i,
  visualDescription: /^(?:alt|background)|(?:visual|image|picture)(?!.*(?:url|link))|._?description$/i,
  speakerNotes: /notes$|^(?:talking|teacher)/i,
  rationale: PLACES.reason,
  answer: PLACES.answer,
  contentType: /type$|^layout$/i,
  /** what a class reads before its questions */
  text: /(?:(?<!con)text|passage|selection|excerpt|story|poem|situation|scenario|prompt|directions?|instructions?|teksto|talata|kuwento|tula|sitwasyon|panuto)$/i,
  own: /^(?!total|max).*(?:points?|questions)$|content$|^(?:body|bullets|description)$/i,
};

/** What a model adds to our fields is a point if it asks something or there are none, or else a note. */
function withOurNames(sent: Row): Row {
  // The points of a question are its score.
  const isText = ([name, value]: [string, unknown]) =>
    !isNothing(readableText(value)) &&
    !(/(?:points|questions)$/.test(name) && /^\d+( p\w+\.?)?$/.test(toText(value)));
  const fields = Object.fromEntries(Object.entries(sent).filter(isText));
  const { text, own, rationale, unplaced, ...read }: Row = placeFields(fields, SLIDE_PLACES);
  const isAnswered = read.answer !== undefined;
  const asks = isQuestion(unplaced);
  // Where the place of a point tells what it is, none is added.
  const isFixed = toContentType(read.contentType) in READERS;
  const [added, notes]: Row[] = [{}, { content: read.speakerNotes, text: (isFixed && text) || '' }];
  // No view shows a reason without an answer.
  if (!isAnswered) notes.explanation = rationale;
  for (const [name, value] of Object.entries(unplaced)) {
    const isAsked = asks && isQuestionField(name);
    const isPoint = !own || (isAsked && !isFixed);
    if (isAsked || /[\s?]/.test(readableText(value))) (isPoint ? added : notes)[name] = value;
  }
  const more = own || Object.keys(added)[1] ? added : Object.values(added)[0];
  const contentPoints = isFixed ? (own ?? more) : [text, own, more].flatMap(toPoints);
  return { ...fields, ...read, rationale: isAnswered ? rationale : '', contentPoints, speakerNotes: notes };
}

/** "Left Column: Mitosis" */
const SIDE =
  /^(?:(?:left|right|first|second|kaliwang?|kanang?|unang|ikalawang)(?:[ _]?(?:side|column|hanay))?|(?:column|hanay)[ _]?[12])(?:\s*[:–-]\s*(.*?):?)?$/i;
const withoutSides = (lines: string[]) =>
  lines.map(line => line.replace(SIDE, (_side, heading) => (heading ? `${heading}:` : ''))).filter(Boolean);

/** A colon tells a heading from the points, also where both stand in one list. */
const withHeading = ([heading, ...points]: string[]) => [`${heading.replace(/\s*:$/, '')}:`, ...points];

/** Columns also come as two records or lists, or by their headings. */
function columnPoints(sent: unknown): string[] {
  const value = withoutList(sent);
  const isList = Array.isArray(value);
  const columns = value instanceof Object ? Object.entries(value) : [];
  if (columns.length !== 2 || (isList && !value.every(column => column instanceof Object)))
    return withoutSides(nonBlankLines(toPoints(value).join('\n')));
  return columns.flatMap(([name, column], at) => {
    const parts = [isList ? '' : labelOf(name), ...(isMap(column) ? Object.values(column) : [column])];
    const lines = withoutSides(parts.flatMap(part => nonBlankLines(readableText(part))));
    return withHeading(isHeading(lines[0] ?? '') ? lines : [`Column ${at + 1}`, ...lines]);
  });
}

/** `{"statement": "It is salty.", "isMyth": true}`, `{"text": "It is fresh.", "type": "fact"}` */
function statementText(point: unknown): unknown {
  const texts = Object.entries(recordOf(point)).map(([name, value]) =>
    readableText(typeof value === 'boolean' && /myth/i.test(name) ? !value : value),
  );
  const verdict = texts.find(isVerdict);
  return verdict ? `${labelOf(verdict)}: ${texts.filter(text => text !== verdict).join(' ')}` : point;
}

/** Lists mark and number a question, and not its choices. "B. Directions: …" may also head the next part of a test. */
function withChoices(points: string[]): string[] {
  const questions: string[] = [];
  for (const point of points) {
    const last = questions.at(-1) ?? '';
    const letter = 'ABCDEFGH'[last.split('\n').filter(isChoice).length];
    const isOfLast = !isChoice(last) && (isNumbered(last) || /[?_]|:\s*$/m.test(last));
    const isNext = isOfLast && isChoice(point) && point.toUpperCase().match(/[A-H]/)?.[0] === letter;
    questions.push(isNext ? `${questions.pop()}\n${point.trim()}` : point);
  }
  return questions;
}

/** The layouts number steps and name the activity themselves. */
const OWN_LABEL =
  /^(?:step|hakbang) ?\d+\W*$|^[^\p{L}]*think[ ,-]*pair[ ,-]*share\s*(?:[:–-]\s*|$)|^[💡👉\s]+/iu;

/** All other types are lists. */
const READERS: Partial<Record<Slide['contentType'], (value: unknown) => string[]>> = {
  misconceptionAlert: value => toPoints([value].flat().map(statementText)),
  twoColumn: columnPoints,
  table: tablePoints,
};

/** A slide as a model sends it: each text goes where it belongs, and none keeps a label that we write anyway. */
export function readSlide(sent: Row, position: number): Slide {
  const type = toContentType(sent.contentType);
  const readPoints = READERS[type] ?? toPoints;
  const slide = takeAnswers(slideOf(sent, position, readPoints(sent.contentPoints)));
  slide.title = slide.title.replace(/^slide \d+\s*[:.–-]\s*/i, '');

  const points = slide.contentPoints;
  switch (type) {
    case 'misconceptionAlert':
    case 'twoColumn':
      if (points.length > 1 && points.every(point => / \| /.test(point))) slide.contentType = 'table';
      else if (type === 'misconceptionAlert') slide.contentPoints = statementsOf(points);
      else if (secondColumnAt(slide)) slide.contentPoints = twoColumns(slide).flatMap(withHeading);
      break;
    case 'stepByStep':
    case 'interactiveCheckpoint':
      slide.contentPoints = points.map(point => point.replace(OWN_LABEL, '')).filter(Boolean);
      break;
    case 'bullets':
    case 'numbered':
      slide.contentPoints = withChoices(points);
      if (slide.contentPoints.some(isNumbered)) slide.contentType = 'numbered';
      // The list would number the choices, too.
      else if (slide.contentPoints.some(isChoice)) slide.contentType = 'bullets';
  }
  if (slide.contentType === 'table') slide.contentPoints = plainRows(slide.contentPoints);
  return slide;
}

/** What models write where the lesson plan names nobody. */
const NO_AUTHOR = /^\W*(?:unknown|anonymous|hindi .*|(?:the |sivra |subject )?(?:teacher|guro))?\W*$/i;

function readNewSlide(sent: Row, position: number): Slide {
  const slide = readSlide(withOurNames(sent), position);
  return { ...slide, part: slide.part || DEFAULTS.part, title: slide.title || DEFAULTS.title };
}

/** A deck from the server as a new, complete record. Fields that we don't know pass through. */
export function normalizePresentation(
  value: unknown,
  subject = DEFAULTS.subject,
  author = '',
  read = readNewSlide,
): Presentation {
  const sent = recordOf(fromReply(value));
  const textIn = (names: RegExp) => {
    const texts = Object.keys(sent).flatMap(name => (names.test(name) ? textOf(sent[name], ', ') : []));
    return texts.find(text => !isNothing(text)) ?? '';
  };
  const writers = textIn(/writers?$|^authors?$/i);
  return {
    ...sent,
    subject: textIn(/^subject$/) || subject,
    originalWriters: NO_AUTHOR.test(writers) ? author || DEFAULTS.writers : writers,
    topic: textIn(/^topic$/) || textIn(/title$/i) || DEFAULTS.topic,
    gradeLevel: textIn(/^grade/i).replace(/^\d+$/, 'Grade $&'),
    melcCode: textIn(/^melc/i),
    teacherName: textIn(/^teacher/i),
    schoolName: textIn(/^school/i),
    slides: itemsOf(sent.slides).map((slide, position) => read(recordOf(slide), position)),
  };
}

/** The same for a stored deck, whose texts stay as the teacher left them. */
export const restorePresentation = (value: unknown): Presentation =>
  normalizePresentation(value, undefined, undefined, (slide, position) => ({
    ...slideOf(slide, position),
    typed: slide.typed && toTexts(slide.typed),
  }));
