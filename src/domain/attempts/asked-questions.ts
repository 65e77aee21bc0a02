import { hashStringSeed } from '../basics/seeded-random';
import { fromJson, isMap } from '../basics/wire';
import type { Lesson } from '../lessons/lesson';
import type { Question, QuestionPage } from '../question-format/question';
import { ASKED, assignedSetOf } from '../results/result-row';
import type { Result } from '../results/result-types';
import { firstUnsetIndex, isLocked, isQuestionAnswered, type LockMap, lessonQuestions } from './attempt';
import { authoredPages, studentPages } from './question-sets';
import type { Progress } from './reconcile';

type Lists = Partial<Lesson>;

/** A question's mark begins with its text and its choices, which are what students read. Its key comes last. */
const MARK_LENGTH = 7;
const TEXT_LENGTH = 3;
const READ_LENGTH = 5;

/** Saving an imported lesson tidies the blanks in its texts, which makes no question another one. */
function hash(length: number, parts: unknown[]): string {
  const text = JSON.stringify(parts)
    .replace(/(\\n|\s)+/g, ' ')
    .replace(/ ?" ?/g, '"');
  return (hashStringSeed(text) >>> 0).toString(36).padStart(length, '0').slice(-length);
}

type Share = 'text' | 'choices' | 'key';

/**
 * The shares of the mark that a field changes. Of two questions with the same key, what each asks for must stand in the
 * choices. Fields without a share follow from the others, or are neither asked nor graded.
 */
const SHARES: Record<keyof Question, Share[]> = {
  question: ['text'],
  leftItem: ['text'],
  leftItems: ['text'],
  pairs: ['text'],
  itemIndex: ['text', 'choices'],
  options: ['choices'],
  rightItems: ['choices'],
  type: ['key'],
  correctAnswer: ['key'],
  answer: ['key'],
  answers: ['key'],
  acceptableAnswers: ['key'],
  allValidAnswers: ['key'],
  pairIndex: [],
  totalPairs: [],
  allLeftItems: [],
  allAnswers: [],
  totalItems: [],
  correctAnswers: [],
  additionalAnswers: [],
  points: [],
  minWords: [],
  page: [],
};
const FIELDS = Object.keys(SHARES) as (keyof Question)[];

function markOf(question: Question): string {
  const valuesOf = (share: Share) =>
    FIELDS.filter(field => SHARES[field].includes(share)).map(field => question[field]);
  // Half of all statements are true: that alone makes no two of them the same.
  const statement = question.type === 'true-false' && question.question;
  return (
    hash(TEXT_LENGTH, valuesOf('text')) +
    hash(READ_LENGTH - TEXT_LENGTH, valuesOf('choices')) +
    hash(MARK_LENGTH - READ_LENGTH, [statement, ...valuesOf('key')])
  );
}

const marksIn = (questions: Question[]) => questions.map(markOf).join('');

const marks = new WeakMap<QuestionPage[], Record<string, string>>();

/** The marks of all questions that a student of this set is asked, in order. */
function marksOf(lesson: Lists, set: string): string {
  const pages = authoredPages(lesson);
  const marksBySet = marks.get(pages) ?? {};
  marks.set(pages, marksBySet);
  // The code decides the order of a set.
  const order = `${lesson.code} ${set}`;
  marksBySet[order] ??= marksIn(studentPages(lesson, set).flatMap(({ questions }) => questions));
  return marksBySet[order];
}

/**
 * The locks as an attempt's row holds them, with the marks of the questions up to the last one answered. They stand
 * here because the platform stores no field that it doesn't know, and whoever reads locks looks for positions only.
 */
export function locksWithMarks(lesson: Lists, { answers, locks, set }: Progress): LockMap {
  const allMarks = marksOf(lesson, set);
  let count = allMarks.length / MARK_LENGTH;
  while (count && !isLocked(locks, count - 1) && !isQuestionAnswered(answers, count - 1)) count--;
  return { ...locks, [ASKED]: allMarks.slice(0, count * MARK_LENGTH) };
}

type Part = (mark: string) => string;

/** The same question, also when its key was mended. Two that read the same are told apart by their keys. */
const READS_THE_SAME: Part[] = [mark => mark, mark => mark.slice(0, READ_LENGTH)];
/** Its text or a choice was mended: the rest, with the key, is still the same. */
const MENDED: Part[] = [
  mark => mark.slice(TEXT_LENGTH),
  mark => mark.slice(0, TEXT_LENGTH) + mark.slice(READ_LENGTH),
];

/** Where the questions of one list stand in another. Each of the `parts` finds some of those still missing. */
function placesIn(marksNow: string, marksThen: string, parts: Part[]): (number | undefined)[] {
  const split = (list: string) => list.match(new RegExp(`.{${MARK_LENGTH}}`, 'g')) ?? [];
  const unmatched: (string | null)[] = split(marksNow);
  const places: (number | undefined)[] = split(marksThen).map(() => undefined);
  for (const part of parts) {
    split(marksThen).forEach((mark, index) => {
      if (places[index] !== undefined) return;
      const place = unmatched.findIndex(other => other !== null && part(other) === part(mark));
      if (place < 0) return;
      places[index] = place;
      unmatched[place] = null;
    });
  }
  return places;
}

type Places = ReturnType<typeof placesIn>;

function moveKeys(map: Record<string, unknown>, places: Places): Record<string, unknown> {
  const entries = Object.entries(map).flatMap(([key, value]) => {
    const [, name = '', index, box] = /^(question-)?(\d+)(.*)$/.exec(key) ?? [];
    const place = places[Number(index)];
    return place === undefined ? [] : [[name + place + box, value]];
  });
  return Object.fromEntries(entries);
}

function moveItems(list: unknown[], places: Places): unknown[] {
  const movedItems: unknown[] = [];
  places.forEach((place, index) => {
    if (place !== undefined) movedItems[place] = list[index];
  });
  return movedItems;
}

/** Answers and locks count the questions of a set. */
export type AnswersOfAttempt = Pick<Result, 'answers' | 'lockedAnswers' | 'assignedSet'>;

/**
 * The answers and locks of an attempt where their questions stand in this lesson: the teacher may have taken some out,
 * moved or added some since they were given. Attempts that don't tell what they were asked stay as they are.
 */
export function alignAnswers<Attempt extends AnswersOfAttempt>(
  attempt: Attempt,
  lesson: Lists | null | undefined,
): Attempt {
  const locks = fromJson(attempt.lockedAnswers);
  const marksThen = isMap(locks) && locks[ASKED];
  if (!lesson || typeof marksThen !== 'string') return attempt;
  const set = assignedSetOf(attempt);
  const marksNow = marksOf(lesson, set);
  if (marksNow.startsWith(marksThen)) return attempt;
  const places = placesIn(marksNow, marksThen, [...READS_THE_SAME, ...MENDED]);
  const { answers } = attempt;
  const movedLocks = moveKeys(locks as LockMap, places);
  const questions = lessonQuestions({ questionPages: studentPages(lesson, set) });
  // A new question can come before the one where the student was.
  const next = questions[firstUnsetIndex(movedLocks, questions.length)] ?? questions.at(-1);
  return {
    ...attempt,
    currentPage: next?.pageNumber,
    answers: isMap(answers) ? moveKeys(answers, places) : moveItems([...answers], places),
    lockedAnswers: JSON.stringify({ ...movedLocks, [ASKED]: marksNow }),
  };
}

const questionsOf = (lesson: Lists) => authoredPages(lesson).flatMap(page => page?.questions ?? []);

/** A lesson that a student was asked, with the keys that its questions have now. */
export function withKeysOf(lessonNow: Lists, askedLesson: Lesson): Lesson {
  const questionsNow = questionsOf(lessonNow);
  const places = placesIn(marksIn(questionsNow), marksIn(questionsOf(askedLesson)), READS_THE_SAME).values();
  const withKey = (question: Question) => questionsNow[places.next().value ?? -1] ?? question;
  const pages = authoredPages(askedLesson).map(page => ({
    ...page,
    questions: (page?.questions ?? []).map(withKey),
  }));
  return { ...askedLesson, questionPages: null, _originalQuestionPages: pages };
}
