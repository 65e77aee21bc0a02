/*
 * Checks the written lessons of every topic in the catalogue against a table of outlines and a set
 * of rules for their texts, quizzes, pictures and videos. The steps are loaded once, before the
 * suites are registered, and all tests then only read them. One group of helpers shortens a step
 * to a line that can be compared with the table; another gathers blocks or texts from a whole
 * topic. Most checks collect the offending entries and expect an empty list, so a failure shows
 * the entries themselves. The picture test needs `fetch` and `Image`, and a server that has the
 * images at its root.
 */
import { describe, expect, it } from 'vitest';
import { MAPEH_TOPICS } from '../../domain/laboratory/catalogue';
import { BLANK, type BlockType, type ContentBlock, type LabStep } from '../../domain/laboratory/content';
import type { StepKey } from '../../domain/laboratory/cycle';
import type { Topic, TopicId } from '../../domain/laboratory/topic';
import { loadSteps } from '.';
import { VIDEO_IDS } from './videos';

/**
 * Each step's minutes and blocks; `h` is a heading and `p` a paragraph. The brackets hold the number of items,
 * except: the right options of a quiz, the answers of a truefalse, the words in each answer of a fillblank and
 * the maxima of a rubric.
 */
const OUTLINES: Record<TopicId, Record<StepKey, string>> = {
  'av-capcut': {
    learn: '20 min: h p p h p list(5) image h vocabulary(8) h list(4) h quiz(1,1,1)',
    see: '10 min: image p list(6) tip tip',
    follow:
      '30 min: checkpoint h p tip checkpoint h p tip checkpoint h p checkpoint h p warning checkpoint h p checkpoint h p checkpoint h p tip checkpoint',
    interact: '15 min: h truefalse(F,T,F,T,F) h matching(5) h ordering(7) h fillblank(1,1,1) h flashcards(5)',
    simulate: '20 min in capcut: p tip h checklist(7)',
    practice: '25 min: h p checklist(10) h p upload tip',
    create: '30 min: h p h checklist(8) h p list(5) h upload tip',
    assess: '15 min: h quiz(1,1,2,1,1) h p rubric(3,3,2,2,3,3,2,2,3,2) p',
    reflect: '10 min: h p reflection(7) h p upload tip',
  },
  'av-news-broadcasting': {
    learn: '25 min: h p p h list(6) h p vocabulary(7) h list(7) tip image h quiz(1,1,1)',
    see: '15 min: image p list(5) h p tip tip',
    follow: '20 min: h p tip h p p h p p h p p warning h p list(4) checkpoint',
    interact:
      '15 min: h quiz(1,1,1,2,1) h matching(5) h truefalse(T,F,F,T,F) h ordering(7) h fillblank(1,1,1) h flashcards(5)',
    simulate: '30 min in news-studio: h p p tip h checklist(7)',
    practice: '30 min: h p checklist(9) h p upload tip',
    create: '40 min: h p h checklist(8) h upload tip',
    assess: '15 min: h quiz(1,1,2,1,1) h p rubric(20,20,15,15,15,15) p h questions(5)',
    reflect: '10 min: h p reflection(5) h p upload tip',
  },
  'av-podcast': {
    learn: '25 min: h p p h list(6) h list(7) h vocabulary(7) tip image h quiz(1,1,1)',
    see: '15 min: image p list(5) tip tip',
    follow: '20 min: h p tip h p h p list(6) h warning list(5) checkpoint',
    interact: '15 min: h quiz(1,1,1,1,1) h truefalse(F,T,F) h ordering(7) h fillblank(1,1,2) h flashcards(5)',
    simulate: '25 min in podcast-studio: h p tip h checklist(7)',
    practice: '30 min: h p checklist(8) h p upload tip',
    create: '40 min: h p h checklist(8) h upload tip',
    assess: '15 min: h quiz(1,1,1,1,1) h p rubric(25,20,20,15,10,10) p h questions(5)',
    reflect: '10 min: h p reflection(5) h p upload tip',
  },
  'av-stop-motion': {
    learn: '25 min: h p p h list(5) h p p h vocabulary(6) tip image h quiz(2,1,1)',
    see: '10 min: image p list(5) tip tip',
    follow: '20 min: h p tip h warning list(5) h p list(4) h p h p checkpoint',
    interact: '15 min: h quiz(2,1,1,0,1) h matching(5) h fillblank(1,2,1) h flashcards(5)',
    simulate: '25 min in stop-motion: h p tip h checklist(7)',
    practice: '40 min: h p checklist(12) h p upload tip',
    create: '20 min: h p h checklist(7) h upload tip',
    assess: '10 min: h quiz(2,1,0,1,0) h p rubric(25,20,20,15,10,10) p h questions(5)',
    reflect: '10 min: h p reflection(5) h p upload tip',
  },
  'music-karaoke': {
    learn: '15 min: h p h list(5) h p vocabulary(4) tip warning',
    see: '10 min: h image p h list(4) questions(3)',
    follow: '15 min: h p checkpoint tip warning',
    interact: '10 min: h quiz(1,1,1,1) truefalse(F,T) fillblank(1,1)',
    simulate: '20 min in karaoke-studio: h p tip warning',
    practice: '15 min: h p checklist(6) upload',
    create: '25 min: h p h list(6) tip upload p',
    assess: '10 min: h rubric(20,25,20,15,10,10) p h questions(5)',
    reflect: '10 min: h p reflection(5) h p upload tip',
  },
  'av-live-streaming': {
    learn: '25 min: h p p h list(5) h vocabulary(8) h list(4) tip image h quiz(0,1,2)',
    see: '15 min: image p list(5) tip tip',
    follow: '25 min: h p tip h list(7) h list(4) h list(4) h warning list(4) checkpoint',
    interact: '15 min: h quiz(0,1,1,2,1) h truefalse(F,F,T) h ordering(7) h fillblank(3,2,1) h flashcards(5)',
    simulate: '25 min in live-stream: h p tip h checklist(7)',
    practice: '30 min: h p checklist(11) h p upload tip',
    create: '30 min: h p h checklist(9) h upload tip',
    assess: '10 min: h quiz(0,1,1,1,2) h p rubric(20,20,15,15,15,15) p h questions(5)',
    reflect: '10 min: h p reflection(5) h p upload tip',
  },
  'av-color-grading': {
    learn: '30 min: h p p h p list(2) h vocabulary(7) h list(4) h list(5) tip image h quiz(1,1,1)',
    see: '15 min: image p list(5) tip tip',
    follow: '25 min: h p tip h list(6) h warning list(6) h p h p checkpoint',
    interact:
      '15 min: h quiz(1,1,1,1,1) h matching(5) h flashcards(4) h truefalse(T,F,T,F,T) h ordering(7) h fillblank(1,2,1)',
    simulate: '25 min in color-grading: h p tip h checklist(7)',
    practice: '30 min: h p list(3) h checklist(5) tip h p upload',
    create: '40 min: h p h checklist(8) h upload tip',
    assess: '10 min: h quiz(1,1,1,1,1) h p rubric(20,20,15,15,15,15) p h questions(5)',
    reflect: '10 min: h p reflection(5) h p upload tip',
  },
  'dim-chiptune': {
    learn: '15 min: h p image h list(5) h vocabulary(6) tip',
    see: '10 min: image h list(5) questions(3)',
    follow: '15 min: h p checkpoint tip',
    interact: '10 min: h quiz(1,1,2,2) truefalse(F,F) fillblank(1,1)',
    simulate: '25 min in chiptune-composer: h p tip warning',
    practice: '20 min: h p checklist(8) upload',
    create: '30 min: h p h list(6) tip upload p',
    assess: '10 min: h rubric(20,20,20,15,15,10) p h questions(5)',
    reflect: '10 min: h p reflection(5) h p upload tip',
  },
  'dim-sfx-studio': {
    learn: '15 min: h p image h list(5) h vocabulary(5) tip',
    see: '10 min: image h list(5) questions(3)',
    follow: '15 min: h p checkpoint tip',
    interact: '10 min: h quiz(1,2,0,1) truefalse(F,T) fillblank(1,1)',
    simulate: '25 min in sfx-studio: h p tip warning',
    practice: '20 min: h p checklist(7) upload',
    create: '30 min: h p h list(5) tip upload p',
    assess: '10 min: h rubric(20,20,15,15,15,15) p h questions(5)',
    reflect: '10 min: h p reflection(5) h p upload tip',
  },
  'dim-pixel-art': {
    learn: '15 min: h p image h p h list(5) h vocabulary(5) tip',
    see: '10 min: image h list(5) questions(4)',
    follow: '15 min: h p checkpoint tip',
    interact: '10 min: h quiz(1,2,1,1) truefalse(F,T) fillblank(1,1)',
    simulate: '25 min in pixel-art-studio: h p tip warning',
    practice: '20 min: h p checklist(8) upload',
    create: '30 min: h p h list(5) tip upload p',
    assess: '10 min: h rubric(20,25,15,15,15,10) p h questions(5)',
    reflect: '10 min: h p reflection(5) h p upload tip',
  },
  'dim-visual-novel': {
    learn: '15 min: h p image h list(5) h vocabulary(5) tip',
    see: '10 min: image h list(5) questions(3)',
    follow: '15 min: h p checkpoint tip',
    interact: '10 min: h quiz(1,1,1,1) truefalse(T,F) fillblank(1,1)',
    simulate: '25 min in visual-novel-maker: h p tip warning',
    practice: '20 min: h p checklist(7) upload',
    create: '30 min: h p h list(5) tip upload p',
    assess: '10 min: h rubric(20,15,20,15,15,15) p h questions(5)',
    reflect: '10 min: h p reflection(5) h p upload tip',
  },
};

