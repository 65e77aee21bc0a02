/*
 * Checks grading from a single question up to the score of a whole attempt. Single questions go
 * through `grade`, which puts one question in a lesson, stores its answer at position 0 and
 * compares the running grader with the one for stored answers. The tables hold keys next to
 * answers, so a new spelling or key format needs just a new row. Tests about repeats, positions
 * and pages call the graders directly, because they depend on several questions sharing one
 * attempt. The last table feeds hand-written graded lists to the score calculation, apart from the
 * grading rules.
 */
import { describe, expect, test } from 'vitest';
import type { Question } from '../question-format/question';
import {
  calculateScoreFromAnswers,
  gradeAndNormalizeAnswers,
  gradeAttempt,
  normalizeEnumAnswer,
} from './grading';

/**
 * The cast lets a row leave out fields that a `Question` has, which is how incomplete stored
 * questions are imitated. Without pages, positions follow the flat list.
 */
const lessonOf = (...questions: object[]) => ({ questions: questions as Question[], questionPages: null });

/** Both graders must say the same. */
function grade(question: object, answer: unknown) {
  // The default text stands before the spread, so a row could bring its own `question`.
  const lesson = lessonOf({ question: 'Why?', ...question });
  const { answers, correct } = gradeAttempt(lesson, { 'question-0': answer });
  // Going through JSON also covers parsing. An `undefined` answer loses its key there but keeps it
  // in `gradeAttempt`; both must end as an empty text, hence as no answer.
  expect(gradeAndNormalizeAnswers(JSON.stringify({ 'question-0': answer }), lesson)).toEqual(answers);
  expect(correct).toBe(answers[0].isCorrect ? 1 : 0);
  return answers[0];
}

describe('choices', () => {
  const colours = { type: 'multiple-choice', options: ['Red', 'Green', 'Blue', '7'] };
  const truth = { type: 'true-false', options: ['True', 'False'] };

  // Keys that lead to no option become NaN, which equals nothing. So 'Pink' is not met by '-1',
  // although a failed search yields -1, and the empty key is not met by an empty answer, which
  // parses to NaN as well. A text key is still shown as written, with '-' for its letter; the
  // number 9 is shown as nothing. With ['False'] alone the missing 'True' is added behind it, so
  // key 0 still means False.
  test.each([
    // key, answer, right, chosen, key as shown
    [{ ...colours, correctAnswer: 2 }, '2', true, 'C Blue', 'C Blue'],
    [{ ...colours, correctAnswer: 2 }, 2, true, 'C Blue', 'C Blue'],
    [{ ...colours, correctAnswer: 0 }, '1', false, 'B Green', 'A Red'],
    [{ ...colours, correctAnswer: 0 }, '', false, '- No answer', 'A Red'],
    [{ ...colours, correctAnswer: 0 }, null, false, '- No answer', 'A Red'],
    [{ ...colours, correctAnswer: 0 }, '-1', false, '- No answer', 'A Red'],
    [{ ...colours, correctAnswer: 'c' }, '2', true, 'C Blue', 'C Blue'],
    [{ ...colours, correctAnswer: ' green ' }, '1', true, 'B Green', 'B Green'],
    [{ ...colours, correctAnswer: null, answer: 'B' }, '1', true, 'B Green', 'B Green'],
    [{ ...colours, correctAnswer: 'Pink' }, '-1', false, '- No answer', '- Pink'],
    [{ ...colours, correctAnswer: 9 }, '9', false, '- No answer', '- '],
    [{ ...colours, correctAnswer: '' }, '', false, '- No answer', '- '],
    [{ type: 'multiple-choice', options: [], correctAnswer: 1 }, '1', true, 'B Option B', 'B Option B'],
    [{ ...truth, correctAnswer: false }, '1', true, 'B False', 'B False'],
    [{ type: 'true-false', options: ['False', 'True'], correctAnswer: 't' }, '1', true, 'B True', 'B True'],
    [{ type: 'true-false', options: ['True'], correctAnswer: 0 }, '1', false, 'B False', 'A True'],
    [{ type: 'true-false', options: ['False'], correctAnswer: 0 }, '1', false, 'B True', 'A False'],
    [{ type: 'true-false', options: ['Yes', 'No'], correctAnswer: 'FALSE' }, '1', true, 'B No', 'B No'],
  ])('%j answered %j', (question, answer, isCorrect, chosen, key) => {
    const graded = grade(question, answer);
    expect(graded.isCorrect).toBe(isCorrect);
    // Letter and text are joined to keep the rows short; a key with neither shows as '- ' with its
    // trailing blank.
    expect(`${graded.selectedLetter} ${graded.selected}`).toBe(chosen);
    expect(`${graded.correctLetter} ${graded.correct}`).toBe(key);
  });
});

