/*
 * Checks how a quiz survives editing: answers follow their questions, tries are matched to a
 * mended quiz, keys are brought up to date and answers are scored. The pages below are read once
 * into a list of questions, which the scoring and editor tests share. The editor tests send that
 * list through the row form and the page text and expect it back unchanged, so a new field has to
 * pass through both.
 */
import { describe, expect, it } from 'vitest';
import {
  isTryAt,
  type LabAssessmentQuestion,
  marksOf,
  moveAnswers,
  readAssessment,
  scoreAnswers,
  withKeysOf,
} from './assessment';
import { _collectBuilderQuestions, _loadBuilderPagesFromQuestions, type BuilderPage } from './question-pages';
import { canBeRight, fieldsOf, pastedOptions, questionOfRow } from './question-rows';

/**
 * The defaults are a valid question with the key "tempo" and no points, which scores as one point.
 * A test names only the fields it is about.
 */
const question = (fields: Partial<LabAssessmentQuestion>): LabAssessmentQuestion => ({
  type: 'identification',
  question: 'What?',
  answer: 'tempo',
  ...fields,
});

/** An enumeration of two. */
const set = (text: string) =>
  ['x', 'y'].map((answer, itemIndex) =>
    question({ type: 'enumeration-item', question: text, answer, itemIndex }),
  );

/**
 * These give ten questions: one each for the first four pages, two and one for the matching pages,
 * two for the enumeration and one for the essay. The enumeration asks for 2 tools but lists three
 * keys, so any two of them will do.
 */
const PAGES: BuilderPage[] = [
  { type: 'multiple-choice', text: 'Q: Which order?\nA) Trim, then export [correct]\nB) Export, then trim' },
  { type: 'true-false', text: 'Q: Louder is better.\nA) False [correct]\nB) True' },
  { type: 'identification', text: 'ID: Speed of music\nANSWER: tempo' },
  { type: 'fill-blanks', text: 'FILL: You _____ a clip.\nANSWER: split' },
  {
    type: 'matching',
    text: 'MATCH: Pair\nLEFT:\n1. Trim\n2. Split\nRIGHT:\nA. In two\nB. Shorter\nANSWERS:\n1-B\n2-A',
  },
  { type: 'matching', text: 'MATCH: Pair again\nLEFT:\n1. Wide\nRIGHT:\nA. 16:9\nB. 9:16\nANSWERS:\n1-A' },
  { type: 'enumeration', text: 'ENUM: Name 2 tools\nANSWERS:\n- Trim\n- Split\n- Text' },
  { type: 'essay', text: 'ESSAY: Why edit?\nPOINTS: 10' },
];
const { questions } = _collectBuilderQuestions(PAGES);

it('a key with another usual spelling is no line that was not understood', () => {
  const text = 'ID: How long?\nANSWER: 5 cm\nID: Who?';
  // The one problem is "ID: Who?", which has no answer line. A second would mean that "5 cm" had
  // been reported too.
  expect(_collectBuilderQuestions([{ type: 'identification', text }]).problems).toHaveLength(1);
});

it.each([
  ['Mali [correct]', 'Tama', 'False'],
  ['Tama [correct]', 'Mali', 'True'],
  ['F', 'T [correct]', 'True'],
  ['Bluff [correct]', 'Fact', 'False'],
])('%s before %s has the key %s', (first, second, key) => {
  const text = `Q: Patag ang mundo.\nA) ${first}\nB) ${second}`;
  // The key comes from the meaning of the marked option, not from its place or wording: "T" marked
  // in second place gives "True", and "Bluff" marked in first place gives "False".
  expect(_collectBuilderQuestions([{ type: 'true-false', text }]).questions[0].answer).toBe(key);
});