/**
 * Counts the pieces between runs of white space. An empty text still counts as 1, since splitting
 * it gives one empty piece.
 */
const wordCount = (text: string): number => text.split(/\s+/).length;

/**
 * Gives the notation of `OUTLINES`. An array inside a template string is joined by commas without
 * spaces, so the answers 1, 1 and 2 become `quiz(1,1,2)`; the table has to be written the same
 * way.
 */
function outlineOfBlock(block: ContentBlock): string {
  switch (block.type) {
    case 'heading':
    case 'paragraph':
      // The first letter of the type: `h` or `p`.
      return block.type[0];
    case 'quiz':
      return `quiz(${block.items.map(item => item.answer)})`;
    case 'truefalse':
      return `truefalse(${block.items.map(item => (item.answer ? 'T' : 'F'))})`;
    case 'fillblank':
      // Only the main answer is counted, so a change to `also` does not show in the outline.
      return `fillblank(${block.items.map(item => wordCount(item.answer))})`;
    case 'rubric':
      return `rubric(${block.items.map(item => item.max)})`;
    // This block keeps its entries in `prompts`, so the default case would print its name without
    // a number.
    case 'reflection':
      return `reflection(${block.prompts.length})`;
    default:
      // Blocks with items show how many there are, such as `checklist(7)`; the others, such as
      // `tip` or `image`, show just their name.
      return 'items' in block ? `${block.type}(${block.items.length})` : block.type;
  }
}

