import { describe, expect, it } from 'vitest';
import { blendOver, readableTextColor } from '../basics/colors';
import { legibleOn } from './colors';
import { detectSubject, isAssessmentSlide, isDiscussionSlide, isWorksheetSlide, markTyped } from './deck';
import { markdownOutline, outlineFileName, planSections, pptxFileName } from './exports';
import { slideNotes, titleNotes } from './notes';
import { SUGGESTED_PROMPTS } from './pictures';
import { numbersOf, printedPoints, withoutNumberPrefix } from './points';
import { prepareQualityCheck } from './quality-check';
import { scoreDeck } from './quality-score';
import { normalizePresentation, restorePresentation } from './read-deck';
import { effectiveTemplate, suggestTemplateForSubject } from './template-choice';

const deckOf = (slides: unknown[], more = {}) => normalizePresentation({ slides, ...more });

describe('a deck from the server', () => {
  it('turns numbers and true/false into text, drops other values and fills the gaps', () => {
    const { slides, topic, gradeLevel, originalWriters } = deckOf(
      [
        { slideNumber: '7', title: 2024, answer: 0, contentPoints: [1, false, null, {}, '', 'a'], extra: 1 },
        { slideNumber: 0, title: {} },
        null,
      ],
      { topic: {}, gradeLevel: 4, originalWriters: ['Ana Reyes', 'Jose Cruz'] },
    );
    expect([topic, gradeLevel, originalWriters]).toEqual([
      'Untitled Lesson',
      'Grade 4',
      'Ana Reyes, Jose Cruz',
    ]);
    expect(slides).toMatchObject([
      { slideNumber: '7', title: '2024', answer: '0', contentPoints: ['1', 'false', '', 'a'] },
      { slideNumber: 2, title: 'Slide Title', part: 'Lesson Section', contentPoints: [] },
      { slideNumber: 3, contentType: 'bullets' },
    ]);
    expect(slides[0]).not.toHaveProperty('extra');
  });

  it.each([
    ['- Rain\n\n- Rivers', ['Rain', 'Rivers']],
    [
      [
        ['Stage', 'What'],
        ['Rain', 7],
      ],
      ['Stage | What', 'Rain | 7'],
    ],
    [[{ myth: 'It is salty', fact: 'It is fresh' }], ['Myth: It is salty', 'Fact: It is fresh']],
    [
      [{ title: 'Rain', description: 'Drops fall' }, 'Rivers'],
      ['Rain: Drops fall', 'Rivers'],
    ],
  ])('reads the points %j', (contentPoints, read) =>
    expect(deckOf([{ contentPoints }]).slides[0].contentPoints).toEqual(read),
  );

  it('is found where a model wrote it as text, with words around it', () => {
    const reply =
      'Here it is:\n```json\n{"topic":"Rain","slides":[{"title":"Fog on $\\overline{AB}$"}]}\n```\nEnjoy!';
    expect(normalizePresentation(reply)).toMatchObject({
      topic: 'Rain',
      slides: [{ title: 'Fog on segment AB' }],
    });
  });

  it('keeps notes and answers that come as lists or by headings', () => {
    const speakerNotes = { say: 'Look up.', ask: ['Why?', 'How?'] };
    const [slide] = deckOf([{ speakerNotes, answer: ['A', 'C'], rationale: ['One.', 'Two.'] }]).slides;
    expect(slide).toMatchObject({
      speakerNotes: 'Say: Look up.\nAsk:\nWhy?\nHow?',
      answer: 'A, C',
      rationale: 'One.\nTwo.',
    });
  });

  it.each([
    ['Two-Column', ['a', 'b'], 'twoColumn'],
    ['step_by_step', ['a'], 'stepByStep'],
    ['poem', ['a'], 'bullets'],
    ['bullets', ['| Stage | What |', '|---|---|', '| Rain | Drops |'], 'table'],
    ['bullets', ['a | b', 'c'], 'bullets'],
  ])('lays out the type "%s" with the points %j as "%s"', (contentType, contentPoints, type) =>
    expect(deckOf([{ contentType, contentPoints }]).slides[0].contentType).toBe(type),
  );

  it('lists the rows of a Markdown table without its frame, and those pasted from a spreadsheet', () => {
    const contentPoints = ['| Stage | What |', '|---|:-:|', '| Rain | Drops |', 'Fog\tMist\nSnow\tFlakes\n'];
    expect(printedPoints(deckOf([{ contentType: 'table', contentPoints }]).slides[0])).toEqual([
      'Stage | What',
      'Rain | Drops',
      'Fog | Mist',
      'Snow | Flakes',
    ]);
  });

  it('keeps a title that the teacher emptied when it is read back', () => {
    expect(restorePresentation({ slides: [{ title: '' }] }).slides[0].title).toBe('');
  });

  it.each([
    ['a planet and a number', 'Science'],
    ['math history', 'Mathematics'],
    ['adverb', 'English/Reading'],
    ['ARALING PANLIPUNAN', 'Social Studies/History'],
    ['Araling  Panlipunan', 'Social Studies/History'],
    ['Tula\nFilipino • Grade 8 • 4 sessions\nScience: Ulan', 'Filipino'],
    ['cooking', 'General Study'],
    ['Additional Materials: an announcement on the aftermath', 'General Study'],
    ['Teacher:\tAna\tLearning Area:\tMAPEH (Music)\nAdditional activities', 'MAPEH (Music)'],
    ['Learning Area\n\nTLE\n\nTeaching Dates and Time\n\nAdditional Materials', 'TLE'],
    ['Teacher: Ana   Learning Area: ENGLISH Teaching Dates and Time: June 3 I. OBJECTIVES', 'ENGLISH'],
    ['Paaralan: Rizal\nAsignatura: Filipino\nAdditional Materials', 'Filipino'],
    ['Banghay Aralin sa Filipino 8\nAdditional Materials', 'Filipino 8'],
    ['Learning Area:\nQuarter: 1\nA story', 'English/Reading'],
    ['Subject Matter: Noun\nThe subject\nand its verb', 'English/Reading'],
  ])('"%s" is about %s', (text, subject) => expect(detectSubject(text)).toBe(subject));

  it.each([
    [' 1. Observe', 'Observe'],
    ['12)Record', 'Record'],
    ['3.14 m', '3.14 m'],
    ['1521. Magellan came.', '1521. Magellan came.'],
    ['Step 3: Cool it', 'Cool it'],
    ['HAKBANG 2 - Palamigin', 'Palamigin'],
    ['1. 2. Twice', '2. Twice'],
  ])('the numbered point "%s" reads "%s"', (point, shown) => expect(withoutNumberPrefix(point)).toBe(shown));

  it.each([
    [
      ['We will:', '1. Name it', '2. Draw it'],
      [undefined, 1, 2],
    ],
    [
      ['We will be able to:', 'Name it', 'Draw it'],
      [undefined, 1, 2],
    ],
    [
      ['Water freezes at:', 'It boils at:'],
      [1, 2],
    ],
    [
      ['Renamed', '2. Stir it'],
      [1, 2],
    ],
    [
      ['3. Pour it', 'Stir it'],
      [3, 4],
    ],
    [
      ['1. Sino?', 'Sagot: ____'],
      [1, undefined],
    ],
    [
      ['1. It is wet.', '2. It is hot.', 'Write T or F.'],
      [1, 2, undefined],
    ],
    [
      [
        'Panuto: Isulat ang T o M.',
        '4. Bituin ang araw.',
        '5. Bituin ang buwan.',
        'Bonus:',
        '9. Ano ang ulan?',
      ],
      [undefined, 4, 5, undefined, 9],
    ],
  ])('numbers the points %j, and not what leads into them', (points, numbers) =>
    expect(numbersOf(points)).toEqual(numbers),
  );

  it('uses a visual description of more than ten characters as the concept', () => {
    const deck = deckOf(
      [' 1234567890 ', '12345678901'].map(visualDescription => ({ title: 'Rain', visualDescription })),
    );
    const [short, long] = deck.slides.map(slide => SUGGESTED_PROMPTS.visual(slide, deck));
    expect(short).toContain('of the core concept of "Rain": . Topic:');
    expect(long).toContain(
      'of 12345678901. Topic: "Untitled Lesson" (General Study). Slide: "Rain". Key concept: Rain.',
    );
  });
});

