import { nonBlankLines } from '../basics/text';
import { isMap, type Row } from '../basics/wire';
import { fieldsOf, isList, listFrom, withRecords } from './exemplar-texts';
import { type Fields, fromFence, inCamelCase, itemsOf, recordOf, textOf } from './values';

/** The sections that can be written anew. */
export const SECTION_LABELS = {
  section3_procedures: 'Section III: Procedures',
  section4_evaluation: 'Section IV: Evaluation',
};
export type SectionKey = keyof typeof SECTION_LABELS;

/** Older exemplars in a teacher's history carry the sections under these names. */
const LEGACY_KEYS: Record<string, string[]> = {
  section1_curriculum: ['sectionI', 'section_i', 'section1', 'curriculumContent', 'curriculum'],
  section2_resources: ['sectionII', 'resources'],
  section3_procedures: ['sectionIII', 'section_iii', 'section3', 'teachingProcedure', 'procedures'],
  section4_evaluation: ['sectionIV', 'section_iv', 'section4', 'evaluatingLearning', 'evaluation'],
};

const valuesUnder = (exemplar: Fields, key: string): unknown[] =>
  [key, ...LEGACY_KEYS[key]].map(name => exemplar[name] ?? inCamelCase(exemplar)[name]);

const sectionOf = (exemplar: Fields, key: string): Fields =>
  recordOf(withRecords(recordOf(fromFence(valuesUnder(exemplar, key).find(Boolean))), key));

/** The first that is a list; without any, the first text. */
function resourcesOf(exemplar: Fields): unknown[] {
  const values = valuesUnder(exemplar, 'section2_resources').map(fromFence);
  return itemsOf(listFrom(values.find(Array.isArray) ?? values.find(Boolean), 'section2_resources'));
}

/** "Grade 7" gives "7"; "Kindergarten" stays. */
const gradeBadge = (grade: unknown): string => textOf(grade).replace(/\D/g, '') || textOf(grade);

const writtenMeta = (exemplar: Fields): Fields =>
  inCamelCase(exemplar.meta || exemplar.cover || exemplar.cover_and_metadata || exemplar.metadata);

/**
 * Names the lesson as the form does. Models leave these out, for which the defaults would name another grade and
 * subject, or write the week of their example.
 */
export function withRequestedLesson(exemplar: Fields, request: Row, schoolYear: string): Fields {
  const meta = writtenMeta(exemplar);
  const formFields = 'gradeLevel subject quarter school teacher section teachingDates timeAllotment'.split(
    ' ',
  );
  for (const name of formFields) meta[name] = request[name] || meta[name];
  // One lesson a week.
  const lessonNumber = meta.lessonNumber || `Lesson ${/\d+/.exec(request.week)}`;
  meta.schoolYear ||= meta.sy || `SY ${schoolYear}`;
  return { ...exemplar, meta: { ...meta, weeks: request.week, lessonNumber } };
}

function metaOf(exemplar: Fields): Row {
  const meta = writtenMeta(exemplar);
  const gradeLevel = textOf(meta.gradeLevel || meta.gradeLevelBadge || meta.grade || 'Grade 10');
  const weeks: unknown = meta.weeks || meta.week || meta.weekSpan || 'Week 5';
  return {
    ...meta,
    gradeLevel,
    gradeLevelBadge: gradeBadge(gradeLevel),
    subject: meta.subject || meta.learningArea || 'Physical Education and Health',
    quarter: meta.quarter || meta.term || 'Quarter 1',
    lessonNumber: textOf(meta.lessonNumber || 'Lesson 3').replace(/^\d+$/, 'Lesson $&'),
    weeks,
    weekSpan: weeks,
    schoolYear: meta.schoolYear || meta.sy || 'SY 2026-2027',
    writer: meta.writer || 'Curriculum Development Specialist (DepEd Division Office)',
    writerSchool: meta.writerSchool || 'DepEd Schools Division Office',
    validator: meta.validator || 'Master Teacher / Division Validator',
    validatorSchool: meta.validatorSchool || 'DepEd Division Quality Assurance Team',
    managementTeam:
      meta.managementTeam ||
      'Philippine Normal University, Research Institute for Teacher Quality, SiMERR National Research Centre',
    timeAllotment: meta.timeAllotment || '60 minutes',
  };
}

const DAY_HEADERS: Fields = { activatingPriorKnowledge: 'DAY 1', makingGeneralizations: 'DAY 4 / LAST DAY' };

/** A part with all its fields. A text keeps whatever the model put there; the document decides how to show it. */
function partOf(written: unknown, part: string, names = fieldsOf(part)!): Row {
  const record = recordOf(written);
  const fieldValue = (name: string, value = record[name]) => {
    if (isList(name)) return itemsOf(value);
    return fieldsOf(name) ? recordOf(value) : value || (name === 'dayHeader' ? DAY_HEADERS[part] : '');
  };
  return Object.fromEntries(names.map(name => [name, fieldValue(name)]));
}

