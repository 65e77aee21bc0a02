import { nonBlankLines } from '../basics/text';
import { isMap, type Row } from '../basics/wire';
import { fromFence, textOf } from './values';

/**
 * Models write a plain text where the exemplar has a record ("Osmosis: movement of water") or a list. The
 * document would show nothing for it, and an edit would take its place.
 */

/** "Label: the rest" as two fields. A text without a label is all `unlabelled`. */
const labelled =
  (label: string, rest: string, unlabelled = rest) =>
  (text: string): Row => {
    const [, name, description] = /^([^:\n]{1,60}?)(?::|\s[-–—])\s+(.+)$/s.exec(text) ?? [];
    return name ? { [label]: name, [rest]: description } : { [unlabelled]: text };
  };

const OPTION = /^\(?[A-Ha-h][.)]\s/;
const ANSWER = /^(?:correct\s+)?answer\s*:\s*/i;
const RATIONALE = /^rationale\s*:\s*/i;

/** The options, the answer and the rationale stand on lines of their own. */
function readQuestion(text: string): Row {
  const lines = nonBlankLines(text);
  const after = (label: RegExp) => lines.find(line => label.test(line))?.replace(label, '');
  return {
    question: lines.filter(line => ![OPTION, ANSWER, RATIONALE].some(mark => mark.test(line))).join('\n'),
    options: lines.filter(line => OPTION.test(line)),
    answer: after(ANSWER),
    rationale: after(RATIONALE),
  };
}

/** Lists of records, by name, and what a plain text among them becomes. */
const RECORD_LISTS: Record<string, (text: string) => Row> = {
  section2_resources: citation => ({ citation }),
  reviewItems: prompt => ({ prompt }),
  activityCluesOrBoxes: labelled('boxName', 'items'),
  vocabularyTerms: labelled('term', 'definition', 'term'),
  breakdownItems: labelled('title', 'dutiesOrPrinciples'),
  rows: labelled('category', 'content'),
  multipleChoiceQuestions: readQuestion,
};

const TEXT_LISTS = [
  'processingQuestions',
  'items',
  'inquiryPrompts',
  'reflectionOnLearning',
  'criteria',
  'options',
];

/** Records, by name, and their field that takes a plain text. */
const RECORDS: Record<string, string> = {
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

/** The list called `name`, also where it was written as one text. */
export function readList(written: unknown, name: string): unknown {
  const value = fromFence(written);
  const items = isText(value) ? splitItems(value, name) : value;
  if (!Array.isArray(items)) return value;
  return items.map(item =>
    withRecords(isText(item) && Object.hasOwn(RECORD_LISTS, name) ? RECORD_LISTS[name](item) : item),
  );
}

/** A copy of a section, or of its member called `name`, with every record and list in its place. */
export function withRecords(written: unknown, name = ''): unknown {
  // {"A": "Roots", "B": "Leaves"}
  if (name === 'options' && isMap(written)) {
    return Object.entries(written).map(([letter, text]) => `${letter}. ${textOf(text)}`);
  }
  if (Object.hasOwn(RECORD_LISTS, name) || TEXT_LISTS.includes(name)) return readList(written, name);
  const isRecord = !name || Object.hasOwn(RECORDS, name);
  const value = isRecord ? fromFence(written) : written;
  if (isMap(value)) {
    return Object.fromEntries(
      Object.entries(value).map(([member, inner]) => [member, withRecords(inner, member)]),
    );
  }
  return name && isRecord && isText(value) ? withRecords({ [RECORDS[name]]: value }) : value;
}
