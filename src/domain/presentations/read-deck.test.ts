import { describe, expect, it } from 'vitest';
import { verdictsOf } from './myths';
import { printedPoints, tableOf, tableRows, twoColumns } from './points';
import { normalizePresentation, restorePresentation } from './read-deck';

const read = (slide: object) => normalizePresentation({ slides: [slide] }).slides[0];

const PLANTS = [
  {
    question: 'What gas do plants take in?',
    options: ['Oxygen', 'Carbon dioxide'],
    answer: 'B',
    explanation: 'They make food of it.',
  },
  {
    question: 'Where does this happen?',
    options: { A: 'Roots', B: 'Leaves' },
    correctAnswerIndex: 1,
    explanation: '',
  },
];

describe('answers and reasons go to their own fields, and never onto the worksheet', () => {
  it.each([
    [
      PLANTS,
      [
        '1. What gas do plants take in?\nA) Oxygen\nB) Carbon dioxide',
        '2. Where does this happen?\nA. Roots\nB. Leaves',
      ],
      '1. B; 2. B',
      '1. They make food of it.',
    ],
    [
      {
        instructions: 'Choose one.',
        questions: [
          { question_number: 6, question: 'Six?', difficulty: 'easy', answer: 'A' },
          { number: 7, question: 'Seven?', answer: 7 },
        ],
      },
      ['Instructions: Choose one.', '6. Six?', '7. Seven?'],
      '6. A; 7. 7',
      '',
    ],
    [
      [
        {
          tanong: 'Ano ang ulan?',
          pagpipilian: ['A. Tubig', 'B. Usok'],
          tamang_sagot: 'A',
          paliwanag: 'Tubig ito.',
        },
      ],
      ['Ano ang ulan?\nA. Tubig\nB. Usok'],
      'A',
      'Tubig ito.',
    ],
    [
      [
        {
          question: 'Which one shines?',
          options: [
            { text: 'Sun', isCorrect: true, feedback: 'Yes!' },
            { text: 'Moon', isCorrect: false },
          ],
        },
      ],
      ['Which one shines?\nA) Sun\nB) Moon'],
      'A',
      '',
    ],
    [
      [{ problem: 'Solve 2x + 3 = 7.', solution: ['2x = 4', 'x = 2'] }],
      ['Problem: Solve 2x + 3 = 7.'],
      '2x = 4, x = 2',
      '',
    ],
    [
      [
        '1. Which planet is the largest? Answer: Jupiter',
        '2. 5 + 3 = ? (Answer: 8)',
        '3. Alin ang bunga? — Sagot: mangga',
      ],
      ['1. Which planet is the largest?', '2. 5 + 3 = ?', '3. Alin ang bunga?'],
      '1. Jupiter; 2. 8; 3. mangga',
      '',
    ],
    [
      [
        'Which stage makes clouds?',
        'A. Evaporation',
        'B. Condensation',
        'Correct Answer: B',
        'Explanation: Vapour cools.',
      ],
      ['Which stage makes clouds?\nA. Evaporation\nB. Condensation'],
      'B',
      'Vapour cools.',
    ],
    [['A. Evaporation', 'B. Condensation ✓'], ['A. Evaporation', 'B. Condensation'], 'B', ''],
    [[{ q: 'One?', a: 'Yes' }], ['One?'], 'Yes', ''],
    [[{ stem: 'One?', options: ['Yes', 'No'], key: 'A' }], ['One?\nA) Yes\nB) No'], 'A', ''],
    [
      {
        questions: [
          { question: 'One?', type: 'identification', answer: 'Sun' },
          { question: 'It is a star.', type: 'true_false', options: [], answer: true },
          { tanong: 'Bituin ang buwan.', type: 'Tama o Mali', sagot: 'Mali' },
        ],
      },
      ['1. One?', '2. It is a star. (true/false)', '3. Bituin ang buwan. (Tama o Mali)'],
      '1. Sun; 2. true; 3. Mali',
      '',
    ],
    [
      [{ question: 'It is a star.', type: 'true_false', answer: true }],
      ['It is a star. (true/false)'],
      'true',
      '',
    ],
    [[{ item: 'The sun is a star.', answer: 'True' }], ['The sun is a star.'], 'True', ''],
    [['Q1: One?', 'A1: Yes.', 'Q2: Two?', 'A2: No.'], ['Q1: One?', 'Q2: Two?'], '1. Yes; 2. No.', ''],
    [['1. One?', '2. Two?', 'Answers: 1-a, 2-b'], ['1. One?', '2. Two?'], '1-a, 2-b', ''],
    [[{ question: '5 __ 3', answer: '>' }], ['5 __ 3'], '>', ''],
    [
      ['1. Umulan. (SANHI)', '2. Bumaha. (BUNGA)', '3. Gumuho ang lupa. (BUNGA)'],
      ['1. Umulan.', '2. Bumaha.', '3. Gumuho ang lupa.'],
      '1. SANHI; 2. BUNGA; 3. BUNGA',
      '',
    ],
    [['What is 2 + 2? A. 3 B. 4 Answer: B'], ['What is 2 + 2? A. 3 B. 4'], 'B', ''],
    [
      ['Tanong 1: Ano?', 'A. Cat', 'B. Dog ← correct', 'Tanong 2: Alin?', 'Ang tamang sagot ay C'],
      ['Tanong 1: Ano?\nA. Cat\nB. Dog', 'Tanong 2: Alin?'],
      '1. B; 2. C',
      '',
    ],
    [
      ['Isulat ang TAMA o MALI.', '1. Bituin ang araw. (T)', '2. Bituin ang buwan. – Mali'],
      ['Isulat ang TAMA o MALI.', '1. Bituin ang araw.', '2. Bituin ang buwan.'],
      '1. T; 2. Mali',
      '',
    ],
    [
      [
        'Column A | Column B | Answer',
        '1. Energy | a. Leaf | b',
        '2. Food maker | b. ATP | a',
        '3. Sap | c. Sap | ',
      ],
      [
        'Column A | Column B | Answer',
        '1. Energy | a. Leaf | ____',
        '2. Food maker | b. ATP | ____',
        '3. Sap | c. Sap | ',
      ],
      '1. b; 2. a',
      '',
    ],
    [
      ['1. One?\nSagot: Yes', '2. Two?\nSagot: No', 'Susi sa Pagwawasto:', '1. Yes', '2. No'],
      ['1. One?', '2. Two?'],
      '1. Yes; 2. No',
      '',
    ],
    [['1. One?', '2. Two?', 'Susi sa Pagwawasto:', '1. B', '2. C'], ['1. One?', '2. Two?'], '1. B; 2. C', ''],
    [
      ['Piliin ang tamang sagot: A o B.', 'Sagot: ________', 'Reason: ________', 'Haba (m)', 'x = true'],
      ['Piliin ang tamang sagot: A o B.', 'Sagot: ________', 'Reason: ________', 'Haba (m)', 'x = true'],
      '',
      '',
    ],
  ])('%j', (contentPoints, points, answer, rationale) =>
    expect(read({ part: 'Assessment', contentPoints })).toMatchObject({
      contentPoints: points,
      answer,
      rationale,
    }),
  );

  it('stay in the discussion, where they teach', () => {
    const contentPoints = ['Why does it rain?', 'Reason: Clouds get heavy.', 'The sun is a star. – Fact'];
    expect(read({ part: 'Discussion', contentPoints, answer: 'Clouds' })).toMatchObject({ contentPoints });
  });

  it("joins them to the slide's own, which may say the same, without the labels that every view writes", () => {
    const [question] = PLANTS;
    const slide = {
      contentPoints: [question],
      answer: 'Answer: B. Carbon dioxide',
      rationale: 'Use a leaf.',
    };
    expect(read(slide)).toMatchObject({
      answer: 'B. Carbon dioxide',
      rationale: 'Use a leaf.\nThey make food of it.',
    });
    const contentPoints = ['1. 5 + 3 = ? Answer: 8', '2. 9 - 4 = ? Answer: 5'];
    expect(read({ contentPoints, answer: 'Show your work.' }).answer).toBe('Show your work; 1. 8; 2. 5');
    expect(read({ contentPoints, answer: 'N/A' }).answer).toBe('1. 8; 2. 5');
  });

  it.each([
    [['Claim: Plants need light.', 'Evidence: One in the dark died.', 'Reasoning: Light makes their food.']],
    [['Sanhi: Pagputol ng puno', 'Dahilan: Walang ugat na sumisipsip', 'Bunga: Baha']],
    [['Problem: The river is dirty', 'Solution: Sort your waste', 'Explanation: Less of it gets there']],
    [['Make a poster.', 'Reason: Tell why it matters.']],
    [['a. Name a star.', 'b. Reason: why does it shine?']],
  ])('leaves what belongs to no question on a slide with an answer: %j', contentPoints => {
    const slide = { part: 'Activity', contentPoints, answer: 'Answers may vary.', rationale: '' };
    expect(read(slide)).toMatchObject(slide);
  });

  it.each([
    ['', ['1. What is evaporation? (Remembering)', '2. Bakit umuulan? (Pag-unawa)'], '', undefined],
    [
      '',
      ['1. What do you see? (Think)', '2. Tell your partner. (Pair)', '3. Report. (Share)'],
      '',
      undefined,
    ],
    ['', ['1. The sun is a star. (Ang araw ay bituin)', '2. Which is? (Alin?)'], '', undefined],
    ['', ['1. What is rain? (2 points)', '2. What is fog? (2 points)'], '', undefined],
    ['', ['1. She _____ to school. (go)', '2. They _____ rice. (eat)'], '1. goes; 2. ate', undefined],
    ['', ['She _____ a cat. (has/have)', 'How do you feel? (😀 😢)'], '', undefined],
    ['A Water Cycle Model', ['Fill a cup (water)', 'Cover it (plastic)'], '', undefined],
    ['', ['The capital is _____. (Manila)', 'Who was shot in 1896? (Jose Rizal)'], '', 'Manila; Jose Rizal'],
    ['', ['1. 5 + 3 = ? (8)', '2. When did he come? (March 16, 1521)'], '', '1. 8; 2. March 16, 1521'],
    ['Solid o Liquid', ['1. Yelo (solid)', '2. Ulan (liquid)'], '', '1. solid; 2. liquid'],
  ])('"%s" %j with the key "%s" has the answers %j in brackets', (title, contentPoints, answer, found) => {
    const points = contentPoints.map(point => (found ? point.replace(/ \([^()]+\)$/, '') : point));
    expect(read({ part: 'Assessment', title, contentPoints, answer })).toMatchObject({
      contentPoints: points,
      answer: found ?? answer,
    });
  });

  it.each(['None', 'none.', 'Not applicable', 'N/A', '-', 'Wala', 'No answer needed', 'N/A - an opener'])(
    'takes "%s" for no answer',
    answer => {
      const slide = read({ part: 'Objectives', contentPoints: ['Name it.'], answer, rationale: answer });
      expect(slide).toMatchObject({ answer: '', rationale: '' });
      const contentPoints = [{ question: 'What did you learn?', answer }];
      expect(read({ contentPoints })).toMatchObject({ contentPoints: ['What did you learn?'], answer: '' });
    },
  );

  it('hides the verdicts of a drill, whose part is no assessment', () => {
    const contentPoints = ['May sukat ang tula. (Tama)', 'Walang tugma ang tula. (Mali)'];
    expect(read({ part: 'Balik-Aral', contentPoints })).toMatchObject({
      contentPoints: ['May sukat ang tula.', 'Walang tugma ang tula.'],
      answer: 'Tama; Mali',
    });
  });

  it('leaves an example worked out and a cause explained in the discussion', () => {
    const contentPoints = ['Problem: 2x = 4', 'Solution: x = 2', 'Dahilan: pagputol ng puno'];
    expect(read({ part: 'Discussion', contentPoints })).toMatchObject({ contentPoints, answer: '' });
    const words = [{ correct: 'their house', incorrect: 'there house' }];
    expect(read({ part: 'Discussion', contentPoints: words }).contentPoints).toEqual([
      'Correct: their house',
      'Incorrect: there house',
    ]);
  });

  it.each([
    [[{ root: 'Takes in water', stem: 'Carries it' }], ['Root: Takes in water', 'Stem: Carries it']],
    [
      ['Q: Who are you?', 'A: I am Ana.'],
      ['Q: Who are you?', 'A: I am Ana.'],
    ],
  ])('finds no answer in %j', (contentPoints, points) =>
    expect(read({ part: 'Discussion', contentPoints }).contentPoints).toEqual(points),
  );

  it('changes nothing of that kind in a stored deck, where the teacher has typed it', () => {
    const contentPoints = ['Answer: B', 'Left: a', 'Right: b'];
    const slides = [{ part: 'Assessment', contentType: 'twoColumn', contentPoints, answer: 'Answer: C' }];
    expect(restorePresentation({ slides }).slides[0]).toMatchObject(slides[0]);
  });
});