/**
 * A step with a simulation names it after the minutes, as in `25 min in sfx-studio: h p tip
 * warning`. Blocks stay in their order, so moving one changes the outline as much as removing it.
 */
const outlineOf = ({ estimatedTime, simulation, content }: LabStep): string =>
  `${estimatedTime}${simulation ? ` in ${simulation}` : ''}: ${content.map(outlineOfBlock).join(' ')}`;

/** Every text that a student reads in `value`. */
function textsOf(value: unknown): string[] {
  // Strings end the recursion; arrays and objects are searched entry by entry. Numbers, booleans,
  // null and an absent `also` have no entries and add nothing. The keys left out below hold
  // technical values, which would distort the word count and the search for taught words.
  if (typeof value === 'string') return [value];
  return Object.entries(value ?? {})
    .filter(([key]) => !['type', 'src', 'accept', 'video', 'simulation'].includes(key))
    .flatMap(([, field]) => textsOf(field));
}

/**
 * Collects the blocks of one type across all steps, in step order. The type guard lets callers use
 * the fields of that block without a cast.
 */
const blocksOf = <Type extends BlockType>(topic: Topic, type: Type) =>
  Object.values(topic.steps)
    .flatMap(step => step.content)
    .filter((block): block is Extract<ContentBlock, { type: Type }> => block.type === type);

/**
 * Keeps each occurrence after the first, so `a, b, a` gives `a`. The comparison is exact,
 * including upper and lower case.
 */
const repeated = (texts: string[]): string[] => texts.filter((text, index) => texts.indexOf(text) !== index);

/**
 * Works on shallow copies, so a property set on a topic here does not end up on the catalogue's
 * own object.
 */
const topics = MAPEH_TOPICS.map(topic => ({ ...topic }));
// Has to finish before `describe.each`, because the suite body takes `topic.steps` apart while the
// tests are still being collected.
await Promise.all(topics.map(loadSteps));