/**
 * Accepted are the whole key and both of its parts, so repeating 'h2o / WATER' is right too.
 */
const water = { type: 'identification', answer: 'H2O / water' };
/**
 * The slash between two digits holds 1/2 together while the one between blanks separates, so '1'
 * alone must stay wrong.
 */
const half = { type: 'identification', answer: '1/2 / one half' };
/**
 * Compared place by place after the answer is split at '|': a missing or an additional letter
 * makes the whole question wrong.
 */
const pairs = { type: 'matching', answers: ['A', 'C', 'B'] };
/**
 * Venus is valid without being among the answers asked for. It earns a point, but the key shown to
 * the student lists just `correctAnswers`.
 */
const planets = {
  type: 'enumeration-item',
  correctAnswers: ['Mars', 'The Earth'],
  allValidAnswers: ['Mars', 'The Earth', 'Venus'],
};
/**
 * One box takes the whole list. Order and additional items don't matter, so 'pink' does no harm,
 * but each colour of the key must be there.
 */
const colours = { type: 'enumeration', answers: ['Red', 'Green', 'Blue'] };

// Signs are made plain on both sides before comparing, while `selected` keeps the student's own
// spelling, trimmed. '10²' becomes '10^2' and so differs from '102', but behind a letter the caret
// goes and 'cm³' equals 'cm3'. 'June 12, 1898/1898' splits because the same number follows the
// slash; 'x = 1/1,000' does not, since the second 1 goes on as 1,000. Blanks alone are shown as an
// empty text, not as 'No answer', which stands for an empty answer.
test.each([
  [water, ' Water ', true, 'Water', 'H2O / water'],
  [water, 'h2o / WATER', true, 'h2o / WATER', 'H2O / water'],
  [water, 'the water', false, 'the water', 'H2O / water'],
  [water, undefined, false, 'No answer', 'H2O / water'],
  [{ type: 'fill-blanks', answer: 'x', acceptableAnswers: [' y ', ''] }, 'Y', true, 'Y', 'x'],
  [{ type: 'fill-blanks', answer: '' }, '  ', false, '', ''],
  [
    { type: 'identification', answer: 'Rizal’s Niño' },
    "rizal's Nin\u0303o",
    true,
    "rizal's Nin\u0303o",
    'Rizal’s Niño',
  ],
  [half, '1/2', true, '1/2', '1/2 / one half'],
  [{ type: 'fill-blanks', answer: '1½' }, '1 1/2', true, '1 1/2', '1½'],
  [{ type: 'fill-blanks', answer: '2 x 3' }, '2 × 3', true, '2 × 3', '2 x 3'],
  [{ type: 'identification', answer: 'A′' }, 'a’', true, 'a’', 'A′'],
  [{ type: 'identification', answer: "Newton's" }, 'Newton`s', true, 'Newton`s', "Newton's"],
  [{ type: 'identification', answer: 'H₂O' }, 'h2o', true, 'h2o', 'H₂O'],
  [{ type: 'identification', answer: 'aₙ' }, 'an', true, 'an', 'aₙ'],
  [{ type: 'identification', answer: '10²' }, '102', false, '102', '10²'],
  [{ type: 'identification', answer: '10⁻⁴' }, '10^-4', true, '10^-4', '10⁻⁴'],
  [{ type: 'identification', answer: '2.7 g/cm³' }, '2.7 g/cm3', true, '2.7 g/cm3', '2.7 g/cm³'],
  [{ type: 'fill-blanks', answer: '9.8 m/s²' }, '9.8 m/s^2', true, '9.8 m/s^2', '9.8 m/s²'],
  [{ type: 'fill-blanks', answer: '𝑥=5' }, 'x=5', true, 'x=5', '𝑥=5'],
  [half, 'One Half', true, 'One Half', '1/2 / one half'],
  [half, '1', false, '1', '1/2 / one half'],
  [{ type: 'fill-blanks', answer: '1 / 2|3/4/5' }, '2', true, '2', '1 / 2|3/4/5'],
  [{ type: 'fill-blanks', answer: '3.14/3.1416/22/7' }, '3.14', true, '3.14', '3.14/3.1416/22/7'],
  [{ type: 'fill-blanks', answer: '3.14/3.1416/22/7' }, '22/7', true, '22/7', '3.14/3.1416/22/7'],
  [{ type: 'fill-blanks', answer: '1,000/1000' }, '1000', true, '1000', '1,000/1000'],
  [{ type: 'fill-blanks', answer: '20/20 cm' }, '20', true, '20', '20/20 cm'],
  [{ type: 'fill-blanks', answer: '₱150/150' }, '150', true, '150', '₱150/150'],
  [{ type: 'fill-blanks', answer: 'RA 9262/9262' }, '9262', true, '9262', 'RA 9262/9262'],
  [{ type: 'fill-blanks', answer: 'June 12, 1898/1898' }, '1898', true, '1898', 'June 12, 1898/1898'],
  [{ type: 'fill-blanks', answer: '7:00/7 AM' }, '7 am', true, '7 am', '7:00/7 AM'],
  [{ type: 'fill-blanks', answer: '4, 8, 12/4,8,12' }, '4,8,12', true, '4,8,12', '4, 8, 12/4,8,12'],
  [{ type: 'fill-blanks', answer: '1/2/50%' }, '1/2', true, '1/2', '1/2/50%'],
  [{ type: 'fill-blanks', answer: 'x = 1/1,000' }, 'x = 1', false, 'x = 1', 'x = 1/1,000'],
  [{ type: 'fill-blanks', answer: '5 1/2%' }, '2%', false, '2%', '5 1/2%'],
  [{ type: 'fill-blanks', answer: '01/01/2024' }, '01', false, '01', '01/01/2024'],
  [{ type: 'fill-blanks', answer: '60/60 km/h' }, '60 km/h', true, '60 km/h', '60/60 km/h'],
  [{ type: 'fill-blanks', answer: '3/4 cup' }, '3', false, '3', '3/4 cup'],
  [{ type: 'fill-blanks', answer: '7/1,000' }, '7', false, '7', '7/1,000'],
  [{ type: 'fill-blanks', answer: '4/4' }, '4', false, '4', '4/4'],
  [{ type: 'fill-blanks', answer: 'km/h' }, 'H', true, 'H', 'km/h'],
  [{ type: 'fill-blanks', answer: '60 km/h / 60 kph' }, '60 km/h', true, '60 km/h', '60 km/h / 60 kph'],
  [{ type: 'identification', answer: '100°C' }, '100ºC', true, '100ºC', '100°C'],
  [
    { type: 'identification', answer: 'JO\u00adSE  RIZAL\u200b' },
    'jose\u2003 ri\u00adzal',
    true,
    'jose\u2003 ri\u00adzal',
    'JO\u00adSE  RIZAL\u200b',
  ],
  [
    { type: 'identification', answer: '“Noli Me Tangere”' },
    'noli me tangere',
    true,
    'noli me tangere',
    '“Noli Me Tangere”',
  ],
  [{ type: 'identification', answer: 'To be...' }, 'To be…', true, 'To be…', 'To be...'],
  [{ type: 'identification', answer: 'Maynila' }, 'Maynila. ', true, 'Maynila.', 'Maynila'],
  [{ type: 'identification', answer: 'a.m.' }, 'a.m. ', true, 'a.m.', 'a.m.'],
  [{ type: 'identification', answer: 'Mr.' }, 'Mr', false, 'Mr', 'Mr.'],
  [{ type: 'identification', answer: '1896–98' }, '1896-98', true, '1896-98', '1896–98'],
  [{ type: 'fill-blanks', acceptableAnswers: ['x', ''] }, '\u200b', false, '\u200b', ''],

  [pairs, 'a| C |b', true, 'A, C, B', 'A, C, B'],
  [pairs, 'A|C', false, 'A, C', 'A, C, B'],
  [pairs, 'A|C|B|D', false, 'A, C, B, D', 'A, C, B'],
  [{ type: 'matching', answers: { 10: 'b', 2: 'a' } }, 'A|B', true, 'A, B', 'A, B'],
  [{ type: 'matching', pairs: [{ match: 'a' }, { right: 'b' }] }, 'A|B', true, 'A, B', 'A, B'],
  [{ type: 'matching', answers: ['', ''] }, '|', false, ', ', ', '],
  [{ type: 'matching' }, '', false, 'No answer', ''],

  [{ type: 'matching-item', correctAnswer: 'b' }, ' B', true, 'B', 'B'],
  [{ type: 'matching-item' }, ' ', false, '', ''],

  [planets, 'earth', true, 'earth', 'Mars, The Earth'],
  [planets, 'Venus. ', true, 'Venus.', 'Mars, The Earth'],
  [planets, 'A Venus', true, 'A Venus', 'Mars, The Earth'],
  [planets, 'Moon', false, 'Moon', 'Mars, The Earth'],
  [planets, '', false, 'No answer', 'Mars, The Earth'],
  [{ type: 'enumeration-item', answer: 'Sun' }, 'the sun', true, 'the sun', 'Sun'],

  [colours, 'blue; the green,\nRED, pink', true, 'blue; the green,\nRED, pink', 'Red, Green, Blue'],
  [colours, 'red, green', false, 'red, green', 'Red, Green, Blue'],
  [{ type: 'enumeration', answer: 'Red;Green' }, 'green,red', true, 'green,red', 'Red, Green'],
  [{ type: 'enumeration', answers: [] }, 'x', false, 'x', ''],

  [{ type: 'essay', points: 5 }, ' Because. ', false, 'Because.', 'Teacher Manual Evaluation'],
  [{ type: 'riddle', answer: 'x' }, 'x', false, 'No answer', ''],
  [{ answer: 'x' }, 'x', false, 'No answer', ''],
])('%j answered %j', (question, answer, isCorrect, selected, correct) => {
  // Letters belong to choices; other types, unknown ones included, keep the empty defaults of
  // `gradeQuestion`.
  const letters = { selectedLetter: '', correctLetter: '' };
  // A partial match, because some rules add fields such as `points`.
  expect(grade(question, answer)).toMatchObject({
    question: 'Why?',
    isCorrect,
    selected,
    correct,
    ...letters,
  });
});

