/*
 * Puts together the backup of one lesson: its content, its results and an item analysis.
 * retentionEntry is the way in and hands the lesson, the results and the export time on to
 * buildItemAnalysis, which takes its item figures from analyzeItems and works out the averages
 * itself from the summaries of the completed results.
 */
import type { Lesson } from '../lessons/lesson';
import { flatLessonFile } from '../lessons/lesson-file';
import { resultFileEntry } from '../results/result-file';
import { isCompleted } from '../results/result-row';
import { type ResultSummary, summarizeResult } from '../results/result-summary';
import type { Result } from '../results/result-types';
import { analyzeItems } from './item-analysis';

const rounded = (value: number, digits: number): number => Number(value.toFixed(digits));

/**
 * The index is a share of correct answers: 0.8 and above is Easy, below 0.2 Difficult.
 */
const difficultyLabel = (p: number) => (p >= 0.8 ? 'Easy' : p < 0.2 ? 'Difficult' : 'Moderate');

const discriminationLabel = (d: number) =>
  d >= 0.4 ? 'Very Good' : d >= 0.2 ? 'Good' : d >= 0.1 ? 'Fair' : 'Poor';

/** The items of the dashboard's analysis and the essays, under the names and levels that backups have. */
export function buildItemAnalysis(lesson: Lesson, results: readonly Result[], generatedAt: string) {
  const completed = results.filter(isCompleted);
  // Also keeps the means below from dividing by zero. The result then has no averages and no
  // generatedAt.
  if (!completed.length) return { lessonTitle: lesson.title, totalStudents: 0, items: [] };

  // Labels are chosen from the unrounded index, so a discrimination of 0.3996 is stored as 0.4 but
  // labelled Good.
  const items = analyzeItems(completed, lesson, [], true).items.map(item => ({
    itemNumber: item.itemNumber,
    question: item.question,
    type: item.type || 'unknown',
    correctCount: item.correctCount,
    incorrectCount: item.incorrectCount,
    totalAnswered: item.totalResponses,
    difficultyIndex: rounded(item.difficultyIndex, 3),
    difficultyLabel: difficultyLabel(item.difficultyIndex),
    discriminationIndex: rounded(item.discriminationIndex, 3),
    discriminationLabel: discriminationLabel(item.discriminationIndex),
    upperGroupCorrect: item.upperGroupCorrect,
    lowerGroupCorrect: item.lowerGroupCorrect,
  }));

  const summaries = completed.map(result => summarizeResult(result, lesson));
  // Each completed result weighs the same, and a student with two of them enters twice.
  const mean = (value: (summary: ResultSummary) => number) =>
    summaries.reduce((sum, summary) => sum + value(summary), 0) / summaries.length;
  const averageScore = mean(summary => summary.count);
  const averageTotal = mean(summary => summary.total);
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

/** One lesson in the file that its teacher is offered before it goes. Both importers read it back. */
export function retentionEntry(lesson: Lesson, results: readonly Result[], exportedAt: string) {
  // Taken out here so that the description does not get into the entry with the rest of the
  // content.
  const { description, ...content } = flatLessonFile(lesson);
  // Results under way are exported and counted too, while the analysis covers completed ones: with
  // 12 results, 10 of them completed, resultCount is 12 and totalStudents 10. A missing createdAt
  // becomes null, which JSON keeps, whereas it would drop an undefined field.
  return {
    lesson: { id: lesson.id, ...content, createdAt: lesson.createdAt || null },
    results: results.map(result => resultFileEntry(result, summarizeResult(result, lesson))),
    itemAnalysis: buildItemAnalysis(lesson, results, exportedAt),
    resultCount: results.length,
  };
}