it.each([
  ['A. Square wave\r\nB. Sine wave\r\nC) Noise\r\n', 'Square wave, Sine wave, Noise'],
  ['a.) 16:9\nb.) 9:16', '16:9, 9:16'],
  ['• Trim\n• Split', 'Trim, Split'],
  ['Trim\tSplit\t\tCut', 'Trim, Split, Cut'],
  ['A. Cruz\nM. Reyes', 'A. Cruz, M. Reyes'],
  ['Trim, Split', null],
])('takes the choices of a copied list: %j', (text, options) => {
  // Leading letters are dropped when they count up as A, B, C. In "A. Cruz" and "M. Reyes" they
  // are initials and stay. A single line with commas is no copied list and gives null.
  expect(pastedOptions(text)).toBe(options);
});

it('keeps answers with their questions when the teacher adds, rewords or removes some', () => {
  const asked = (text: string, answer = 'x') => question({ question: text, answer });
  const then = [asked('Tempo?'), asked('Beat shwon?', 'y'), asked('Metre?'), asked('Removed?')];
  const answers = { 0: 'a', 1: 'b', 2: 'c', 3: 'd' };
  const mended = [asked('Tempo?'), asked('Beat shown?', 'y'), asked('Metre?')];
  // Answers are keyed by the place of their question. "Beat shwon?" is reworded but stands between
  // two unchanged questions with its key "y", so "b" stays at 1, while "d" goes with the removed
  // question.
  expect(moveAnswers(answers, then, mended)).toEqual({ 0: 'a', 1: 'b', 2: 'c' });
  // "Metre?" moves from 2 to 1 and "Tempo?" from 0 to 2, and their answers move along. "New?" has
  // another key than "Beat shwon?", so it must not inherit "b".
  expect(moveAnswers(answers, then, [asked('New?', 'z'), asked('Metre?'), asked('Tempo?')])).toEqual({
    1: 'c',
    2: 'a',
  });
  // Another quiz, whose second key happens to be the same.
  expect(moveAnswers(answers, then, [asked('Light?'), asked('Shade?', 'y'), asked('Colour?')])).toEqual({});
  // The same key in the same place is not enough when no question has kept its text.
  expect(moveAnswers({ 0: 'a' }, [asked('Tempo?')], [asked('Light?')])).toEqual({});

  const typed = { 0: 'a', 1: 'b', 2: 'c' };
  // Both items of the set share one text and differ in key and itemIndex, so one mended word
  // changes two questions at once. The unchanged "Metre?" shows that it is still the same quiz.
  expect(
    moveAnswers(typed, [...set('Nmae 2'), asked('Metre?')], [...set('Name 2'), asked('Metre?')]),
  ).toEqual(typed);
  expect(moveAnswers(typed, set('Name 2 tools'), set('Name 2 colours'))).toEqual({});
  const sideBySide = (...texts: string[]) => [...texts, 'Metre?', 'Rhythm?'].map(text => asked(text));
  expect(moveAnswers(typed, sideBySide('Tmepo?', 'Baet?'), sideBySide('Tempo?', 'Beat?'))).toEqual(typed);
  // "New?" has the key of "Baet?", and its place.
  const inserted = [asked('Tempo?'), asked('New?'), ...sideBySide('Beat?')];
  // "b" is dropped, since both "New?" and "Beat?" could be the old "Baet?". Losing an answer is
  // preferred here to giving it to the wrong question. "Metre?" has moved to 3 and takes "c" with
  // it.
  expect(moveAnswers(typed, sideBySide('Tempo?', 'Baet?'), inserted)).toEqual({ 0: 'a', 3: 'c' });
  const choice = (...options: string[]) => question({ type: 'multiple-choice', options, answer: options[0] });
  // Both questions read "What?", so only options and keys tell them apart. The answer at 2 belongs
  // to no question and falls away.
  expect(
    moveAnswers(typed, [choice('do', 'er'), choice('mi', 'fa')], [choice('do', 're'), choice('mi', 'fa')]),
  ).toEqual({ 0: 'a', 1: 'b' });
});