describe('templates and colours', () => {
  it.each([
    ['Earth Science', 'ocean'],
    ['Computer Science', 'nature'],
    ['MAPEH', 'playful'],
    ['Music and Arts', 'berry'],
    ['General Study', 'modern'],
  ])('%s suggests %s', (subject, id) => expect(suggestTemplateForSubject(subject)).toBe(id));

  it('takes the palette unless the teacher picked another template than the default, and only real colours', () => {
    const palette = { primaryColor: ' #112233', accentColor: 'red;', bgColor: '#abc' };
    expect(effectiveTemplate('nature', true, palette).colors.primary).toBe('15803D');
    expect(effectiveTemplate('none', false, palette).colors.primary).toBe('333333');
    expect(effectiveTemplate('nature', false, palette).colors.primary).toBe('112233');
    expect(effectiveTemplate('modern', true, palette).colors).toMatchObject({
      primaryDark: '112233',
      secondary: '8B5CF6',
      light: 'F8FAFC',
    });
    expect(effectiveTemplate('gone', true).id).toBe('none');
  });

  it.each([
    ['galaxy', 'FFFBEB'],
    ['heritage', '0F172A'],
    ['modern', 'B91C1C'],
  ])('keeps one ground on the slides of %s where the palette asks for %s', (id, bgColor) => {
    const { bg, surface, footer, text, muted } = effectiveTemplate(id, false, { bgColor }).colors;
    expect(bg).toBe(bgColor);
    for (const ground of [bg, surface, footer]) {
      expect(readableTextColor(ground)).toBe(readableTextColor(bg));
      for (const color of [text, muted]) expect(legibleOn(ground, color)).toBe(color);
    }
  });

  it('blends, and finds a colour that can be read', () => {
    expect(blendOver('4F46E5', 'F8FAFC', 0.75)).toBe('7973eb');
    expect(['767676', '757575'].map(readableTextColor)).toEqual(['000000', 'FFFFFF']);
    expect([legibleOn('3B0764', '3B0764'), legibleOn('3B0764', 'FAE8FF')]).toEqual(['FFFFFF', 'FAE8FF']);
  });
});

