/*
 * Fills a lesson plan with fixed sentences around the teacher's topic and competency. `parts`
 * supplies three texts for each part of the plan, and `sampleLessonPlan` turns them into labeled
 * sections and puts the sample dialogue into the part in focus. Objectives that the teacher
 * entered take the place of the sample ones.
 */
import { nonBlankLines } from '../../../src/domain/basics/text';
import { type DialogueTurn, type LessonPlan, PLAN_PARTS } from '../../../src/domain/documents/lesson-plan';
import { text } from '../../body';
import type { Row } from '../../records';
import { SAMPLE_NOTICE } from '../usage';
import { phrase, shortName } from './source';

const dialogue = (topic: string): DialogueTurn[] => [
  {
    stage: 'Opening',
    teacher: `What comes to mind when you hear “${topic}”?`,
    student: 'I have heard of it, but I cannot explain it yet.',
    followUp: 'Where did you hear of it?',
    suggestedTeacherMove: 'Write every idea on the board without judging it.',
  },
  {
    stage: 'Deepening',
    teacher: 'Which of our ideas does the example support?',
    student: 'The second one, because the example shows the same thing.',
    followUp: 'Who sees it differently, and why?',
    suggestedTeacherMove: 'Wait five seconds before calling on a learner.',
  },
];

/**
 * Each list is read by position as content, tips and visual, so the order of its three texts
 * matters. The keys must be those of `PLAN_PARTS`, or a section would have no label, and their
 * order here is the order of the sections in the plan.
 */
const parts = (topic: string, competency: string) => ({
  intentions: [
    `The learners work toward this competency: ${competency}.\nThey can say what they are learning and why it matters.`,
    'Post the objectives where the class can see them.',
    `The words “${topic}” with three guiding questions around them.`,
  ],
  learning_experience: [
    `1. Activate: ask what the learners know about ${topic}.\n2. Model: think aloud through one example.\n3. Practice: groups work on a second example.\n4. Share: each group explains its answer.`,
    'Mix the groups by readiness.\nKeep the model on the board during practice.',
    `A labeled diagram of ${topic}.`,
  ],
  assessing_learning: [
    `Exit slip: explain ${topic} in two sentences and give one example.\nObserve the groups with a short checklist.`,
    'Sort the slips into ready, almost and not yet.',
    'A checklist with three criteria.',
  ],
  ways_forward: [
    `Learners who need help work through one more guided example.\nThe others look for ${topic} at home and report on it.`,
    'Begin the next session with the most common error.',
    'A ladder from this lesson to the next.',
  ],
});

export function sampleLessonPlan(request: Row): LessonPlan {
  // The short name goes into the running sentences, where a topic of twelve words is cut to ten
  // and an ellipsis. The plan's title keeps the topic as entered.
  const topic = shortName(text(request.topic));
  // `phrase` takes off the closing period because the sentences that use the competency add their
  // own.
  const competency = phrase(request.competency) || `Explain and apply ${topic}`;
  // Each line that isn't blank becomes one objective. An empty list brings in the two sample
  // objectives below.
  const objectives = nonBlankLines(text(request.learningObjectives));
  // These are beginnings of sentences: with the topic "osmosis" the first becomes "Names the key
  // terms of osmosis." They are used only if the request asks to unpack the competency.
  const indicators = ['Names the key terms of', 'Explains the main idea of', 'Solves a practical task on'];
  const grade = text(request.grade);
  // For the sessions, "3 sessions" is read as 3, while a blank text or "0" becomes 1. A blank
  // grade also drops its space, so the learner context reads "your learners". The dialogue needs a
  // `focusPart` that equals a section's key exactly; with another value each section gets an empty
  // list.
  return {
    title: text(request.topic),
    subject: text(request.subject),
    grade,
    noOfSessions: Number.parseInt(text(request.noOfSessions), 10) || 1,
    duration: text(request.duration) || '50 minutes',
    competency: `${competency}.`,
    unpackedCompetency: request.unpackCompetency ? indicators.map(start => `${start} ${topic}.`) : [],
    learningObjectives: objectives.length
      ? objectives
      : [`Describe ${topic} in their own words.`, `Apply ${topic} to an example from daily life.`],
    materials: ['Board and chalk', 'Manila paper and markers', 'Exit slips'],
    references: ['The competency and topic as the teacher entered them'],
    learnerContext: `Describe here what your ${grade ? `${grade} ` : ''}learners already know about ${topic} and what support they need.`,
    declarationOfAIUse: SAMPLE_NOTICE,
    session: 'Session 1',
    sections: Object.entries(parts(topic, competency)).map(([key, [content, tips, visual]]) => ({
      key,
      label: PLAN_PARTS[key as keyof typeof PLAN_PARTS],
      content,
      teacherStudentDialogue: key === request.focusPart ? dialogue(topic) : [],
      suggestedTeacherDetails: tips,
      imageSuggestion: visual,
    })),
  };
}
