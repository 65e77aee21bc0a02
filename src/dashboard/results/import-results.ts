import { html } from 'lit-html';
import { apiClient } from '../../core/api/client';
import { unlessGone } from '../../core/api/unless-gone';
import { withChosenFile } from '../../core/files/choose-file';
import { plainText } from '../../core/files/file-text';
import { page } from '../../core/page';
import { noteListChange, removeRecords, storage, teacherLife } from '../../core/store';
import { parseStamp } from '../../domain/basics/dates';
import { messageOf } from '../../domain/basics/errors';
import { formatDateTime } from '../../domain/basics/format-date-time';
import { groupBy } from '../../domain/basics/group-by';
import { isMap, rowsIn } from '../../domain/basics/wire';
import { inRosterOf, numberBehind, withoutEnding } from '../../domain/people/in-roster';
import { isSameLearner } from '../../domain/people/learner-names';
import { rosterIndex } from '../../domain/people/student';
import { readResult } from '../../domain/results/result';
import { isAttemptOf, isRunning } from '../../domain/results/result-row';
import type { Result } from '../../domain/results/result-types';
import { hideLoading, showLoading } from '../../ui/waiting/busy';
import { whileBusy } from '../../ui/waiting/while-busy';
import { withLessons } from './lesson-of-import';
import { reloadResults } from './reload-results';

/** The attempts in a file: an export of results, or the backup of ended lessons. */
function resultsIn(file: unknown): Result[] | null {
  if (!isMap(file) || !file.version) return null;
  if (file.results) {
    if (!Array.isArray(file.results)) throw new Error('The file holds no list of results.');
    return file.results.map(entry => readResult(entry ?? {}));
  }
  if (!Array.isArray(file.lessons)) return null;
  // A lesson comes back under its last title; attempts may carry an earlier one.
  return rowsIn(file.lessons).flatMap(({ lesson, results }) =>
    rowsIn(results).map(entry => readResult({ ...entry, lessonTitle: lesson?.title || entry.lessonTitle })),
  );
}

/** The row that a result of a file becomes. */
const rowOf = (result: Result, lessonId: Result['lessonId']) => ({
  lesson_id: lessonId,
  student_lrn: result.studentLrn,
  student_name: result.studentName,
  score: result.score,
  total_questions: result.total,
  answers: JSON.stringify(result.answers),
  time_taken: result.timeTaken || null,
  status: result.status,
  submission_mode: result.submissionMode,
  submitted_at: result.date,
  lesson_title: result.lessonTitle,
  classroom_code: result.lessonCode,
  current_page: result.currentPage,
  quiz_timer: result.quizTimer || null,
  violation_report: result.violationReport ? JSON.stringify(result.violationReport) : null,
  teacher_id: storage.currentTeacher?.id || result.teacherId,
  assigned_set: result.assignedSet,
});

/** Tells a result from others. Files of other programs write ids as texts, and moments without parts of a second. */
const keyOf = (result: Result, lessonId: unknown, lrn = result.studentLrn): string =>
  [lrn, lessonId, Math.floor(parseStamp(result.date) / 1000) || JSON.stringify(result.answers)].join();

const resultsByLearner = new WeakMap<Result[], Map<string, Result[]>>();

/**
 * This learner's results here. To go through those of all learners for each result in a year's file would stop the page for
 * seconds.
 */
function resultsOf(lrn: string): Result[] {
  const { results } = storage;
  const byLearner =
    resultsByLearner.get(results) ?? groupBy(results, ({ studentLrn }) => numberBehind(studentLrn));
  resultsByLearner.set(results, byLearner);
  return byLearner.get(numberBehind(lrn)) ?? [];
}

function isHere(entry: Result, lessonId: unknown): boolean {
  const key = keyOf(entry, lessonId);
  return resultsOf(entry.studentLrn).some(existing => keyOf(existing, existing.lessonId) === key);
}

/** Whether the student is taking the lesson now. An imported result would end the attempt. */
const isAnswering = ({ studentLrn }: Result, lessonId: Result['lessonId']): boolean =>
  storage.results.some(existing => isRunning(existing) && isAttemptOf(existing, studentLrn, lessonId));

async function isOfOtherTeacher({ lessonId, lessonCode }: Result): Promise<boolean> {
  if (!lessonCode) return false;
  const lesson = await apiClient.getLessonByCode(lessonCode).catch(unlessGone);
  return String(lesson.id) === String(lessonId) && Number(lesson.teacher_id) !== storage.currentTeacher?.id;
}

/**
 * While its lesson stands, an attempt that was under way then and is gone now has been reset or handed in since. In a
 * colleague's, it may still go on.
 */
async function isOutdated(entry: Result, lessonId: unknown): Promise<boolean> {
  if (!isRunning(entry)) return false;
  const hasLesson = storage.lessons.some(({ id }) => String(id) === String(lessonId));
  return (hasLesson && String(entry.lessonId) === String(lessonId)) || isOfOtherTeacher(entry);
}

/** A substitute's class list has other usernames for the same learners, where the platform knew theirs already. */
function underOwnUsernames(entries: Result[]): Result[] {
  const isListed = rosterIndex(storage.students);
  const inRoster = inRosterOf(storage.students);
  const withResults = new Set(storage.results.map(({ studentLrn }) => studentLrn));
  return entries.map(entry => {
    const { studentLrn: lrn, studentName: name } = entry;
    if (isListed(lrn)) return entry;
    // Without the learner in the class list, which may be imported later, only an import's ending is taken off.
    const username = inRoster({ lrn, name })?.lrn ?? (withResults.has(lrn) ? lrn : withoutEnding(lrn));
    return username === lrn ? entry : { ...entry, studentLrn: username };
  });
}

