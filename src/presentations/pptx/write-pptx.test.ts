/*
 * Writes whole decks with `writePptx`, unzips the result and checks the XML that a presentation
 * program would read. `write` turns a loose deck into parts by name and slides in their order; the
 * small helpers then find shapes by their text and read attributes from them. The title slide is
 * `slides[0]`, so the first content slide is `slides[1]`. Font sizes are in hundredths of a point,
 * so 1400 is 14 points. The tests need a browser's `DOMParser` and canvas.
 */
import JSZip from 'jszip';
import { expect, it } from 'vitest';
import { contrastRatio } from '../../domain/basics/colors';
import { normalizePresentation } from '../../domain/presentations/read-deck';
import { effectiveTemplate } from '../../domain/presentations/template-choice';
import { findTemplate, PPTX_TEMPLATES } from '../../domain/presentations/templates';
import { sampleDeck } from '../../testing/sample-deck';
import { type DeckToWrite, writePptx } from './write-pptx';

/**
 * Office files give lengths in EMU, 914,400 to an inch; dividing by it gives the inches that the
 * slides are laid out in.
 */
const EMU = 914_400;

async function write(
  deck: unknown,
  template = findTemplate('modern')!,
  pictures: DeckToWrite['pictures'] = [],
) {
  // Decks pass through the normalizer first, so a test can give only the fields that it is about.
  const presentation = normalizePresentation(deck);
  const zip = await JSZip.loadAsync(
    await writePptx({ presentation, session: 'Session 2', template, pictures }),
  );
  const parts = new Map<string, Document>();
  for (const file of zip.file(/\.(xml|rels)$/)) {
    // A malformed part doesn't throw here: `DOMParser` returns a document that holds a
    // `parsererror` element, which the first test looks for.
    parts.set(file.name, new DOMParser().parseFromString(await file.async('string'), 'application/xml'));
  }
  // The archive's order needn't be the order of the slides, so the matches only supply a count and
  // each slide is fetched by its number. This relies on numbers that run from 1 without a gap.
  // Notes don't match, as their folder is spelled `notesSlides`.
  const slides = zip
    .file(/slides\/slide\d+\.xml$/)
    .map((_, index) => parts.get(`ppt/slides/slide${index + 1}.xml`)!);
  return { zip, parts, slides };
}

/**
 * Selectors name elements without a prefix, which matches them in whatever namespace they are:
 * `sp` finds `p:sp`, and `off` finds `a:off`.
 */
const all = (root: ParentNode, selector: string) => [...root.querySelectorAll(selector)];
const values = (root: ParentNode, selector: string, name: string) =>
  all(root, selector).map(node => node.getAttribute(name)!);
/**
 * Gives the first shape whose joined text contains the words, or undefined despite its type, which
 * some tests use to check that a shape is absent. Tables are not `sp` elements, so their cells are
 * not found this way.
 */
const shapeWith = (slide: Document, text: string) =>
  all(slide, 'sp').find(shape => shape.textContent!.includes(text))!;

function boxOf(shape: Element) {
  const [x, y] = ['x', 'y'].map(name => Number(values(shape, 'off', name)[0]) / EMU);
  // The parent is named because `ext` is also the element for extensions in these files, which has
  // no size.
  const [w, h] = ['cx', 'cy'].map(name => Number(values(shape, 'xfrm > ext', name)[0]) / EMU);
  return { w, h, right: x + w, bottom: y + h };
}

function picture(type: string, width = 40, height = 30): string {
  const canvas = Object.assign(document.createElement('canvas'), { width, height });
  canvas.getContext('2d')!.fillRect(0, 0, width, height);
  return canvas.toDataURL(type);
}