test('within one enumeration an answer counts once, whichever box has it first', () => {
  // The question text is part of what marks an answer as used, so the third question, with a text
  // of its own, accepts Earth again.
  const both = [planets, planets, { ...planets, question: 'Which has rings?' }];
  const given = { 'question-0': 'the earth', 'question-1': 'EARTH', 'question-2': 'Earth' };
  const { answers, correct } = gradeAttempt(lessonOf(...both), given);
  expect(answers.map(({ isCorrect }) => isCorrect)).toEqual([true, false, true]);
  expect([correct, answers[1].isRepeated]).toEqual([2, true]);
  // Each grading run starts with its own empty set; if the set outlived a call, the second run
  // would find Earth used up.
  expect(gradeAndNormalizeAnswers(given, lessonOf(...both))).toEqual(answers);
  // The same wrong answer twice is no repetition: `isRepeated` needs an answer that is valid.
  const unanswered = gradeAttempt(lessonOf(planets, planets), { 'question-0': 'x', 'question-1': 'x' });
  expect(unanswered.answers.map(({ isRepeated }) => isRepeated)).toEqual([undefined, undefined]);
});

test('an answer of an enumeration counts as often as the key has it', () => {
  // Case is ignored, so all three become TT and give three points.
  const correctAnswers = ['TT', 'Tt', 'Tt'];
  // Whatever a key has behind those that are asked for can be another spelling.
  const allValidAnswers = [...correctAnswers, 'RR', 'rr'];
  const genotypes = { type: 'enumeration-item', correctAnswers, allValidAnswers };
  // TT, Tt and tt use up the three points, so the last Tt gets none. RR stands only behind the
  // answers asked for and is worth one point, which leaves nothing for rr.
  const given = Object.fromEntries(
    ['TT', 'Tt', 'tt', 'RR', 'rr', 'Tt'].map((text, at) => [`question-${at}`, text]),
  );
  const { answers } = gradeAttempt(lessonOf(...Array(6).fill(genotypes)), given);
  expect(answers.map(({ isCorrect }) => isCorrect)).toEqual([true, true, true, true, false, false]);
});

