import { html } from 'lit-html';
import { changeResult } from '../../core/class-data/change-result';
import { readKey, removeKey } from '../../core/device/browser-storage';
import { postReset } from '../../core/device/channel';
import { KEYS, resultDeleted } from '../../core/device/storage-keys';
import { page } from '../../core/page';
import { wipe } from '../../core/session/wipe';
import { teacherLife } from '../../core/store';
import { messageOf } from '../../domain/basics/errors';
import { groupBy } from '../../domain/basics/group-by';
import { isAttemptOf, lessonIdOf } from '../../domain/results/result-row';
import type { Result } from '../../domain/results/result-types';
import { showToastNotification } from '../../ui/messages';
import { hideLoading, showLoading } from '../../ui/waiting/busy';
import { whileBusy } from '../../ui/waiting/while-busy';
import {
  codeAndDay,
  completedResults,
  countOfResults,
  endedLessonNote,
  lessonNames,
  resultOf,
} from './loaded-results';
import { _resultGroups } from './results-table';

/** The backup of this browser holds one attempt, perhaps that of somebody who is writing it right now. */
function isBackupOf({ studentLrn, lessonId }: Result): boolean {
  try {
    const { currentSession } = JSON.parse(readKey('localStorage', KEYS.backup) ?? '');
    const { student, lesson } = currentSession;
    return String(student.lrn) === studentLrn && String(lesson.id) === String(lessonId);
  } catch {
    return true;
  }
}

/** Without its traces on this browser, a deleted attempt can't come back here. */
function forget(result: Result): void {
  const { studentLrn, lessonId, lessonCode } = result;
  if (!studentLrn || !lessonId) return;
  wipe(resultDeleted({ lrn: studentLrn, lessonId, lessonCode }));
  if (isBackupOf(result)) removeKey('localStorage', KEYS.backup);
}

/** An import may have brought an older result beside the newest. As long as one is left, it counts. */
const hasAnother = ({ id, studentLrn, lessonId }: Result): boolean =>
  completedResults().some(other => other.id !== id && isAttemptOf(other, studentLrn, lessonId));

/**
 * Deletes a result as the teacher has seen it. Answers false, and keeps it, where the student has handed in since, or begun
 * anew.
 */
async function deleteSeen(id: Result['id'], seen?: Result): Promise<boolean> {
  const isSame = (row?: Result) => !row || (row.date === seen?.date && row.status === seen.status);
  const row = await changeResult(id, row => (isSame(row) ? 'delete' : undefined));
  if (isSame(row)) postReset({ studentLrn: seen?.studentLrn, lessonId: seen?.lessonId, resultId: id });
  return isSame(row);
}

/** Deletes one result, so that its student can take the assessment again. */
export async function deleteResult(id: Result['id']): Promise<void> {
  const result = resultOf(id);
  const name = result?.studentName || result?.studentLrn || 'this student';
  const lesson = result ? lessonNames()(result) : 'the assessment';
  const effect =
    result && hasAnother(result)
      ? 'The student has another result for this assessment. It stays and counts.'
      : endedLessonNote(result) || 'This will allow the student to retake the assessment.';
  const question = `Are you sure you want to delete the result for "${name}" (${lesson})?\n\n${effect}`;
  if (!confirm(question)) return;
  try {
    if (!(await whileBusy(`Deleting the result of ${name}…`, deleteSeen(id, result)))) {
      page.refreshTeacherDashboard();
      alert(
        `The result of ${name} was not deleted: it has changed since you saw it.\n\nPlease look at it again.`,
      );
      return;
    }
  } catch (error) {
    console.error('❌ The result could not be deleted', error);
    alert('Failed to delete result. Please try again.');
    return;
  }
  if (result) forget(result);
  const outcome =
    result && hasAnother(result)
      ? 'The student’s other result for this assessment counts.'
      : endedLessonNote(result) || 'The student can now retake this assessment.';
  alert(`Result for ${name} deleted successfully.\n\n${outcome}`);
}

/** Lessons of one title share a group. Whoever means one of them must not lose the other's results unawares. */
function lessonsAmong(ids: Result['id'][]): string {
  const lessons = groupBy(
    ids.flatMap(id => resultOf(id) ?? []),
    lessonIdOf,
  );
  if (lessons.size < 2) return '';
  const counts = [...lessons.values()].map(results => `${codeAndDay(results)} (${results.length})`);
  return `\n⚠️ ${lessons.size} lessons have this title: ${counts.join(', ')}. The results of all of them will be deleted.\n`;
}

/** Deletes the results of one group of the table, one after another. */
export async function deleteResultGroup(groupId: string): Promise<void> {
  const group = _resultGroups[groupId];
  if (!group?.ids.length) {
    alert('No results found in this group.');
    return;
  }
  const { ids, lessonTitle, sectionInfo } = group;
  const resultsSeen = ids.map(resultOf);
  const question = `🗑 Delete ALL ${countOfResults(ids.length)} for:

📘 Lesson: ${lessonTitle}
🏫 Class: ${sectionInfo}
${lessonsAmong(ids)}
This is permanent. ${endedLessonNote(...resultsSeen) || 'Affected students will be able to retake the assessment.'}`;
  if (!confirm(question)) return;

  let deleted = 0;
  const changed: string[] = [];
  for (const [index, id] of teacherLife.each(ids.entries())) {
    showLoading(html`
      <span class="loading-title">Deleting ${countOfResults(ids.length)}...</span>
      <span class="loading-subtitle">${index + 1} of ${ids.length}</span>
    `);
    try {
      if (await deleteSeen(id, resultsSeen[index])) deleted += 1;
      else changed.push(resultsSeen[index]!.studentName);
    } catch (error) {
      console.warn('⚠️ A result could not be deleted', messageOf(error));
    }
  }
  delete _resultGroups[groupId];
  hideLoading();
  page.refreshTeacherDashboard();
  const failed = ids.length - deleted;
  const news = changed.length ? `\n\nChanged since you saw them: ${changed.join(', ')}` : '';
  if (failed) alert(`Deleted ${deleted}, failed ${failed}. Failed rows kept — try again.${news}`);
  else showToastNotification(`✅ Deleted ${countOfResults(deleted)} successfully.`, 'success');
}
