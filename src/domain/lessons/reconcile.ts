import { parseLessonEndDate, parseLessonStartDate } from '../basics/dates';
import { isMap } from '../basics/wire';
import type { QuestionPage } from '../question-format/question';
import {
  flatList,
  pagesWithText,
  pageTypeOf,
  parsePage,
  questionTexts,
} from '../question-format/question-types';
import { type Lesson, type LessonDocument, type LessonVideo, pagesOf } from './lesson';
import { LESSON_FIELDS } from './lesson-fields';

/** `here` is the version of this page, `there` the one on the platform. Both go back to the one that was `loaded`. */
export type Side = 'here' | 'there';

/** A part of a lesson that was changed here and elsewhere, and differently. */
export interface LessonConflict {
  part: string;
  here: string;
  there: string;
}

export interface ReconciledLesson {
  /** What stands there now, with what was changed here over it. */
  lesson: Lesson;
  /** what both sides changed; they stay listed once the teacher has chosen */
  conflicts: LessonConflict[];
  /** The parts that were changed elsewhere only, and stay so, with what short ones say now. */
  fromThere: string[];
}

const inOrder = (_: string, value: unknown) =>
  isMap(value) ? Object.fromEntries(Object.entries(value).sort(([a], [b]) => (a < b ? -1 : 1))) : value;

/** The same for equal values: neither the order of fields nor blanks around a text make a difference. */
export const textOf = (value: unknown): string =>
  JSON.stringify(typeof value === 'string' ? value.trim() : value || 0, inOrder);

interface Entry<T> {
  item: T;
  /** by which it is recognised */
  text: string;
}

interface Weighed<T> {
  item: T;
  isConflict?: boolean;
  isFromThere?: boolean;
}

function weigh<T>(loaded: string, here: Entry<T>, there: Entry<T>, winner: Side): Weighed<T> {
  if (here.text === there.text || there.text === loaded) return here;
  if (here.text === loaded) return { item: there.item, isFromThere: true };
  return { item: winner === 'here' ? here.item : there.item, isConflict: true };
}

interface Aligned<T> {
  /** each loaded entry as it is in the list; undefined where it was removed */
  entries: (Entry<T> | undefined)[];
  /** what was added before the first loaded entry, then after each of them */
  added: Entry<T>[][];
}

/** Finds the loaded entries in a list. What stands between two unchanged ones was changed, in that order. */
function align<T>(loaded: Entry<T>[], list: Entry<T>[]): Aligned<T> {
  const entries: Aligned<T>['entries'] = loaded.map(() => undefined);
  const added: Entry<T>[][] = [[], ...loaded.map(() => [])];
  let [place, next] = [0, 0];
  const takeChanged = (loadedEnd: number, listEnd: number) => {
    while (place < loadedEnd && next < listEnd) entries[place++] = list[next++];
    added[place].push(...list.slice(next, listEnd));
  };
  for (const [index, { text }] of loaded.entries()) {
    const unchanged = list.findIndex((entry, at) => at >= next && entry.text === text);
    if (unchanged < 0) continue;
    takeChanged(index, unchanged);
    entries[index] = list[unchanged];
    [place, next] = [index + 1, unchanged + 1];
  }
  takeChanged(loaded.length, list.length);
  return { entries, added };
}

interface Merged<T> {
  item: T;
  conflicts: LessonConflict[];
  isFromThere: boolean;
}

/** How the teacher is told of the entries of a list. */
interface Words<T> {
  part: (place: number, loaded: T) => string;
  /** what tells an entry from its other version */
  words: (item: T, other?: T) => string;
  /** Puts together what both have changed, where an entry has parts of its own. */
  merge?: (loaded: T, here: T, there: T, place: number, winner: Side) => Merged<T> | undefined;
}