it.each(PPTX_TEMPLATES)('$id writes a file that needs no repair, whatever the texts hold', async template => {
  const deck = sampleDeck();
  // The first four can't stand in XML at all, not even escaped: two control characters, a
  // noncharacter and half of a surrogate pair. The rest are harmless only if they are escaped.
  const forbidden = '\u0000\u000b\ufffe\ud800 & <b> "';
  // The footer cuts the topic in the middle of this emoji.
  deck.topic = `${'x'.repeat(39)}💧${forbidden}`;
  deck.originalWriters += forbidden;
  for (const slide of deck.slides) {
    for (const field of ['part', 'title', 'speakerNotes', 'visualDescription', 'rationale'] as const)
      slide[field] += forbidden;
    slide.contentPoints.push(`two\nlines${forbidden}`, '');
  }
  // WebP goes in, yet the check on the media below accepts only PNG and JPEG, so the picture has
  // to be converted on its way.
  const pictures = [{ visual: picture('image/webp'), background: picture('image/jpeg') }];
  const { zip, parts, slides } = await write(deck, template, pictures);

  expect([...parts].filter(([, part]) => part.querySelector('parsererror')).map(([name]) => name)).toEqual(
    [],
  );
  // Each part announced in the content types must be in the archive, or the program offers to
  // repair the file. Part names begin with a slash that the archive's names lack.
  const announced = values(parts.get('[Content_Types].xml')!, 'Override', 'PartName');
  expect(announced.filter(name => !zip.file(name.slice(1)))).toEqual([]);
  expect(zip.file(/media\/./).map(({ name }) => name.replace(/.*\.(png|jpe?g)$/, 'ok'))).toEqual([
    'ok',
    'ok',
  ]);
  for (const slide of slides) {
    // The checks in this loop collect offenders and expect none, so a failure shows what is wrong.
    // Shape ids must be unique within a slide.
    const ids = values(slide, 'cNvPr', 'id');
    expect(new Set(ids).size).toBe(ids.length);
    // The schema fixes the order of children: paragraph properties come first in a paragraph, and
    // a background's effect list comes last here.
    expect(all(slide, 'pPr:not(:first-child), bgPr > :last-child:not(effectLst)')).toEqual([]);
    expect(all(slide, 'sp').filter(shape => !shape.querySelector('txBody'))).toEqual([]);
    expect(values(slide, 'srgbClr', 'val').filter(color => !/^[\dA-F]{6}$/i.test(color))).toEqual([]);
    // Written as a negation so that a height that is no number counts as an offender too, which
    // `<= 0` would let through.
    expect(values(slide, 'sp xfrm > ext', 'cy').filter(size => !(Number(size) > 0))).toEqual([]);
    // There are 12,700 EMU to a point, so the limit is a blur of 10 points. A value converted
    // twice would be far above it.
    expect(values(slide, 'outerShdw', 'blurRad').filter(blur => Number(blur) > 10 * 12_700)).toEqual([]);
  }
});

it('files every slide in a section, numbers only content slides, and colours accent dots', async () => {
  const { parts, slides } = await write(sampleDeck());
  const sections = all(parts.get('ppt/presentation.xml')!, 'section');
  expect(sections.map(section => `${section.getAttribute('name')} ${all(section, 'sldId').length}`)).toEqual([
    'Objectives 2',
    'Motivation 2',
    'Discussion 9',
    'Activity 3',
    'Discussion (2) 2',
    'Assessment 2',
  ]);
  // A slide without a number field yields its position counted from 1, and the others yield
  // nothing. What remains is the title slide and the five dividers.
  const unnumbered = slides.flatMap((slide, index) => (slide.querySelector('fld') ? [] : index + 1));
  expect(unnumbered).toEqual([1, 3, 5, 14, 17, 19]);
  // Discussion comes back after Activity, and its second divider repeats its first number: among
  // the five different names it is the third. Only the section's name gets a "(2)".
  expect(shapeWith(slides[16], 'PART').textContent).toContain('PART 3 OF 5');
  expect([5, 6].map(index => values(slides[index], 'buClr > srgbClr', 'val'))).toEqual([
    [],
    ['8B5CF6', '8B5CF6'],
  ]);
});

it('reads the table of a model that frames its rows in bars', async () => {
  const contentPoints = ['| Polis | Lakas |', '|---|:---|', '| Athens | Sining |'];
  const { slides } = await write({ slides: [{ contentPoints, contentType: 'table' }] });
  // Cells are kept as lists of their runs, so an empty cell made from an outer bar would show up
  // as `[]`. The row of dashes must vanish as well.
  const rows = all(slides[1], 'tr').map(row =>
    all(row, 'tc').map(cell => all(cell, 't').map(run => run.textContent)),
  );
  expect(rows).toEqual([
    [['Polis'], ['Lakas']],
    [['Athens'], ['Sining']],
  ]);
});