describe('a myth and a fact are known by their own labels', () => {
  const readMyths = (contentPoints: unknown) => read({ contentType: 'misconceptionAlert', contentPoints });

  it.each([
    [
      [
        'Maling akala: Usok ang ulap.',
        'Maling akala: Maalat ang ulan.',
        'Katotohanan: Tubig ang ulap.',
        'Tandaan ito.',
      ],
      ['myth', 'myth', 'fact', undefined],
    ],
    [
      ['SABI-SABI #1: Bawal maligo.', '“Sabi-sabi”: Bawal kumain.', 'Ang totoo: Puwede.'],
      ['myth', 'myth', 'fact'],
    ],
    [
      ['✅ Tubig ang ulap', '❌ Usok ang ulap', '✅ Fact: Rain is fresh.'],
      ['fact', 'myth', 'fact'],
    ],
    [
      ['Tama o Mali: Usok ang ulap.', 'Mali. Tubig ito.', 'Totoo: Malamig doon.'],
      [undefined, 'myth', 'fact'],
    ],
    [
      ['Ang totoo ay tubig ito.', 'Maling akala na usok ito.', 'Akala ng marami, bulak ito.'],
      ['fact', 'myth', 'myth'],
    ],
    [
      ['Clouds are smoke.', 'They are droplets.', 'They are cotton.'],
      ['myth', 'fact', 'myth'],
    ],
  ])('%j', (points, verdicts) => expect(verdictsOf(readMyths(points).contentPoints)).toEqual(verdicts));

  it.each([
    [
      [
        'Myth: It is smoke. Fact: It is water.',
        '❌ Myth 2: It is salty → Reality: It has 1.5 g.',
        'MYTH: Gone.',
      ],
      [
        'Myth: It is smoke.',
        'Fact: It is water.',
        'Myth 2: It is salty',
        'Reality: It has 1.5 g.',
        'MYTH: Gone.',
      ],
    ],
    [
      ['Myth: It is "smoke".', '❌ Myth: It is "hot." Fact: It is cold.'],
      ['Myth: It is "smoke".', 'Myth: It is "hot."', 'Fact: It is cold.'],
    ],
    [
      ['Maling Akala:', 'Usok ito.', 'Katotohanan', 'Tubig ito.'],
      ['Maling Akala: Usok ito.', 'Katotohanan: Tubig ito.'],
    ],
    [
      [{ maling_akala: 'Usok ito', katotohanan: 'Katotohanan: Tubig ito' }],
      ['Maling akala: Usok ito', 'Katotohanan: Tubig ito'],
    ],
    [
      [
        { text: 'Usok ito', type: 'myth' },
        { statement: 'Tubig ito', isTrue: true },
      ],
      ['Myth: Usok ito', 'True: Tubig ito'],
    ],
  ])('%j has one line for each', (points, lines) => expect(readMyths(points).contentPoints).toEqual(lines));

  it('names them on paper, each once', () => {
    const print = (points: string[]) => printedPoints(readMyths(points));
    expect(print(['Smoke', 'Droplets'])).toEqual(['Myth: Smoke', 'Fact: Droplets']);
    const labelled = ['Katotohanan: Tubig ito.', 'Tandaan ito.'];
    expect(print(labelled)).toEqual(labelled);
  });
});