test('an essay waits for the teacher, with 10 points unless the question says otherwise', () => {
  // No answers are given at all, yet both essays are graded. Zero points count as not set and
  // become 10.
  const [five, ten] = gradeAttempt(
    lessonOf({ type: 'essay', points: 5 }, { type: 'essay', points: 0 }),
    {},
  ).answers;
  expect(five).toMatchObject({ points: 5, essayPending: true, selected: 'No answer' });
  expect(ten.points).toBe(10);
  expect(grade({ type: 'identification', answer: 'x' }, 'x')).not.toHaveProperty('points');
});

// One leading article goes, and just one: 'A the cat' keeps its THE. The article needs a blank
// behind it, which spares 'ant'. A dash is dropped before two letters but kept before a single
// letter or a digit, and the minus sign of '−5' is first turned into a plain hyphen.
test.each([
  ['the  sun', 'SUN'],
  [' an apple', 'APPLE'],
  ['ant', 'ANT'],
  ['A the cat', 'THE CAT'],
  ['-red', 'RED'],
  ['-x', '-X'],
  ['−5', '-5'],
  [undefined, ''],
])('%j is compared as %j', (answer, normal) => {
  expect(normalizeEnumAnswer(answer)).toBe(normal);
});

describe('answers find their question', () => {
  const word = (answer: string) => ({ type: 'identification', answer });
  // Positions run on across pages and a page without questions takes none, so a, b and c are 0, 1
  // and 2. The flat question differs from them to show which list was used.
  const lesson = {
    questions: [word('flat')] as Question[],
    questionPages: [
      { pageNumber: 1, type: 'identification', questions: [word('a')] },
      { pageNumber: 2, type: 'identification' },
      { pageNumber: 3, type: 'identification', questions: [word('b'), word('c')] },
    ] as never,
  };
  const seen = (answers: { selected: string }[]) => answers.map(({ selected }) => selected);

  test('by every name of their position, the first present one first', () => {
    // A key that is present ends the search even when it holds null, so position 2 is unanswered
    // despite the plain `2`.
    const running = { 'question-0': 'a', q_0: 'no', question_1: 'b', 1: 'no', 'question-2': null, 2: 'no' };
    expect(seen(gradeAttempt(lesson, running).answers)).toEqual(['a', 'b', 'No answer']);
    // Plain numbers come before `q_`, and both before other names. For position 1 the later
    // `answer_1` replaces `page_1`; for position 2 `q_2` wins over `z_2`. `x_12` belongs to
    // position 12, as all digits behind the underscore are read.
    const stored = { 0: 'a', q_0: 'no', page_1: 'no', answer_1: 'b', x_12: 'no', q_2: 'c', z_2: 'no' };
    expect(seen(gradeAndNormalizeAnswers(stored, lesson))).toEqual(['a', 'b', 'c']);
  });

  test('and a lesson with pages never falls back on its flat list', () => {
    // An empty list of pages counts as no pages, so the one flat question is graded. A page that
    // exists but is empty gives an empty result instead.
    expect(gradeAndNormalizeAnswers({}, { ...lesson, questionPages: [] })).toHaveLength(1);
    const empty = [{ pageNumber: 1, type: 'essay', questions: [] }] as never;
    expect(gradeAndNormalizeAnswers({}, { ...lesson, questionPages: empty })).toEqual([]);
  });

  test('a graded list stands; what is no answers at all gives none', () => {
    const graded = [{ question: 'x', isCorrect: true }];
    // `toBe` asks for the very same array: a graded list is handed back without regrading or
    // copying.
    expect(gradeAndNormalizeAnswers(graded, lesson)).toBe(graded);
    expect(gradeAndNormalizeAnswers(JSON.stringify(graded))).toEqual(graded);
    for (const nothing of [undefined, null, '', false, 0, 7, '{"question-0"', '5']) {
      expect(gradeAndNormalizeAnswers(nothing, lesson)).toEqual([]);
    }
    // A map of answers cannot be graded without the lesson that holds the keys.
    expect(gradeAndNormalizeAnswers({ 'question-0': 'a' })).toEqual([]);
  });
});

