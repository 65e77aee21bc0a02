import { fromJson, isMap, toNumber } from '../basics/wire';
import { type Lesson, questionItems } from '../lessons/lesson';
import type { Question } from '../question-format/question';
import { gradeQuestion } from './grading-rules';
import type { AnswerMap, GradedAnswer, GradedList } from './result-types';

export { normalizeEnumAnswer } from './grading-rules';

type Questions = Pick<Lesson, 'questions' | 'questionPages'>;

/** Grades every question with what stands under the first present of the keys that lead to its position. */
function gradeAll(lesson: Questions, answers: AnswerMap, prefixes: string[]): GradedAnswer[] {
  const counted = new Set<string>();
  return questionItems(lesson).map((question, index) => {
    const prefix = prefixes.find(name => Object.hasOwn(answers, name + index));
    const answer = prefix === undefined ? '' : answers[prefix + index];
    return gradeQuestion(question ?? ({} as Question), answer, counted);
  });
}

/** Grades the attempt that runs on this page; the lesson carries the student's own pages. */
export function gradeAttempt(lesson: Questions, answers: AnswerMap) {
  const graded = gradeAll(lesson, answers, ['question-', 'q_', 'question_', '']);
  return { answers: graded, correct: graded.filter(answer => answer.isCorrect).length };
}

/**
 * The graded list of stored answers. A list stands as it was graded; a map is graded now, so `lesson` must
 * carry the pages in the order in which the student saw them.
 */
export function gradeAndNormalizeAnswers(rawAnswers: unknown, lesson?: Questions | null): GradedAnswer[] {
  const answers = fromJson(rawAnswers);
  if (Array.isArray(answers)) return answers;
  if (!isMap(answers) || !lesson) return [];

  // Older attempts have other names before the underscore; the last of them counts.
  const byEnding: AnswerMap = {};
  for (const [key, answer] of Object.entries(answers)) {
    const ending = /_\d+$/.exec(key);
    if (ending) byEnding[ending[0]] = answer;
  }
  return gradeAll(lesson, { ...answers, ...byEnding }, ['question-', '', 'q_', '_']);
}

export const toTwoDecimals = (count: number): number => Math.round(count * 100) / 100;

/** Halves round up. The count is made whole hundredths first: 2.3 × 100 is 229.99… in floating point. */
export const percentage = (count: number, total: number): number =>
  total ? Math.round(Math.round(count * 100) / total) : 0;

export const essayPoints = (answer: Pick<GradedAnswer, 'points'>): number =>
  typeof answer.points === 'number' && answer.points > 0 ? answer.points : 10;

/** Sums a graded list; the numbers stored with the result stand in when nothing in it is graded. */
export function calculateScoreFromAnswers(
  answers: unknown,
  fallback?: { correct?: unknown; score?: unknown; total?: unknown; total_questions?: unknown } | null,
) {
  const entries: unknown[] = Array.isArray(answers) ? answers : [];
  const score = { correct: 0, essayPending: false, essayCount: 0, essayScore: 0, essayTotalPoints: 0 };
  let graded = false;
  for (const entry of entries) {
    if (!isMap(entry)) continue;
    if (entry.type === 'essay') {
      const points = essayPoints(entry);
      const given = Number.parseFloat(String(entry.essayScore));
      graded = true;
      score.essayCount += 1;
      score.essayTotalPoints += points;
      if (Number.isNaN(given)) {
        score.essayPending = true;
      } else {
        score.essayScore += given;
        score.correct += given / points;
      }
    } else if ('isCorrect' in entry) {
      graded = true;
      if (entry.isCorrect === true) score.correct += 1;
    }
  }
  let total = graded ? entries.length : 0;
  if (!graded && fallback) {
    score.correct = toNumber(fallback.correct ?? fallback.score);
    total = toNumber(fallback.total ?? fallback.total_questions);
  }
  return { ...score, total, percentage: percentage(score.correct, total) };
}

/** A graded list with the points that its essays were given, in their order, and the whole number that the platform keeps. */
export function scoreEssays(answers: GradedList, scores: readonly (number | undefined)[]) {
  let essays = 0;
  const scored = answers.map((answer): GradedAnswer => {
    const essayScore = answer?.type === 'essay' ? scores[essays++] : undefined;
    if (essayScore === undefined) return answer;
    return { ...answer, essayScore, essayPending: false, isCorrect: essayScore === essayPoints(answer) };
  });
  return { answers: scored, score: Math.round(toTwoDecimals(calculateScoreFromAnswers(scored).correct)) };
}
