/*
 * Checks how a lesson plan from a model is read into one shape, then written out as text, as
 * spoken lines and as a file name. Cases begin with `readLessonPlan`, whose result the other
 * functions take.
 */
import { expect, it } from 'vitest';
import {
  type LessonPlanForm,
  lessonPlanFileName,
  lessonPlanText,
  readLessonPlan,
  spokenLines,
} from './lesson-plan';

/**
 * `focusPart` names the section with key "b", which the text has to mark.
 */
const form = {
  subject: 'Science',
  grade: 'Grade 5',
  topic: '',
  noOfSessions: '1',
  focusPart: 'b',
} as LessonPlanForm;

it('writes a plan as text, in its own order and with the focus marked', () => {
  const plan = readLessonPlan({
    title: 'Rain',
    no_of_sessions: '2',
    materials: '1. Chart\n2. Pen',
    references: [{ title: 'Atlas', pages: 7 }, null],
    learning_objectives: ['1. Observe', 7],
    learnerContext: 'Curious',
    sections: [
      { key: 'a', content: 'First' },
      {
        key: 'b',
        label: 'B',
        dialogue: [{ stage: 'Opening', student: 'Why?' }, 'Student: How?'],
        image_suggestion: 'Cloud',
      },
    ],
  });
  // The plan's 2 sessions win over the form's 1, and a section without a label is headed by its
  // key.
  expect(lessonPlanText(plan, form).split('\n')).toEqual([
    ...['Rain', 'Science • Grade 5 • 2 sessions', 'Focus Part Previewed: b'],
    ...['', 'Learner Context:', 'Curious'],
    ...['', 'Learning Objectives:', '- Observe', '- 7'],
    ...['', 'Materials:', '- Chart', '- Pen'],
    ...['', 'References:', '- Atlas', 'Pages: 7'],
    ...['', '---', '', 'a', '', 'First', ''],
    ...['', 'B (Preview Focus)', '', ''],
    ...['', 'Sample Teacher-Student Discussion:', 'Stage: Opening', 'Student: Why?', '', 'Student: How?', ''],
    ...['', 'Suggested Visual:', 'Cloud', ''],
  ]);
});

it.each([
  [
    [
      { speaker: 'Teacher', text: 'Why?' },
      { turn: 2, role: 'Ana Cruz', line: 'Rain.', followUp: 'And?' },
    ],
    ['Teacher: Why?', 'Ana Cruz: Rain.', 'Follow-up: And?'],
  ],
  [
    [{ stage: 'Simula', exchanges: [{ guro: 'Bakit?' }, { nagsasalita: 'Mag-aaral', sinabi: 'Ulan po.' }] }],
    ['Guro: Bakit?', 'Mag-aaral: Ulan po.'],
  ],
  ['Teacher: Why\ndoes it rain?\nStudent: Clouds.', ['Teacher: Why does it rain?', 'Student: Clouds.']],
])('keeps who says what in %j', (teacherStudentDialogue, expected) => {
  const [{ teacherStudentDialogue: turns }] = readLessonPlan({
    sections: [{ teacherStudentDialogue }],
  }).sections;
  // Each turn can give several lines, such as a follow-up. In the plain text, a line without a
  // speaker continues the one before.
  expect(turns.flatMap(spokenLines).map(line => line.join(' '))).toEqual(expected);
});

it('keeps what a model added to a part, and to the plan', () => {
  const plan = readLessonPlan({
    language: 'English',
    homework: 'Draw a cloud.',
    sections: [
      { content: 'Sing.', activities: ['Run', 'Rest'] },
      { label: 'B', content: '5' },
    ],
  });
  expect(plan.sections.map(({ label, content }) => [label, content])).toEqual([
    ['', 'Sing.\nRun\nRest'],
    ['B', '5'],
    ['Homework', 'Draw a cloud.'],
  ]);
  // Reading a plan again must change nothing, or the "Homework" part would be added twice.
  expect(readLessonPlan(plan)).toEqual(plan);
});

it.each([
  [{}, 'LessonPlan'],
  [{ title: 'x'.repeat(60) }, 'x'.repeat(50)],
  [{ title: '../a b' }, '___a_b'],
])('names the file of %j', (plan, name) => {
  // The title is cut to 50 characters, and dots, slashes and spaces each become an underscore, so
  // "../a b" gives "___a_b".
  expect(lessonPlanFileName(readLessonPlan(plan), form)).toBe(`${name}_SIVRA_LessonPlan.txt`);
});