it('takes a quiz for the same after a word of a set has been mended', () => {
  const quiz = (text: string, other = 'Metre?') => [...set(text), question({ question: other })];
  expect(isTryAt(quiz('Name 2'), marksOf(quiz('Nmae 2')))).toBe(true);
  // The keys are still the same here, but no text is, so this counts as another quiz.
  expect(isTryAt(quiz('Name 2'), marksOf(quiz('Draw 2', 'Light?')))).toBe(false);
});

it('takes the keys of now for the questions that were asked', () => {
  const truth = question({ type: 'true-false', question: 'Louder is better.', answer: 'true' });
  const asked = [question({ answer: 'beat' }), truth, question({ question: 'Removed?' })];
  const mended = { ...truth, options: ['True', 'False'], answer: 'false' };
  const now = [question({ question: 'New?' }), mended, question({ answer: 'tempo' })];
  // The result keeps the order and number of the questions asked. Each takes its present version,
  // with new options and key, and "Removed?", which is gone from the quiz, keeps its old one.
  expect(withKeysOf(now, asked)).toEqual([now[2], mended, asked[2]]);
});

describe('scoring', () => {
  it.each([
    ['case and outer blanks', {}, ' TEMPO ', 1, 1],
    ['blanks and dashes of a phone', { answer: 're-take  two' }, 're–take\u00a0two', 1, 1],
    ['the full stop that a phone makes of two blanks', {}, 'tempo. ', 1, 1],
    ['one of two right answers', { answer: 'Tempo / Pace' }, 'pace', 1, 1],
    ['a wrong answer', { points: 3 }, 'beat', 0, 3],
    ['points of zero', { points: 0 }, 'tempo', 1, 1],
    ['a blank answer and an empty key', { answer: '' }, '', 0, 1],
    ['a true-or-false key in capitals', { type: 'true-false', answer: 'True', points: 2 }, 'true', 2, 2],
    [
      'another option that the right one names',
      { type: 'multiple-choice', answer: 'Tempo / Pace' },
      'Pace',
      0,
      1,
    ],
    ['any text for an essay', { type: 'essay', answer: '' }, 'Because.', 1, 1],
    ['no text for an essay', { type: 'essay', answer: '' }, ' ', 0, 1],
  ] as const)('%s', (_, fields, answer, score, total) => {
    // Typed answers are compared loosely, and a slash in the key parts two right answers. For a
    // choice the whole option counts, so "Pace" must not meet "Tempo / Pace". Points of zero count
    // as one.
    expect(scoreAnswers([question(fields)], [answer])).toEqual({ score, total });
  });

  it.each([
    ['12 m²', '12 m2'],
    ['Cm7', 'CM7'],
  ])('counts %s alone where it is the key, and not %s', (answer, other) => {
    const choice = question({ type: 'multiple-choice', options: [other, answer], answer });
    // A loose comparison would take these two options for equal and give both the point.
    expect([answer, other].map(chosen => scoreAnswers([choice], [chosen]).score)).toEqual([1, 0]);
  });

  it('gives each of the seven page types its point', () => {
    const answers = [
      'Trim, then export',
      'false',
      'Tempo',
      'split',
      'B',
      'A',
      'A',
      'text',
      'the trim',
      'To tell.',
    ];
    // "text" and "the trim" meet the third and first key of the enumeration, so order, capitals
    // and a leading article don't matter there. The essay adds one to the total in spite of its
    // "POINTS: 10".
    expect(scoreAnswers(questions, answers)).toEqual({ score: 10, total: 10 });
    expect(scoreAnswers(questions, {})).toEqual({ score: 0, total: 10 });
  });

  it('counts an enumeration answer once for each question', () => {
    const text = 'ENUM: Name 2 tools\nANSWERS:\n- Trim\n- Split\n\nENUM: Name 1 cut\nANSWERS:\n- Trim';
    const items = _collectBuilderQuestions([{ type: 'enumeration', text }]).questions;
    // "TRIM" repeats the first answer within the same question and earns nothing. The last "trim"
    // belongs to the second question and counts again: 1 + 0 + 1 of 3.
    expect(scoreAnswers(items, ['trim', 'TRIM', 'trim'])).toEqual({ score: 2, total: 3 });
  });

  it('takes questions that are no list as none', () => {
    expect(readAssessment({ id: 1, questions: 'x' })?.questions).toEqual([]);
  });
});

