/*
 * Pins down how a deck is read: what a model sends is sorted into typed fields, while a stored
 * deck keeps its texts. Most tests send one slide through the whole normalizing path, so they
 * cover the order of its steps too: fields to text, answers and reasons out of the points, then
 * tables. The rest check how points become table rows, columns and myths for display. The cases
 * are tables whose rows list the arguments of the test in order, input first.
 */
import { describe, expect, it } from 'vitest';
import { isMyth, printedPoints, tableOf, tableRows, twoColumns } from './points';
import { normalizePresentation, restorePresentation } from './read-deck';

/**
 * Goes through the deck's reader, so a missing part or title has its default here. The tests
 * therefore compare just the fields they name.
 */
const read = (slide: object) => normalizePresentation({ slides: [slide] }).slides[0];

describe("a model's slide", () => {
  it('keeps its points, its key and its type as they were sent', () => {
    const slide = {
      part: 'Assessment',
      title: 'Slide 4: True or False',
      contentPoints: [
        'Directions: Write TRUE or FALSE.',
        '1. Rain is fresh. (2 points)',
        'A. Yes',
        '- 5',
        '',
      ],
      answer: 'TRUE; FALSE; TRUE; FALSE; TRUE',
      rationale: 'Reason: vapour leaves the salt behind.',
      contentType: 'numbered',
    };
    expect(read(slide)).toMatchObject(slide);
  });

  // A row is a list of arguments, so a list of points sits in a list of its own. A bare text
  // becomes one point, and a missing or zero value none.
  it.each([
    [
      ['1', 2, false, { title: 'Rain', description: 'It falls' }],
      ['1', '2', 'false', 'Rain: It falls'],
    ],
    ['It rains.', ['It rains.']],
    [undefined, []],
    [0, []],
  ])('writes out the points %j', (contentPoints, points) =>
    expect(read({ contentPoints }).contentPoints).toEqual(points),
  );

  // The separator depends on the field: line breaks in a title, "; " in an answer. The record with
  // `toString: 1` would throw if it were simply converted to a string, and an unknown type falls
  // back to bullets.
  it('writes out lists and records in its texts, and takes only texts for addresses', () => {
    const slide = read({
      title: ['Rain', 'Fog'],
      speakerNotes: { say: 'Look up.', ask: ['Why?', 'How?'] },
      answer: ['A', 'C'],
      rationale: { toString: 1 },
      imageLinks: [{ url: 'https://a.example/' }, 'https://b.example/'],
      contentType: 'poem',
    });
    expect(slide).toMatchObject({
      title: 'Rain\nFog',
      speakerNotes: 'Say: Look up.\nAsk:\nWhy?\nHow?',
      answer: 'A; C',
      rationale: 'To string: 1',
      imageLinks: ['https://b.example/'],
      contentType: 'bullets',
    });
  });
});

// "None" can be the right answer to an assessment, so it stays there, while "N/A" is dropped on
// either part in any case. The rationale "None" goes in all rows.
it.each([
  ['Discussion', 'N/A', ''],
  ['Discussion', ' None', ''],
  ['Assessment', 'n/a', ''],
  ['Assessment', 'None', 'None'],
  ['Discussion', 'Na', 'Na'],
  ['Discussion', 'None of them', 'None of them'],
])('on a slide of the part "%s", the answer "%s" is "%s"', (part, answer, shown) =>
  expect(read({ part, answer, rationale: 'None' })).toMatchObject({ answer: shown, rationale: '' }),
);

