/*
 * Checks how a raw row becomes a result and what the helpers for rows and summaries make of it.
 * Most tests pass a small row to readResult and look at the fields, at the answers and locks
 * handed back, or at the summary. Score, total and answers are worked out on first read, so
 * several cases depend on which field is touched first and on whether a lesson was given. The rows
 * mix both spellings of the field names, since either may arrive.
 */
import { describe, expect, test, vi } from 'vitest';
import { studentPages } from '../attempts/question-sets';
import { readLesson } from '../lessons/lesson';
import { readResult } from './result';
import { answerMapOf, isAttemptOf, isRunning, lockMapOf } from './result-row';
import { lessonOf, summarizeResult } from './result-summary';

const lesson = readLesson({
  id: 7,
  title: 'Letters',
  classroom_code: 'ABC123',
  question_pages: [
    {
      type: 'identification',
      questions: [...'abcde'].map(answer => ({
        type: 'identification',
        question: `Is it ${answer}?`,
        answer,
      })),
    },
  ],
});

/**
 * Worth 2.5 of 4: two right items, and an essay that was given 5 of its 10 points. The row below
 * stores a score of 3, so a stored score can be told from a computed one.
 */
const graded = [
  { question: '1', isCorrect: true, type: 'identification' },
  { question: '2', isCorrect: true, type: 'identification' },
  { question: '3', isCorrect: false, type: 'essay', points: 10, essayScore: 5, essayPending: false },
  { question: '4', isCorrect: false, type: 'identification' },
];

describe('a row of the results list', () => {
  const row = {
    id: 1,
    lesson_id: 7,
    student_lrn: ' 1001 ',
    student_name: 'Ana',
    classroom_code: 'ABC123',
    lesson_title: 'Letters',
    score: 3,
    total_questions: 4,
    answers: JSON.stringify(graded),
    submitted_at: '2025-06-01T08:00:00.000Z',
    status: 'completed',
    quiz_timer: 0,
    lifeline_credits: null,
    violation_report: '{"totalViolations":2,"deviceSwitched":true}',
  };

  test('becomes a result under the names that the page uses', () => {
    // Spreading runs the getters, so the copy holds plain values. The switch count of 1 comes from
    // the flag in the report, as neither the row nor the report has a count.
    expect({ ...readResult(row) }).toMatchObject({
      lessonId: 7,
      studentLrn: '1001',
      lessonCode: 'ABC123',
      score: 3,
      total: 4,
      answers: graded,
      currentPage: 1,
      quizTimer: 0,
      violationReport: { totalViolations: 2 },
      deviceSwitchCount: 1,
      lifelineCredits: undefined,
      cloudSaved: true,
    });
    expect(readResult({ answers: '[' })).toMatchObject({
      studentName: 'Student',
      status: 'completed',
      answers: [],
    });
  });

  // A stored score or total of 0 or null counts as missing and is worked out from the answers; any
  // other number stands, even where the answers say 2.5.
  test.each([
    [3, 4, 3, 4],
    [0, null, 2.5, 4],
    [null, 0, 2.5, 4],
  ])('with score %j of %j scores %j of %j', (score, total_questions, expected, total) => {
    const result = readResult({ ...row, score, total_questions });
    expect([result.score, result.total]).toEqual([expected, total]);
  });

  test('reads its answers when asked, once for the same text, and takes changes', () => {
    const parse = vi.spyOn(JSON, 'parse');
    // Counts only the parsing of the answers, since the violation report in the same row is JSON
    // as well.
    const parsed = () => parse.mock.calls.filter(([text]) => text === row.answers).length;
    const first = readResult({ ...row, id: 'lazy' });
    // Score and total are both stored, so reading them must leave the answers unparsed.
    expect([first.score, first.total, parsed()]).toEqual([3, 4, 0]);
    // A second row with the same id and the same answers text shares the parsed value, whatever
    // its status, so two reads cost one parse.
    const again = readResult({ ...row, id: 'lazy', status: 'in_progress' });
    expect([first.answers, again.answers, parsed()]).toEqual([graded, graded, 1]);

    // Setting a field replaces the getter on this one result. The shared parsed answers stay as
    // they are, and a new text under the same id is parsed afresh.
    first.answers = [];
    expect(first.answers).toEqual([]);
    expect(readResult({ ...row, id: 'lazy' }).answers).toEqual(graded);
    expect(readResult({ ...row, id: 'lazy', answers: '[{"question":"new"}]' }).answers).toHaveLength(1);
    // The total of this result has not been read before, so this also shows that stringify reaches
    // the lazy fields.
    expect(JSON.parse(JSON.stringify(again))).toMatchObject({ answers: graded, total: 4 });
  });
});

test('a status of a later platform is a result: no student is put back into the attempt', () => {
  expect(isRunning(readResult({ id: 1, status: 'excused', answers: '{}' }))).toBe(false);
});

