import { expect, it } from 'vitest';
import { type LessonPlanForm, lessonPlanFileName, lessonPlanText, readLessonPlan } from './lesson-plan';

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
    noOfSessions: '2',
    materials: '1. Chart\n2. Pen',
    references: [{ title: 'Atlas', pages: 7 }, null],
    learningObjectives: ['1. Observe', 7],
    learnerContext: 'Curious',
    sections: [
      { key: 'a', content: 'First' },
      {
        key: 'b',
        label: 'B',
        dialogue: [{ stage: 'Opening', student: 'Why?' }, 'Student: How?'],
        imageSuggestion: 'Cloud',
      },
    ],
  });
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
  [{}, 'LessonPlan'],
  [{ title: 'x'.repeat(60) }, 'x'.repeat(50)],
  [{ title: '../a b' }, '___a_b'],
])('names the file of %j', (plan, name) => {
  expect(lessonPlanFileName(readLessonPlan(plan), form)).toBe(`${name}_SIVRA_LessonPlan.txt`);
});
