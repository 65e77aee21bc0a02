/*
 * Spreads one competency over a week of five sessions. Each row of `SESSIONS` supplies one entry
 * to each of the plan's lists, so the same index means the same session in all of them. The topic
 * appears as a short name in the objectives and as a single key word in the narrower cells.
 */
import { recordOf, textOf } from '../../../src/domain/documents/values';
import type { WeeklyPlan } from '../../../src/domain/documents/weekly-plan';
import { text } from '../../body';
import type { Row } from '../../records';
import { SAMPLE_NOTICE } from '../usage';
import { keyWords, phrase, sentencesOf, shortName } from './source';
import { studyQuestions } from './study-questions';

/**
 * A task must begin with a bare verb, because it is placed after "how to", "the class will" and
 * "The learners". An aim must lead directly into the quoted name.
 */
const SESSIONS = [
  ['Identify the key terms of', 'match terms with their meanings', 'Word cards', 'Language'],
  ['Explain the main ideas of', 'draw a concept map', 'Manila paper', 'Arts'],
  ['Solve a practical problem on', 'solve a problem from daily life', 'Task sheets', 'Numeracy'],
  ['Evaluate a classmate’s work on', 'rate a solution by a rubric', 'Printed rubrics', 'Values Education'],
  ['Create an output on', 'prepare and present a poster', 'Art materials', 'Technology'],
].map(([aim, task, material, area]) => ({ aim, task, material, area }));

export function sampleWeeklyPlan(request: Row): WeeklyPlan {
  const subject = phrase(request.subject) || 'the lesson';
  // Without a competency, the first usable sentence of the file stands in for it, and without that
  // the subject. The outer `phrase` removes the period that `sentencesOf` adds.
  const source = phrase(request.competency) || phrase(sentencesOf(recordOf(request.file).text)[0]) || subject;
  const name = shortName(source);
  // The matrix has narrow columns, and a question names its topic 25 times.
  const [term = subject] = keyWords([source], 1);
  // The four steps of the flow add up to 50 minutes. The day is the round of the study questions:
  // days 0, 2 and 4 draw the same five in another order, and days 1 and 3 the other five. Only
  // question and options are passed on, so the right answers stay out of the plan.
  return {
    lessonName: name,
    competency: text(request.competency) || `${source}.`,
    objectives: SESSIONS.map(({ aim }, day) => `Session ${day + 1}: ${aim} “${name}”.`),
    learnerContext: `${SAMPLE_NOTICE} Describe here your learners’ recent performance, strengths, interests and barriers.`,
    preLesson: SESSIONS.map(
      ({ task }) => `Recall what is known about “${term}” and explain that the class will ${task}.`,
    ),
    flow: SESSIONS.map(({ task }) =>
      [
        `1. Warm-up (5 mins): Ask one question about “${term}”.`,
        `2. Modeling (15 mins): Show how to ${task}.`,
        `3. Group Work (25 mins): The learners ${task}.`,
        '4. Synthesis (5 mins): Each group shares one insight.',
      ].join('\n'),
    ),
    resources: SESSIONS.map(({ material }) => `${material}, board and chalk`),
    opportunities: SESSIONS.map(({ area, task }) => `${area}: The learners ${task}.`),
    formativeAssessment: SESSIONS.map((_, day) =>
      textOf(studyQuestions(term, day).map(({ question, options }) => ({ question, options }))),
    ),
    extendedLearning: SESSIONS.map(({ task }) => `Show a family member how to ${task}.`),
  };
}
