/*
 * Turns the lists in the store into the overview's figures, writes them into the page and then has
 * the next step shown. Running results are counted apart and do not enter the average.
 */
import { storage } from '../core/store';
import { isRunning } from '../domain/results/result-row';
import type { Result } from '../domain/results/result-types';
import { updateElementText } from '../ui/elements';
import { showNextStep } from './first-steps';
import { completedResults } from './results/loaded-results';
import { summaryOf } from './results/summaries';

function percentOf(result: Result): number {
  const { count, total } = summaryOf(result);
  // Rounding before the division removes floating-point noise from partial essay scores: 7.5 of 10
  // gives 750 / 10 = 75. A result without questions counts as 0.
  return total > 0 ? Math.round(count * 100) / total : 0;
}

/** Counts the overview's figures anew; answers them too. */
export function updateDashboardStats(): Record<string, number> {
  const { students, lessons, results } = storage;
  const completed = completedResults();
  // Each result weighs the same whatever its length: 1 of 2 and 10 of 10 average 75%, not 92%.
  const sum = completed.reduce((total, result) => total + percentOf(result), 0);
  const figures = {
    students: students.length,
    lessons: lessons.length,
    inProgress: results.filter(isRunning).length,
    results: completed.length,
    averageScore: completed.length ? Math.round(sum / completed.length) : 0,
  };
  updateElementText('total-students', figures.students);
  updateElementText('total-lessons', figures.lessons);
  updateElementText('total-in-progress', figures.inProgress);
  updateElementText('total-results', figures.results);
  updateElementText('average-score', `${figures.averageScore}%`);
  document.getElementById('average-ring')?.style.setProperty('--share', `${figures.averageScore}%`);
  showNextStep();
  return figures;
}