it.each([
  ['Solar power', ['Advantages', 'Clean', 'Cheap to run', 'Quiet', 'Disadvantages', 'Costly to build'], 4],
  ['Mga Anyo', ['Anyong Lupa', 'Bundok', 'Burol', 'Lambak', 'Anyong Tubig', 'Ilog'], 4],
  [
    'Sanhi at Bunga ng Baha',
    ['Sanhi', 'Pagputol ng puno', 'Bunga', 'Pagguho', 'Pagkasira ng pananim', 'Sakit'],
    2,
  ],
  [
    '',
    [
      'Evaporation',
      'The sun heats the water.',
      'Condensation',
      'Vapour cools.',
      'Drops form.',
      'Clouds grow.',
    ],
    2,
  ],
  ['Up and Down', ['Evaporation', 'Needs heat', 'Rises', 'Condensation', 'Needs cold'], 3],
  ['Baha', ['Sanhi (Cause)', 'Bagyo', 'Basura', 'Bunga (Effect):', 'Sakit', 'Gutom', 'Pagguho'], 3],
  ['Buying online', ['Pros', 'Fast', 'Cheap', 'Open at night', 'Cons', 'Risky'], 4],
  ['', ['Left Column: Mitosis', 'Two cells', 'Growth', 'Equal', 'Right Column: Meiosis', 'Four cells'], 4],
  [
    '',
    [
      { heading: 'Plant Cell', points: ['A wall', 'Green', 'Square'] },
      { heading: 'Animal Cell', points: ['Round'] },
    ],
    4,
  ],
  [
    '',
    {
      left: { title: 'Noon', items: ['Sulat'] },
      right: { title: 'Ngayon', items: ['Text', 'Email', 'Chat'] },
    },
    2,
  ],
  [
    '',
    [
      { left: 'Acid', right: 'Base' },
      { left: 'Sour', right: 'Bitter' },
      { left: 'Turns litmus red', right: 'Feels soapy' },
    ],
    3,
  ],
  ['', [{ column1: ['Tula', 'May sukat', 'May tugma'], column2: ['Awit', 'May himig'] }], 3],
  ['', { Advantages: ['Fast', 'Clean', 'Quiet'], Disadvantages: ['Costly'] }, 4],
])('"%s": of the two columns in %j, the first has %i lines', (title, contentPoints, count) => {
  const columns = twoColumns(read({ contentType: 'twoColumn', title, contentPoints }));
  expect(columns[0]).toHaveLength(count);
  expect(columns.every(([heading]) => /^\p{Lu}[\p{L} ()]+:?$/u.test(heading))).toBe(true);
});

