import { authoredPages, masterPages, studentPages } from '../attempts/question-sets';
import { groupBy } from '../basics/group-by';
import { withoutInvisible } from '../basics/invisible';
import { byAlphabet } from '../basics/order';
import { type Lesson, questionItems } from '../lessons/lesson';
import { rosterIndex, type Student } from '../people/student';
import type { Question, QuestionType } from '../question-format/question';
import { gradeAttempt } from '../results/grading';
import { assignedSetOf, lessonIdOf, NO_ANSWER } from '../results/result-row';
import { gradedAnswersOf, summarizeResult } from '../results/result-summary';
import type { GradedAnswer, GradedList, Result } from '../results/result-types';

interface StudentDetail {
  lrn: string;
  name: string;
  gradeLevel: string;
  section: string;
  score: number;
  total: number;
  answers: { itemNumber: number; isCorrect: boolean }[];
}

interface ItemResponse {
  studentLrn: string;
  studentName: string;
  gradeLevel: string;
  section: string;
  isCorrect: boolean;
  /** of the whole result */
  score: number;
}

/** The strongest and the weakest 27 %, at least one each. Equal scores keep their order. */
export function upperAndLower<Item>(items: readonly Item[], scoreOf: (item: Item) => number) {
  const size = Math.max(1, Math.ceil((items.length * 27) / 100));
  const ranked = [...items].sort((a, b) => scoreOf(b) - scoreOf(a));
  return { size, upper: ranked.slice(0, size), lower: ranked.slice(-size) };
}

const capitals = (value: unknown): string =>
  String(value ?? '')
    .trim()
    .toUpperCase();

type StoredAnswer = Partial<
  Record<keyof GradedAnswer | 'studentAnswer' | 'answer' | 'correctAnswer', unknown>
>;

/** Answers of older files tell in several ways whether they are right. */
export function isAnswerCorrect(answer: StoredAnswer): boolean {
  const mark = String(answer.isCorrect ?? '').toLowerCase();
  if (mark === 'true' || mark === '1') return true;
  if (mark === 'false' || mark === '0') return false;
  const letter = capitals(answer.selectedLetter);
  const keyLetter = capitals(answer.correctLetter);
  if (letter && keyLetter) return letter === keyLetter;
  const given = capitals(answer.selected || answer.studentAnswer || answer.answer);
  return (
    given !== '' &&
    given !== capitals(NO_ANSWER) &&
    given === capitals(answer.correct || answer.correctAnswer)
  );
}

const difficultyLevel = (p: number): 'Very Easy' | 'Average' | 'Difficult' =>
  p > 0.8 ? 'Very Easy' : p >= 0.26 ? 'Average' : 'Difficult';

const discriminationLevel = (d: number): 'Excellent' | 'Good' | 'Fair' | 'Poor' =>
  d >= 0.4 ? 'Excellent' : d >= 0.3 ? 'Good' : d >= 0.2 ? 'Fair' : 'Poor';

interface Tally {
  itemNumber: number;
  question: string;
  correctAnswer: string;
  correctLetter: string;
  type: QuestionType;
  responses: ItemResponse[];
}

const countCorrect = (responses: readonly ItemResponse[]): number =>
  responses.filter(response => response.isCorrect).length;

export type ItemStatistic = ReturnType<typeof statisticOf>;

function statisticOf(tally: Tally) {
  const { responses } = tally;
  const correctCount = countCorrect(responses);
  // The share of correct responses
  const p = correctCount / responses.length;
  // A student has a response for each pair of a block. These must not end up in different groups.
  const students = [...groupBy(responses, ({ studentLrn }) => studentLrn).values()];
  const groups = upperAndLower(students, ([{ score }]) => score);
  const [upper, lower] = [groups.upper.flat(), groups.lower.flat()];
  const [upperGroupCorrect, lowerGroupCorrect] = [countCorrect(upper), countCorrect(lower)];
  const lead = upperGroupCorrect * lower.length - lowerGroupCorrect * upper.length;
  // How much better the strongest did than the weakest, from -1 to 1
  const d = lead / (upper.length * lower.length);
  return {
    ...tally,
    upperGroupCorrect,
    lowerGroupCorrect,
    correctCount,
    incorrectCount: responses.length - correctCount,
    totalResponses: responses.length,
    difficultyIndex: p,
    difficultyLevel: difficultyLevel(p),
    discriminationIndex: d,
    discriminationLevel: discriminationLevel(d),
    successRate: Math.round((correctCount * 100) / responses.length),
    needsRemedial: p < 0.6 || d < 0.2,
  };
}

