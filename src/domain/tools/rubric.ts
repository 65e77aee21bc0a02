/*
 * Creates rubrics from templates, extends them by a level and writes them out as CSV or as
 * tab-separated text. A Rubric is a plain mutable object: buildRubric makes it, addLevel changes
 * it in place, and the two exports read its current state. They rely on each criterion having one
 * score for each level, in the order of levelNames, so whatever changes the number of levels must
 * change the scores as well.
 */
import { csvField } from '../basics/csv';

export interface Criterion {
  name: string;
  desc: string;
  /** one descriptor for each level, the highest first */
  scores: string[];
}

export interface Rubric {
  title: string;
  subject: string;
  /**
   * Has to be a key of LEVEL_NAMES, that is 3, 4 or 5. With another number buildRubric throws,
   * since there are no names to map.
   */
  levels: number;
  pointsPerLevel: number;
  criteria: Criterion[];
  levelNames: string[];
}

/** The criteria of each template: name and description. */
const templates = {
  analytic: {
    'Content Knowledge': 'Accuracy and depth of understanding',
    Organization: 'Logical structure and flow',
    Communication: 'Clarity of expression',
    'Critical Thinking': 'Analysis and evaluation',
    Creativity: 'Originality and innovation',
  },
  holistic: { 'Overall Performance': 'Holistic evaluation of the entire task' },
  project: {
    'Research & Content': 'Depth and accuracy of research',
    Collaboration: 'Teamwork and participation',
    Presentation: 'Delivery and visual materials',
    'Creativity & Innovation': 'Original ideas and approach',
    Timeliness: 'Meeting deadlines and requirements',
    'Written Report': 'Quality of written documentation',
  },
  writing: {
    'Content & Ideas': 'Main idea, relevance, and supporting details',
    Organization: 'Introduction, body, conclusion; transitions',
    Vocabulary: 'Word choice and variety',
    'Sentence Fluency': 'Sentence structure and rhythm',
    Conventions: 'Grammar, spelling, punctuation',
  },
  performance: {
    Preparation: 'Rehearsal and readiness',
    Delivery: 'Voice projection, pace, eye contact',
    'Content Accuracy': 'Correctness of information',
    'Audience Engagement': 'Interaction and impact',
    'Time Management': 'Staying within allotted time',
  },
  custom: { 'Criterion 1': 'Description', 'Criterion 2': 'Description', 'Criterion 3': 'Description' },
};

export type RubricTemplate = keyof typeof templates;

/**
 * Has to equal the highest key of LEVEL_NAMES, or a rubric could grow to a level without names.
 */
export const MAX_LEVELS = 5;

const LEVEL_NAMES: Record<number, string[]> = {
  3: ['Excellent', 'Satisfactory', 'Needs Improvement'],
  4: ['Excellent', 'Good', 'Satisfactory', 'Needs Improvement'],
  5: ['Outstanding', 'Excellent', 'Satisfactory', 'Developing', 'Beginning'],
};

/**
 * Each call makes a new scores array, so typing into one criterion doesn't change another.
 */
export const newCriterion = (name: string, desc: string, levels: number): Criterion => ({
  name,
  desc,
  scores: Array(levels).fill(''),
});

export function buildRubric(
  template: RubricTemplate,
  { title, subject, levels, pointsPerLevel }: Omit<Rubric, 'criteria' | 'levelNames'>,
): Rubric {
  return {
    title: title.trim() || 'Assessment Rubric',
    subject,
    levels,
    pointsPerLevel,
    criteria: Object.entries(templates[template]).map(([name, desc]) => newCriterion(name, desc, levels)),
    levelNames: LEVEL_NAMES[levels].map((name, i) => `${name} (${levels - i})`),
  };
}

/** Adds a lowest level. Descriptors keep their columns, whose names and points change. */
export function addLevel(rubric: Rubric): void {
  // The count goes up before the lookup, so a rubric of 3 levels gets the row of 4 names. Call
  // this only below MAX_LEVELS, as there is no row beyond it.
  rubric.levelNames = LEVEL_NAMES[++rubric.levels];
  for (const { scores } of rubric.criteria) scores.push('');
}

/**
 * The level is an index from 0, the highest. With 4 levels of 5 points they earn 20, 15, 10 and 5,
 * so the lowest still earns points.
 */
export const levelPoints = ({ levels, pointsPerLevel }: Rubric, level: number): number =>
  (levels - level) * pointsPerLevel;

export function rubricCsv({ levelNames, criteria }: Rubric): string {
  // Quoting is left to csvField, which lets a descriptor contain commas, quotes and line breaks
  // without splitting its row.
  const fields = (texts: string[]) => `${texts.map(csvField).join(',')}\n`;
  return `Criteria,${fields(levelNames)}${criteria.map(({ name, scores }) => fields([name, ...scores])).join('')}`;
}

export function rubricText({ title, subject, levels, levelNames, criteria }: Rubric): string {
  // The rule is 25 characters for each level, so 75 for three.
  const head = `${title}\n${subject}\n\n${levelNames.join('\t')}\n${'─'.repeat(25 * levels)}\n`;
  return head + criteria.map(({ name, scores }) => `${name}\n  ${scores.join('\t')}\n\n`).join('');
}
