import { page } from '../../core/page';
import { storage } from '../../core/store';
import { groupBy } from '../../domain/basics/group-by';
import { byCharacters } from '../../domain/basics/order';
import { classLabel, rosterIndex } from '../../domain/people/student';
import { analyzeItems, type ItemAnalysisData } from '../../domain/reports/item-analysis';
import { gradedAnswersOf, lessonOf } from '../../domain/results/result-summary';
import type { GradedList, Result } from '../../domain/results/result-types';
import { codeAndDay, completedResults, lessonTitles } from '../results/loaded-results';
import {
  displayItemAnalysisTable,
  displayRemedialRecommendations,
  displaySummaryCards,
  noItems,
  showNoAnalysis,
} from './view';

export let currentAnalysisData: ItemAnalysisData | null = null;

const filter = (name: 'lesson' | 'section') =>
  document.getElementById(`ia-${name}-filter`) as HTMLSelectElement | null;

function fill(name: 'lesson' | 'section', all: string, options: [text: string, value: string][]): void {
  const sorted = options.sort(([a], [b]) => byCharacters(a, b));
  filter(name)?.replaceChildren(...[[all, ''], ...sorted].map(([text, value]) => new Option(text, value)));
}

/**
 * Lessons that somebody has finished, under the title that they have now. The code stands in front of those of one title,
 * which may be cut short.
 */
export function populateLessonFilter(): void {
  const titleOf = lessonTitles();
  const byLesson = groupBy(completedResults(), ({ lessonId }) => String(lessonId));
  const titles = groupBy([...byLesson.values()], ([result]) => titleOf(result));
  const options = [...byLesson].map(([id, results]): [string, string] => {
    const title = titleOf(results[0]);
    return [titles.get(title)!.length > 1 ? `${codeAndDay(results)}: ${title}` : title, id];
  });
  fill('lesson', 'All Lessons', options);
}

export function populateSectionFilter(): void {
  const labels = new Set(storage.students.map(student => classLabel(student)));
  fill(
    'section',
    'All Sections',
    [...labels].map(label => [label, label]),
  );
}

const trimmed = (value: unknown) => String(value ?? '').trim();

/** Who is not on the roster under this username is looked for by name. */
function takenIn(section: string): (result: Result) => boolean {
  const nameOf = (name: unknown) => trimmed(name).toLowerCase();
  const inRoster = rosterIndex(storage.students);
  const inSection = storage.students.filter(student => classLabel(student) === section);
  const names = new Set(inSection.map(({ name }) => nameOf(name)));
  return ({ studentLrn, studentName }) => {
    const student = inRoster(trimmed(studentLrn));
    return student ? classLabel(student) === section : names.has(nameOf(studentName));
  };
}

export const parseResultAnswers = (result: Result): GradedList =>
  gradedAnswersOf(result, lessonOf(result, storage.lessons));

export function performItemAnalysis(results: Result[]): ItemAnalysisData {
  const [first] = results;
  return analyzeItems(results, first && lessonOf(first, storage.lessons), storage.students);
}

export function selectedResults(): Result[] {
  const lessonId = filter('lesson')?.value;
  const section = filter('section')?.value;
  const ofLesson = completedResults().filter(result => lessonId && String(result.lessonId) === lessonId);
  return section ? ofLesson.filter(takenIn(section)) : ofLesson;
}

/** Analyses what the two lists select, and shows it. */
export function filterItemAnalysis(): void {
  const results = selectedResults();
  currentAnalysisData = results.length ? performItemAnalysis(results) : null;
  if (!currentAnalysisData) {
    showNoAnalysis(
      filter('lesson')?.value
        ? 'No completed results found for this selection'
        : 'Select a lesson to view item analysis',
    );
    return;
  }
  if (!currentAnalysisData.totalItems) {
    showNoAnalysis(noItems(currentAnalysisData));
    return;
  }
  displaySummaryCards(currentAnalysisData);
  displayItemAnalysisTable(currentAnalysisData);
  displayRemedialRecommendations(currentAnalysisData);
}

function beginAnew(): void {
  populateLessonFilter();
  populateSectionFilter();
  filterItemAnalysis();
}

export async function refreshItemAnalysis(): Promise<void> {
  beginAnew();
  await page.loadNews(true);
  if (!filter('lesson')?.value) beginAnew();
}

function chooseIfListed(name: 'lesson' | 'section', value?: string): void {
  const list = filter(name);
  if (list && [...list.options].some(option => option.value === value)) list.value = value!;
}

function show(lesson?: string, section?: string): void {
  populateLessonFilter();
  populateSectionFilter();
  chooseIfListed('lesson', lesson);
  chooseIfListed('section', section);
  const lessons = filter('lesson');
  if (lessons?.options[1] && !lessons.value) lessons.selectedIndex = 1;
  filterItemAnalysis();
}

/** Opens with the first lesson there is. */
export const initializeItemAnalysis = (): void => show();

/** What the teacher has chosen stays chosen when the lists are read anew. */
export const updateItemAnalysis = (): void => show(filter('lesson')?.value, filter('section')?.value);

document.addEventListener('change', event => {
  if ((event.target as Element).matches('#ia-lesson-filter, #ia-section-filter')) filterItemAnalysis();
});