it('deals the points out where both headings come first', () => {
  const contentPoints = ['Plant', 'Animal', 'Has a wall', 'Has none'];
  expect(
    twoColumns(read({ contentType: 'twoColumn', title: 'Plant and Animal Cells', contentPoints })),
  ).toEqual([
    ['Plant:', 'Has a wall'],
    ['Animal:', 'Has none'],
  ]);
});

it('shows a table and columns with headings in rows, and other slides as lists', () => {
  const rows = (contentType: string, ...contentPoints: string[]) =>
    tableOf(read({ contentType, contentPoints }));
  expect(rows('table', 'Stage | What', 'Rain | Falls')).toEqual([
    ['Stage', 'What'],
    ['Rain', 'Falls'],
  ]);
  expect(rows('twoColumn', 'Column A:', '1. Leaf', '2. Root', 'Column B:', 'A. Makes food')).toEqual([
    ['Column A', 'Column B'],
    ['1. Leaf', 'A. Makes food'],
    ['2. Root', ''],
  ]);
  expect(rows('twoColumn', 'The sun heats the sea.', 'Vapour cools high up.')).toEqual([]);
  expect(rows('bullets', 'Rain:', 'Fog:')).toEqual([]);
});

it('keeps the bars of an absolute value in their cell', () => {
  const rows = [
    ['Expression', 'Value'],
    ['|−7|', '7'],
  ];
  for (const contentPoints of [
    ['Expression | Value', '|−7| | 7'],
    ['| Expression | Value |', '|---|---|', '| |−7| | 7 |'],
    ['|Expression|Value|', '| |−7| | 7 |'],
  ])
    expect(tableRows(contentPoints)).toEqual(rows);
});

