import { nonBlankLines } from '../basics/text';
import { isMap } from '../basics/wire';
import { isPosition, labelOf, lettered } from '../readable-text';
import { isQuestion, isQuestionField, onOneLine, PLACES, questionOf } from '../reply-fields';
import { type Fields, fromFence, inCamelCase, itemsOf, recordOf, textOf } from './values';

/**
 * Models write a plain text where the exemplar has a record ("Osmosis: movement of water") or a list. The
 * document would show nothing for it, and an edit would take its place.
 */

/** Lists of records, with the fields that models rename. */
const RECORD_LISTS: Record<string, string[]> = {
  section2_resources: ['citation'],
  reviewItems: ['prompt'],
  activityCluesOrBoxes: ['boxName', 'items'],
  vocabularyTerms: ['term', 'definition'],
  breakdownItems: ['title', 'dutiesOrPrinciples'],
  rows: ['category', 'content'],
  multipleChoiceQuestions: ['question'],
};
/** What else the document shows of them. */
const OTHER_FIELDS: Record<string, string[]> = {
  section2_resources: ['url'],
  reviewItems: ['number', 'answer', 'label'],
  vocabularyTerms: ['sentenceExample'],
  breakdownItems: ['number'],
};

const TEXT_LISTS =
  'learningObjectives processingQuestions items inquiryPrompts reflectionOnLearning criteria'.split(' ');

export const isList = (name: string): boolean =>
  Object.hasOwn(RECORD_LISTS, name) || TEXT_LISTS.includes(name);

const REMARKS = 'effectivePractices problemsEncountered';

/** Records with their fields. The first takes a plain text in the record's place, and what a model adds. */
const RECORDS: Record<string, string> = {
  section1_curriculum:
    'integration contentStandards performanceStandards content learningCompetency learningObjectives',
  content: 'topic theme subTopics domainBehaviors processes',
  section3_procedures:
    'makingGeneralizations activatingPriorKnowledge establishingLessonPurpose developingUnderstanding',
  activatingPriorKnowledge: 'directions reviewItems shortReviewTitle dayHeader processingQuestions',
  establishingLessonPurpose:
    'mechanics lessonPurposeTitle activityCluesOrBoxes processingQuestions vocabularyTerms unlockingVocabularyTitle unlockingMechanics',
  developingUnderstanding: 'workedExample subTopicTitle explicitation lessonActivity day2Progression',
  explicitation: 'summaryRoadmap inquiryPrompts',
  workedExample: 'overview title breakdownItems sampleOrganizer',
  sampleOrganizer: 'description title rows',
  lessonActivity: 'instructions title',
  day2Progression: 'explicitationGuide subTopicTitle workedExampleModel processingQuestions day2Activity',
  makingGeneralizations: 'learnersTakeaways dayHeader reflectionOnLearning',
  section4_evaluation: 'formativeAssessment teacherRemarks teacherReflection',
  formativeAssessment: 'instructions title criteria multipleChoiceQuestions',
  teacherRemarks: 'others strategiesExplored materialsUsed learnerEngagement',
  teacherReflection: 'principlesBehindTeaching students waysForward',
  strategiesExplored: REMARKS,
  materialsUsed: REMARKS,
  learnerEngagement: REMARKS,
  others: REMARKS,
};

export const fieldsOf = (name: string): string[] | undefined =>
  Object.hasOwn(RECORDS, name) ? RECORDS[name].split(' ') : undefined;

const isText = (value: unknown): value is string => typeof value === 'string' && value.trim() !== '';

/** The document numbers its lists itself. */
const withoutMark = (item: unknown): unknown =>
  isText(item) ? item.trim().replace(/^(?:[-•*]|\d{1,2}[.)])\s+/, '') : item;

/** The lines of a question belong together. */
const splitItems = (text: string, name: string): string[] =>
  name === 'multipleChoiceQuestions' ? text.split(/\n(?=\s*\d+[.)]\s)/) : nonBlankLines(text);

/**
 * A record by our own names. A renamed field keeps a word of ours ("questions"), or takes the place of one that is missing
 * among the `renamedFields`. What else a model adds joins `textField`, so that the document shows it.
 */
function withOurNames(
  written: Fields,
  fieldNames: string[],
  textField: string,
  renamedFields?: string[],
): Fields {
  const [record, knownFields, addedFields]: Fields[] = [inCamelCase(written), {}, {}];
  for (const name of fieldNames) if (record[name]) knownFields[name] = record[name];
  // `"quiz": {"title": …, "items": […]}`
  const fields = Object.entries(record).flatMap(([name, value]) =>
    /quiz$/i.test(name) && isMap(value) ? Object.entries(value) : [[name, value] as const],
  );
  for (const [name, value] of fields) {
    if (name in knownFields || !value || name === 'error' || isPosition([name, value])) continue;
    const isQuiz = /quiz$/i.test(name) || itemsOf(value).some(isQuestion);
    const ownWord = PLACES.answer.test(name) ? 'answer' : labelOf(name).toLowerCase().split(' ').at(-1)!;
    const word = isQuiz ? 'questions' : ownWord;
    const freeNames = fieldNames.filter(field => !knownFields[field]);
    const isOurs = (field: string) => word.length > 3 && field.toLowerCase().includes(word);
    const place = freeNames.find(isOurs) ?? freeNames.find(field => renamedFields?.includes(field));
    (place ? knownFields : addedFields)[place ?? name] = value;
  }
  if (!textOf(addedFields).trim()) return knownFields;
  const ownText = knownFields[textField];
  // The `content` of a table's row is no record.
  const joined =
    fieldsOf(textField) && !renamedFields
      ? { ...addedFields, ...recordOf(withRecords(ownText, textField)) }
      : textOf({ text: ownText, ...addedFields });
  return { ...knownFields, [textField]: joined };
}