function mergeLists<T>(
  loaded: Entry<T>[],
  here: Entry<T>[],
  there: Entry<T>[],
  winner: Side,
  { part, words, merge }: Words<T>,
) {
  const [alignedHere, alignedThere] = [align(loaded, here), align(loaded, there)];
  const merged = { items: [] as T[], conflicts: [] as LessonConflict[], isFromThere: false };
  const removed = { item: undefined, text: '' };
  const wordsOf = (item?: T, other?: T) => (item === undefined ? 'removed' : words(item, other));

  function mergeEntry(place: number): void {
    const [loadedEntry, entryHere, entryThere] = [
      loaded[place - 1],
      alignedHere.entries[place - 1],
      alignedThere.entries[place - 1],
    ];
    const verdict = weigh<T | undefined>(
      loadedEntry.text,
      entryHere ?? removed,
      entryThere ?? removed,
      winner,
    );
    const mergedParts =
      verdict.isConflict && entryHere && entryThere
        ? merge?.(loadedEntry.item, entryHere.item, entryThere.item, place, winner)
        : undefined;
    const { item, isFromThere } = mergedParts ?? verdict;
    if (item !== undefined) merged.items.push(item);
    merged.isFromThere ||= Boolean(isFromThere);
    if (mergedParts) merged.conflicts.push(...mergedParts.conflicts);
    else if (verdict.isConflict) {
      merged.conflicts.push({
        part: part(place, loadedEntry.item),
        here: wordsOf(entryHere?.item, entryThere?.item),
        there: wordsOf(entryThere?.item, entryHere?.item),
      });
    }
  }

  for (let place = 0; place <= loaded.length; place++) {
    if (place) mergeEntry(place);
    const addedHere = [...alignedHere.added[place]];
    for (const entry of alignedThere.added[place]) {
      // The same on both sides is one thing, as when only the reply to an earlier save was lost.
      const twin = addedHere.findIndex(({ text }) => text === entry.text);
      merged.isFromThere ||= twin < 0;
      merged.items.push((twin < 0 ? entry : addedHere.splice(twin, 1)[0]).item);
    }
    merged.items.push(...addedHere.map(({ item }) => item));
  }
  return merged;
}

/** A platform may write dates in another way than it was sent them. */
const times = ({ startDate, endDate }: Lesson) => [
  parseLessonStartDate(startDate)?.getTime(),
  parseLessonEndDate(endDate)?.getTime(),
];

const range = ({ startDate, endDate }: Lesson) =>
  [startDate, endDate].map(date => date?.replace('T', ' ') || 'no date').join(' to ');

interface Part {
  part: string;
  names: (keyof Lesson)[];
  value: (lesson: Lesson) => unknown;
  words: (lesson: Lesson) => string;
}

/** Dates go together: one side's start with the other's end could be no time at all. */
const PARTS: Part[] = [
  ...LESSON_FIELDS.map(([name, { label, unit = '' }]) => ({
    part: label,
    names: [name],
    value: (lesson: Lesson) => lesson[name],
    words: (lesson: Lesson) => `${lesson[name]} ${unit}`.trim(),
  })),
  { part: 'Duration', names: ['startDate', 'endDate'], value: times, words: range },
  { part: 'Status', names: ['status'], value: ({ status }) => status, words: ({ status }) => status },
];

interface List<T> extends Words<T> {
  read: (lesson: Lesson) => Entry<T>[];
}

const entriesOf = <T>(items: T[] | undefined): Entry<T>[] =>
  (items ?? []).map(item => ({ item, text: textOf(item) }));

const VIDEOS: List<LessonVideo> = {
  part: place => `Video ${place}`,
  read: ({ videos }) => entriesOf(videos),
  words: ({ title }) => title,
};

const DOCUMENTS: List<LessonDocument> = {
  part: place => `Document ${place}`,
  read: ({ documents }) => entriesOf(documents),
  words: ({ name }) => name,
};

/**
 * Pages are recognised by their text, which is what people edit: what it reads as can differ between releases.
 * Those without text, and the questions of a lesson without pages, are compared as the editor shows them.
 */
const pageEntries = (lesson: Lesson): Entry<QuestionPage>[] =>
  pagesOf(lesson).flatMap(source =>
    pagesWithText([source]).map(shown => ({
      item: source.questionsText?.trim() ? source : { ...shown, questionsText: '' },
      text: textOf([shown.type, shown.questionsText?.replace(/\r\n?/g, '\n').trim()]),
    })),
  );

