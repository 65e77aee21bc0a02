/*
 * Checks decks from raw input to exported text: how fields are filled in, subjects detected and
 * points numbered, which colours a template ends up with, how a deck is scored, and how
 * corrections from the quality check are merged back. Most cases build their deck through one
 * helper that normalizes loose slide objects, so they also lean on the defaults set there. Several
 * expected values sit right at a limit or a rounding step, and a small change of a rule shows up
 * in them.
 */
import { describe, expect, it } from 'vitest';
import { blendOver, readableTextColor } from '../basics/colors';
import { legibleOn } from './colors';
import { detectSubject, isAssessmentSlide, isDiscussionSlide, isWorksheetSlide, markTyped } from './deck';
import { markdownOutline, outlineFileName, planSections, pptxFileName } from './exports';
import { slideNotes, titleNotes } from './notes';
import { SUGGESTED_PROMPTS } from './pictures';
import { numbersOf, withoutNumberPrefix } from './points';
import { prepareQualityCheck } from './quality-check';
import { scoreDeck } from './quality-score';
import { normalizePresentation, restorePresentation } from './read-deck';
import { effectiveTemplate, suggestTemplateForSubject } from './template-choice';

/**
 * Slides may be partial or even null, as normalizing fills them in. Deck fields go in `more`,
 * which is spread last and would therefore replace `slides` if it held any.
 */
const deckOf = (slides: unknown[], more = {}) => normalizePresentation({ slides, ...more });

