/*
 * Exercises the deck and picture endpoints of a locally started platform, and the outline function
 * beneath the decks. One platform serves all the tests: it starts empty before the first and
 * closes after the last. The tests on lesson plans call `sampleOutline` directly and compare its
 * slides by part, title and points; the others go over HTTP. Pictures are checked by reading the
 * header of the bytes that come back.
 */
import { afterAll, beforeAll, expect, test } from 'vitest';
import { type Platform, startPlatform } from '../../start';
import { SAMPLE_NOTICE } from '../usage';
import { sampleOutline } from './outline';

let platform: Platform;
beforeAll(async () => {
  platform = await startPlatform({ empty: true });
});
afterAll(() => platform.close());

/**
 * Gives back the raw response without checking its status, so that a test can also expect a
 * refusal.
 */
const post = (endpoint: string, body: object) =>
  fetch(`${platform.url}/api/${endpoint}`, { method: 'POST', body: JSON.stringify(body) });

/**
 * The second sentence comes back in a test below as an assessment: `Clouds gather slowly.` turns
 * into `________ gather slowly.` with the answer `Clouds`.
 */
const chapter = (number: number) => `## Stage ${number}\nWater moves again. Clouds gather slowly.`;

// The cases are extremes: hardly any text, no word at all, forty sentences without a heading, and
// sixty headings, which would pass the limit if each got a slide.
test.each([
  ['one line', 'Rain'],
  ['only marks', '---'],
  ['one long paragraph', 'Water rises as vapour. '.repeat(40)],
  ['sixty headings', `# Rain\n${Array.from({ length: 60 }, (_, i) => chapter(i)).join('\n')}`],
])('%s gives a whole deck of 25 slides at the most', (_, text) => {
  const { slides } = sampleOutline(text, 'Science');
  expect(slides.length).toBeLessThanOrEqual(25);
  // Shortening a deck must not cost it its first or last part.
  expect([slides[0].part, slides.at(-1)!.part]).toEqual(['Objectives', 'References']);
  expect(slides.flatMap(slide => slide.contentPoints)).not.toContain(undefined);
});

test("a deck holds the lesson's own sentences, and says that it is a sample", async () => {
  // The page marker stands before the heading, yet the topic must be `Rain`. The lines with `|`
  // must end up as a table.
  const text = `\n--- Page 1 ---\n# Rain\nObjectives:\n1. Explain rain.\n${chapter(1)}\nStates\nSolid | Ice\nGas | Steam`;
  const { presentation, neuronsUsed } = await (
    await post('ppt-generate', { text, provider: 'workers' })
  ).json();
  expect(presentation).toMatchObject({ topic: 'Rain', originalWriters: SAMPLE_NOTICE });
  expect(neuronsUsed).toBeGreaterThan(0);
  for (const slide of [
    { part: 'Objectives', contentPoints: ['Explain rain.'] },
    { part: 'Discussion', contentType: 'table' },
    { part: 'Assessment', contentPoints: ['________ gather slowly.'], answer: 'Clouds' },
  ]) {
    expect(presentation.slides).toContainEqual(expect.objectContaining(slide));
  }
  // A text of nothing but a space counts as missing.
  expect((await post('ppt-generate', { text: ' ' })).status).toBe(400);
});

test('the head of a lesson plan is no lesson, and a line that a PDF wrapped is one sentence', () => {
  const text = `Banghay-Aralin
Paaralan: Mababang Paaralan ng Muñoz
Paksa: Ang Balagtasan
A. Pagtalakay
Ang balagtasan ay isang pagtatalo na hango sa apelyido ni Francisco
Balagtas.
Bahagi | Gamit
B. Gawain: Tayo Na
1. Bumuo ng pangkat.`;
  // The sentence breaks off after `Francisco` and goes on in the next line, so the expected point
  // holds both halves joined by a space.
  const { topic, slides } = sampleOutline(text, 'Filipino');
  expect(topic).toBe('Ang Balagtasan');
  const made = slides.map(({ part, title, contentPoints }) => [part, title, ...contentPoints]);
  expect(made.filter(([part]) => /Discussion|Activity/.test(part))).toEqual([
    ['Discussion', 'Pagtalakay', expect.stringContaining('ni Francisco Balagtas.')],
    ['Discussion', 'Pagtalakay', 'Bahagi | Gamit'],
    ['Activity', 'Gawain: Tayo Na', 'Bumuo ng pangkat.'],
  ]);
});

test('a label that the deck knows also counts with its text behind it, and any other stays in the lesson', () => {
  const { topic, slides } = sampleOutline(
    `I. Objectives: At the end of the lesson, the pupils should be able to:
a. name sources of energy.
Energy sources: The sun and the wind never run out.
II. Review: What is heat?
Learning Activity: Draw a windmill.
Sources: Science 5`,
    'Science',
  );
  expect(topic).toBe('Science');
  const made = slides.map(({ part, contentPoints }) => [part, ...contentPoints]);
  // Slides for Assessment and Takeaways are left out of the comparison. `Energy sources:` is the
  // label that the deck doesn't know, so it stays in the discussion with its text, while
  // `Sources:` opens the references.
  expect(made.filter(([part]) => !/Assessment|Takeaways/.test(part))).toEqual([
    ['Objectives', 'At the end of the lesson, the pupils should be able to:', 'a. name sources of energy.'],
    ['Motivation', 'What is heat?'],
    ['Discussion', 'Energy sources: The sun and the wind never run out.'],
    ['Activity', 'Draw a windmill.'],
    ['References', 'Science 5'],
  ]);
});

test('a plan whose headings name the parts keeps them whole, with the labels and lists within', () => {
  const { slides } = sampleOutline(
    `Daily Lesson Log
I. OBJECTIVES
Objectives: At the end of the lesson, the pupils should be able to:
a. identify mixtures; and
b. separate them.
IV. PROCEDURES
Activity: Mix sand and water.
Analysis: What happened to the sand?`,
    'Science',
  );
  // Gives one number for each slide of the part. `[3]` therefore proves that the three points
  // share a slide; split over two slides they would give `[2, 1]`.
  const pointsOf = (name: string) =>
    slides.filter(({ part }) => part === name).flatMap(({ contentPoints }) => contentPoints.length);
  expect([pointsOf('Objectives'), pointsOf('Activity')]).toEqual([[3], [2]]);
});

test('both ways to a picture give a PNG of 1024 × 768', async () => {
  const { imageBase64 } = await (await post('ppt-image', { prompt: 'sun', provider: 'workers' })).json();
  // `%2F` is an encoded slash, so this prompt is `a/b` and must still count as one piece of the
  // path.
  const fetched = await (await fetch(`${platform.url}/image-service/prompt/a%2Fb?seed=1`)).arrayBuffer();
  for (const png of [
    Buffer.from(imageBase64.replace('data:image/png;base64,', ''), 'base64'),
    Buffer.from(fetched),
  ]) {
    // A PNG has its name in bytes 1 to 3. The width starts at byte 16, after 8 bytes of signature,
    // 4 of length and 4 of chunk type, and the height follows at 20.
    expect([png.toString('latin1', 1, 4), png.readUInt32BE(16), png.readUInt32BE(20)]).toEqual([
      'PNG',
      1024,
      768,
    ]);
  }
});