describe.each(topics)('the lessons of $id', topic => {
  const { learn, see, follow } = topic.steps;

  it('have the nine steps of their outline, in order', () => {
    // Compares pairs instead of the objects themselves: `toEqual` ignores the order of keys, but
    // not the order of an array, and the order of the steps matters here.
    const outlines = Object.entries(topic.steps).map(([key, step]) => [key, outlineOf(step)]);
    expect(outlines).toEqual(Object.entries(OUTLINES[topic.id]));
  });

  it('are written out in full', () => {
    const texts = textsOf(topic.steps);
    // A text must be words with exactly one space between them, which rules out empty texts,
    // spaces at either end, double spaces and line breaks. `<` would be leftover markup, and
    // `undefined` a value missing from a template string.
    expect(texts.filter(text => !/^\S+( \S+)*$/.test(text) || /<|undefined/.test(text))).toEqual([]);
    // The minimum covers all steps of a topic together, and the count must exceed it: an `av-`
    // topic with exactly 2400 words fails.
    expect(wordCount(texts.join(' '))).toBeGreaterThan(topic.id.startsWith('av-') ? 2400 : 1350);
  });

  it('offer no choice twice in one activity', () => {
    // Each entry is one group in which no text may occur twice: the options of one quiz item, or a
    // whole matching or ordering block. Left and right sides of a matching block form one group,
    // so a text on both sides fails as well. Different groups may share texts.
    const choices = [
      ...blocksOf(topic, 'quiz').flatMap(quiz => quiz.items.map(item => item.options)),
      ...blocksOf(topic, 'matching').map(({ items }) => textsOf(items)),
      ...blocksOf(topic, 'ordering').map(({ items }) => textsOf(items)),
    ];
    expect(choices.flatMap(repeated)).toEqual([]);
  });

  it('give each quiz item its options', () => {
    const counts = blocksOf(topic, 'quiz').flatMap(quiz => quiz.items.map(item => item.options.length));
    // One topic has two items with three options, at the second and third place. Adding or moving
    // a quiz item there means changing this list too. For the others, the expected list is as long
    // as the real one, so a failure shows which item is off.
    expect(counts).toEqual(topic.id === 'dim-sfx-studio' ? [4, 3, 3, 4] : counts.map(() => 4));
  });

  it('have one gap in each blank, and ask only for words that came before', () => {
    // Lower case on both sides makes the search below ignore capitals.
    const taught = textsOf([learn, see, follow]).join(' ').toLowerCase();
    const blanks = blocksOf(topic, 'fillblank').flatMap(block => block.items);
    // Joins all runs of underscores in the text. Two gaps give two runs with a comma between them
    // and no gap gives `undefined`, so only a single gap of exactly the length of `BLANK` passes.
    expect(blanks.filter(({ text }) => text.match(/_+/g)?.join() !== BLANK)).toEqual([]);

    const pairs = blocksOf(topic, 'matching').flatMap(block => block.items);
    // The other accepted answer of a blank and the right side of a pair are not looked up.
    const asked = [...blanks.map(blank => blank.answer), ...pairs.map(pair => pair.left)];
    // Looks for a part of the text, not a whole word: `layer` also counts as taught where only
    // `layers` occurs. An answer of several words must occur as that same phrase.
    expect(asked.filter(word => !taught.includes(word.toLowerCase()))).toEqual([]);
  });

  it('show their own picture: small, drawable and without outside files', async () => {
    const src = `images/mapeh-lab/${topic.coverAnimation}.svg`;
    // A topic may show its picture in several steps, but then with the same caption, since the
    // whole blocks are compared.
    const [first, ...others] = blocksOf(topic, 'image');
    expect(first.src).toBe(src);
    for (const other of others) expect(other).toEqual(first);

    const svg = await (await fetch(`/${src}`)).text();
    expect(svg.length).toBeLessThan(15_000);
    // Links and `url(...)` may only point to an id within the drawing, such as `#sky`; scripts and
    // embedded images are refused.
    expect(svg).not.toMatch(/<script|<image|href="[^#]|url\([^#]/);
    // Needs no `expect`: `decode()` rejects when the browser cannot draw the file, and that fails
    // the test.
    await Object.assign(new Image(), { src: `/${src}` }).decode();
  });

  it('have a video only on the see step, and only when one was chosen', () => {
    const id = VIDEO_IDS[topic.id];
    const videos = Object.entries(topic.steps).flatMap(([key, { video }]) => (video ? [[key, video]] : []));
    // With an id, the list must hold exactly one pair, for `see`, with an https address that ends
    // in `/embed/` and 11 characters. Without one, no step may have a video.
    expect(videos).toEqual(id ? [['see', expect.stringMatching(/^https:\/\/.+\/embed\/[\w-]{11}$/)]] : []);
  });
});

// Compares the ids in the table itself, so it needs no loaded steps and passes while the table is
// empty.
it('gives no two topics the same video', () => {
  expect(repeated(Object.values(VIDEO_IDS).filter(id => id !== null))).toEqual([]);
});