describe('what a point calls its answer', () => {
  // The arguments are the points sent, the points kept and the slide's answer. "1. Answer: B"
  // leaves just "1.", so the whole point goes. Equal answers are all kept, in the order of the
  // points, because "TRUE; FALSE; TRUE" has to match three questions. A record is first written
  // out as one text and then gives up its answer like any other.
  it.each([
    [['Which one?', 'A. Sun', 'B. Fog', 'Correct answer: B'], ['Which one?', 'A. Sun', 'B. Fog'], 'B'],
    [['1. 5 + 3 = ? (Answer: 8)', '2. 2 + 2 = ? – Answer: 4'], ['1. 5 + 3 = ?', '2. 2 + 2 = ?'], '8; 4'],
    [['Solve 2x = 10 – Answer: x = 5', '1. Answer: B'], ['Solve 2x = 10'], 'x = 5; B'],
    [
      [
        'The ____ (Answer: heart) pumps blood.',
        'Where? (Answer: (2, 3)) (1 point)',
        'Half of 0.1? Answer: .05',
      ],
      ['The ____ pumps blood.', 'Where? (1 point)', 'Half of 0.1?'],
      'heart; (2, 3); .05',
    ],
    [['Sky? ANSWER: blue', 'Sea? (answer: blue)', '• Answer: both'], ['Sky?', 'Sea?'], 'blue; blue; both'],
    [['6/9 (Answer: 2/3)', 'Answer Key: 1. 2/3'], ['6/9'], '2/3; 1. 2/3'],
    [['Alin? A. Mangga B. Bato Sagot: A'], ['Alin? A. Mangga B. Bato'], 'A'],
    [['Ask it.', 'Expected Answer: Is she eating?'], ['Ask it.'], 'Is she eating?'],
    [['“Close the door.” Answer: Imperative'], ['“Close the door.”'], 'Imperative'],
    [['Which mark joins two sentences? Answer: ;'], ['Which mark joins two sentences?'], ';'],
    [
      ['Why does it rain?', 'Possible answer: f(x) = 2 (or less)'],
      ['Why does it rain?'],
      'f(x) = 2 (or less)',
    ],
    [[{ question: 'Wet?', options: ['Rain', 'Sand'], answer: 'A' }], ['Wet?\nA) Rain\nB) Sand'], 'A'],
    [
      ['TRUE', 'FALSE', 'TRUE'].map(key => `Rain is wet. Answer: ${key}`),
      Array(3).fill('Rain is wet.'),
      'TRUE; FALSE; TRUE',
    ],
  ])("of %j goes to the slide's own", (contentPoints, points, answer) =>
    expect(read({ contentPoints })).toMatchObject({ contentPoints: points, answer }),
  );

  // A reason is taken only once an answer has been found, in the same point or an earlier one.
  // Without one, "Explanation: Rain." is content, as in the last row; a blank to write on stays as
  // well.
  it.each([
    [
      ['Which?', 'a. Rain', 'Correct Answer: a', 'Rationale: It is wet.'],
      ['Which?', 'a. Rain'],
      'It is wet.',
    ],
    [['Alin?\nSagot: B\nPaliwanag: Basa.', 'Ano?\nExplanation: Tuyo.'], ['Alin?', 'Ano?'], 'Basa.\nTuyo.'],
    [['1. 5 + 3 = ? (Answer: 8) Explanation: Count.', '2. Rationale: So.'], ['1. 5 + 3 = ?'], 'Count.\nSo.'],
    [['Why? (Answer: 8)', 'Explanation: ____'], ['Why?', 'Explanation: ____'], ''],
    [['Claim: Wet.', 'Explanation: Rain.'], ['Claim: Wet.', 'Explanation: Rain.'], ''],
  ])('takes the reason behind it along from %j', (contentPoints, points, rationale) =>
    expect(read({ contentPoints })).toMatchObject({ contentPoints: points, rationale }),
  );

  // An answer key consists of such points and would end up empty. The answer is copied to its
  // field, but the points stay whole.
  it('stays on the slide of the answer key, with its reason', () => {
    const contentPoints = ['1. Answer: A', 'Explanation: It is wet.'];
    expect(read({ title: 'Answer Key', contentPoints })).toMatchObject({
      contentPoints,
      answer: 'A',
      rationale: '',
    });
  });

  // Whole words are compared: "B" is one of "B. Condensation", but "A" is not a word of "Answers
  // may vary.", though the letter occurs in it.
  it.each([
    ['B. Condensation', 'B', 'B. Condensation'],
    ['Answers may vary.', 'A', 'Answers may vary.; A'],
  ])('is added to "%s" only if that lacks it', (answer, found, both) =>
    expect(read({ contentPoints: ['Which?', `Answer: ${found}`], answer }).answer).toBe(both),
  );

  // What rules these out: a small letter in running text, a blank or nothing behind the label, or
  // a word before it that is not one of the known prefixes, as in "Short Answer".
  it.each([
    'Choose the correct answer: A or B.',
    'Piliin ang tamang sagot: A o B.',
    '1. Choose the correct answer: A or B.',
    'Answer: ₱________',
    'Sagot:',
    '2. Short Answer: Why do we breathe?',
    '1. 5 + 3 = (Answer: ____)',
    'Question and Answer: 5 minutes',
  ])('is not taken from "%s"', point =>
    expect(read({ contentPoints: [point] })).toMatchObject({ contentPoints: [point], answer: '' }),
  );
});