describe('score', () => {
  const right = { isCorrect: true };
  const wrong = { isCorrect: false };
  const essay = { type: 'essay', isCorrect: false, points: 10 };

  // One of eight is 12.5 and rounds up to 13. An essay adds its share of its points: 6 of 10 makes
  // 8 into 8.6, while an essay without a score adds nothing and leaves the result pending. Just
  // the boolean `true` counts as right, yet all entries of a graded list count in the total, even
  // 'x', hence 1 of 4. The stored numbers are used when nothing is graded, and there a `correct`
  // of 0 still goes before `score`. A total of 0 gives 0 percent rather than a division by zero.
  test.each([
    [[right, right, wrong], undefined, 2, 3, 67, false],
    [[right, ...Array(7).fill(wrong)], undefined, 1, 8, 13, false],
    [[...Array(8).fill(right), wrong, essay], undefined, 8, 10, 80, true],
    [[...Array(8).fill(right), wrong, { ...essay, essayScore: 6 }], undefined, 8.6, 10, 86, false],
    [[{ type: 'essay', essayScore: '5' }], undefined, 0.5, 1, 50, false],
    [[{ isCorrect: 'true' }, { isCorrect: 1 }, 'x', right], undefined, 1, 4, 25, false],
    [[], { score: 7, total_questions: 10 }, 7, 10, 70, false],
    [[], { correct: 0, score: 7, total: '4' }, 0, 4, 0, false],
    [['x'], { score: 'x' }, 0, 0, 0, false],
    [{ 'question-0': 'a' }, undefined, 0, 0, 0, false],
  ])('of %j with %j', (answers, fallback, correct, total, percentage, essayPending) => {
    const score = calculateScoreFromAnswers(answers, fallback);
    expect(score).toMatchObject({ correct, total, percentage, essayPending });
  });
});
