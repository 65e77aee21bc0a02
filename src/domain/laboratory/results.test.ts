/*
 * Checks the path from stored laboratory records to a teacher's results: admissions are joined
 * with codes, submissions and tries into rows, and the rows are then averaged and written out as
 * CSV. One set of lists is joined once when the module loads, and two tests read the rows it
 * gives; the test of changed quizzes spreads the same lists and replaces the tries, admissions and
 * assessments. Further cases check the choice of the best try, the passing mark, stored values of
 * a wrong shape and preview links.
 */
import { expect, it } from 'vitest';
import { toDrivePreviewUrl } from '../links';
import { ASKED, marksOf } from './assessment';
import { readProgressStore, summarizeProgress } from './progress';
import { bestOf, type LabAccessRow, readAccess } from './records';
import { isPassed, joinResults, resultsCsv, summarizeResults } from './results';

/**
 * Ticks the first `count` steps: 9 gives the keys 0 to 8, a full cycle, and 0 gives an empty
 * object.
 */
const ticks = (count: number) => Object.fromEntries(Array.from({ length: count }, (_, step) => [step, true]));
/**
 * The cast covers fields such as `id` and `topic_id`, which the join and the export do not read
 * from an admission. Lab code ids come both as numbers and as text, so the join has to compare
 * them as text.
 */
const entrant = (lab_code_id: number | string, student_lrn: string, student_name: string, steps: number) =>
  ({ lab_code_id, student_lrn, student_name, section: 'Rizal', step_progress: ticks(steps) }) as LabAccessRow;

/**
 * With no assessment in the lists, every try counts as current. Ana's score of 0 is still a grade,
 * and the status beside it is not "graded", which brings up the remark about a newer link.
 */
const lists = {
  codes: [
    { id: 1, code: 'SINE', topic_id: 'av-capcut', teacher_id: 1, active: true },
    { id: 2, code: 'OLD', topic_id: 'gone', teacher_id: 1, active: true },
  ],
  access: [
    entrant('1', 'ana', 'Ana "Nene" Peña', 9),
    entrant(2, 'ana', 'Ana', 5),
    entrant(1, 'ben', '=1+1', 0),
  ],
  submissions: [
    {
      id: 1,
      lab_code_id: 1,
      student_lrn: 'ana',
      output_link: '@link',
      score: 0,
      teacher_notes: 'a,\nb',
      status: 'submitted',
    },
    { id: 2, lab_code_id: 1, student_lrn: 'ben', output_link: 'x', score: null, teacher_notes: null },
  ],
  assessmentResults: [
    { lab_code_id: 1, student_lrn: 'ana', score: 1, total: 8 },
    { lab_code_id: 1, student_lrn: 'ana', score: 8, total: 8 },
    { lab_code_id: 2, student_lrn: 'ana', score: 0, total: 0 },
  ],
  assessments: [],
};
const rows = joinResults(lists);

it('joins by code and username, counts the best of several tries, and exports every text as text', () => {
  expect(rows.map(({ tries }) => tries)).toEqual([2, 1, 0]);
  expect(resultsCsv(rows)).toBe(
    `Lab Code,Laboratory,Student,Username,Section,Progress %,Completed,Output Link,Output Score,Assessment Score,Assessment Total,Notes,Remarks
"SINE","Video Editing using CapCut","Ana ""Nene"" Peña","ana","Rizal","100%","Yes","'@link","0","8","8","a,\nb","Output link: newer than the grade"
"OLD","","Ana","ana","Rizal","56%","No","","","0","0","",""
"SINE","Video Editing using CapCut","'=1+1","ben","Rizal","0%","No","x","","","","",""
`,
  );
});