it('marks no line twice, whose own number or letter the class answers with, nor what leads into a list', async () => {
  const { slides } = await write({
    slides: [
      {
        contentType: 'twoColumn',
        contentPoints: ['A:', '1. Leaf', 'Root', 'B:', 'A. Food', 'B. Air', 'Soil'],
      },
      { contentType: 'numbered', contentPoints: ['We will:', 'Name it', 'Draw it'] },
    ],
  });
  // Collects the paragraphs that the program itself marks. "1. Leaf", "A. Food" and "B. Air" bring
  // their own marks and must be missing from it, as must "We will:", which only introduces the
  // list.
  const marked = slides.map(slide =>
    all(slide, 'p:has(buChar, buAutoNum)').map(paragraph => paragraph.textContent),
  );
  expect(marked.slice(-2)).toEqual([
    ['Root', 'Soil'],
    ['Name it', 'Draw it'],
  ]);
});

it('shares a table that is too full to be read out among slides, without a lost row', async () => {
  const row = (name: string) => Array(8).fill(name).join(' | ');
  const names = Array.from({ length: 30 }, (_, index) => `Metal ${index}`);
  const contentPoints = [row('Property'), ...names.map(row)];
  const { slides } = await write({
    slides: [
      { title: 'Metals', contentType: 'table', contentPoints, answer: 'B', visualDescription: 'Gold' },
    ],
  });
  const [first, ...others] = slides.slice(1);
  expect(others.length).toBeGreaterThan(0);
  expect(others.map(slide => Boolean(shapeWith(slide, 'Metals (continued)')))).toEqual(
    others.map(() => true),
  );
  // The first row is dropped on every slide, since each repeats the header. Comparing the
  // remaining names in order shows a lost row as well as a doubled one.
  const rows = [first, ...others].flatMap(slide => all(slide, 'tr').slice(1));
  expect(rows.map(cells => cells.querySelector('t')!.textContent)).toEqual(names);
  for (const slide of [first, ...others]) {
    expect(Math.min(...values(slide, 'tc rPr', 'sz').map(Number))).toBeGreaterThanOrEqual(1000);
    // The sum starts at 2.55, the table's top in inches, so it gives the lower edge: the rows
    // together may take less than 3.85.
    expect(values(slide, 'tr', 'h').reduce((sum, h) => sum + Number(h) / EMU, 2.55)).toBeLessThan(6.4);
  }
});

it('goes on with a second slide where a list would be too small to read', async () => {
  const contentPoints = Array.from({ length: 28 }, (_, i) =>
    `${i} ${'ang tubig ay mahalaga '.repeat(5)}`.trim(),
  );
  const { slides } = await write({ slides: [{ title: 'Tubig', contentPoints, visualDescription: 'Rain' }] });
  const lists = slides.slice(1).map(slide => shapeWith(slide, 'ang tubig'));
  expect(lists.length).toBeGreaterThan(1);
  expect(lists.flatMap(list => all(list, 't').map(run => run.textContent))).toEqual(contentPoints);
  for (const list of lists)
    expect(Math.min(...values(list, 'rPr', 'sz').map(Number))).toBeGreaterThanOrEqual(1100);
});

/**
 * Questions long enough that six of them, with four choices each, don't fit one slide at a
 * readable size.
 */
const ITEMS = Array.from({ length: 6 }, (_, at) => ({
  question: `Alin sa mga sumusunod ang nagpapaliwanag ng ika-${at + 1} yugto ng siklo ng tubig sa ating kapaligiran?`,
  options: [
    'Ang tubig ay umiinit at umaakyat',
    'Ang singaw ay lumalamig',
    'Ang ulap ay bumibigat',
    'Ang tubig ay umaagos',
  ],
  answer: 'B',
}));