it('scores a deck by its six items', () => {
  const parts = ['Objectives', 'References', 'Pretest', 'Quiz'];
  const { slides } = deckOf(
    Array.from({ length: 10 }, (_, i) => ({
      part: parts[i],
      title: 'A short quiz',
      answer: i === 2 || i === 9 ? 'B' : ' ',
      speakerNotes: i < 5 ? 'Say' : ' ',
      visualDescription: i < 8 ? 'Sun' : '',
    })),
  );
  const quality = scoreDeck(slides, slide => slides.indexOf(slide) < 4)!;
  expect(quality.breakdown.map(({ value }) => value)).toEqual([8, 8, 10, 8, 10, 8]);
  expect(quality).toMatchObject({ score: 52, label: 'Fair', estimatedMinutes: 31 });
  expect(scoreDeck([], () => true)).toBeNull();
});

it('knows the parts of a Filipino deck', () => {
  const parts = ['Mga Layunin', 'Malayang Talakayan', 'Gawain', 'Pagtataya', 'Paglalahat', 'Sanggunian'];
  const { slides } = deckOf(parts.map(part => ({ part, answer: part === 'Pagtataya' ? 'B' : '' })));
  const quality = scoreDeck(slides, () => false)!;
  expect(quality.breakdown.slice(3, 5).map(({ value }) => value)).toEqual([15, 15]);
  expect([slides.filter(isDiscussionSlide), slides.filter(isWorksheetSlide)]).toEqual([
    [slides[1]],
    [slides[2], slides[3]],
  ]);
});

it.each([
  ['What Is the Greatest Common Factor?', false],
  ['Testosterone', false],
  ['Pretest', true],
  ['Post-Tests', true],
])('takes "%s" for a test: %s', (title, isTest) =>
  expect(isAssessmentSlide(deckOf([{ title }]).slides[0])).toBe(isTest),
);

it.each([
  ['Evaluation', ''],
  ['Evaluating Learning', ''],
  ['Seatwork', ''],
  ['Exit Ticket', '1. True 2. False'],
])('prints the quiz "%s" for pupils', (part, answer) => {
  const { slides } = deckOf([
    { part, answer, contentPoints: ['1. The sun is a star.', '2. So is the moon.'] },
  ]);
  expect(slides.filter(isWorksheetSlide)).toHaveLength(1);
});

it('fixes reach the slides that were sent, and no field typed since', () => {
  const deck = deckOf(['A', 'B', 'C'].map(title => ({ title, contentPoints: [title] })));
  const { mergeFixes } = prepareQualityCheck(deck);
  deck.slides.reverse();
  deck.slides[1].title = 'mine';
  markTyped(deck.slides[1], 'title');
  deck.slides[2].speakerNotes = 'mine too';
  markTyped(deck.slides[2], 'speakerNotes');
  mergeFixes({
    topic: 'Fixed',
    slides: [
      { title: 'a', contentPoints: ['a'], answer: 0, speakerNotes: 'a' },
      { title: 'b', contentPoints: [] },
      { title: '' },
      {},
    ],
  });
  expect(deck.topic).toBe('Fixed');
  expect(deck.slides).toMatchObject([
    { title: 'C', contentPoints: ['C'] },
    { title: 'mine', contentPoints: ['B'] },
    { title: 'a', contentPoints: ['a'], answer: '0', speakerNotes: 'mine too' },
  ]);
});

