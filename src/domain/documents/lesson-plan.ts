import { fileNamePart, nonBlankLines } from '../basics/text';
import { isMap } from '../basics/wire';
import { labelOf } from '../readable-text';
import { addedTexts, placeFields } from '../reply-fields';
import { listFrom } from './exemplar-texts';
import { camelCase, type Fields, inCamelCase, itemsOf, recordOf, textOf } from './values';

/** The four parts of a plan, as the form names them. */
export const PLAN_PARTS = {
  intentions: 'INTENTIONS',
  learning_experience: 'LEARNING EXPERIENCE',
  assessing_learning: 'ASSESSING LEARNING',
  ways_forward: 'WAYS FORWARD',
};

/** The form as it is before anything is typed. */
export const NEW_PLAN_FORM = {
  subject: '',
  grade: '',
  topic: '',
  noOfSessions: '1',
  duration: '',
  competency: '',
  unpackCompetency: false,
  learningObjectives: '',
  focusPart: 'learning_experience',
};

export type LessonPlanForm = typeof NEW_PLAN_FORM;

export interface SavedLessonPlan {
  id: string;
  title: string;
  subject: string;
  grade: string;
  session: string;
  createdAt: number;
  updatedAt: number;
  lessonPlan: unknown;
}

export const onlyText = (value: unknown): string => (typeof value === 'string' ? value : '');

const texts = (list: unknown): string[] =>
  itemsOf(listFrom(list, 'items')).flatMap(item => textOf(item).trim() || []);

/** Who says what in one exchange, and what the teacher does then. Its `stage` is the part of the lesson. */
export type DialogueTurn = Record<string, string>;

/** "Student: Why?", on a line for each turn. A line that names no speaker goes on with the one before. */
function turnsInText(text: string, stage: string): DialogueTurn[] {
  const turns = nonBlankLines(text.replace(/\n(?![^:.?!\n]{1,30}:\s)/g, ' '));
  return turns.map(turn => {
    const [, speaker = 'teacher', speech = turn] = /^\s*([^:.?!]{1,30}):\s+(.+)$/.exec(turn) ?? [];
    return { stage, [speaker]: speech };
  });
}

const SPEAKER = /speaker|role|nagsasalita|^(?:who|name)$/i;

/** `{"speaker": "Student", "text": "Why?"}` becomes `{"Student": "Why?"}`. */
function turnFrom(record: Fields, stage: string): DialogueTurn {
  const { speaker, unplaced } = placeFields(record, { speaker: SPEAKER });
  // Beside a speaker, a number is the turn's position.
  const texts = Object.entries(unplaced).filter(([, value]) => !speaker || typeof value !== 'number');
  const speech = texts.find(([name]) => name !== 'stage');
  if (speaker && speech) speech[0] = textOf(speaker);
  return { stage, ...Object.fromEntries(texts.map(([name, value]) => [name, textOf(value)])) };
}

/** Models also write a dialogue as one text, and the turns of each stage as a list of their own. */
function turnsIn(written: unknown, stage = ''): DialogueTurn[] {
  if (Array.isArray(written)) return written.flatMap(turn => turnsIn(turn, stage));
  if (!isMap(written)) return turnsInText(textOf(written), stage);
  const stages = Object.entries(written).filter(([, turns]) => itemsOf(turns).some(isMap));
  if (!stages.length) return [turnFrom(written, stage)];
  return stages.flatMap(([name, turns]) => turnsIn(turns, onlyText(written.stage) || labelOf(name)));
}

/** A part is edited by its key, which models leave out. What they add to it belongs to its text. */
function readSection(section: Fields, position: number) {
  const { key, label, suggestedTeacherDetails, imageSuggestion, ...others } = section;
  const { dialogue, unplaced } = placeFields(others, { dialogue: /dialogue/i });
  // A stage that goes on for several turns is named at the first of them.
  const turns = turnsIn(dialogue).map((turn, at, all) =>
    turn.stage === all[at - 1]?.stage ? { ...turn, stage: '' } : turn,
  );
  return {
    key: onlyText(key) || (Object.keys(PLAN_PARTS)[position] ?? `part_${position}`),
    label: onlyText(label),
    content: textOf(unplaced),
    teacherStudentDialogue: turns,
    suggestedTeacherDetails: textOf(suggestedTeacherDetails),
    imageSuggestion: textOf(imageSuggestion),
  };
}

export type LessonPlanSection = ReturnType<typeof readSection>;

/** Models also send the parts as a record, by their keys. */
const sectionsIn = (sections: unknown): unknown[] =>
  isMap(sections)
    ? Object.entries(sections).map(([key, part]) => ({
        key,
        label: PLAN_PARTS[key as keyof typeof PLAN_PARTS] ?? labelOf(key),
        ...(isMap(part) ? part : { content: part }),
      }))
    : itemsOf(sections);