it('divides a quiz that would be too small before a question', async () => {
  const { slides } = await write({
    slides: [{ title: 'Pagsusulit', contentType: 'numbered', contentPoints: ITEMS }],
  });
  const lists = slides.slice(1).map(slide => shapeWith(slide, 'Alin sa'));
  const found = lists.flatMap(list => {
    const paragraphs = all(list, 'p');
    const start = values(list, 'buAutoNum', 'startAt').map(Number);
    return paragraphs.map((paragraph, at) => {
      // The question and its four choices are five runs of a single paragraph, so no choice can be
      // parted from its question.
      expect(all(paragraph, 't').length).toBe(5);
      // Each paragraph carries the number that its list starts with, and the program counts on
      // from there. If a second slide starts at 4, its paragraphs show 4 + 0, 4 + 1 and 4 + 2.
      return start[at] + at;
    });
  });
  expect([lists.length > 1, found]).toEqual([true, [1, 2, 3, 4, 5, 6]]);
  for (const list of lists)
    expect(Math.min(...values(list, 'rPr', 'sz').map(Number))).toBeGreaterThanOrEqual(1400);
  // The class would read the answers to questions that are still to come.
  const answers = slides.slice(1).map(slide => shapeWith(slide, 'ANSWER: ')?.textContent);
  expect(answers.findIndex(Boolean)).toBe(lists.length - 1);
  expect(answers.at(-1)).toContain('B; B; B; B; B; B');
});

it.each([
  ['numbered', (at: number) => `${at + 1}. `],
  ['bare', () => ''],
])(
  'divides a quiz of %s questions with choices as points of their own only between them',
  async (_, mark) => {
    const contentPoints = ITEMS.flatMap(({ question, options }, at) => [
      mark(at) + question,
      ...options.map((option, letter) => `${'ABCD'[letter]}. ${option}`),
    ]);
    const { slides } = await write({ slides: [{ contentType: 'caseStudy', contentPoints, answer: 'B' }] });
    const lists = slides
      .slice(1)
      .map(slide => all(shapeWith(slide, 'Alin sa'), 't').map(run => run.textContent!));
    expect([lists.length > 1, lists.flat()]).toEqual([true, contentPoints]);
    // Here the choices are points of their own, so a slide could begin with one. The first run of
    // each list must be a question, with or without its number.
    for (const [first] of lists) expect(first).toMatch(/^(?:\d\. )?Alin/);
  },
);

it.each(['none', 'modern', 'sunshine', 'autumn'])(
  "%s gives a missing picture's place to points that would be too small beside it",
  async id => {
    const visualDescription = 'Rain';
    const contentPoints = Array(8).fill('Naipaliliwanag ang kahalagahan ng pagmamalasakit sa kapaligiran');
    const { slides } = await write(
      {
        slides: [
          { contentPoints, visualDescription },
          { contentPoints: ['Rain'], visualDescription },
        ],
      },
      findTemplate(id),
    );
    // Both slides describe a picture that was not supplied. The single short point leaves the
    // placeholder its place, so its area is the measure for the crowded slide, which has to gain
    // at least half as much again.
    const [full, short] = [shapeWith(slides[1], 'Naipal'), shapeWith(slides[2], 'Rain')].map(
      shape => boxOf(shape).w * boxOf(shape).h,
    );
    expect(full / short).toBeGreaterThan(1.5);
    expect(Number(values(shapeWith(slides[1], 'Naipal'), 'rPr', 'sz')[0])).toBeGreaterThanOrEqual(1400);
  },
);

it('writes the tabs of a pasted line as blanks, which have a width', async () => {
  const { slides } = await write({ slides: [{ contentPoints: ['a. Ehipto\tb. Tsino'] }] });
  expect(shapeWith(slides[1], 'Ehipto').textContent).toContain('a. Ehipto   b. Tsino');
});

it('writes Arabic from the right, with its bullets there', async () => {
  const { slides } = await write({ slides: [{ title: 'Tubig', contentPoints: ['ما هو الماء؟', 'Tubig'] }] });
  const paragraphs = all(shapeWith(slides[1], 'ما'), 'pPr');
  // Direction and alignment are set for each paragraph, so the Latin point in the same shape must
  // stay as it is.
  expect(paragraphs.map(paragraph => paragraph.getAttribute('rtl') === '1')).toEqual([true, false]);
  expect(paragraphs.map(paragraph => paragraph.getAttribute('algn') === 'r')).toEqual([true, false]);
});

it('leaves a long rationale to the notes, so that the answer can be read', async () => {
  const { slides, parts } = await write({
    slides: ['Dahil sa init.', 'Umaakyat ang singaw dahil sa init ng araw. '.repeat(8)].map(rationale => ({
      answer: 'Ebaporasyon',
      rationale,
    })),
  });
  const [short, long] = [1, 2].map(index => shapeWith(slides[index], 'ANSWER: '));
  expect([short, long].map(box => /init/.test(box.textContent!))).toEqual([true, false]);
  expect(values(long, 'rPr', 'sz')[0]).toBe('1400');
  const notes = [...parts].filter(([name]) => name.startsWith('ppt/notesSlides/notesSlide'));
  // Read from `documentElement`, because the `textContent` of a document itself is null.
  expect(notes.some(([, part]) => part.documentElement.textContent!.includes('init ng araw'))).toBe(true);
});