it.each([
  ['leaves out', ['Rain: wet', 'Snow: white'], ['wet', 'grey', 'white']],
  ['splits', ['Rain: wet', 'Fog: low', 'Fog (continued): cold', 'Snow: white'], ['wet', 'low', 'white']],
  ['merges', ['Rain and Fog: wet', 'Snow: white'], ['rain', 'grey', 'white']],
  ['moves', ['Rain: wet', 'Snow: white', 'Fog: low'], ['wet', 'low', 'white']],
])('a fix stays with its slide when the check %s one', (_does, fixes, notes) => {
  const deck = deckOf(
    ['Rain: rain', 'Fog: grey', 'Snow: snow'].map(text => ({
      title: text.split(': ')[0],
      speakerNotes: text.split(': ')[1],
    })),
  );
  const slides = fixes.map((text, at) => ({
    slideNumber: at + 1,
    title: text.split(': ')[0],
    speakerNotes: text.split(': ')[1],
  }));
  prepareQualityCheck(deck).mergeFixes({ slides });
  expect(deck.slides.map(({ speakerNotes }) => speakerNotes)).toEqual(notes);
});

it('no other slide’s texts come to stand under a title that was typed', () => {
  const deck = deckOf(['Rain', 'My fog'].map(title => ({ title, contentPoints: [title] })));
  markTyped(deck.slides[1], 'title');
  const slides = ['Rain (1)', 'Rain (2)'].map(title => ({ title, contentPoints: [title] }));
  prepareQualityCheck(deck).mergeFixes({ slides });
  expect(deck.slides[1]).toMatchObject({ title: 'My fog', contentPoints: ['My fog'] });
});

it('a slide that the check has split keeps all its points', () => {
  const deck = deckOf([{ title: 'Rain', contentPoints: ['Wet', 'Cold'] }]);
  const slides = [
    { title: 'Rain', contentPoints: ['Wet!'] },
    { title: 'Rain (continued)', contentPoints: ['Cold!'] },
  ];
  prepareQualityCheck(deck).mergeFixes({ slides });
  expect(deck.slides[0].contentPoints).toEqual(['Wet', 'Cold']);
});

describe('exports', () => {
  it('opens a section for each unbroken run of a part, and a divider where the part changes', () => {
    const { slides } = restorePresentation({
      slides: ['A', 'a', 'B', '', 'B', 'A', 'A'].map(part => ({ part })),
    });
    expect(planSections(slides).map(({ section, divider }) => [section, divider?.number])).toEqual([
      ['A', undefined],
      ['a', undefined],
      ['B', 2],
      ['Lesson Section', undefined],
      ['B (2)', 2],
      ['A (2)', 1],
      ['A (2)', undefined],
    ]);
  });

  it('names its files and writes the outline', () => {
    const deck = deckOf([{ part: 'Review', title: 'Rain', contentPoints: ['Wet'] }], {
      topic: 'Niño:  Ulan',
    });
    expect(pptxFileName(deck, '')).toBe('ni_o___ulan_session_1_SIVRA.pptx');
    expect(outlineFileName(deck, 'Session 2')).toBe('Niño:_Ulan_Session_2_Outline.md');
    expect(markdownOutline(deck, 'Session 2')).toContain(
      'SIVRA Teacher\n\n## Slide 1 - Review\n### Rain\n- Wet\n\n*Suggested Visual:* \n\n---\n\n',
    );
  });

  it('writes notes with only the sections that have something to say', () => {
    const deck = deckOf([{ speakerNotes: 'Say it', answer: 'B', researchSources: ['x', 'y'] }, {}, {}, {}]);
    expect(slideNotes(deck.slides[0])).toBe(
      'Say it\n\n--- ANSWER KEY ---\nCorrect Answer: B\n\n--- RESEARCH SOURCES ---\n1. x\n2. y',
    );
    expect(slideNotes(deck.slides[1])).toMatch(/^Say: \(Add your narration for "Slide Title" here\)\nAsk:/);
    expect(titleNotes(deck, '')).toContain(
      'Session: Session 1\n\nTotal slides: 5\nEstimated duration: ~13 minutes',
    );
  });
});
