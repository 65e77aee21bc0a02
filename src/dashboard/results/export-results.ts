/*
 * Writes the loaded results to a download, either as JSON with full answers or as a CSV with one
 * summary line an attempt. Both exports first wait for a reload, then stop with an alert if there
 * are no results, and only then read the shared store. A failed reload doesn't stop them: the
 * teacher is told, and the file holds what the page has. Lesson titles come from one lookup made
 * for each export.
 */
import { shownUsername } from '../../core/class-data/shown-username';
import { downloadCsv, downloadJson, fileDate } from '../../core/files/download';
import { serverNow } from '../../core/platform-time';
import { storage } from '../../core/store';
import { csvField } from '../../domain/basics/csv';
import { formatDateTime } from '../../domain/basics/format-date-time';
import { byAlphabet, byNumbers } from '../../domain/basics/order';
import { classLabel, rosterIndex } from '../../domain/people/student';
import { resultFileEntry } from '../../domain/results/result-file';
import { isRunning, lessonIdOf } from '../../domain/results/result-row';
import type { Result } from '../../domain/results/result-types';
import { byStudentName, lessonTitles } from './loaded-results';
import { reloadBeforeExport } from './reload-results';
import { summaryOf, unscoredEssays } from './summaries';

/** The export also says how far an attempt has come, and whose it is. */
function entryOf(result: Result, lessonTitle: string) {
  const { currentPage, startTime } = result;
  // An attempt without a start time gets null, because JSON leaves out a key whose value is
  // undefined.
  const progress = { assessmentStarted: isRunning(result), currentPage, startTime: startTime || null };
  // Keys after the spread win over the same keys in it, so the title passed in is the one written.
  return {
    ...resultFileEntry(result, summaryOf(result), progress),
    lessonTitle,
    quizTimer: result.quizTimer || null,
    teacherId: result.teacherId || null,
  };
}

function isEmpty(): boolean {
  if (!storage.results.length) alert('⚠️ No results to export');
  return !storage.results.length;
}

/** Everything about every attempt, to be kept or imported again. */
export async function exportResults(): Promise<void> {
  // Must come before any reading of the store, or the file and its count could miss the newest
  // attempts.
  await reloadBeforeExport();
  if (isEmpty()) return;
  const { results, currentTeacher } = storage;
  const name = `Ovrana_Results_Complete_${fileDate()}.json`;
  const titleOf = lessonTitles();
  // The import refuses a file without a `version`, reads the attempts from `results`, and shows
  // `exportedAt` and `exportedBy` when it asks for confirmation.
  const file = {
    version: '1.0',
    exportedAt: new Date(serverNow()).toISOString(),
    exportedBy: currentTeacher?.email || 'Unknown',
    totalResults: results.length,
    results: results.map(result => entryOf(result, titleOf(result))),
  };
  downloadJson(file, name);
  alert(`✅ Exported ${results.length} result(s) with COMPLETE data!

Includes:
• All student answers (detailed breakdown)
• Time taken on assessments
• Assessment status and progress
• Violation reports (if any)
• Complete metadata

File: ${name}${unscoredEssays(results)}`);
}

/** `title` is the one that the lesson has now. */
const COLUMNS: [heading: string, field: (result: Result, title: string) => string | number][] = [
  ['Username', ({ studentLrn }) => csvField(shownUsername(studentLrn))],
  ['Name', ({ studentName }) => csvField(studentName)],
  ['Lesson', (_, title) => csvField(title)],
  ['Lesson Code', ({ lessonCode }) => csvField(lessonCode || 'N/A')],
  ['Score %', result => `${summaryOf(result).percent}%`],
  ['Correct', result => summaryOf(result).count],
  ['Total', result => summaryOf(result).total],
  ['Status', ({ status }) => csvField(status)],
  ['Time Taken (seconds)', ({ timeTaken }) => timeTaken || 'N/A'],
  ['Date', ({ date }) => csvField(formatDateTime(date))],
];

/** Teachers copy whole columns of scores into their class records. Two lessons may have one title. */
function inOrder(titleOf: (result: Result) => string): Result[] {
  const inRoster = rosterIndex(storage.students);
  const classOf = ({ studentLrn }: Result) => classLabel(inRoster(studentLrn));
  // Sorts a copy, since sort works in place and would reorder the shared list. Each comparison
  // counts only when those before it give 0: with two lessons called "Quiz 1", numbered 4 and 9,
  // the ids keep their rows apart before class and name are compared.
  return [...storage.results].sort(
    (a, b) =>
      byAlphabet(titleOf(a), titleOf(b)) ||
      byNumbers(lessonIdOf(a), lessonIdOf(b)) ||
      byAlphabet(classOf(a), classOf(b)) ||
      byStudentName(a, b),
  );
}

/** One line an attempt, for spreadsheets. */
export async function exportResultsCSV(): Promise<void> {
  await reloadBeforeExport();
  if (isEmpty()) return;
  const titleOf = lessonTitles();
  // Headings and fields come from the same column list, so they stay aligned. Fields are merely
  // joined with commas here, so a column with free text must pass it through csvField itself.
  const lines = [
    COLUMNS.map(([heading]) => heading),
    ...inOrder(titleOf).map(result => COLUMNS.map(([, field]) => field(result, titleOf(result)))),
  ].map(fields => fields.join(','));
  downloadCsv(`${lines.join('\n')}\n`, `Ovrana_Results_Summary_${fileDate()}.csv`);
  alert(`✅ Exported ${storage.results.length} result(s) as CSV!

Note: CSV format only includes summary data.
For complete data with detailed answers, use JSON export.${unscoredEssays(storage.results)}`);
}