it("gives an essay's sample answer the width that it needs to be read", async () => {
  const answer = 'Mas mabilis ang pag-agos ng tubig sa lupa, kaya bumabaha. '.repeat(4);
  const { slides } = await write({ slides: [{ contentPoints: ['Ipaliwanag.'], answer }] });
  const key = shapeWith(slides[1], 'ANSWER: ');
  expect(Number(values(key, 'rPr', 'sz')[0])).toBeGreaterThanOrEqual(1000);
});

it('leaves out a point that was emptied, and shows the next one in its place', async () => {
  const { slides } = await write({
    slides: ['bullets', 'callout'].map(contentType => ({ contentType, contentPoints: [' ', 'Rain', 'Sea'] })),
  });
  expect(all(shapeWith(slides[1], 'Rain'), 't').map(run => run.textContent)).toEqual(['Rain', 'Sea']);
  expect(shapeWith(slides[2], 'Rain')).toBeTruthy();
});

it.each(['callout', 'equation'])(
  '%s: what follows the large line stands under it, smaller',
  async contentType => {
    const contentPoints = ['ρ = m/V', 'm = mass, V = volume'];
    const { slides } = await write({ slides: [{ contentType, contentPoints }] });
    const shape = shapeWith(slides[1], contentPoints[0]);
    expect(all(shape, 't').map(run => run.textContent)).toEqual(contentPoints);
    const [large, small] = values(shape, 'r rPr', 'sz').map(Number);
    expect(small).toBeLessThan(large);
  },
);

it('keeps short cards readable beside a long one', async () => {
  const contentPoints = [
    'Proper',
    'Improper',
    'Mixed',
    'ang tubig ay mahalaga '.repeat(10).trim(),
    'Similar',
  ];
  const { slides } = await write({
    slides: [{ contentType: 'imageGrid', contentPoints, visualDescription: 'Rain' }],
  });
  // Lists the points found on each slide. Flattened, they must equal the input, so each card
  // stands on exactly one slide and in the given order. The search minds capitals, so "Proper" is
  // not found in "Improper".
  const grids = slides.slice(1).map(slide => contentPoints.filter(point => shapeWith(slide, point)));
  expect(grids.flat()).toEqual(contentPoints);
  for (const [index, shown] of grids.entries()) {
    for (const point of shown)
      expect(Number(values(shapeWith(slides[index + 1], point), 'rPr', 'sz')[0])).toBeGreaterThanOrEqual(
        1000,
      );
  }
});

it('sets a sentence that begins a column like the other points, and a header into its bar', async () => {
  const sentence = 'Water that the sun has warmed rises as vapour into the colder air above the sea.';
  const { slides } = await write({
    slides: [
      { contentType: 'twoColumn', contentPoints: [sentence, 'Rises', sentence, 'Falls'] },
      { contentType: 'twoColumn', contentPoints: ['Evaporation', 'Rises', 'Rain', 'Falls'] },
    ],
  });
  const sizes = (slide: Document, text: string) => values(shapeWith(slide, text), 'rPr', 'sz');
  // Two sizes mean that the sentence shares its shape with "Rises", as an ordinary point. In the
  // next check each text is alone in its shape, so the header has gone into its bar.
  expect(sizes(slides[1], sentence)).toEqual(['1800', '1800']);
  expect([sizes(slides[2], 'Evaporation'), sizes(slides[2], 'Rises')]).toEqual([['1800'], ['1800']]);
});

it.each(PPTX_TEMPLATES)('$id tells a myth from a fact', async template => {
  // One point of each kind: a labelled myth, a point without a label that counts as the fact
  // because it follows the myth, and a labelled fact. The last two must share a colour.
  const points = ['Maling akala: Usok ang ulap.', 'Tubig ito.', 'Fact: Rain is fresh.'];
  const { slides } = await write(
    { slides: [{ contentType: 'misconceptionAlert', contentPoints: points }] },
    template,
  );
  const [myth, fact, other] = values(shapeWith(slides[1], points[0]), 'rPr srgbClr', 'val');
  expect(['B91C1C', 'FCA5A5']).toContain(myth.toUpperCase());
  expect(['15803D', '86EFAC']).toContain(fact.toUpperCase());
  expect(other).toBe(fact);
});

