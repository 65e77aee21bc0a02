import { nonBlankLines } from '../basics/text';
import { isMap } from '../basics/wire';
import { lettered } from '../readable-text';
import { type Fields, fromFence, textOf } from './values';

/**
 * Models write a plain text where the exemplar has a record ("Osmosis: movement of water") or a list. The
 * document would show nothing for it, and an edit would take its place.
 */

const OPTION = /^\(?[A-Ha-h][.)]\s/;
const ANSWER = /^(?:correct\s+)?answer\s*:\s*/i;
const RATIONALE = /^rationale\s*:\s*/i;

/** The options, the answer and the rationale stand on lines of their own. */
function readQuestion(text: string): Fields {
  const lines = nonBlankLines(text);
  const after = (label: RegExp) => lines.find(line => label.test(line))?.replace(label, '');
  return {
    question: lines.filter(line => ![OPTION, ANSWER, RATIONALE].some(mark => mark.test(line))).join('\n'),
    options: lines.filter(line => OPTION.test(line)),
    answer: after(ANSWER),
    rationale: after(RATIONALE),
  };
}

/** Lists of records: their fields in order, each with the other names under which models write it. */
const RECORD_LISTS: Record<string, Record<string, string[]>> = {
  section2_resources: { citation: ['reference', 'source', 'title', 'name'] },
  reviewItems: { prompt: ['statement', 'question', 'item', 'text'] },
  activityCluesOrBoxes: { boxName: ['title', 'name'], items: ['clues', 'words'] },
  vocabularyTerms: { term: ['word'], definition: ['meaning'] },
  breakdownItems: { title: ['step', 'name'], dutiesOrPrinciples: ['description', 'details', 'text'] },
  rows: { category: [], content: [] },
  multipleChoiceQuestions: {
    question: ['prompt', 'stem', 'text'],
    options: ['choices'],
    answer: ['correctAnswer', 'correct_answer', 'correct'],
    rationale: ['explanation'],
  },
};

/** The document numbers them, so a model's own number in the first field would be a second one. */
const NUMBERED_LISTS = [
  'learningObjectives',
  'reviewItems',
  'vocabularyTerms',
  'breakdownItems',
  'multipleChoiceQuestions',
];

const TEXT_LISTS = ['processingQuestions', 'items', 'inquiryPrompts', 'reflectionOnLearning', 'criteria'];

/** Records, by name, and their field that takes a plain text. */
const RECORDS: Record<string, string> = {
  teacherRemarks: 'others',
  teacherReflection: 'principlesBehindTeaching',
  activatingPriorKnowledge: 'directions',
  establishingLessonPurpose: 'mechanics',
  developingUnderstanding: 'workedExample',
  explicitation: 'summaryRoadmap',
  workedExample: 'overview',
  sampleOrganizer: 'description',
  lessonActivity: 'instructions',
  day2Progression: 'explicitationGuide',
  makingGeneralizations: 'learnersTakeaways',
  formativeAssessment: 'instructions',
  strategiesExplored: 'effectivePractices',
  materialsUsed: 'effectivePractices',
  learnerEngagement: 'effectivePractices',
  others: 'effectivePractices',
};

const isText = (value: unknown): value is string => typeof value === 'string' && value.trim() !== '';

const LIST_MARK = /^(?:[-•*]|\d+[.)])\s+/;

/** The lines of a question belong together. */
const splitItems = (text: string, name: string): string[] =>
  (name === 'multipleChoiceQuestions' ? text.split(/\n(?=\s*\d+[.)]\s)/) : nonBlankLines(text)).map(item =>
    item.trim().replace(LIST_MARK, ''),
  );

/** "2. Why?" as the second item is "Why?". */
const withoutOwnNumber = (value: unknown, position: number): unknown => {
  const [lead, number] = (isText(value) && /^\s*(\d+)[.)]\s+/.exec(value)) || [];
  return Number(number) === position + 1 ? (value as string).slice(lead!.length) : value;
};

function withUsualNames(item: Fields, name: string): Fields {
  const named = { ...item };
  for (const [field, others] of Object.entries(RECORD_LISTS[name] ?? {})) {
    const other = others.find(synonym => item[synonym]);
    if (other && !item[field]) named[field] = item[other];
  }
  return named;
}

/** A plain text in the place of a record. "Label: the rest" fills two fields. */
function recordFrom(text: string, name: string): Fields {
  if (name === 'multipleChoiceQuestions') return readQuestion(text);
  const [first, second] = Object.keys(RECORD_LISTS[name]);
  const [, label, rest] = /^([^:\n]{1,60}?)(?::|\s[-–—])\s+(.+)$/s.exec(text) ?? [];
  if (second && label) return { [first]: label, [second]: rest };
  return { [name === 'vocabularyTerms' ? first : (second ?? first)]: text };
}

function readItem(written: unknown, name: string, position: number): unknown {
  const isNumbered = NUMBERED_LISTS.includes(name);
  const item = isNumbered ? withoutOwnNumber(written, position) : written;
  if (!Object.hasOwn(RECORD_LISTS, name)) return withRecords(item);
  if (isText(item)) return withRecords(recordFrom(item, name));
  if (!isMap(item)) return item;
  const record = withUsualNames(item, name);
  const [field] = Object.keys(RECORD_LISTS[name]);
  if (isNumbered && record[field]) record[field] = withoutOwnNumber(record[field], position);
  return withRecords(record);
}

/** {"knowledge": "Name it", "skills": "Use it"}, or a single item in the place of its list. */
function itemsInRecord(record: Fields, name: string): unknown[] {
  const fields = Object.keys(RECORD_LISTS[name] ?? {});
  const named = withUsualNames(record, name);
  if (fields.some(field => named[field])) return [record];
  return Object.entries(record).map(([label, item]) => (isMap(item) ? item : textOf({ [label]: item })));
}

/** The list called `name`, also where it was written as one text or as a record. */
export function listFrom(written: unknown, name: string): unknown {
  const value = fromFence(written);
  const items = isText(value) ? splitItems(value, name) : isMap(value) ? itemsInRecord(value, name) : value;
  return Array.isArray(items) ? items.map((item, position) => readItem(item, name, position)) : value;
}

/** A copy of a section, or of its member called `name`, with every record and list in its place. */
export function withRecords(written: unknown, name = ''): unknown {
  if (name === 'options') {
    // {"A": "Roots", "B": "Leaves"}
    return isMap(written)
      ? Object.entries(written).map(([letter, text]) => `${letter}. ${textOf(text)}`)
      : lettered(listFrom(written, name));
  }
  if (Object.hasOwn(RECORD_LISTS, name) || TEXT_LISTS.includes(name)) return listFrom(written, name);
  const isRecord = !name || Object.hasOwn(RECORDS, name);
  const read = isRecord ? fromFence(written) : written;
  const value = name && isRecord && Array.isArray(read) && read.every(isText) ? read.join('\n') : read;
  if (isMap(value)) {
    return Object.fromEntries(
      Object.entries(value).map(([member, inner]) => [member, withRecords(inner, member)]),
    );
  }
  return name && isRecord && isText(value) ? withRecords({ [RECORDS[name]]: value }) : value;
}
