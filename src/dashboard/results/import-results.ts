import { html } from 'lit-html';
import { apiClient } from '../../core/api/client';
import { withChosenFile } from '../../core/files/choose-file';
import { plainText } from '../../core/files/file-text';
import { page } from '../../core/page';
import { changed, removeRecords, storage, teacherLife } from '../../core/store';
import { parseStamp } from '../../domain/basics/dates';
import { messageOf } from '../../domain/basics/errors';
import { formatDateTime } from '../../domain/basics/format-date-time';
import { isMap, type Row } from '../../domain/basics/wire';
import { inRosterOf } from '../../domain/people/in-roster';
import { rosterIndex } from '../../domain/people/student';
import { readResult } from '../../domain/results/result';
import { isAttemptOf } from '../../domain/results/result-row';
import type { Result } from '../../domain/results/result-types';
import { hideLoading, showLoading } from '../../ui/waiting/busy';
import { whileBusy } from '../../ui/waiting/while-busy';
import { isOfOtherTeacher, lessonOfImport, type Refused } from './lesson-of-import';
import { reloadResults } from './reload-results';

/** A lesson comes back under its last title; attempts may carry an earlier one. */
function resultsInBackup({ lesson, results }: Row): Row[] {
  const title = lesson?.title;
  return (results ?? []).map((result: Row) => (title ? { ...result, lessonTitle: title } : result));
}

/** The attempts in a file: an export of results, or the backup of ended lessons. */
function entriesOf(file: unknown): Row[] | null {
  if (!isMap(file) || !file.version) return null;
  if (file.results) {
    if (!Array.isArray(file.results)) throw new Error('The file holds no list of results.');
    return file.results;
  }
  return Array.isArray(file.lessons) ? file.lessons.flatMap(resultsInBackup) : null;
}

const bodyOf = (entry: Row, lessonId: unknown): Row => ({
  lesson_id: lessonId,
  student_lrn: entry.studentLrn,
  student_name: entry.studentName,
  score: entry.correct,
  total_questions: entry.total,
  answers: JSON.stringify(entry.answers || []),
  time_taken: entry.timeTaken || entry.time_taken || null,
  status: entry.status || 'completed',
  submitted_at: entry.submittedAt || entry.date,
  lesson_title: entry.lessonTitle,
  classroom_code: entry.classroomCode || entry.classroom_code,
  current_page: entry.currentPage || entry.current_page || 1,
  quiz_timer: entry.quizTimer || entry.quiz_timer || null,
  violation_report: entry.violationReport ? JSON.stringify(entry.violationReport) : null,
  teacher_id: storage.currentTeacher?.id || entry.teacherId,
  assigned_set: entry.assignedSet,
});

const lrnOf = ({ studentLrn }: Row): string => String(studentLrn ?? '').trim();

/** Tells a result from others. Files of other programs write ids as texts, and moments without parts of a second. */
const keyOf = (result: Row, lessonId: unknown): string =>
  [lrnOf(result), lessonId, Math.floor(parseStamp(result.date) / 1000) || result.date].join();

function isHere(entry: Row, lessonId: unknown): boolean {
  const [lrn, key] = [lrnOf(entry), keyOf(entry, lessonId)];
  return storage.results.some(known => lrnOf(known) === lrn && keyOf(known, known.lessonId) === key);
}

/** A result would end the attempt, and take the student's answers with it. */
const isRunning = ({ studentLrn }: Row, lessonId: Row['lessonId']): boolean =>
  storage.results.some(
    known => known.status === 'in_progress' && isAttemptOf(known, String(studentLrn ?? ''), lessonId),
  );

/**
 * While its lesson stands, an attempt that was under way then and is gone now has been reset or handed in since. In a
 * colleague's, it may still go on.
 */
async function isOutdated(entry: Row, lessonId: unknown): Promise<boolean> {
  if (entry.status !== 'in_progress') return false;
  const stands = storage.lessons.some(({ id }) => String(id) === String(lessonId));
  return (stands && String(entry.lessonId) === String(lessonId)) || isOfOtherTeacher(entry);
}

/** A substitute's class list has other usernames for the same learners, where the platform knew theirs already. */
function underOwnUsernames(entries: Row[]): Row[] {
  const isListed = rosterIndex(storage.students);
  const inRoster = inRosterOf(storage.students);
  return entries.map(entry => {
    const lrn = lrnOf(entry);
    const student = isListed(lrn) ? undefined : inRoster({ lrn, name: String(entry.studentName ?? '') });
    return student ? { ...entry, studentLrn: student.lrn } : entry;
  });
}