it('tells them in bright colours on a dark palette', async () => {
  const { slides } = await write(
    { slides: [{ contentType: 'misconceptionAlert', contentPoints: ['Smoke.', 'Droplets.'] }] },
    effectiveTemplate('minimal', false, { bgColor: '0F172A' }),
  );
  expect(values(shapeWith(slides[1], 'Smoke.'), 'rPr srgbClr', 'val')).toEqual(['FCA5A5', '86EFAC']);
});

it('shrinks what is long, cuts nothing, and keeps clear of the answer box', async () => {
  const long = Array.from({ length: 12 }, (_, i) => `Point ${i} | ${'tubig at ulan '.repeat(5)}`.trim());
  const { slides } = await write({
    slides: [
      { contentPoints: ['Point 0'] },
      { contentPoints: long, answer: 'B', visualDescription: 'Rain' },
      { contentPoints: long, answer: 'B', contentType: 'table' },
      { contentPoints: Array(30).fill('Card'), contentType: 'imageGrid' },
    ],
  });
  // The same kind of slide with one point and with twelve: the single one keeps 22 points, the
  // crowded one goes below 14 without losing a run. The indices hold only while none of these
  // slides is divided.
  const [short, full] = [1, 2].map(index => shapeWith(slides[index], 'Point 0'));
  expect(values(short, 'rPr', 'sz')).toEqual(['2200']);
  expect(Number(values(full, 'rPr', 'sz')[0])).toBeLessThan(1400);
  expect(all(full, 't').map(run => run.textContent)).toEqual(long);
  expect(boxOf(full).bottom).toBeCloseTo(5.95);
  expect(2.55 + values(slides[3], 'tr', 'h').reduce((sum, h) => sum + Number(h) / EMU, 0)).toBeLessThan(5.96);
  // Cards are recognised by the colour of their outline. Comparing with thirty `true` values also
  // checks that all thirty are on this one slide.
  const cards = all(slides[4], 'sp').filter(shape => shape.querySelector('ln srgbClr[val="8B5CF6"]'));
  expect(cards.map(card => boxOf(card).h >= 0.45 && boxOf(card).bottom < 6.35)).toEqual(Array(30).fill(true));
});

it.each([
  ['none', 3, 5.2],
  ['none', 4, 12],
  ['modern', 4, 7.1],
  ['modern', 6, 11.5],
])('%s gives a table of %i columns the room that they need beside no picture', async (id, columns, width) => {
  const contentPoints = Array(3).fill(Array(columns).fill('Kabihasnan').join(' | '));
  const slide = { contentType: 'table', contentPoints, visualDescription: 'Rain' };
  const { slides } = await write({ slides: [slide] }, findTemplate(id));
  const drawn = values(slides[1], 'gridCol', 'w').reduce((sum, w) => sum + Number(w) / EMU, 0);
  // A precision of 0 allows a difference of less than half an inch, so small changes to margins
  // don't break the test. The jump in width between the two cases of a template is what matters.
  expect(drawn).toBeCloseTo(width, 0);
});

it.each([
  ['a checkpoint in its card colour', findTemplate('galaxy')!, 'THINK-PAIR-SHARE', '3B0764'],
  [
    'a title on a dark palette',
    effectiveTemplate('modern', false, { bgColor: '101820' }),
    'Puddles',
    '101820',
  ],
  [
    'a label on a pale palette',
    effectiveTemplate('modern', false, { primaryColor: 'FFFFAA' }),
    'MOTIVATION',
    'FFFFAA',
  ],
])('%s can be read', async (_, template, text, ground) => {
  const { slides } = await write(sampleDeck(), template);
  // Only the first run's colour is compared, with a ground that each case states by hand. It has
  // to be changed along with the template's colours.
  const [color] = values(shapeWith(slides[3], text), 'rPr srgbClr', 'val');
  expect(contrastRatio(color, ground)).toBeGreaterThan(3);
});