it.each([
  [
    [
      { Antas: 'Lantay', Halimbawa: 'maganda' },
      { Antas: 'Pasukdol', Halimbawa: 'pinakamaganda' },
    ],
  ],
  [
    {
      headers: ['Antas', 'Halimbawa'],
      rows: [
        ['Lantay', 'maganda'],
        ['Pasukdol', 'pinakamaganda'],
      ],
    },
  ],
  [
    [
      { cells: ['Antas', 'Halimbawa'] },
      { cells: ['Lantay', 'maganda'] },
      { cells: ['Pasukdol', 'pinakamaganda'] },
    ],
  ],
  [['Antas | Halimbawa\n---|---\nLantay | maganda\nPasukdol | pinakamaganda']],
  [[['Antas', 'Halimbawa'], 'Lantay | maganda', { antas: 'Pasukdol', halimbawa: 'pinakamaganda' }]],
])('reads the rows of the table %j', contentPoints =>
  expect(read({ contentType: 'table', contentPoints }).contentPoints).toEqual([
    'Antas | Halimbawa',
    'Lantay | maganda',
    'Pasukdol | pinakamaganda',
  ]),
);

it.each([
  [{ content: ['It rains.', 'It pours.'], notes: 'Say it.' }],
  [{ contentPoints: [], bullet_points: ['It rains.', 'It pours.'], speaker_notes: 'Say it.' }],
  [{ body: 'It rains.\nIt pours.', layout: 'list', notes: 'Say it.' }],
  [{ content: 'It rains.', key_points: ['It pours.'], notes: 'Say it.' }],
  [
    {
      contentPoints: ['It rains.'],
      discussionQuestions: ['It pours.'],
      teacherNotes: 'Say it.',
      questions: 1,
    },
  ],
  [{ description: 'It rains.\nIt pours.', visual_description: 'A cloud', notes: 'Say it.' }],
])('finds the points and notes of %j', slide =>
  expect(read(slide)).toMatchObject({ contentPoints: ['It rains.', 'It pours.'], speakerNotes: 'Say it.' }),
);

