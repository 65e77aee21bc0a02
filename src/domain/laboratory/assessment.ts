import { generateHash } from '../basics/seeded-random';
import { isMap, rowsIn } from '../basics/wire';
import type { Question, QuestionType } from '../question-format/question';
import { comparable, gradeQuestion } from '../results/grading-rules';
import type { Id } from './records';

/** Matching and enumeration items keep the fields that their parser gives them. */
export interface LabAssessmentQuestion extends Question {
  /** the key as text; for multiple choice, the text of the right option */
  answer: string;
}

export interface LabAssessment {
  id: Id;
  lab_code_id: Id;
  title: string;
  passing_score: number | null;
  questions: LabAssessmentQuestion[];
}

export const pointsOf = (question: Question): number => Number(question.points) || 1;

export const passingScoreOf = (record?: { passing_score?: number | null } | null): number =>
  Number(record?.passing_score) || 75;

export const sameAnswer = (a: string, b: string): boolean => comparable(a) === comparable(b);

/** Whether a typed answer is one of those that the key names: "Tempo / Pace" has two. */
export const isAccepted = (typed: string, answer: string): boolean =>
  gradeQuestion({ type: 'identification', question: '', answer }, typed).isCorrect;

function readQuestion(value: Record<string, unknown>): LabAssessmentQuestion {
  const { options, ...question } = value;
  return {
    ...question,
    type: (value.type as Question['type']) || 'multiple-choice',
    question: String(value.question ?? ''),
    answer: String(value.answer ?? ''),
    ...(Array.isArray(options) && { options: options.map(String) }),
  };
}

/** The assessment of a reply, or null. Questions that are no list count as none. */
export function readAssessment(value: unknown): LabAssessment | null {
  if (!isMap(value)) return null;
  const questions = rowsIn(value.questions).map(readQuestion);
  return { ...(value as unknown as LabAssessment), questions };
}

/** Equal for the items that one matching or enumeration question was split into. */
export const groupOf = ({ question, options, rightItems, allValidAnswers }: Question): string =>
  JSON.stringify([question, options, rightItems, allValidAnswers]);

/** Two options may differ in a capital or an exponent alone: "Cm7" is not "CM7". */
export const isRightOption = (
  option: string,
  { options, answer }: Pick<LabAssessmentQuestion, 'options' | 'answer'>,
): boolean => (options?.includes(answer) ? option === answer : sameAnswer(option, answer));

type Rule = (question: LabAssessmentQuestion, answer: string, counted: Set<string>) => boolean;

const asInLessons: Rule = (...graded) => gradeQuestion(...graded).isCorrect;

/** The key of a choice is one option's text, in which a slash separates nothing. */
const sameText: Rule = (question, answer) => sameAnswer(answer, question.answer);

const RULES: Record<QuestionType, Rule> = {
  'multiple-choice': (question, answer) => isRightOption(answer, question),
  'true-false': sameText,
  matching: asInLessons,
  'matching-item': asInLessons,
  identification: asInLessons,
  'fill-blanks': asInLessons,
  enumeration: asInLessons,
  'enumeration-item': asInLessons,
  essay: () => true,
};

/** `answers` are keyed by the position of their question, and as they were typed: lessons' rules allow for phones. */
export function scoreAnswers(
  questions: LabAssessmentQuestion[],
  answers: Record<number, string>,
): { score: number; total: number } {
  const counted = new Set<string>();
  let score = 0;
  let total = 0;
  for (const [position, question] of questions.entries()) {
    total += pointsOf(question);
    const answer = answers[position];
    if (answer?.trim() && (RULES[question.type] ?? sameText)(question, answer, counted))
      score += pointsOf(question);
  }
  return { score, total };
}

/** What a student reads of a question. Only one of the editors names the options of a true-or-false question. */
const wordingOf = ({ type, question, options, leftItem, rightItems, itemIndex }: Question): string =>
  JSON.stringify([question, type !== 'true-false' && options, leftItem, rightItems, itemIndex]);

/** Among the answers of a try, this name holds the marks of its questions. */
export const ASKED = 'asked';

/** One for a whole set: a word mended in its directions would change the mark of every item. */
export function marksOf(questions: LabAssessmentQuestion[]): string {
  const marks = new Map(questions.map(question => [groupOf(question), generateHash(wordingOf(question))]));
  return [...marks.values()].join(' ');
}

/** Whether these are the marks of one quiz: mended questions make no other. */
export function isSameQuiz(marks: string, otherMarks: string): boolean {
  const [one, other] = [marks, otherMarks].map(text => text.split(' '));
  return one.filter(mark => other.includes(mark)).length * 2 >= Math.max(one.length, other.length);
}

/**
 * Whether a try with these marks was at this assessment: a laboratory has only one, which its teacher changes for the next
 * quiz. Tries from before there were marks count.
 */
export const isTryAt = (questions: LabAssessmentQuestion[], asked: unknown): boolean =>
  typeof asked !== 'string' || isSameQuiz(asked, marksOf(questions));

/** The questions that a student was asked, with the keys that they have now. */
export function withKeysOf(
  currentQuestions: LabAssessmentQuestion[],
  askedQuestions: LabAssessmentQuestion[],
): LabAssessmentQuestion[] {
  const unmatched = [...currentQuestions];
  return askedQuestions.map(question => {
    const at = unmatched.findIndex(other => wordingOf(other) === wordingOf(question));
    return at < 0 ? question : unmatched.splice(at, 1)[0];
  });
}

/**
 * Answers, keyed by position, where their questions stand in the list of now. The teacher may have put others before
 * them, or mended words. What has another wording but its old place, type and key is the same question if the quiz is
 * the same, with none added or removed, or else if its neighbours are. The items of a set share their neighbours.
 */
export function moveAnswers<Answer>(
  answers: Record<string, Answer>,
  asked: LabAssessmentQuestion[],
  current: LabAssessmentQuestion[],
): Record<string, Answer> {
  const [askedWordings, currentWordings] = [asked.map(wordingOf), current.map(wordingOf)];
  const isOnlyReworded = asked.length === current.length && isSameQuiz(marksOf(asked), marksOf(current));
  const sets = asked.map(groupOf);
  const hasSameNeighbours = (at: number) => {
    const [first, end] = [sets.indexOf(sets[at]), sets.lastIndexOf(sets[at]) + 1];
    const isSame = (neighbour: number) => currentWordings[neighbour] === askedWordings[neighbour];
    return end - first < asked.length && isSame(first - 1) && isSame(end);
  };
  const isReworded = (at: number) =>
    !askedWordings.includes(currentWordings[at]) &&
    current[at]?.type === asked[at].type &&
    current[at].answer === asked[at].answer &&
    (isOnlyReworded || hasSameNeighbours(at));
  const positionNow = (at: number) => {
    if (currentWordings[at] === askedWordings[at]) return at;
    const position = currentWordings.indexOf(askedWordings[at]);
    return position < 0 && isReworded(at) ? at : position;
  };
  const moved = asked.flatMap((_, at) =>
    at in answers && positionNow(at) >= 0 ? [[positionNow(at), answers[at]]] : [],
  );
  return Object.fromEntries(moved);
}