it.each([
  ['the points over a dark corner', 'none', 'background', 'Myth', '000000'],
  ['the footer over a dark foot', 'candy', 'visual', 'Slide 1 of 1', 'FFFFFF'],
])('%s of a light picture can be read', async (_, template, kind, text, color) => {
  const canvas = Object.assign(document.createElement('canvas'), { width: 160, height: 90 });
  const context = canvas.getContext('2d')!;
  context.fillStyle = 'white';
  context.fillRect(0, 0, 160, 90);
  // The lowest third turns black, so the picture is light as a whole but dark where the footer
  // lies.
  context.fillStyle = 'black';
  context.fillRect(0, 60, 160, 30);
  const deck = {
    slides: [{ contentType: 'misconceptionAlert', contentPoints: ['Myth: clouds are smoke.'] }],
  };
  const { slides } = await write(deck, findTemplate(template), [{ [kind]: canvas.toDataURL() }]);
  expect(values(shapeWith(slides[1], text), 'rPr srgbClr', 'val')).toEqual([color]);
});

it.each([
  ['sunshine', 1],
  ['modern', 1.5],
])("%s's divider has its white oval under the texts only where they can be read on it", async (id, right) => {
  const { slides } = await write(sampleDeck(), findTemplate(id));
  const ovals = all(slides[2], 'sp').filter(shape => shape.querySelector('[prst="ellipse"]'));
  // The large oval is drawn first, so the small one is second. It is 2.5 wide: starting at -1 it
  // ends at 1.5, and moved clear of the texts it ends at 1, where they begin.
  expect(boxOf(ovals[1]).right).toBeCloseTo(right);
});

it.each(['numbered', 'stepByStep'])('a %s point that brings its number shows it once', async contentType => {
  // The list draws its own numbers, so "1." is taken off, whereas the "2." of "2.5 litres" is part
  // of an amount and has to stay.
  const { slides } = await write({ slides: [{ contentType, contentPoints: ['1. Pour', '2.5 litres'] }] });
  expect(all(shapeWith(slides[1], 'Pour'), 't').map(run => run.textContent)).toEqual(['Pour', '2.5 litres']);
});

it.each([
  [['A. Panuto:', '1. Araw', 'B. Panuto:', '1. Ulan'], ['1. Araw', '1. Ulan'], []],
  [['3. Ulan', '1. Araw', '2. Ulap'], ['3. Ulan', '1. Araw'], []],
  [
    ['Panuto: Sagutin.', '4. Araw', 'Bonus:', '9. Ulan'],
    ['Araw', 'Ulan'],
    ['4', '9'],
  ],
])('leaves no number of %j to a program that would count on', async (contentPoints, texts, counted) => {
  // Numbers that start again or run backwards stay in the text as typed, with no automatic
  // numbering. In the last case 4 and 9 only rise, so they leave the text and become the starts of
  // their paragraphs.
  const { slides } = await write({ slides: [{ contentType: 'numbered', contentPoints }] });
  expect(all(slides[1], 't').map(run => run.textContent)).toEqual(expect.arrayContaining(texts));
  expect(values(slides[1], 'buAutoNum', 'startAt')).toEqual(counted);
});

it("keeps a picture's proportions, and draws the placeholder for one that can't be read", async () => {
  // JPEG data under a PNG label. It must be stored under a JPEG name with its bytes unchanged, so
  // the label can't decide the type.
  const tall = picture('image/jpeg', 20, 60).replace('image/jpeg', 'image/png');
  const { zip, slides } = await write(sampleDeck(), undefined, [
    { visual: tall },
    { visual: 'data:image/png;base64,AAAA' },
  ]);
  const { w, h } = boxOf(slides[1].querySelector('pic')!);
  expect(h / w).toBeCloseTo(3);
  expect(await zip.file(/media\/.*\.jpe?g$/)[0].async('base64')).toBe(tall.split(',')[1]);
  // Pictures go by the deck's slides, not the written ones: the second belongs to `slides[3]`, as
  // a divider stands at `slides[2]`.
  expect([slides[3].querySelector('pic'), Boolean(shapeWith(slides[3], '▲'))]).toEqual([null, true]);
});

it('shows a picture also where the model has described none', async () => {
  const { slides } = await write({ slides: [{ title: 'Rain' }] }, undefined, [
    { visual: picture('image/png') },
  ]);
  // With no description to use, the picture's alternative text falls back to the slide's title.
  expect(values(slides[1], 'pic cNvPr', 'descr')).toEqual(['Rain']);
});