describe('an attempt under way', () => {
  /** Answers typed by a student of the set, right for the first two questions on screen. */
  const answers = (set: string) =>
    Object.fromEntries(
      studentPages(lesson, set).map((page, i) => [`question-${i}`, i < 2 ? page.questions[0].answer : 'x']),
    );

  // The keys count positions within the set, so the two right answers are found only if grading
  // uses the same set.
  test.each(['SET 1', 'SET 2', 'SET 5'])('is graded against the pages of its set: %s', assigned_set => {
    const row = {
      status: 'in_progress',
      score: 0,
      assigned_set,
      answers: JSON.stringify(answers(assigned_set)),
    };
    // The stored score of 0 is falsy, so 2 of 5 is worked out with the lesson. While the attempt
    // runs, the answers stay the map that was typed; once completed, the same map comes back as a
    // graded list.
    const result = readResult(row, lesson);
    expect(result).toMatchObject({
      score: 2,
      total: 5,
      answers: answers(assigned_set),
    });
    expect(readResult({ ...row, status: 'completed' }, lesson).answers).toMatchObject([
      { isCorrect: true },
      { isCorrect: true },
      { isCorrect: false },
      {},
      {},
    ]);
    // Without the lesson there are no questions to grade the map against, so nothing is counted.
    expect(readResult(row)).toMatchObject({ score: 0, total: 0 });
  });

  // A graded list turns back into a map by position, leaving out blanks, "No answer" and null
  // entries. Unreadable text gives an empty map.
  test.each([
    [{ answers: '{"question-0":"a"}' }, { 'question-0': 'a' }],
    [
      { answers: [{ selected: 'a' }, { selected: 'No answer' }, { selected: '' }, null] },
      { 'question-0': 'a' },
    ],
    [{ answers: '{' }, {}],
  ])('gives back the answers of %j', (row, map) => {
    expect(answerMapOf(readResult(row))).toEqual(map);
  });

  // Missing locks, or a list in their place, mean that nothing is locked; unreadable ones give
  // null, so that a caller can tell the two apart.
  test.each([
    [{ locked_answers: '{"0":true}' }, { 0: true }],
    [{ lockedAnswers: { 0: true } }, { 0: true }],
    [{ locked_answers: null }, {}],
    [{ locked_answers: [] }, {}],
    [{ locked_answers: '{' }, null],
  ])('gives back the locks of %j', (row, locks) => {
    expect(lockMapOf(readResult(row))).toEqual(locks);
  });
});

test('a row belongs to a student and a lesson in either spelling', () => {
  expect(readResult({ student_username: '', studentLrn: ' Ana ' }).studentLrn).toBe('Ana');
  expect(isAttemptOf(readResult({ student_lrn: 'ANA', lesson_id: 7 }), 'ana', '7')).toBe(true);
  expect(isAttemptOf(readResult({ studentLrn: 'ana', lessonId: '7' }), 'Ana', 7)).toBe(true);
  expect(isAttemptOf(readResult({ studentLrn: 'ana', lessonId: 8 }), 'ana', 7)).toBe(false);
});

test('a device switch is read from either spelling, or from the report', () => {
  // The text "0" is truthy, so flags and counts must become numbers before they are tested. A
  // count in the row comes first, then the one in the report, then 1 for a bare flag.
  const counts = [
    {},
    { device_switched: 0, device_switch_count: 0 },
    { device_switched: '0', device_switch_count: '0' },
    { device_switched: 1 },
    { device_switched: true, device_switch_count: 3 },
    { deviceSwitched: true, deviceSwitchCount: 2 },
    { violation_report: '{"deviceSwitched":true}' },
    { violationReport: { deviceSwitchCount: 2 } },
  ].map(row => readResult(row).deviceSwitchCount);
  expect(counts).toEqual([0, 0, 0, 1, 3, 2, 1, 2]);
});

test('an earlier lesson of the same title does not take the results of another', () => {
  const earlier = { ...lesson, id: 1 };
  // The id decides even though the earlier lesson stands first in the list. Only an unknown id
  // such as 9 falls back to the title, and a result without a title matches no lesson, not even
  // one with an empty title.
  expect(lessonOf(readResult({ lessonId: '7', lessonTitle: 'Letters' }), [earlier, lesson])).toBe(lesson);
  expect(lessonOf(readResult({ lesson_id: 9, lesson_title: 'Letters' }), [earlier, lesson])).toBe(earlier);
  expect(lessonOf(readResult({ lessonId: 9 }), [{ ...lesson, title: '' }])).toBeUndefined();
});

// 2.5 of 4 is 62.5 percent, shown as 63. An essay without a score is pending and adds to the total
// only. With no answers the stored score and total are used, and a total of 0 gives 0 percent.
test.each([
  [{ answers: graded, assigned_set: 'SET 3' }, 2.5, 4, 63, false, 'SET 3'],
  [{ answers: [{ type: 'essay' }, { isCorrect: true }] }, 1, 2, 50, true, 'SET 1'],
  [{ answers: [], score: 7, total: 10 }, 7, 10, 70, false, 'SET 1'],
  [{ answers: [], score: 7 }, 7, 0, 0, false, 'SET 1'],
])('the summary of %j', (result, count, total, percent, essayPending, set) => {
  const summary = summarizeResult(readResult(result));
  expect(summary).toMatchObject({ count, total, percent, essayPending, set });
});