it.each([
  [
    {
      question: 'Which is wet?',
      options: ['Rain', 'Sand'],
      correct_answer: 'A',
      explanation: 'It is water.',
    },
    { contentPoints: ['Which is wet?\nA) Rain\nB) Sand'], answer: 'A', rationale: 'It is water.' },
  ],
  [
    { contentPoints: ['Panuto: Sagutin.'], questions: [{ question: 'Which is wet?', answer: 'Rain' }] },
    { contentPoints: ['Panuto: Sagutin.', 'Which is wet?'], answer: 'Rain' },
  ],
  [
    { section: 'Pagtataya', heading: 'Quiz', points: ['1. Basa ba?', 'Sagot:', '1. Oo'] },
    { part: 'Pagtataya', title: 'Quiz', contentPoints: ['1. Basa ba?'], answer: '1. Oo' },
  ],
  [
    { part: 'Discussion', type: 'twoColumn', points: { Question: ['Is it wet?'], Answer: ['Yes.'] } },
    { contentPoints: ['Question:', 'Is it wet?', 'Answer:', 'Yes.'], answer: '' },
  ],
  [
    { part: 'Quiz', points: ['Which is wet?', 'Answer:'] },
    { contentPoints: ['Which is wet?', 'Answer:'], answer: '' },
  ],
  [
    { type: 'twoColumn', points: { 'Hanay A': ['1. Puso', '2. Baga'], 'Hanay B': ['a. dugo', 'b. hangin'] } },
    { contentPoints: ['Hanay A:', '1. Puso', '2. Baga', 'Hanay B:', 'a. dugo', 'b. hangin'] },
  ],
  [
    { contentPoints: ['Which is wet?'], answer_key: ['Rain'] },
    { contentPoints: ['Which is wet?'], answer: 'Rain' },
  ],
  [
    { contentPoints: ['Which is wet?'], options: ['Sand', 'Rain'], answer: 'B', points: 1 },
    { contentPoints: ['Which is wet?\nA) Sand\nB) Rain'], answer: 'B', speakerNotes: '' },
  ],
  [
    {
      contentPoints: ['Pick one.'],
      question: 'Wet?',
      choices: { a: 'Sand', b: 'Rain' },
      correctAnswerIndex: 1,
    },
    { contentPoints: ['Pick one.', 'Wet?\na. Sand\nb. Rain'], answer: 'B' },
  ],
  [
    {
      contentPoints: ['1. Who got wet?', '2. Why?'],
      storyText: 'Ana had no umbrella.',
      answer: ['Ana', 'Rain'],
    },
    { contentPoints: ['Ana had no umbrella.', '1. Who got wet?', '2. Why?'], answer: 'Ana, Rain' },
  ],
  [
    { contentType: 'quote', quote: 'Rain is a gift.', author: 'Ana Cruz' },
    { contentPoints: ['Rain is a gift.', 'Author: Ana Cruz'], speakerNotes: '' },
  ],
  [
    { question: 'Which is wet?', answer: 'Rain', explanation: 'It is water.', points: '2 points' },
    { contentPoints: ['Which is wet?'], answer: 'Rain', rationale: 'It is water.' },
  ],
  [
    {
      bullets: ['It rains.'],
      talkingPoints: ['Ask who got wet.'],
      explanation: 'Clouds cool.',
      image: 'A cloud',
    },
    {
      contentPoints: ['It rains.'],
      speakerNotes: 'Ask who got wet.\nExplanation: Clouds cool.',
      visualDescription: 'A cloud',
    },
  ],
  [
    { contentType: 'twoColumn', left_column: ['Rain', 'Wet'], right_column: ['Sand', 'Dry'] },
    { contentPoints: ['Rain:', 'Wet', 'Sand:', 'Dry'] },
  ],
])('reads what stands on the slide itself: %j', (slide, texts) => expect(read(slide)).toMatchObject(texts));