/** The same result, which was brought back before its lesson and has perhaps been scored since. */
function withoutLesson(entry: Row, lessonId: unknown): Result | undefined {
  const ids = new Set(storage.lessons.map(({ id }) => String(id)));
  const key = keyOf(entry, '');
  return storage.results.find(
    known =>
      ids.has(String(lessonId)) &&
      !ids.has(String(known.lessonId)) &&
      known.lessonTitle === entry.lessonTitle &&
      keyOf(known, '') === key,
  );
}

type Outcome = 'imported' | 'duplicates' | 'running' | 'outdated' | 'failures' | Refused;

async function importEntry(entry: Row, lessonId: Row['lessonId']): Promise<Outcome> {
  if (isHere(entry, lessonId)) return 'duplicates';
  if (isRunning(entry, lessonId)) return 'running';
  try {
    if (await isOutdated(entry, lessonId)) return 'outdated';
    const earlier = withoutLesson(entry, lessonId);
    const { answers, correct } = earlier ?? entry;
    const body = bodyOf({ ...entry, answers, correct }, lessonId);
    const reply = await apiClient.createResult(body);
    const id = reply?.id || Date.now() + Math.random();
    if (!storage.results.some(known => known.id === id)) {
      storage.results = [...storage.results, readResult({ ...body, id })];
      changed();
    }
    if (earlier) {
      await apiClient.deleteResult(earlier.id);
      removeRecords('results', result => result.id === earlier.id);
    }
    return 'imported';
  } catch (error) {
    console.warn('⚠️ A result could not be imported', messageOf(error));
    return 'failures';
  }
}

/** When a reply is lost, browsers may repeat the request by themselves, and the result is there twice. */
async function removeRepeated(imported: Set<string>): Promise<void> {
  await reloadResults();
  const kept = new Set<string>();
  const repeated: Result[] = [];
  for (const result of [...storage.results].sort((a, b) => Number(a.id) - Number(b.id))) {
    const key = keyOf(result, result.lessonId);
    if (!result.date || !imported.has(key)) continue;
    if (kept.has(key)) repeated.push(result);
    kept.add(key);
  }
  for (const { id } of repeated) {
    await apiClient.deleteResult(id);
    removeRecords('results', result => result.id === id);
  }
}

async function importFile(file: File): Promise<void> {
  const content: Row = JSON.parse(plainText(await file.arrayBuffer()));
  let entries = entriesOf(content)?.map(entry => entry ?? {});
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
  entries = underOwnUsernames(entries);
  const lessonIdFor = lessonOfImport(entries);
  const counts = {
    imported: 0,
    duplicates: 0,
    running: 0,
    outdated: 0,
    unwanted: 0,
    foreign: 0,
    failures: 0,
  };
  const imported = new Set<string>();
  for (const [index, entry] of teacherLife.each(entries.entries())) {
    showLoading(html`Importing result ${index + 1} of ${entries.length}…`);
    // Whose lesson it is may be unknown for now. The other lessons' results come in all the same.
    const { lessonId, refused } = await lessonIdFor(entry).catch(() => ({
      lessonId: undefined,
      refused: 'failures' as const,
    }));
    const outcome = refused ?? (await importEntry(entry, lessonId));
    counts[outcome] += 1;
    if (outcome === 'imported') imported.add(keyOf(entry, lessonId));
  }
  await removeRepeated(imported).catch(error =>
    console.warn('⚠️ The imported results could not be read again', messageOf(error)),
  );
  hideLoading();
  page.loadResultsTable();
  page.updateDashboardStats();
  const lines = [
    '✅ Import completed!',
    '',
    `Successful: ${counts.imported}`,
    `Skipped (duplicates): ${counts.duplicates}`,
    `Failed: ${counts.failures}`,
  ];
  if (counts.running) lines.push(`Skipped, because the student is taking the lesson now: ${counts.running}`);
  if (counts.outdated) {
    lines.push(`Skipped, because the attempt was still under way when the file was made: ${counts.outdated}`);
  }
  if (counts.unwanted) lines.push(`Skipped, because another lesson has their number: ${counts.unwanted}`);
  if (counts.foreign) {
    lines.push(
      `Skipped, because their lesson is another teacher's: ${counts.foreign}`,
      '',
      'To have these results too, import that lesson into your lessons first, then choose this file again.',
    );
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
