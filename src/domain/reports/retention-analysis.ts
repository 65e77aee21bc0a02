/*
 * Computes item statistics for one lesson from its completed results: how many got each item
 * right, how hard it was and how well it tells strong from weak students. Each result's answers
 * are first put into the order of the lesson as written, so that one position means the same
 * question for everybody. The upper and lower groups are then formed once by score, and each item
 * is counted over all completed results and over both groups.
 */
import { authoredPages } from '../attempts/question-sets';
import type { Row } from '../basics/wire';
import type { Lesson } from '../lessons/lesson';
import { assignedSetOf, isCompleted } from '../results/result-row';
import { gradedAnswersOf, summarizeResult } from '../results/result-summary';
import type { GradedAnswer, GradedList, Result } from '../results/result-types';
import { placesOfSet, upperAndLower } from './item-analysis';

/**
 * Gives a number back, so trailing zeros go: 0.5 to three digits is "0.500" and then 0.5 again.
 */
const rounded = (value: number, digits: number): number => Number(value.toFixed(digits));

/**
 * Both limits belong to the easier side: 0.8 is Easy and 0.2 is Moderate.
 */
const difficultyLabel = (p: number) => (p >= 0.8 ? 'Easy' : p < 0.2 ? 'Difficult' : 'Moderate');

/**
 * A negative index, where the lower group did better than the upper one, falls through to Poor.
 */
const discriminationLabel = (d: number) =>
  d >= 0.4 ? 'Very Good' : d >= 0.2 ? 'Good' : d >= 0.1 ? 'Fair' : 'Poor';

export interface RetentionItem {
  itemNumber: number;
  question: string;
  type: string;
  correctCount: number;
  incorrectCount: number;
  totalAnswered: number;
  difficultyIndex: number;
  difficultyLabel: ReturnType<typeof difficultyLabel>;
  discriminationIndex: number;
  discriminationLabel: ReturnType<typeof discriminationLabel>;
  upperGroupCorrect: number;
  lowerGroupCorrect: number;
}

/** The analysis that goes into a lesson's backup; only the first and the last of these when nobody finished. */
export interface RetentionItemAnalysis {
  lessonTitle: string;
  lessonCode?: string;
  subject?: string;
  /**
   * Counts completed results, so a student with two of them counts twice.
   */
  totalStudents: number;
  totalItems?: number;
  averageScore?: number;
  averageTotal?: number;
  averagePercentage?: number;
  items: RetentionItem[];
  generatedAt?: string;
}

/** The answers in the order of the lesson as written, whichever set the student had. */
function inAuthoredOrder(result: Result, lesson: Lesson): GradedList {
  const answers = gradedAnswersOf(result, lesson);
  const places = placesOfSet(lesson, assignedSetOf(result));
  // Without a place for each answer the order cannot be restored, so the answers stay as they are.
  if (places.length !== answers.length) return answers;
  const ordered: GradedAnswer[] = [];
  // With places 2, 0, 1 the first answer goes to index 2, the second to 0 and the third to 1. A
  // new array is filled, which leaves the graded list itself in its order.
  for (const [index, place] of places.entries()) ordered[place] = answers[index];
  return ordered;
}

/** Here an item is a place in the lesson, and the groups are formed once for all items. */
export function buildItemAnalysis(
  lesson: Lesson,
  results: readonly Result[],
  generatedAt: string,
): RetentionItemAnalysis {
  const completed = results.filter(isCompleted).map(result => {
    const { count, total } = summarizeResult(result, lesson);
    return { answers: inAuthoredOrder(result, lesson), score: count, total };
  });
  // Past this point there is at least one completed result, which the means below need as their
  // divisor.
  if (!completed.length) return { lessonTitle: lesson.title, totalStudents: 0, items: [] };

  const questions: Row[] = authoredPages(lesson).flatMap(page => page?.questions ?? []);
  const { size, upper, lower } = upperAndLower(completed, result => result.score);

  // The longest list decides, so items can outnumber the questions found. Such an item gets "Item
  // n" as its text and "unknown" as its type.
  const itemCount = Math.max(...completed.map(result => result.answers.length));
  const items = Array.from({ length: itemCount }, (_, position): RetentionItem => {
    const correctIn = (group: typeof completed) =>
      group.filter(result => result.answers[position]?.isCorrect === true).length;
    // Counts results that have an entry at this position, whatever was selected in it. Shorter
    // lists have none and lower the divisor of the difficulty.
    const totalAnswered = completed.filter(result => result.answers[position]).length;
    const correctCount = correctIn(completed);
    const upperGroupCorrect = correctIn(upper);
    const lowerGroupCorrect = correctIn(lower);
    const difficulty = totalAnswered ? correctCount / totalAnswered : 0;
    // With groups of 5, 4 correct in the upper and 2 in the lower give (4 - 2) / 5 = 0.4, labelled
    // Very Good. Labels go by the unrounded values, so a difficulty of 0.7996 is stored as 0.8 but
    // labelled Moderate.
    const discrimination = (upperGroupCorrect - lowerGroupCorrect) / size;
    const { question, text, title, type } = questions[position] ?? {};
    return {
      itemNumber: position + 1,
      question: question || text || title || `Item ${position + 1}`,
      type: type || 'unknown',
      correctCount,
      incorrectCount: totalAnswered - correctCount,
      totalAnswered,
      difficultyIndex: rounded(difficulty, 3),
      difficultyLabel: difficultyLabel(difficulty),
      discriminationIndex: rounded(discrimination, 3),
      discriminationLabel: discriminationLabel(discrimination),
      upperGroupCorrect,
      lowerGroupCorrect,
    };
  });

  // The percentage below divides one mean by the other, so longer attempts weigh more: 5 of 10 and
  // 20 of 20 give 12.5 / 15, or 83.3, not 75.
  const mean = (value: (result: (typeof completed)[number]) => number) =>
    completed.reduce((sum, result) => sum + value(result), 0) / completed.length;
  const averageScore = mean(result => result.score);
  const averageTotal = mean(result => result.total);
  return {
    lessonTitle: lesson.title,
    lessonCode: lesson.code,
    subject: lesson.subject,
    totalStudents: completed.length,
    totalItems: items.length,
    averageScore: rounded(averageScore, 2),
    averageTotal: rounded(averageTotal, 2),
    averagePercentage: averageTotal ? rounded((averageScore / averageTotal) * 100, 1) : 0,
    items,
    generatedAt,
  };
}