describe('a deck from the server', () => {
  it('has every field, each in its type', () => {
    // A written slide number stays, even as the string '7', while 0 and a missing one give way to
    // the slide's position. The number 0 as an answer is real content and must become '0', not an
    // empty string.
    const deck = deckOf([{ slideNumber: '7', title: 2024, answer: 0, extra: 1 }, { slideNumber: 0 }, null], {
      topic: {},
      originalWriters: ['Ana Reyes', 'Jose Cruz'],
      themePalette: { bgColor: 'red' },
    });
    // The palette passes through with 'red' in it, so reading a deck does not judge colours. That
    // happens when a template takes the palette.
    expect(deck).toMatchObject({
      topic: 'Untitled Lesson',
      subject: 'General Study',
      originalWriters: 'Ana Reyes, Jose Cruz',
      gradeLevel: '',
      themePalette: { bgColor: 'red' },
      slides: [
        { slideNumber: '7', title: '2024', answer: '0' },
        { slideNumber: 2, title: 'Slide Title', part: 'Lesson Section', contentPoints: [] },
        { slideNumber: 3, contentType: 'bullets' },
      ],
    });
    expect(deck.slides[0]).not.toHaveProperty('extra');
    // Input that is no object, or whose slides are no array, must still give a deck that can be
    // looped over.
    for (const value of [null, 'text', [], { slides: 'x' }])
      expect(normalizePresentation(value).slides).toEqual([]);
  });

  // A labelled learning area or subject outranks the words of the lesson: "A story" alone points
  // to English/Reading, but not after "Subject: Edukasyon sa Pagpapakatao". A label with nothing
  // behind it must not take the next label, such as "Quarter", for its value. "announcement" and
  // "aftermath" contain "noun" and "math" and still name no subject. The layouts vary because the
  // same label can be followed by tabs, runs of spaces, blank lines or table bars.
  it.each([
    ['a planet and a number', 'Science'],
    ['math history', 'Mathematics'],
    ['A Detailed Lesson Plan in Mathematics 4', 'Mathematics'],
    ['A Detailed Lesson Plan in Science for Grade 7', 'Science'],
    ['Nouns', 'English/Reading'],
    ['ARALING PANLIPUNAN', 'Social Studies/History'],
    ['Tula\nFilipino • Grade 8 • 4 sessions\nScience: Ulan', 'Filipino'],
    ['cooking', 'General Study'],
    ['Additional Materials: an announcement on the aftermath', 'General Study'],
    ['Teacher:\tAna\tLearning Area:\tMAPEH (Music)\nA story', 'MAPEH (Music)'],
    ['Learning Area:\n\nTLE\n\nTeaching Dates and Time:\n\nA story', 'TLE'],
    ['| Learning Area: | Filipino 8 | Quarter: | 1 |', 'Filipino 8'],
    ['Teacher:   Ana   Learning  Area:   MAPEH  (Music)   Quarter:   1', 'MAPEH'],
    ['Subject: Edukasyon sa Pagpapakatao\nA story', 'Edukasyon sa Pagpapakatao'],
    ['Learning Area\tMAPEH\nA number', 'MAPEH'],
    ['**Learning Area:** Music\nA number', 'Music'],
    ['Learning Area:\nQuarter: 1\nA story', 'English/Reading'],
    ['Subject Matter: Noun\nThe subject\nand its verb', 'English/Reading'],
    ['Teacher\n\nAna\n\nLearning Area\n\nMAPEH\n\nQuarter\n\nThird\n\nA number', 'MAPEH'],
    ['Teacher   Ana   Learning Area   Filipino Teaching Dates   Quarter   Third A story', 'Filipino'],
    ['Learning Area:   EsP Teaching Dates and Time:   January 5-9   A story', 'EsP'],
    ['Learning Area\n\nQuarter\n\nThird\n\nA story', 'English/Reading'],
    ['Asignatura: Araling Panlipunan\nMarkahan: 1\nA number', 'Araling Panlipunan'],
    ['A Detailed Lesson Plan in Music 8\nA number', 'Music'],
    ['Learning Area/s\n\nFilipino\n\nDesigned by Teacher/s\n\nAna\n\nA number', 'Filipino'],
    ['Lesson Exemplar for Araling Panlipunan\nQuarter 1\nA number', 'Araling Panlipunan'],
    ['Banghay Aralin sa Filipino sa Piling Larang\nA number', 'Filipino sa Piling Larang'],
  ])('"%s" is about %s', (text, subject) => expect(detectSubject(text)).toBe(subject));

  // A digit right after the dot makes "3.14" a decimal, and four digits make "1521." a year, since
  // a list number has three at most. Only one number is removed, so "1. 2. Twice" keeps its
  // second.
  it.each([
    [' 1. Observe', 'Observe'],
    ['12.)Record', 'Record'],
    ['Step 2: Boil', 'Boil'],
    ['3.14 m', '3.14 m'],
    ['1521. Magellan came.', '1521. Magellan came.'],
    ['1. 2. Twice', '2. Twice'],
  ])('the numbered point "%s" reads "%s"', (point, shown) => expect(withoutNumberPrefix(point)).toBe(shown));

  // "A. Rain" is a choice because a "B." stands in the same list. "A. Bonifacio" has no "B."
  // beside it and is counted like any other point. In the last list some points bring their own
  // numbers, so 4, 5 and 9 stay as written and the rest get none.
  it.each([
    [
      ['We will be able to:', 'Name it', 'Draw it'],
      [undefined, 1, 2],
    ],
    [
      ['Which one?', 'A. Rain', 'B. Fog'],
      [1, undefined, undefined],
    ],
    [
      ['Jose Rizal', 'A. Bonifacio: the Katipunan', 'E. Jacinto'],
      [1, 2, 3],
    ],
    [
      ['Isulat ang T o M.', '4. Bituin ang araw.', 'Sagot: ____', '5. Bituin ang buwan.', 'Bonus', '9. Ano?'],
      [undefined, 4, undefined, 5, undefined, 9],
    ],
  ])('numbers the points %j, and not what leads into them', (points, numbers) =>
    expect(numbersOf(points, 'numbered')).toEqual(numbers),
  );

  it('uses a visual description of more than ten characters as the concept', () => {
    // The first description is twelve characters long with its spaces but ten once trimmed, so it
    // falls just short. The second has eleven and passes.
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
  // "Earth Science" and "Computer Science" lead to different templates, so the shared word cannot
  // decide alone.
  it.each([
    ['Earth Science', 'ocean'],
    ['Computer Science', 'nature'],
    ['MAPEH', 'playful'],
    ['Music and Arts', 'berry'],
    ['General Study', 'modern'],
  ])('%s suggests %s', (subject, id) => expect(suggestTemplateForSubject(subject)).toBe(id));

  it('takes the palette unless the teacher picked another template than the default, and only real colours', () => {
    // Only the first colour is usable, and it arrives with a leading space and a hash that must
    // go. 'red;' and the three-digit '#abc' must not turn up among the colours expected below.
    const palette = { primaryColor: ' #112233', accentColor: 'red;', bgColor: '#abc' };
    // The second argument says whether the teacher picked the template. A picked 'nature' or
    // 'none' keeps its own primary colour, and an unpicked one takes the palette's 112233.
    expect(effectiveTemplate('nature', true, palette).colors.primary).toBe('15803D');
    expect(effectiveTemplate('none', true, palette).colors.primary).toBe('333333');
    expect(effectiveTemplate('none', false, palette).colors.primary).toBe('112233');
    expect(effectiveTemplate('nature', false, palette).colors.primary).toBe('112233');
    // 'modern' is the default, so the palette applies to it even when it was picked.
    expect(effectiveTemplate('modern', true, palette).colors).toMatchObject({
      primaryDark: '112233',
      secondary: '8B5CF6',
      light: 'F8FAFC',
    });
    // An id that no template has falls back to 'none'.
    expect(effectiveTemplate('gone', true).id).toBe('none');
  });

  // The three grounds are a light, a very dark and a strong red one, so text colours have to
  // follow the palette's ground and not the template.
  it.each([
    ['galaxy', 'FFFBEB'],
    ['heritage', '0F172A'],
    ['modern', 'B91C1C'],
  ])('keeps one ground on the slides of %s where the palette asks for %s', (id, bgColor) => {
    const { bg, surface, footer, text, muted } = effectiveTemplate(id, false, { bgColor }).colors;
    expect(bg).toBe(bgColor);
    for (const ground of [bg, surface, footer]) {
      // Surface and footer must call for the same black or white text as the background, or one
      // text colour could not serve all three.
      expect(readableTextColor(ground)).toBe(readableTextColor(bg));
      // `legibleOn` hands a colour back unchanged only if it can be read on that ground, so
      // equality here means that no replacement was needed.
      for (const color of [text, muted]) expect(legibleOn(ground, color)).toBe(color);
    }
  });

  it('blends, and finds a colour that can be read', () => {
    // The first colour weighs 0.75. For red, 79 × 0.75 + 248 × 0.25 = 121.25, which rounds to 121,
    // or 79 in hex.
    expect(blendOver('4F46E5', 'F8FAFC', 0.75)).toBe('7973eb');
    // These neighbouring greys lie on either side of the point where black text gives way to
    // white.
    expect(['767676', '757575'].map(readableTextColor)).toEqual(['000000', 'FFFFFF']);
    expect([legibleOn('3B0764', '3B0764'), legibleOn('3B0764', 'FAE8FF')]).toEqual(['FFFFFF', 'FAE8FF']);
  });
});

it('scores a deck by its six items', () => {
  // Only four parts for ten slides: the other six get the default part. Lone spaces stand among
  // the answers and notes as text that is present but blank.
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
  // The callback marks the first four slides by their position. The assertion on the result is
  // needed because an empty deck gives null, as the last line checks.
  const quality = scoreDeck(slides, slide => slides.indexOf(slide) < 4)!;
  expect(quality.breakdown.map(({ value }) => value)).toEqual([8, 8, 10, 8, 10, 8]);
  // The score is the sum of the six values: 8 + 8 + 10 + 8 + 10 + 8 = 52.
  expect(quality).toMatchObject({ score: 52, label: 'Fair', estimatedMinutes: 31 });
  expect(scoreDeck([], () => true)).toBeNull();
});

// The same rules must recognize Filipino part names. "Gawain" counts as a worksheet without an
// answer, and "Malayang Talakayan" is the one discussion.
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

// "Greatest" and "Testosterone" both contain "test", so finding those letters inside a word is not
// enough. A prefix or a plural still counts.
it.each([
  ['What Is the Greatest Common Factor?', false],
  ['Testosterone', false],
  ['Pretest', true],
  ['Post-Tests', true],
])('takes "%s" for a test: %s', (title, isTest) =>
  expect(isAssessmentSlide(deckOf([{ title }]).slides[0])).toBe(isTest),
);

// Every slide here has an answer, so an answer alone does not make a worksheet. An "Answer Key"
// stays off the pupils' pages even under "Assessment".
it.each([
  ['Evaluation', 'Quiz', true],
  ['Seatwork', 'Add', true],
  ['Guided Practice', 'Add', true],
  ['Assessment', 'Answer Key', false],
  ['Motivation', 'Why?', false],
])('prints "%s", "%s" for pupils: %s', (part, title, isForPupils) =>
  expect(isWorksheetSlide(deckOf([{ part, title, answer: 'B' }]).slides[0])).toBe(isForPupils),
);

// In a new deck such a filler gives way to the author passed in, or to an empty grade level. A
// restored deck keeps it, since the text may have been stored on purpose.
it.each(['N/A', 'None'])('takes "%s" in a deck\'s heading for no text, but not in a stored one', text => {
  const heading = { originalWriters: text, gradeLevel: text, slides: [{}] };
  const authors = { originalWriters: 'Ana Reyes', gradeLevel: '' };
  expect(normalizePresentation(heading, 'Science', 'Ana Reyes')).toMatchObject(authors);
  expect(restorePresentation(heading)).toMatchObject({ originalWriters: text, gradeLevel: text });
});

describe("the check's fixes", () => {
  it('go to the slides that were sent at their positions, and to no field typed since', () => {
    const deck = deckOf(['A', 'B', 'C', 'D'].map(title => ({ title, contentPoints: [title] })));
    // The positions are tied to the slides at this moment. Reversing the deck afterwards must not
    // send the correction for A to D.
    const { mergeFixes } = prepareQualityCheck(deck);
    deck.slides.reverse();
    // After the reversal index 2 is B and index 3 is A. Marking a field as typed is what shields
    // it from the merge.
    deck.slides[2].title = 'mine';
    markTyped(deck.slides[2], 'title');
    deck.slides[3].speakerNotes = 'mine too';
    markTyped(deck.slides[3], 'speakerNotes');
    const slides = [
      { title: 'a', contentPoints: ['a'], answer: 0, speakerNotes: 'a' },
      { title: 'b', contentPoints: [] },
      { title: 'C' },
      { title: 'D' },
    ];
    // Only A counts as changed. B's new title meets a typed one and its empty list of points does
    // not clear what is there, while C and D come back the same. The changed topic is not part of
    // the count.
    expect(mergeFixes({ topic: 'Fixed', slides })).toBe(1);
    expect(deck.topic).toBe('Fixed');
    expect(deck.slides).toMatchObject([
      { title: 'D', contentPoints: ['D'] },
      { title: 'C', contentPoints: ['C'] },
      { title: 'mine', contentPoints: ['B'] },
      { title: 'a', contentPoints: ['a'], answer: '0', speakerNotes: 'mine too' },
    ]);
  });

  it('change nothing where nobody knows what was typed, nor the neighbour of a slide that was left out', () => {
    const deck = deckOf([{ title: 'A' }, { title: 'B' }, { title: 'C' }]);
    // Without a record of typed fields nobody can tell what the teacher wrote, so this slide must
    // be left alone. The reply also has two slides for three, and by position 'c' would land on B.
    deck.slides[0].typed = undefined;
    expect(
      prepareQualityCheck(deck).mergeFixes({ slides: [{ title: 'a' }, { title: 'c' }] }),
    ).toBeUndefined();
    expect(deck.slides.map(({ title }) => title)).toEqual(['A', 'B', 'C']);
  });

  it('are none where the check sends a slide back as it was, whatever a new one would read as', () => {
    const deck = deckOf([{ title: 'A' }]);
    // Set after normalizing, so that "Answer: B" stays among the points. Read as a new slide, such
    // a point would give up its answer.
    deck.slides[0].contentPoints = ['Why?', 'Answer: B'];
    const { presentation, mergeFixes } = prepareQualityCheck(deck);
    // The clone has equal content but a different identity, so the merge has to compare values. It
    // returns 0 for nothing to change, unlike the undefined of the case above.
    expect(mergeFixes(structuredClone(presentation))).toBe(0);
    expect(deck.slides[0].contentPoints).toEqual(['Why?', 'Answer: B']);
  });

  it('keep the answer that a corrected point holds', () => {
    const deck = deckOf([{ contentPoints: ['Why? Ans: rain'] }, { contentPoints: ['One?'], answer: 'A; B' }]);
    const { presentation, mergeFixes } = prepareQualityCheck(deck);
    const [first, second] = presentation.slides;
    // In both slides the answer has to leave the point. The first takes over "Rain" from it, while
    // the second keeps its fuller "A; B", although the point names only B and the answer field
    // comes back empty.
    const slides = [
      { ...first, contentPoints: ['Why? Answer: Rain'] },
      { ...second, contentPoints: ['Two? Answer: B'], answer: '' },
    ];
    expect(mergeFixes({ slides })).toBe(2);
    expect(deck.slides).toMatchObject([
      { contentPoints: ['Why?'], answer: 'Rain' },
      { contentPoints: ['Two?'], answer: 'A; B' },
    ]);
  });
});

describe('exports', () => {
  it('opens a section for each unbroken run of a part, and a divider where the part changes', () => {
    // Restoring keeps the empty part, which normalizing would replace with a default name.
    const { slides } = restorePresentation({
      slides: ['A', 'a', 'B', '', 'B', 'A', 'A'].map(part => ({ part })),
    });
    // 'A' and 'a' open separate sections but count as one part, so no divider falls between them.
    // The first slide and the one without a part get none either. B and A keep their numbers 2 and
    // 1 when they come back, and only their section titles gain "(2)".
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
    // The accented letter, the colon and both spaces each become an underscore, and the empty
    // session falls back to "Session 1".
    expect(pptxFileName(deck, '')).toBe('ni_o___ulan_session_1_SIVRA.pptx');
    // The outline's name keeps case, accent and colon, and a run of spaces shrinks to one
    // underscore.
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
    // The title slide is included, so four slides give a total of 5, and 12.5 minutes round up to
    // 13.
    expect(titleNotes(deck, '')).toContain(
      'Session: Session 1\n\nTotal slides: 5\nEstimated duration: ~13 minutes',
    );
  });
});