const textKey = (question: unknown): string =>
  withoutInvisible(String(question ?? ''))
    .trim()
    .toLowerCase();

/** For each question that a student of this set is asked, in order, its place in the lesson as written. */
export function placesOfSet(lesson: Lesson, set: string): number[] {
  let place = 0;
  const pages = authoredPages(lesson).map(page => ({
    ...page,
    questions: (page?.questions ?? []).map(question => ({ ...question, place: place++ })),
  }));
  const pagesOfSet = studentPages({ ...lesson, _originalQuestionPages: pages }, set);
  const placeIn = (question: Question) => (question as Question & { place: number }).place;
  return pagesOfSet.flatMap(({ questions }) => questions.map(placeIn));
}

const isBlockEntry = (item: { type?: string } | null): boolean =>
  /^(matching|enumeration)/.test(item?.type ?? '');

/** For each place in the lesson the number of its item. All entries of a block have that of the last one. */
function numbersOfPlaces(questions: readonly Question[]): number[] {
  const numbers = questions.map((_, place) => place + 1);
  for (let place = questions.length - 2; place >= 0; place--) {
    const [question, next] = [questions[place], questions[place + 1]];
    const isNextOfBlock = isBlockEntry(next) && (next.pairIndex ?? next.itemIndex) !== 0;
    if (isNextOfBlock && textKey(next.question) === textKey(question?.question))
      numbers[place] = numbers[place + 1];
  }
  return numbers;
}

/**
 * Numbers the items of a lesson. Every set asks in another order, so a question is known by its text and has its place
 * in the lesson as written. Tests ask "Which statement is correct?" several times: these are told apart by their places,
 * or else by their keys. What the lesson doesn't ask comes behind it, each text as an item of its own.
 */
function itemNumbering(lesson: Lesson | undefined) {
  const pages = lesson?.questionPages?.length ? masterPages(lesson) : [lesson ?? { questions: [] }];
  const questions = pages.flatMap(page => page.questions ?? []);
  const texts = questions.map(item => textKey(item?.question));
  const numbers = numbersOfPlaces(questions);
  const placesWith = groupBy([...texts.keys()], place => texts[place]);
  const graded = gradeAttempt({ questionPages: [], questions }, {}).answers;
  const keys = graded.map(({ correct }) => textKey(correct));
  /** of items that the lesson doesn't ask */
  const otherNumbers = new Map<string, number>();
  const placesBySet = new Map<string, number[]>();
  const isKnown = (text: string) => text !== '' && placesWith.has(text);

  /** Where this result's answers stand in the lesson, if all questions that it still has are where they were. */
  function placesOf(result: Result, answers: GradedList): number[] | undefined {
    if (!lesson || String(lesson.id) !== lessonIdOf(result)) return;
    const set = assignedSetOf(result);
    const places = placesBySet.get(set) ?? placesOfSet(lesson, set);
    placesBySet.set(set, places);
    const stillAsked = answers.flatMap((answer, index) => (isKnown(textKey(answer?.question)) ? index : []));
    const isInPlace = stillAsked.every(index => texts[places[index]] === textKey(answers[index].question));
    const isSure = stillAsked.length > 0 || answers.length === 1;
    return answers.length === places.length && isInPlace && isSure ? places : undefined;
  }

  /** With another key it is no new wording, but another question in the place of the old one. Essays have no key. */
  const hasKeyOf = (place: number, answer: GradedAnswer) =>
    answer?.type !== 'essay' && (!keys[place] || !answer?.correct || keys[place] === textKey(answer.correct));

  return (result: Result, answers: GradedList): number[] => {
    const single = answers.filter(answer => answer && !isBlockEntry(answer));
    const timesAsked = groupBy(single, answer => textKey(answer.question));
    const places = placesOf(result, answers);
    return answers.map((answer, index) => {
      const text = textKey(answer?.question);
      const placesWithText = isKnown(text) ? placesWith.get(text)! : [];
      const isRepeated =
        new Set(placesWithText.map(place => numbers[place])).size > 1 ||
        (timesAsked.get(text)?.length ?? 0) > 1;
      if (placesWithText.length && !isRepeated) return numbers[placesWithText[0]];
      const place = places?.[index];
      if (place !== undefined && (placesWithText.length || hasKeyOf(place, answer))) return numbers[place];
      const placeWithKey = placesWithText.find(place => hasKeyOf(place, answer));
      if (placeWithKey !== undefined) return numbers[placeWithKey];
      const key = text
        ? `${text}${isRepeated ? `\n${textKey(answer.correct)}` : ''}`
        : `question ${index + 1}`;
      if (!otherNumbers.has(key)) otherNumbers.set(key, texts.length + otherNumbers.size + 1);
      return otherNumbers.get(key)!;
    });
  };
}

