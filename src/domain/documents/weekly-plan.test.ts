/*
 * Pins down how loosely shaped replies become five session texts, how the heading and the flow
 * steps are taken from typed text, and that the fallback plan fits the same step parser. The
 * tables pair an input with its exact result, spaces included.
 */
import { expect, it } from 'vitest';
import { buildFallback } from './weekly-fallback';
import { flowSteps, readWeeklyPlan, type WeeklyForm, weeklyHeading } from './weekly-plan';

/**
 * The cast covers the fields left out, which the functions called here do not read.
 */
const form = { subject: '', gradeSection: '', termWeek: '', competency: '' } as WeeklyForm;

it('reads five texts from any list, whatever its entries are', () => {
  const plan = readWeeklyPlan({
    objectives: [3, ['a', 'b'], { session: 3, objective: 'c' }, null],
    pre_lesson: 'Ask',
    flow: [1, 2, 3, 4, 5].map(session => `**Session ${session}:** Do it`).join('\n'),
    opportunities: { 'Session 1': 'Pairs', 'Session 2': 'Teams' },
    resources: [...'abcdefg'],
    extendedLearning: 'Araw 1: Una\nAraw 2: Dalawa\nAraw 3: Tatlo\nAraw 4: Apat\nAraw 5: Lima',
  });
  expect(plan.objectives).toEqual(['3', 'a\nb', 'c', '', '']);
  expect(plan.preLesson).toEqual(['Ask', '', '', '', '']);
  // The split looks ahead to a heading without consuming it, so the heading stays in its session.
  expect(plan.flow[4]).toBe('**Session 5:** Do it');
  expect(plan.extendedLearning[4]).toBe('Araw 5: Lima');
  // The names of a record's members are dropped, unlike headings within a text.
  expect(plan.opportunities).toEqual(['Pairs', 'Teams', '', '', '']);
  expect(plan.resources).toEqual([...'abcde']);
});

// "10 - A" is cut at the hyphen and keeps the space before it, hence two spaces.
it.each([
  ['10 - A', 'Term 1, Week 3', 'Grade 10  Term 1, Week 3 LESSON PLAN'],
  ['Grade 7-Rizal', 'Term 1', 'Grade 7 Term 1 LESSON PLAN'],
  ['Baitang 8 - Sampaguita', 'Linggo 2', 'Grade 8  Linggo 2 LESSON PLAN'],
  ['G8-Rizal', 'Term 1', 'Grade 8 Term 1 LESSON PLAN'],
  ['-B', '', 'Grade _ Term _ Week _ LESSON PLAN'],
])('heads the plan of "%s"', (gradeSection, termWeek, heading) => {
  expect(weeklyHeading({ ...form, gradeSection, termWeek })).toBe(heading);
});

// `toEqual` ignores undefined fields, so rows omit a missing number, title or time.
it.each([
  [
    'Begin.\n1. Intro (5 mins): Greet.\n12) Drill: Read page 45. Then rest\n3. do this: now',
    [
      { description: 'Begin.' },
      { number: '1', title: 'Intro', time: '5 mins', description: 'Greet.' },
      { number: '12', title: 'Drill', description: 'Read page 45. Then rest' },
      { number: '3', description: 'do this: now' },
    ],
  ],
  [
    '1. Intro: Read page 45. 2. Drill: In teams of 4. Then rest',
    [
      { number: '1', title: 'Intro', description: 'Read page 45.' },
      { number: '2', title: 'Drill', description: 'In teams of 4. Then rest' },
    ],
  ],
  ['Recall Lesson 1.\nThen draw', [{ description: 'Recall Lesson 1.\nThen draw' }]],
])('splits the flow %j at its steps, and not at other numbers', (flow, steps) => {
  expect(flowSteps(flow)).toEqual(steps);
});

it('the fallback has five sessions of 50 minutes, each with five questions of four options', () => {
  const plan = buildFallback(form);
  // `parseInt` reads 15 from "15 mins"; a step without a time would make the sum NaN.
  const minutes = plan.flow.map(flow =>
    flowSteps(flow).reduce((sum, { time }) => sum + Number.parseInt(time!, 10), 0),
  );
  expect(minutes).toEqual([50, 50, 50, 50, 50]);
  expect(
    plan.formativeAssessment.join('\n').match(/^\d\. .+\nA\) .+\nB\) .+\nC\) .+\nD\) .+$/gm),
  ).toHaveLength(25);
});
