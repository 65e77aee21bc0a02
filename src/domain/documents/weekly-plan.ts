import { nonBlankLines } from '../basics/text';
import { isMap } from '../basics/wire';
import { fromFence, fromReply, inCamelCase, textOf } from './values';

/** The lesson details, as typed. */
export interface WeeklyForm {
  language: string;
  subject: string;
  gradeSection: string;
  termWeek: string;
  competency: string;
  preparedBy: string;
  checkedBy: string;
}

export const REFLECTION_PROMPTS = [
  'Did the learners easily grasp the core concept introduced today?',
  'Did the guided practice effectively translate into independent success?',
  'Which part of the collaborative task challenged the students the most?',
  'How well did the formative assessment reflect the learning objectives?',
  'What percentage of the class reached proficiency by the end of the week?',
];

/** Models also write the sessions as the members of a record, or as one text. */
function sessionsOf(list: unknown): unknown[] {
  if (Array.isArray(list)) return list;
  if (isMap(list)) return Object.values(list);
  const text = textOf(list);
  const sessions = text
    .split(/^(?=\W*(?:Session|Sesyon|Day|Araw)\s*\d)/im)
    .filter(part => nonBlankLines(part).length);
  return sessions.length === 5 ? sessions.map(part => part.trim()) : [text];
}

/** One entry for each of the five sessions. */
const safe5 = (list: unknown): string[] => {
  const sessions = sessionsOf(fromFence(list));
  return Array.from({ length: 5 }, (_, session) => textOf(sessions[session]));
};

/** The plan in a reply, with every entry as text. */
export function readWeeklyPlan(data: unknown) {
  const plan = inCamelCase(fromReply(data));
  return {
    lessonName: textOf(plan.lessonName),
    competency: textOf(plan.competency),
    objectives: safe5(plan.objectives),
    learnerContext: textOf(plan.learnerContext),
    preLesson: safe5(plan.preLesson),
    flow: safe5(plan.flow),
    resources: safe5(plan.resources),
    opportunities: safe5(plan.opportunities),
    formativeAssessment: safe5(plan.formativeAssessment),
    extendedLearning: safe5(plan.extendedLearning),
  };
}

export type WeeklyPlan = ReturnType<typeof readWeeklyPlan>;

/** Whether any session has a text. */
export const hasSessions = (plan: WeeklyPlan): boolean =>
  Object.values(plan).some(entries => Array.isArray(entries) && entries.some(text => text.trim()));

/** Many type "Grade 7 - Rizal", "Baitang 7" or "G7" where "7 - Rizal" is meant. */
const withoutGrade = (gradeSection: string): string =>
  gradeSection.replace(/^\s*(?:grade\s+(?=\S)|(?:grade|baitang|gr?\.?)[\s-]*(?=\d))/i, '');

export const weeklyHeading = ({ gradeSection, termWeek }: WeeklyForm): string =>
  `Grade ${withoutGrade(gradeSection).split('-')[0] || '_'} ${termWeek || 'Term _ Week _'} LESSON PLAN`;

export const weeklyFileName = ({ subject, gradeSection }: WeeklyForm): string =>
  `Lesson_Plan_${subject || 'Subject'}_Grade${withoutGrade(gradeSection) || 'Level'}.docx`;

function readStep(piece: string) {
  const [, number, rest] = /^(?:(\d+)[.)]\s*)?(.*)$/s.exec(piece)!;
  const [, title, time, description = rest] =
    /^([A-Z][^:(\n]{2,60})\s*(?:\(([^)]*)\))?\s*:(.*)$/s.exec(rest) ?? [];
  return { number, title: title?.trim(), time, description: description.trim() };
}

export type FlowStep = ReturnType<typeof readStep>;

/**
 * A step begins at the number of a line. Where a model wrote the session as one line, it begins at the next number:
 * "page 45. Then" begins none, nor does "Lesson 1. Then" alone.
 */
export function flowSteps(flow: string): FlowStep[] {
  const ofLines = [...flow.matchAll(/^[^\S\n]*\d+[.)]\s/gm)];
  let next = 1;
  const inText = [...flow.matchAll(/(\d+)[.)]\s/g)].filter(([, number]) => Number(number) === next && next++);
  const numbers = ofLines.length < 2 && inText.length > 1 ? inText : ofLines;
  const starts = [0, ...numbers.map(({ index }) => index)];
  return starts
    .map((start, position) => flow.slice(start, starts[position + 1]).trim())
    .filter(Boolean)
    .map(readStep);
}