describe('tables', () => {
  const ROWS = ['State | Example', 'Solid | Ice'];

  // The first two are sent as bullets and become tables by their rows alone. All four end in the
  // same form, without outer bars or the ruling line.
  it.each([
    ['bullets', ['| State | Example |', '|---|:-:|', '| Solid | Ice |']],
    ['bullets', ['State | Example\n---|---\nSolid | Ice']],
    ['table', ROWS],
    ['table', ROWS.map(row => row.split(' | '))],
  ])('are read from the type "%s" with %j', (contentType, contentPoints) =>
    expect(read({ contentType, contentPoints })).toMatchObject({ contentType: 'table', contentPoints: ROWS }),
  );

  // Bars within "|−7|" belong to the value. In a table of three columns, the outer bars of "| Rain
  // |" stand for empty cells, whereas those of "| a | b |" are mere borders. Tabs divide cells
  // too, and one point may hold several rows.
  it.each([
    [
      ['Expression | Value', '|−7| | 7'],
      [
        ['Expression', 'Value'],
        ['|−7|', '7'],
      ],
    ],
    [
      ['Day | Weather | Notes', '| Rain |', 'Monday | |'],
      [
        ['Day', 'Weather', 'Notes'],
        ['', 'Rain', ''],
        ['Monday', '', ''],
      ],
    ],
    [
      ['| a | b |', '|---|---|', '| c | d |', 'e|f', 'Fog\tMist\nSnow\tFlakes\n'],
      [
        ['a', 'b'],
        ['c', 'd'],
        ['e', 'f'],
        ['Fog', 'Mist'],
        ['Snow', 'Flakes'],
      ],
    ],
  ])('show the rows %j', (points, rows) => expect(tableRows(points)).toEqual(rows));
});

// The count includes the heading. In the last case the inner heading "Wall:" does not open the
// second column.
it.each([
  [['Plant:', 'Has a wall', 'Is green', 'Square', 'Animal:', 'Is round'], 4],
  [['Plant', 'Has a wall', 'Animal', 'Is round', 'Moves'], 3],
  [['Plant:', 'Wall:', 'thick', 'Animal:', 'Wall:', 'none'], 3],
])('of the two columns in %j, the first has %i lines', (points, count) =>
  expect(twoColumns(points)[0]).toHaveLength(count),
);

it('shows a table and columns with headings in rows, and other slides as lists', () => {
  const rows = (contentType: string, ...contentPoints: string[]) =>
    tableOf(read({ contentType, contentPoints }));
  expect(rows('table', 'Stage | What', 'Rain | Falls')).toEqual([
    ['Stage', 'What'],
    ['Rain', 'Falls'],
  ]);
  // Headings lose their colon, and the shorter column is filled up with empty cells.
  expect(rows('twoColumn', 'Column A:', '1. Leaf', '2. Root', 'Column B:', 'A. Makes food')).toEqual([
    ['Column A', 'Column B'],
    ['1. Leaf', 'A. Makes food'],
    ['2. Root', ''],
  ]);
  expect(rows('twoColumn', 'The sun heats the sea.', 'Vapour cools high up.')).toEqual([]);
  expect(rows('bullets', 'Rain:', 'Fog:')).toEqual([]);
});

// Rows without a third argument expect the points unchanged on paper, since they already name
// themselves. Unmarked points alternate, myth first; a mark at the start outweighs the word "myth"
// further on.
it.each([
  [
    ['Clouds are smoke.', 'They are droplets.', 'They are cotton.'],
    [true, false, true],
    ['Myth: Clouds are smoke.', 'Fact: They are droplets.', 'Myth: They are cotton.'],
  ],
  [
    ['Myth: Smoke.', 'A misconception: salt.', 'Fact: This myth is old.'],
    [true, true, false],
  ],
  [
    ['✅ Tubig ito', '❌ Usok ito'],
    [false, true],
    ['Fact: ✅ Tubig ito', 'Myth: ❌ Usok ito'],
  ],
  [
    ['Maling akala: Usok.', 'Maling akala: Asin.', 'Katotohanan: Tubig.'],
    [true, true, false],
  ],
])('tells myths from facts in %j, and names them on paper', (points, areMyths, printed = points) => {
  expect(points.map(isMyth)).toEqual(areMyths);
  expect(printedPoints(read({ contentType: 'misconceptionAlert', contentPoints: points }))).toEqual(printed);
});

// Nothing is moved, defaulted or blanked here: the point "Answer: B" would leave a model's slide,
// and "N/A" would be emptied.
it('leaves the texts of a stored deck as the teacher has typed them', () => {
  const stored = {
    part: '',
    title: '',
    contentPoints: ['Answer: B', '| a |', ''],
    answer: 'Answer: C',
    rationale: 'N/A',
    contentType: 'twoColumn',
    typed: ['answer'],
  };
  expect(restorePresentation({ slides: [stored] }).slides[0]).toMatchObject(stored);
});
