/*
 * Turns the plain text of a lesson plan into a slide deck. `sampleOutline` finds title and topic,
 * rejoins wrapped lines and has `readSections` group them under headings. Sections whose heading
 * names a part of the deck fill that part, and the others become the discussion. Each section is
 * then cut into drafts of a few points, with stock slides for most parts that the plan lacks, and
 * the slides are numbered last.
 */
import { nonBlankLines } from '../../../src/domain/basics/text';
import { isForTheOffice } from '../documents/source';
import { SAMPLE_NOTICE } from '../usage';

/** A deck that only rearranges the lesson's own headings and sentences: nothing is invented. */

interface Section {
  heading: string;
  sentences: string[];
}

/**
 * `answer` and `rationale` are set only on the fill-in-the-blank slides.
 */
interface Draft {
  title: string;
  contentPoints: string[];
  contentType: string;
  answer?: string;
  rationale?: string;
}

/**
 * To keep to this limit only the discussion is shortened by it; the other parts have small limits
 * of their own.
 */
const MOST_SLIDES = 25;
const POINTS_PER_SLIDE = 4;
const MOST_QUESTIONS = 3;

/** The headings that name a part of the deck; all others are discussed. */
const PARTS = {
  Objectives: /objective|competenc|layunin/i,
  Motivation: /motivation|review|introduction|pagganyak/i,
  Activity: /activit|practice|application|procedure|gawain/i,
  Assessment: /assessment|evaluation|quiz|pagtataya/i,
  Takeaways: /takeaway|summary|generali[sz]ation|paglalahat/i,
  References: /reference|\bsources\b|sanggunian/i,
};
type Part = keyof typeof PARTS;

/**
 * The first match in the order of `PARTS` wins: "Practice Quiz" is an Activity, because that
 * pattern is tested before Assessment. Without a match the result is undefined, which marks a
 * section for discussion.
 */
const partOf = ({ heading }: Section) =>
  (Object.keys(PARTS) as Part[]).find(part => PARTS[part].test(heading));

/**
 * One mark goes, and only if a space follows: "2. **Lens**" becomes "Lens", but "3.5 cm" stays
 * whole.
 */