/** The same result, which was brought back before its lesson or the class list, and has perhaps been scored since. */
function broughtEarlier(entry: Result, lessonId: unknown): Result | undefined {
  const ids = new Set(storage.lessons.map(({ id }) => String(id)));
  const keyIn = (result: Result) => keyOf(result, '', numberBehind(result.studentLrn));
  const key = keyIn(entry);
  return resultsOf(entry.studentLrn).find(
    existing =>
      existing.lessonTitle === entry.lessonTitle &&
      (String(existing.lessonId) === String(lessonId)
        ? existing.studentLrn !== entry.studentLrn
        : ids.has(String(lessonId)) && !ids.has(String(existing.lessonId))) &&
      keyIn(existing) === key &&
      (existing.studentLrn === entry.studentLrn || isSameLearner(existing.studentName, entry.studentName)),
  );
}

type Outcome = 'imported' | 'duplicates' | 'running' | 'outdated' | 'failures';

async function importEntry(entry: Result, lessonId: Result['lessonId']): Promise<Outcome> {
  if (isHere(entry, lessonId)) return 'duplicates';
  if (isAnswering(entry, lessonId)) return 'running';
  try {
    if (await isOutdated(entry, lessonId)) return 'outdated';
    const { answers, score } = broughtEarlier(entry, lessonId) ?? entry;
    const row = rowOf({ ...entry, answers, score }, lessonId);
    const reply = await apiClient.createResult(row);
    const id = reply?.id || Date.now() + Math.random();
    if (!storage.results.some(existing => existing.id === id)) {
      storage.results = [...storage.results, readResult({ ...row, id })];
      noteListChange();
    }
    return 'imported';
  } catch (error) {
    console.warn('⚠️ A result could not be imported', messageOf(error));
    return 'failures';
  }
}

/** A result is there twice if it was brought back earlier, or if a reply was lost and the browser has asked again. */
async function removeRepeated(entries: ReturnType<typeof withLessons>): Promise<void> {
  await reloadResults();
  const keys = new Set(entries.map(entry => keyOf(...entry)));
  const keptKeys = new Set<string>();
  const repeated = entries.flatMap(entry => (isHere(...entry) && broughtEarlier(...entry)) || []);
  for (const result of [...storage.results].sort((a, b) => Number(a.id) - Number(b.id))) {
    const key = keyOf(result, result.lessonId);
    if (!result.date || !keys.has(key)) continue;
    if (keptKeys.has(key)) repeated.push(result);
    keptKeys.add(key);
  }
  for (const { id } of repeated)
    await apiClient.deleteResult(id).then(
      () => removeRecords('results', result => result.id === id),
      error => console.warn('⚠️ The next import will delete a repeated result', messageOf(error)),
    );
}

async function importFile(file: File): Promise<void> {
  const content = JSON.parse(plainText(await file.arrayBuffer()));
  const entries = resultsIn(content);
  if (!entries) {
    alert('⚠️ Invalid results file format. Please select a valid Ovrana Online results export file.');
    return;
  }
  if (!entries.length) {
    alert('⚠️ The results file is empty.');
    return;
  }
  const question = `📊 Ready to import ${entries.length} result(s).

Exported: ${formatDateTime(content.exportedAt)}
By: ${content.exportedBy || 'Unknown'}

⚠️ WARNING: This will add results to your database.
Duplicate results (same student + lesson) may be created.

Do you want to continue?`;
  if (!confirm(question)) return;

  // Against a list that could not be read, every result would count as new and be stored a second time.
  await whileBusy('Reading your results…', reloadResults());
  const entriesWithLesson = withLessons(underOwnUsernames(entries));
  // The teacher has been asked questions, and students may have begun meanwhile.
  await whileBusy('Reading your results…', reloadResults());
  const counts = { imported: 0, duplicates: 0, running: 0, outdated: 0, failures: 0 };
  for (const [index, entry] of teacherLife.each(entriesWithLesson.entries())) {
    showLoading(html`Importing result ${index + 1} of ${entries.length}…`);
    counts[await importEntry(...entry)] += 1;
  }
  await removeRepeated(entriesWithLesson).catch(error =>
    console.warn('⚠️ The imported results could not be read again', messageOf(error)),
  );
  hideLoading();
  page.loadResultsTable();
  page.updateDashboardStats();
  const lines = [
    counts.failures && !counts.imported ? '❌ Nothing was imported.' : '✅ Import completed!',
    '',
    `Successful: ${counts.imported}`,
    `Skipped (duplicates): ${counts.duplicates}`,
    `Failed: ${counts.failures}`,
  ];
  if (counts.running) lines.push(`Skipped, because the student is taking the lesson now: ${counts.running}`);
  if (counts.outdated) {
    lines.push(`Skipped, because the attempt was still under way when the file was made: ${counts.outdated}`);
  }
  alert(lines.join('\n'));
}

/** Adds the attempts of a file to the platform. */
export async function importResults(event: Event): Promise<void> {
  await withChosenFile(event, file =>
    importFile(file).catch((error: Error) => {
      hideLoading();
      alert(`❌ Error importing results file.\n\nError: ${error.message}`);
    }),
  );
}

document.addEventListener('change', event => {
  if ((event.target as Element).id === 'import-results-input') void page.importResults(event);
});
