import { storage } from '../core/store';
import type { Result } from '../domain/result';
import { showNextStep } from './first-steps';
import { completedResults } from './held-results';

function percentOf({ correct, score, total, total_questions }: Result): number {
  const questions = total || total_questions || 0;
  return questions > 0 ? ((correct ?? score) / questions) * 100 : 0;
}

function write(id: string, value: number | string): void {
  const element = document.getElementById(id);
  if (element && element.textContent !== String(value)) element.textContent = String(value);
}

/** Counts the overview's figures anew; answers them too. */
export function updateDashboardStats(): Record<string, number> {
  const { students, lessons, results } = storage;
  const completed = completedResults();
  const sum = completed.reduce((total, result) => total + percentOf(result), 0);
  const figures = {
    students: students.length,
    lessons: lessons.length,
    inProgress: results.filter(({ status }) => status === 'in_progress').length,
    results: completed.length,
    averageScore: completed.length ? Math.round(sum / completed.length) : 0,
  };
  write('total-students', figures.students);
  write('total-lessons', figures.lessons);
  write('total-in-progress', figures.inProgress);
  write('total-results', figures.results);
  write('average-score', `${figures.averageScore}%`);
  showNextStep();
  return figures;
}