const withoutLineMark = (line: string) =>
  line
    .replace(/^(#+|[-*•]|\d+[.)]|[A-Z][.)]|[IVX]+\.)\s+/, '')
    .replaceAll('**', '')
    .trim();

/**
 * Used from both sides: an unmarked line up to this length can be a heading, and only a longer one
 * can count as wrapped. So a short heading doesn't swallow the line below it.
 */
const LONGEST_HEADING = 60;

/**
 * Capital letters are left out on purpose, since "D. Activity" has to pass as a heading while "d.
 * activity" is a list item.
 */
const LIST_ITEM = /^([-*•]|([a-z]|\d+)[.)])\s/;

/** "D. Activity: Focus Me" is one, "Topic: The Microscope" is not. */
const isHeading = (line: string) =>
  line.startsWith('#') ||
  (line.length <= LONGEST_HEADING &&
    !LIST_ITEM.test(line) &&
    !/[.?!]$|[|=]/.test(line) &&
    (!line.includes(': ') || /^([A-Z]|[IVX]+)\. /.test(line)));

/** How a plan from the lesson plan tab begins. */
const PLAN_HEAD = /^Focus Part Previewed:|• \d+ sessions?\b/;

const TOPIC_LINE = /^(?:topic|paksa): *(.{3,100})$/i;

/** A PDF's line ends where its page was full. */
function joinWrapped(lines: string[]): string[] {
  const joined: string[] = [];
  for (const line of lines) {
    // This is the line as joined so far, so a paragraph wrapped over several lines grows into one.
    // A line of 72 characters that ends in "the" takes in "cell wall" from the next, but not "-
    // cell wall", which starts an item.
    const last = joined.at(-1) ?? '';
    const isWrapped = last.length > LONGEST_HEADING && !/[.?!:|]$/.test(last);
    if (isWrapped && !/^([-*•#]|\w+[.)]\s)/.test(line)) joined[joined.length - 1] = `${last} ${line}`;
    else joined.push(line);
  }
  return joined;
}

/**
 * Two small letters must stand before the mark and a capital after the space, so "at 5 p.m. Then"
 * is not split.
 */
const sentencesIn = (text: string) => text.split(/(?<=\p{Ll}{2}[.?!])\s+(?=\p{Lu})/u);

/**
 * The patterns become part of a larger expression whose first two groups are read as label and
 * text. A capturing group added to `PARTS` would shift them, so use `(?:…)` there.
 */
const PART_NAMES = Object.values(PARTS)
  .map(({ source }) => source)
  .join('|');
/** "Objectives: At the end of the lesson, …", but not "Energy sources: The sun, …" */
const LABELLED = new RegExp(`^((?:learning |mga )?(?:${PART_NAMES})\\p{L}*):\\s+(.+)`, 'iu');

/** Below "1. Objectives: …", "2. Materials: …" is the next label. */
const isInListBelow = (label: string, line: string) =>
  LIST_ITEM.test(line) && !(LIST_ITEM.test(label) && line.includes(': '));

function readSections(lines: string[], topic: string): Section[] {
  const sections: Section[] = [];
  // The section is in the list as soon as it is opened, and lines are added to it afterwards
  // through the returned reference.
  const open = (heading: string, ...sentences: string[]) => {
    const section = { heading, sentences };
    sections.push(section);
    return section;
  };
  // Lines before the first heading collect under the topic.
  let lesson = open(topic);
  /** What a line of the lesson has behind its label, and the list below. Then the lesson goes on. */
  let labelled: Section | undefined;
  let labelLine = '';
  for (const line of lines) {
    const text = withoutLineMark(line);
    // Labels are looked for only while the current heading names no part itself. Under
    // "Assessment", a line such as "Activity: Draw a cell" stays an ordinary sentence.
    const [, label, behind] = (!isHeading(line) && !partOf(lesson) && LABELLED.exec(text)) || [];
    if (label) {
      labelled = open(label, ...sentencesIn(behind));
      labelLine = line;
    } else if (labelled && isInListBelow(labelLine, line)) labelled.sentences.push(text);
    else {
      // After "Objectives: Name the parts." and "- Draw a lens", a plain line ends the objectives
      // and goes to the section that was open before them.
      labelled = undefined;
      // When text changes to table rows or back, a new section opens under the same heading.
      // `contentTypeOf` sees a table only if every point has a bar, so the two must not mix.
      const { heading, sentences } = lesson;
      if (isHeading(line)) lesson = open(text.replace(/:$/, ''));
      else if (sentences.length && line.includes('|') !== sentences[0].includes('|'))
        lesson = open(heading, text);
      else sentences.push(...sentencesIn(text));
    }
  }
  // "I. Objectives: Name the parts" has its text behind it where nothing stands below.
  return sections.flatMap(section => {
    // A heading with nothing below or behind it is dropped, so the result can be empty, but no
    // section in it lacks sentences.
    const { heading, sentences } = section;
    const [, label, behind] = LABELLED.exec(heading) ?? [];
    if (sentences.length) return section;
    return label ? { heading: label, sentences: [behind] } : [];
  });
}

const LIST_TYPES = ['bullets', 'conceptBreakdown', 'imageGrid', 'caseStudy', 'quote'];

/**
 * The order of the tests matters: a single table row is a table and not a callout. `turn` is the
 * number of drafts made before this one, so plain lists go through the five types and then start
 * over. `points` must not be empty.
 */
function contentTypeOf(points: string[], turn: number): string {
  if (points.every(point => point.includes('|'))) return 'table';
  if (points.length === 1) return points[0].includes('=') ? 'equation' : 'callout';
  if (/myth|misconception/i.test(points[0])) return 'misconceptionAlert';
  if (points[0].endsWith('?')) return 'interactiveCheckpoint';
  return LIST_TYPES[turn % LIST_TYPES.length];
}

function draftsOf(sections: Section[], contentType?: string): Draft[] {
  const drafts: Draft[] = [];
  for (const { heading, sentences } of sections) {
    // Sentences are shared out evenly: five make slides of 3 and 2 instead of 4 and 1, and nine
    // make three slides of 3. For an empty section the size is NaN, but the loop doesn't run.
    const size = Math.ceil(sentences.length / Math.ceil(sentences.length / POINTS_PER_SLIDE));
    for (let start = 0; start < sentences.length; start += size) {
      const contentPoints = sentences.slice(start, start + size);
      const title = start ? `${heading} (continued)` : heading;
      drafts.push({
        title,
        contentPoints,
        contentType: contentType ?? contentTypeOf(contentPoints, drafts.length),
      });
    }
  }
  return drafts;
}

/** Sentences with their longest word blanked out. */
function questionsOn(sentences: string[]): Draft[] {
  // The questions are spread over the lesson: ten sentences give a step of 3 and the picks 0, 3
  // and 6. With fewer than three the step would be 0, hence the minimum of 1.
  const step = Math.max(1, Math.floor(sentences.length / MOST_QUESTIONS));
  const chosen = sentences.filter((_, index) => index % step === 0).slice(0, MOST_QUESTIONS);
  return chosen.flatMap((sentence, index) => {
    // Of several words with the same length the first is taken, as the sort is stable. A sentence
    // without letters or digits gives no question.
    const [answer] = (sentence.match(/[\p{L}\d]+/gu) ?? []).sort((a, b) => b.length - a.length);
    if (!answer) return [];
    const contentPoints = [sentence.replace(answer, '________')];
    return {
      title: `Fill in the Blank ${index + 1}`,
      contentPoints,
      contentType: 'bullets',
      answer,
      rationale: sentence,
    };
  });
}

export function sampleOutline(text: string, subject: string) {
  // Page marks and lines made only of rules or bars are dropped before the first line is taken as
  // the title.
  const lines = nonBlankLines(text).filter(line => !/^(--- Page \d+ ---|[-=|:\s]+)$/.test(line));
  // A plan that begins with its objectives has no title.
  if (LABELLED.test(withoutLineMark(lines[0] ?? ''))) lines.unshift(subject || 'Lesson');
  const first = withoutLineMark(lines[0] ?? text);
  // A PDF's page, or a pasted paragraph, arrives as one long line.
  const title = first.length > 100 ? first.split(/\s{2,}|(?<=[.?!])\s/)[0].slice(0, 100) : first;
  // The title is a prefix of the first line, so its length marks where the rest begins. That rest
  // goes back into the body, where wide gaps count as line breaks.
  const rest = first.slice(title.length).trim();
  const topicLine = lines.find(line => TOPIC_LINE.test(withoutLineMark(line)));
  const topic = topicLine ? withoutLineMark(topicLine).replace(TOPIC_LINE, '$1') : title;
  const body = joinWrapped([...(rest ? rest.split(/\s{2,}/) : []), ...lines.slice(1)]);
  const planSections = readSections(
    body.filter(line => line !== topicLine && !isForTheOffice(line) && !PLAN_HEAD.test(line)),
    topic,
  );
  // If filtering left no section with text, the deck is built from the topic and the unfiltered
  // lines, so there is still something to discuss.
  const sections = planSections.length
    ? planSections
    : [{ heading: topic, sentences: [topic, ...lines.slice(1).map(withoutLineMark)] }];

  // If every heading names a part, there are no discussion slides, but questions, headings and
  // takeaways still draw on all sections through `main`.
  const discussed = sections.filter(section => !partOf(section));
  const main = discussed.length ? discussed : sections;
  // Table rows, questions, lines with a one-word label and misconceptions are left out, since the
  // rest serve as sentences with a blank.
  const statements = main
    .flatMap(({ sentences }) => sentences)
    .filter(line => !/[|?]|^\p{L}+: |myth|misconception/iu.test(line));
  const headings = main.slice(0, POINTS_PER_SLIDE).map(({ heading }) => heading);
  const openings = main.slice(0, POINTS_PER_SLIDE).map(({ sentences }) => sentences[0]);
  /** What the plan has of a part. */
  const draftsFor = (part: Part, type?: string) =>
    draftsOf(
      sections.filter(section => partOf(section) === part),
      type,
    ).slice(0, 2);
  const orUsual = (drafts: Draft[], title: string, contentType: string, contentPoints: string[]) =>
    drafts.length ? drafts : [{ title, contentType, contentPoints }];

  const draftsBefore = {
    Objectives: orUsual(draftsFor('Objectives', 'numbered'), 'What We Will Learn', 'numbered', headings),
    Motivation: orUsual(draftsFor('Motivation'), 'Before We Begin', 'interactiveCheckpoint', [
      `What do you already know about "${topic}"?`,
      'Tell your partner one thing that you want to find out.',
    ]),
  };
  // Assessment has no stock slide and may stay empty, for instance when the lesson consists of
  // table rows only.
  const draftsAfter = {
    Activity: orUsual(draftsFor('Activity', 'stepByStep'), 'Your Turn', 'stepByStep', [
      'Choose one idea from the lesson.',
      'Explain it to a partner in your own words.',
      'Share an example with the class.',
    ]),
    Assessment: [...questionsOn(statements), ...draftsFor('Assessment', 'numbered')],
    Takeaways: orUsual(draftsFor('Takeaways', 'bullets'), 'Key Takeaways', 'bullets', openings),
    References: orUsual(draftsFor('References', 'bullets'), 'References', 'bullets', [
      `The lesson plan "${topic}"`,
    ]),
  };
  // The other parts take at most 15 slides: two each, and for Assessment three questions more. So
  // at least 10 remain for the discussion.
  const room = MOST_SLIDES - Object.values({ ...draftsBefore, ...draftsAfter }).flat().length;
  // The order of the keys is the order of the slides. Numbers are given after flattening, so they
  // run on without gaps across the parts.
  const slides = Object.entries({
    ...draftsBefore,
    Discussion: draftsOf(discussed).slice(0, room),
    ...draftsAfter,
  })
    .flatMap(([part, drafts]) => drafts.map(draft => ({ part, ...draft })))
    .map((draft, index) => ({
      slideNumber: index + 1,
      ...draft,
      speakerNotes: `Say: ${draft.contentPoints.join(' ')}\nAsk: Who can say this in their own words?`,
      visualDescription: /Assessment|References/.test(draft.part)
        ? ''
        : `An illustration of "${draft.title}" for a lesson on ${topic}`,
    }));
  return { topic, subject, originalWriters: SAMPLE_NOTICE, slides };
}