/** A plan from a reply or from the device's storage, with every field in its type. */
export function readLessonPlan(written: unknown) {
  const plan = inCamelCase(written);
  const details = {
    title: onlyText(plan.title),
    subject: onlyText(plan.subject),
    grade: onlyText(plan.grade),
    /** 0 when the plan names none */
    noOfSessions: Number.parseInt(textOf(plan.noOfSessions), 10) || 0,
    duration: textOf(plan.duration),
    competency: textOf(plan.competency),
    unpackedCompetency: texts(plan.unpackedCompetency),
    learningObjectives: texts(plan.learningObjectives),
    materials: texts(plan.materials),
    references: texts(plan.references),
    learnerContext: textOf(plan.learnerContext),
    declarationOfAIUse: textOf(plan.declarationOfAIUse),
    session: onlyText(plan.session),
  };
  const { sections, ...others } = recordOf(written);
  for (const name of Object.keys(others)) if (camelCase(name) in details) delete others[name];
  const parts = [sections, addedTexts(others)].flatMap(sectionsIn);
  return { ...details, sections: parts.map(inCamelCase).map(readSection) };
}

export type LessonPlan = ReturnType<typeof readLessonPlan>;

/** Whether a plan has anything to teach from; its title and header line also come from the form. */
export function hasLesson(plan: LessonPlan): boolean {
  const taught = plan.sections.flatMap(part => [part.content, ...part.teacherStudentDialogue]);
  const lists = [plan.learningObjectives, plan.unpackedCompetency, plan.materials, taught];
  return /\S/.test(textOf(lists.flat()));
}

/**
 * A plan as another tab has saved it meanwhile, with the parts changed here put over it. Undefined where both changed
 * the same part, or the plans are not the same one.
 */
export function mergeEdits(
  loadedPlan: LessonPlan,
  editedPlan: LessonPlan,
  storedPlan: LessonPlan,
): LessonPlan | undefined {
  const partsOf = (plan: LessonPlan) => plan.sections.map(part => JSON.stringify(part));
  const [loadedParts, editedParts, storedParts] = [loadedPlan, editedPlan, storedPlan].map(partsOf);
  const isChangedHere = (part: string, index: number) => part !== loadedParts[index];
  const isContested = (part: string, index: number) =>
    isChangedHere(part, index) && storedParts[index] !== loadedParts[index] && storedParts[index] !== part;
  if (editedParts.length !== storedParts.length || editedParts.some(isContested)) return undefined;
  const sections = storedPlan.sections.map((part, index) =>
    isChangedHere(editedParts[index], index) ? editedPlan.sections[index] : part,
  );
  return { ...storedPlan, sections };
}

export function headerLine(plan: LessonPlan, form: LessonPlanForm, grade = plan.grade): string {
  const count = plan.noOfSessions || Number(form.noOfSessions);
  const sessions = count && `${count} session${count > 1 ? 's' : ''}`;
  return [plan.subject || form.subject, grade, sessions, plan.duration].filter(Boolean).join(' • ');
}

export function focusFirst(sections: LessonPlanSection[], focusPart: string): LessonPlanSection[] {
  const focus = sections.find(({ key }) => key === focusPart);
  return focus ? [focus, ...sections.filter(section => section !== focus)] : sections;
}

const LABELS: Record<string, string> = { followUp: 'Follow-up', suggestedTeacherMove: 'Suggested Move' };

/** What is said in one turn, each with its label. */
export const spokenLines = ({ stage, ...turn }: DialogueTurn): string[][] =>
  Object.entries(turn)
    .filter(([, text]) => text)
    .map(([name, text]) => [`${LABELS[name] ?? (name.includes(' ') ? name : labelOf(name))}:`, text]);

const block = (heading: string, text: string) => (text ? ['', heading, text] : []);
const dashed = (items: string[]) => items.map(item => `- ${item}`).join('\n');

function sectionLines(section: LessonPlanSection, focusPart: string): string[] {
  const turns = section.teacherStudentDialogue.flatMap(turn => [
    ...(turn.stage ? [`Stage: ${turn.stage}`] : []),
    ...spokenLines(turn).map(line => line.join(' ')),
    '',
  ]);
  return [
    '',
    `${section.label || section.key}${section.key === focusPart ? ' (Preview Focus)' : ''}`,
    '',
    section.content,
    ...(turns.length ? ['', 'Sample Teacher-Student Discussion:', ...turns] : []),
    ...block('Suggested Teacher Details / Tips:', section.suggestedTeacherDetails),
    ...block('Suggested Visual:', section.imageSuggestion),
    '',
  ];
}

/** The plan as it is copied, downloaded and handed to the presentation generator. */
export const lessonPlanText = (plan: LessonPlan, form: LessonPlanForm): string =>
  [
    plan.title || form.topic,
    headerLine(plan, form, plan.grade || form.grade),
    `Focus Part Previewed: ${form.focusPart}`,
    ...block('Competency:', plan.competency),
    ...block('Unpacked Competency:', dashed(plan.unpackedCompetency)),
    ...block('Learner Context:', plan.learnerContext),
    ...block('Learning Objectives:', dashed(plan.learningObjectives)),
    ...block('Materials:', dashed(plan.materials)),
    ...block('References:', dashed(plan.references)),
    ...block('Declaration of AI Use:', plan.declarationOfAIUse),
    ...(plan.sections.length ? ['', '---'] : []),
    ...plan.sections.flatMap(section => sectionLines(section, form.focusPart)),
  ].join('\n');

export const lessonPlanFileName = (plan: LessonPlan, form: LessonPlanForm): string =>
  `${fileNamePart(plan.title || form.topic || 'LessonPlan').slice(0, 50)}_SIVRA_LessonPlan.txt`;