function partsOf(exemplar: Fields, key: SectionKey): Row {
  const section = sectionOf(exemplar, key);
  const withNotes = (part: string) => partOf(section[part], part, [...fieldsOf(part)!, 'notesToTeachers']);
  return Object.fromEntries(fieldsOf(key)!.map(part => [part, withNotes(part)]));
}

/** Under the canonical names, with every default filled in. */
const exemplarOf = (raw: Fields) => ({
  meta: metaOf(raw),
  section1_curriculum: partOf(sectionOf(raw, 'section1_curriculum'), 'section1_curriculum'),
  section2_resources: resourcesOf(raw),
  section3_procedures: partsOf(raw, 'section3_procedures'),
  section4_evaluation: partsOf(raw, 'section4_evaluation'),
});

export type LessonExemplar = ReturnType<typeof exemplarOf>;

/** A copy. What is no record gives no members at all. */
export function normalizeExemplarData(raw: Fields): LessonExemplar;
export function normalizeExemplarData(raw: unknown): Partial<LessonExemplar>;
export function normalizeExemplarData(raw: unknown): Partial<LessonExemplar> {
  return isMap(raw) ? exemplarOf(raw) : {};
}

/** What a section has even when the model wrote nothing into it. */
const NO_CONTENT = /^(error|number|dayHeader|.*title)$/i;

const hasContent = (value: unknown, name = ''): boolean =>
  !NO_CONTENT.test(name) &&
  (typeof value === 'object' && value !== null
    ? Object.entries(value).some(([member, inner]) => hasContent(inner, member))
    : textOf(value).trim() !== '');

/** Whether a reply holds anything to draw. */
export function hasSections(value: unknown): boolean {
  const { meta, ...sections } = normalizeExemplarData(value);
  return hasContent(sections);
}

/** The labels of the sections that can be written anew and have nothing in them. */
export function emptySections(exemplar: Fields): string[] {
  const sections = normalizeExemplarData(exemplar);
  const keys = Object.keys(SECTION_LABELS) as SectionKey[];
  return keys.flatMap(key => (hasContent(sections[key]) ? [] : SECTION_LABELS[key]));
}

/**
 * The held exemplar with one section from a reply. A part of it that the reply leaves empty stays as it was, and
 * `isPartial` says so. Undefined when the reply has nothing for that section.
 */
export function withNewSection(
  held: Fields,
  reply: Fields,
  key: SectionKey,
): { exemplar: Fields; isPartial: boolean } | undefined {
  const newSection = normalizeExemplarData(reply)[key];
  const heldSection = normalizeExemplarData(held)[key];
  const names = Object.keys(newSection) as (keyof typeof newSection)[];
  const filledNames = names.filter(name => hasContent(newSection[name]));
  if (!filledNames.length) return undefined;
  const section = { ...sectionOf(held, key) };
  const source = sectionOf(reply, key);
  for (const name of filledNames) section[name] = source[name];
  return {
    exemplar: { ...held, [key]: section },
    isPartial: names.some(name => !filledNames.includes(name) && hasContent(heldSection[name])),
  };
}

export const OBJECTIVES_PATH = 'section1_curriculum.learningObjectives';

/** A copy of one member of the exemplar, as the document reads it. */
function memberOf(exemplar: Fields, name: string): Fields {
  if (name === 'meta') return writtenMeta(exemplar);
  if (name === 'section2_resources') return resourcesOf(exemplar) as object as Fields;
  return sectionOf(exemplar, name);
}

/** What stands in an exemplar along a canonical dot-separated path. */
export function readField(exemplar: Fields, path: string): unknown {
  const [section, ...names] = path.split('.');
  return names.reduce((value, name) => value?.[name] as Fields, memberOf(exemplar, section));
}

/** Writes an edited cell into the exemplar as it is held, along a canonical dot-separated path. */
export function writeField(exemplar: Fields, path: string, text: string): void {
  const [section, ...names] = path.split('.');
  const last = names.pop()!;
  // A canonical section that held only this field would hide the legacy one.
  let parent = memberOf(exemplar, section);
  exemplar[section] = parent;
  for (const [position, name] of names.entries()) {
    const isIndexed = /^\d+$/.test(names[position + 1] ?? '');
    if (!(isIndexed ? Array.isArray(parent[name]) : isMap(parent[name]))) parent[name] = isIndexed ? [] : {};
    parent = parent[name] as Fields;
  }
  // The cell of a list can show a bullet on each line.
  if (isList(last)) parent[last] = listFrom(nonBlankLines(text), last);
  else parent[last] = last === 'options' ? nonBlankLines(text) : text;
}

/** The title and the name of the Word file, from `meta` as it is held: the normaliser's defaults name no file. */
export function exemplarNames(exemplar: unknown): { title: string; fileName: string } {
  const { subject, gradeLevel, quarter } = recordOf(recordOf(exemplar).meta);
  const area = textOf(subject || 'Subject');
  const name = `DepEd_MATATAG_Exemplar_${area}_Grade${gradeBadge(gradeLevel || 10)}_${textOf(quarter || 'Quarter 1')}`;
  return { title: `Lesson Exemplar for ${area}`, fileName: `${name.replace(/\s+/g, '_')}.docx` };
}