/** In a text, the choices, the answer and its reason stand on lines of their own. */
function questionFrom(written: string | Fields): Fields {
  const item: Fields = isText(written) ? {} : { ...written };
  for (const line of isText(written) ? nonBlankLines(written) : []) {
    const [, label = '', text] = /^([\p{L} ]{1,30}):\s+(.+)$/u.exec(line) ?? [];
    const isLabelled = isQuestionField(label);
    const name = /^\(?[A-H][.)]\s/i.test(line) ? 'options' : isLabelled ? label : 'question';
    item[name] = [item[name] ?? [], isLabelled ? text : line].flat();
  }
  const { choices, solution, reason, ...question } = questionOf(item);
  const rationale = [solution, reason].filter(Boolean).join('\n');
  return { ...question, options: lettered(choices), rationale };
}

/** A plain text in the place of a record. "Label: the rest" fills two fields. */
function recordFrom(text: string, [first, second]: string[]): Fields {
  const [, label, rest] = /^([^:\n]{1,60}?)(?::|\s[-–—])\s+(.+)$/s.exec(text) ?? [];
  return second && label ? { [first]: label, [second]: rest } : { [first]: text };
}

/** An answer can be `false` or 0, which would count as missing. */
const withAnswer = (item: Fields): Fields =>
  Object.fromEntries(
    Object.entries(item).map(([name, value]) => [name, PLACES.answer.test(name) ? onOneLine(value) : value]),
  );

/** An item of one of the `RECORD_LISTS` by our own names, also where it was written as a text. */
function recordOfItem(item: string | Fields, name: string): Fields {
  if (name === 'multipleChoiceQuestions') return questionFrom(item);
  const fieldNames = RECORD_LISTS[name];
  if (isText(item)) return recordFrom(item, fieldNames);
  const allNames = [...fieldNames, ...(OTHER_FIELDS[name] ?? [])];
  return withOurNames(withAnswer(item), allNames, fieldNames.at(-1)!, fieldNames);
}

/** An item of the list called `name`. A row's cells can come as a list. */
function readItem(written: unknown, name: string): unknown {
  const item = withoutMark(RECORD_LISTS[name] && Array.isArray(written) ? textOf([written]) : written);
  if (!RECORD_LISTS[name] || !(isText(item) || isMap(item))) return withRecords(item);
  const record = recordOfItem(item, name);
  const [firstField] = RECORD_LISTS[name];
  return withRecords({ ...record, [firstField]: withoutMark(record[firstField]) });
}

/** {"knowledge": "Name it", "skills": "Use it"}, or a single item in the place of its list. */
function itemsInRecord(record: Fields, name: string): unknown[] {
  const fieldNames = RECORD_LISTS[name] ?? [];
  if (Object.keys(record).some(field => fieldNames.includes(field) || isQuestionField(field)))
    return [record];
  return Object.entries(record).map(([label, item]) => (isMap(item) ? item : textOf({ [label]: item })));
}

/** The list called `name`, also where it was written as one text or as a record. */
export function listFrom(written: unknown, name: string): unknown {
  const value = fromFence(written);
  const items = isText(value) ? splitItems(value, name) : isMap(value) ? itemsInRecord(value, name) : value;
  return Array.isArray(items) ? items.map(item => readItem(item, name)) : value;
}

/** A list in the place of a record: lines, that record alone, or one for each sub-topic. */
function recordIn(list: unknown[]): unknown {
  if (list.every(isText)) return list.join('\n');
  return list.length > 1 ? { items: list } : list[0];
}

/** A copy of a section, or of its member called `name`, with every record and list in its place. */
export function withRecords(written: unknown, name = ''): unknown {
  if (isList(name)) return listFrom(written, name);
  const fieldNames = fieldsOf(name);
  const parsed = fieldNames ? fromFence(written) : written;
  const value = fieldNames && Array.isArray(parsed) ? recordIn(parsed) : parsed;
  if (!isMap(value))
    return fieldNames && isText(value) ? withRecords({ [fieldNames[0]]: value }, name) : value;
  const fields = Object.entries(
    fieldNames ? withOurNames(value, [...fieldNames, 'notesToTeachers'], fieldNames[0]) : value,
  );
  return Object.fromEntries(
    fields.map(([member, inner]) => [
      member,
      fieldNames || isList(member) ? withRecords(inner, member) : inner,
    ]),
  );
}