const linesOf = (text = '') => text.split('\n').map(line => line.trim());

/** The lines that only the first of two texts has. */
function ownLines(text?: string, other?: string): string[] {
  const otherLines = new Set(['', ...linesOf(other)]);
  return linesOf(text).filter(line => !otherLines.has(line));
}

/** Two people often work on one page, each on questions of their own. */
function mergePages(
  loaded: QuestionPage,
  here: QuestionPage,
  there: QuestionPage,
  place: number,
  winner: Side,
): Merged<QuestionPage> | undefined {
  const versions = [loaded, here, there];
  const type = pageTypeOf(here.type);
  if (!versions.every(page => page.questionsText?.trim() && pageTypeOf(page.type) === type)) return undefined;
  const [textsLoaded, textsHere, textsThere] = versions.map(page =>
    entriesOf(questionTexts(page.questionsText!)),
  );
  const { items, ...merged } = mergeLists(textsLoaded, textsHere, textsThere, winner, {
    part: (_, text) => `Page ${place}, “${linesOf(text)[0]}”`,
    words: (text, other) => ownLines(text, other).join(', ') || linesOf(text).join(', '),
  });
  if (!items.length) return undefined;
  // A question that both have moved is in the merged list twice. The second one goes.
  const timesIn = (list: Entry<string>[], text: string) => list.filter(({ item }) => item === text).length;
  const isExtra = (text: string, place: number) =>
    items.indexOf(text) < place && timesIn(textsHere, text) < 2 && timesIn(textsThere, text) < 2;
  const questionsText = items.filter((text, place) => !isExtra(text, place)).join('\n\n');
  return { ...merged, item: { ...here, questionsText, questions: parsePage(type, questionsText) } };
}

const PAGES: List<QuestionPage> = {
  part: place => `Page ${place}`,
  read: pageEntries,
  words(page, other) {
    const { length } = page.questions;
    const [line] = other ? ownLines(page.questionsText, other.questionsText) : [];
    return `${length} ${length === 1 ? 'question' : 'questions'}${line ? `, with “${line}”` : ''}`;
  },
  merge: mergePages,
};

/**
 * Weighs a lesson as it was loaded, as it was changed here, and as it stands there now. Every way of writing a
 * stored lesson goes by it:
 * - what was not changed here stays as it stands there, the questions one by one;
 * - what both sides changed, and differently, is a conflict: `winner` has its way, once a person has chosen.
 */
export function reconcileLesson(
  loaded: Lesson,
  here: Lesson,
  there: Lesson,
  winner: Side = 'here',
): ReconciledLesson {
  const lesson = { ...here, id: there.id, createdAt: there.createdAt };
  const conflicts: LessonConflict[] = [];
  const fromThere: string[] = [];

  for (const { part, names, value, words } of PARTS) {
    const entry = (from: Lesson) => ({ item: from, text: textOf(value(from)) });
    const { item, isConflict, isFromThere } = weigh(entry(loaded).text, entry(here), entry(there), winner);
    for (const name of names) Object.assign(lesson, { [name]: item[name] });
    if (isConflict) conflicts.push({ part, here: words(here), there: words(there) });
    if (isFromThere) fromThere.push(`${part} (${words(there)})`);
  }

  function mergeOf<T>(name: string, list: List<T>): T[] | null {
    const entriesHere = list.read(here);
    const merged = mergeLists(list.read(loaded), entriesHere, list.read(there), winner, list);
    conflicts.push(...merged.conflicts);
    if (merged.isFromThere) fromThere.push(name);
    const isSameAsHere =
      merged.items.length === entriesHere.length &&
      merged.items.every((item, at) => item === entriesHere[at].item);
    return isSameAsHere ? null : merged.items;
  }

  lesson.videos = mergeOf('Videos', VIDEOS) ?? here.videos;
  lesson.documents = mergeOf('Documents', DOCUMENTS) ?? here.documents;
  const pages = mergeOf('Questions', PAGES)?.map((page, index) => ({ ...page, pageNumber: index + 1 }));
  if (pages) Object.assign(lesson, { questionPages: pages, questions: flatList(pages) });
  return { lesson, conflicts, fromThere };
}