it.each(['Unknown', 'SIVRA Teacher', 'Not specified'])('takes "%s" for no author', originalWriters => {
  const deck = normalizePresentation({ originalWriters, slides: [] }, undefined, 'Ana Cruz');
  expect(deck.originalWriters).toBe('Ana Cruz');
});

it("takes a deck's title for its topic, and nothing that says it has none", () => {
  const deck = { title: 'Rain', grade_level: 4, melcCode: 'N/A', subject: 'Not specified', slides: [] };
  expect(normalizePresentation(deck, 'Science')).toMatchObject({
    topic: 'Rain',
    gradeLevel: 'Grade 4',
    melcCode: '',
    subject: 'Science',
  });
});

it('keeps as notes what a model writes beside the points', () => {
  const slide = { contentPoints: ['It rains.'], speakerNotes: 'Say it.', groupWork: 'Draw a cloud.' };
  expect(read(slide).speakerNotes).toBe('Say it.\nGroup work: Draw a cloud.');
});

it('numbers questions that come with numbers, and not their choices', () => {
  const afterHeading = ['Answer these:', '1. One?', '2. Two?'];
  expect(read({ contentType: 'bullets', contentPoints: afterHeading }).contentType).toBe('numbered');
  const inParts = ['1. One?', 'A. Yes', 'B. No', 'B. Panuto: Isulat ang sagot.', '2. Two?'];
  expect(read({ contentPoints: inParts }).contentPoints).toEqual([
    '1. One?\nA. Yes\nB. No',
    ...inParts.slice(3),
  ]);
  const contentPoints = ['1. One?', 'A. Yes', 'B. No', '2. Two?', 'A. Yes', 'B. No'];
  expect(read({ part: 'Evaluation', contentType: 'bullets', contentPoints })).toMatchObject({
    contentType: 'numbered',
    contentPoints: ['1. One?\nA. Yes\nB. No', '2. Two?\nA. Yes\nB. No'],
  });
});

it.each([
  [
    'stepByStep',
    [{ title: 'Step 1', description: 'Step 1: Heat' }, 'Step 2', 'Cool'],
    ['Step 1: Heat', 'Cool'],
  ],
  ['interactiveCheckpoint', ['💡 Think-Pair-Share: Why?', '👉 Tell the class.'], ['Why?', 'Tell the class.']],
  ['twoColumn', ['Noon | Ngayon', 'Sulat | Text'], ['Noon | Ngayon', 'Sulat | Text']],
])('a slide of the type %s writes no label twice: %j', (contentType, contentPoints, points) =>
  expect(read({ contentType, contentPoints }).contentPoints).toEqual(points),
);