describe('the two editors', () => {
  it('keep an assessment of every type through both of them', () => {
    // The loaded question is passed along with its fields, so that what the form can't express
    // unchanged can be taken from it.
    expect(questions.map(loaded => questionOfRow(fieldsOf(loaded), loaded))).toEqual(questions);
    expect(_collectBuilderQuestions(_loadBuilderPagesFromQuestions(questions))).toEqual({
      questions,
      problems: [],
    });
  });

  it('keep a question whose options differ in a capital alone', () => {
    const chord = question({ type: 'multiple-choice', options: ['Cm7', 'CM7'], answer: 'CM7', points: 1 });
    expect(_collectBuilderQuestions(_loadBuilderPagesFromQuestions([chord])).questions).toEqual([chord]);
  });

  it('split options at commas only when they were typed', () => {
    const [loaded] = questions;
    const fields = { ...fieldsOf(loaded), question: 'Reworded', points: '0' };
    // The first option, "Trim, then export", has a comma of its own. As the options field was not
    // touched, it must not be split there. The "0" typed as points doesn't replace the loaded
    // value.
    expect(questionOfRow(fields, loaded)).toEqual({ ...loaded, question: 'Reworded' });
    expect(questionOfRow({ ...fields, options: 'a, , b' }, loaded)?.options).toEqual(['a', 'b']);
    expect(questionOfRow({ ...fields, type: 'identification' }, loaded)).not.toHaveProperty('options');
    expect(questionOfRow({ ...fields, question: '' }, loaded)).toBeUndefined();
  });

  it('know a key that no answer can meet', () => {
    const keys: Partial<LabAssessmentQuestion>[] = [
      { type: 'multiple-choice', options: ['tempo', 'beat'], answer: 'A' },
      { type: 'true-false', answer: 'No' },
      { answer: ' ' },
    ];
    // "A" is the letter of an option but not the text of one, so no chosen option could equal it.
    expect([...questions, ...keys.map(question)].map(canBeRight)).toEqual([
      ...questions.map(() => true),
      ...keys.map(() => false),
    ]);
  });

  it('neither lose nor revive a group after the form has removed its first item', () => {
    // Takes the first item from a matching group and from the enumeration. Questions without an
    // itemIndex pass the second test.
    const left = questions.filter(({ leftItem, itemIndex }) => leftItem !== 'Trim' && itemIndex !== 0);
    const again = _collectBuilderQuestions(_loadBuilderPagesFromQuestions(left)).questions;
    // "Split" must keep its key "A" though its group now starts with it, and "Trim" must not come
    // back from the remaining items.
    expect(again.flatMap(({ leftItem, answer }) => (leftItem ? [leftItem, answer] : []))).toEqual([
      'Split',
      'A',
      'Wide',
      'A',
    ]);
    expect(again.some(({ type }) => type === 'enumeration-item')).toBe(true);
  });

  it.each([
    ['a key that meets no option', { type: 'multiple-choice', options: ['a', 'b'] }],
    ['a fifth option', { type: 'multiple-choice', options: ['tempo', 'b', 'c', 'd', 'e'] }],
    ['no blank', { type: 'fill-blanks' }],
    ['an empty key', { answer: '' }],
  ] as [string, Partial<LabAssessmentQuestion>][])('name a question with %s', (_, fields) => {
    // Each case has a single fault. The five options include the right key "tempo", so only their
    // number can be the problem. The message has to lead the teacher to a page, a line and the
    // words on it.
    expect(_collectBuilderQuestions(_loadBuilderPagesFromQuestions([question(fields)])).problems[0]).toMatch(
      /^Page 1, line \d \(".+"\): /,
    );
  });
});