it('counts tries at the assessment’s questions of now, and tells which scores are of an earlier quiz', () => {
  const quiz = (...texts: string[]) =>
    texts.map(question => ({ type: 'identification' as const, question, answer: 'x' }));
  // The last two share "Light?", one mark of two, and 1 × 2 >= 2 makes them the same quiz. The
  // first two share no mark with them or with each other.
  const [zeroth, first, second, third] = [
    quiz('Metre?', 'Key?'),
    quiz('Tempo?', 'Beat?'),
    quiz('Light?', 'Shade?'),
    quiz('Light?', 'Shadow?'),
  ];
  // Without `asked` the try has no answers at all, and so no marks.
  const tried = (student_lrn: string, score: number, asked?: typeof first) => ({
    ...{ lab_code_id: 1, student_lrn, score, total: 2 },
    answers: asked && { 0: 'x', [ASKED]: marksOf(asked) },
  });
  const rowsNow = joinResults({
    ...lists,
    // The newest first. Cara's is from before there were marks.
    assessmentResults: [
      tried('ana', 0, second),
      tried('ana', 2, first),
      tried('ben', 1, zeroth),
      tried('ben', 0, first),
      tried('ben', 2, quiz('Tempo?', 'Beats?')),
      tried('cara', 1),
    ],
    access: ['ana', 'ben', 'cara'].map(name => entrant(1, name, name, 0)),
    assessments: [{ id: 5, lab_code_id: '1', title: 'Quiz 2', passing_score: null, questions: third }],
  });
  // Ben's three tries make two earlier quizzes, since "Tempo?" ties the last two together.
  expect(rowsNow.map(({ result, tries, earlier }) => [result?.score, tries, earlier.length])).toEqual([
    [0, 1, 1],
    [undefined, 0, 2],
    [1, 1, 0],
  ]);
  // Ana has 0% and Cara 50%; Ben has no current result and is left out of the mean rather than
  // counted as 0.
  expect(summarizeResults(rowsNow).assessment).toBe(25);
  expect(resultsCsv(rowsNow)).toMatch(/; Earlier quiz: 2\/2"\n.*"","","","Earlier quiz: 1\/2, 2\/2"\n/);
});

it.each([
  ['9/10', ['9/10', '5/5']],
  ['6/10', ['6/10', '5/5']],
  // Of equal tries the older one counts.
  ['5/5', ['5/10', '5/5']],
  // Questions were taken away.
  ['5/5', ['5/5', '6/10']],
])('counts %s of the tries %j, the newest first', (expected, tries) => {
  // The text travels along as an extra field, so that the assertion can tell which try was chosen.
  const results = tries.map(text => {
    const [score, total] = text.split('/').map(Number);
    return { score, total, text };
  });
  // With no total given, the newest try's total is used: 5/5 beside a newer 9/10 counts as 5 out
  // of 10.
  expect(bestOf(results)?.text).toBe(expected);
});

it('averages only what is there', () => {
  // Progress is (100 + 56 + 0) / 3 = 52. Ben's ungraded submission does not enter the output mean.
  expect(summarizeResults(rows)).toEqual({
    entered: 3,
    completed: 1,
    progress: 52,
    assessment: 50,
    output: 0,
  });
  expect(summarizeResults([])).toEqual({ entered: 0, completed: 0, progress: 0, assessment: 0, output: 0 });
});

// A passing score of 0 or null falls back to 75, so 7 of 10 fails and 3 of 4 passes exactly at the
// mark.
it.each([
  [8, 10, 80, true],
  [7, 10, 80, false],
  [7, 10, 0, false],
  [3, 4, null, true],
  [55, 100, 55, true],
])('%i of %i with a passing score of %s: passed is %s', (score, total, passing_score, passed) => {
  expect(isPassed({ lab_code_id: 1, student_lrn: 'a', score, total, passing_score })).toBe(passed);
});

it('counts stored values of the wrong shape as none', () => {
  // Only key 0 holds a valid tick: "yes" is not `true`, and 9 lies beyond the last position. One
  // of 9 rounds to 11%.
  expect(summarizeProgress({ 0: true, 1: 'yes', 9: true, x: true })).toEqual({
    done: 1,
    total: 9,
    percent: 11,
  });
  expect(readProgressStore({ a: { 3: true }, b: 5, c: [true] })).toEqual({ a: { 3: true } });
  expect([null, [], 'x', { topic_id: 'av-capcut' }].map(readAccess)).toEqual([null, null, null, null]);
});

it.each([
  ['https://drive.google.com/file/d/a-1/view', 'a-1'],
  ['https://drive.google.com/file/d/a-1?usp=sharing', 'a-1'],
  ['see drive.google.com/open?id=a_1&x=2', 'a_1'],
  ['https://drive.google.com/a/deped.gov.ph/file/d/a-1/view', 'a-1'],
  ['https://drive.google.com/file/u/0/d/a-1/view', 'a-1'],
  ['https://drive.google.com/uc?export=download&id=a-1', 'a-1'],
  ['https://drive.google.com/drive/folders/a-1?usp=sharing', null],
  ['https://example.com/file/d/a-1/view', null],
  ['', null],
])('the preview of %s', (link, id) => {
  // A null id makes the expected value null too, so folders, other hosts and empty text must give
  // no preview.
  expect(toDrivePreviewUrl(link)).toBe(id && `https://drive.google.com/file/d/${id}/preview`);
});