/** Results that outlive their lesson are given another one of its title, which may ask something else. */
function isLessonOf([first]: readonly Result[], lesson: Lesson): boolean {
  const texts = new Set(questionItems(lesson).map(item => textKey(item?.question)));
  return (
    lessonIdOf(first) === String(lesson.id) ||
    gradedAnswersOf(first).some(answer => texts.has(textKey(answer?.question)))
  );
}

export type ItemAnalysisData = ReturnType<typeof analyzeItems>;

/** The items of one lesson over its completed results. A scored essay is right if it has all its points. */
export function analyzeItems(
  results: readonly Result[],
  lesson: Lesson | undefined,
  students: readonly Student[],
  withEssays = false,
) {
  const numbersOf = itemNumbering(
    lesson && results.length && isLessonOf(results, lesson) ? lesson : undefined,
  );
  const inRoster = rosterIndex(students);

  const tallies = new Map<number, Tally>();
  const studentDetails: StudentDetail[] = [];
  for (const result of results) {
    const summary = summarizeResult(result, lesson);
    const answers: GradedList = summary.answers;
    if (!answers.length) continue;
    const student = inRoster(result.studentLrn);
    const detail: StudentDetail = {
      lrn: result.studentLrn,
      name: result.studentName || student?.name || 'Unknown',
      gradeLevel: student?.gradeLevel || 'No Grade',
      section: student?.section || 'No Section',
      score: summary.count,
      total: summary.total || answers.length,
      answers: [],
    };
    studentDetails.push(detail);

    const { lrn: studentLrn, name: studentName, gradeLevel, section, score } = detail;
    const numbers = numbersOf(result, answers);
    /** the items that no earlier result has answered */
    const newItems = new Set<number>();
    answers.forEach((answer, index) => {
      if (!answer || (answer.type === 'essay' && !withEssays)) return;
      const itemNumber = numbers[index];
      // Essays of attempts that the dashboard ended are marked right until somebody has read them.
      const isCorrect = isAnswerCorrect(answer) && (answer.type !== 'essay' || Boolean(answer.essayScore));
      const tally: Tally = tallies.get(itemNumber) ?? {
        itemNumber,
        question: answer.question || `Question ${itemNumber}`,
        correctAnswer: answer.correct || (answer as { correctAnswer?: string }).correctAnswer || '',
        correctLetter: answer.correctLetter || '',
        type: answer.type,
        responses: [],
      };
      // Each pair of a matching block has a letter of its own.
      if (newItems.has(itemNumber) && answer.type === 'matching-item')
        tally.correctAnswer += `, ${answer.correct}`;
      if (!tallies.has(itemNumber)) newItems.add(itemNumber);
      tallies.set(itemNumber, tally);
      tally.responses.push({ studentLrn, studentName, gradeLevel, section, isCorrect, score });
      detail.answers.push({ itemNumber, isCorrect });
    });
  }

  const items = [...tallies.values()].map(statisticOf).sort((a, b) => a.itemNumber - b.itemNumber);
  const mean = (value: (item: ItemStatistic) => number) =>
    items.length ? items.reduce((sum, item) => sum + value(item), 0) / items.length : 0;
  return {
    totalStudents: results.length,
    totalItems: items.length,
    items,
    remedialItems: items.filter(item => item.needsRemedial).sort((a, b) => a.successRate - b.successRate),
    studentDetails: studentDetails.sort((a, b) => byAlphabet(a.name, b.name)),
    averageDifficulty: mean(item => item.difficultyIndex),
    averageDiscrimination: mean(item => item.discriminationIndex),
  };
}
