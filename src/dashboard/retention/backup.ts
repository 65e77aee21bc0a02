import { apiClient } from '../../core/api/client';
import { delay } from '../../core/delay';
import { removeKey } from '../../core/device/browser-storage';
import { TEACHER_KEYS } from '../../core/device/teacher-keys';
import { downloadJson, fileDate } from '../../core/files/download';
import { page } from '../../core/page';
import { confirmedTime, serverNow } from '../../core/platform-time';
import { noteListChange, removeRecords, storage, teacherLife } from '../../core/store';
import { isDueForDeletion, RETENTION_DAYS } from '../../domain/basics/dates';
import { messageOf } from '../../domain/basics/errors';
import type { Lesson } from '../../domain/lessons/lesson';
import { retentionEntry } from '../../domain/reports/retention-backup';
import { hideDialog, showDialog } from '../../ui/dialogs/dialog';
import { reloadLessons, reloadResults, reloadResultsOfLesson } from '../results/reload-results';
import { drawRetentionDialog, resultsOf } from './retention-dialog';

const titleOf = ({ title }: Lesson) => title || 'Untitled';

type Show = (percent: number, text: string) => void;

/** Offers the file and answers its name. */
async function writeBackup(lessons: Lesson[], show: Show): Promise<string> {
  const exportedAt = new Date(serverNow()).toISOString();
  const entries: ReturnType<typeof retentionEntry>[] = [];
  for (const [index, lesson] of lessons.entries()) {
    const percent = Math.round((index * 100) / lessons.length);
    show(percent, `Backing up lesson ${index + 1} of ${lessons.length}: ${titleOf(lesson)}`);
    await delay(100);
    entries.push(retentionEntry(lesson, resultsOf(lesson), exportedAt));
  }
  show(90, 'Creating backup file...');
  const name = `Ovrana_Backup_${fileDate()}.json`;
  const file = {
    version: '2.0',
    exportedAt,
    exportedBy: storage.currentTeacher?.email ?? 'Unknown',
    teacherName: storage.currentTeacher?.name ?? 'Unknown',
    retentionDays: RETENTION_DAYS,
    totalLessons: lessons.length,
    lessons: entries,
  };
  downloadJson(file, name);
  await delay(500);
  return name;
}

/**
 * Looking at a result changes its record on this page: an essay's exact score replaces the platform's whole number. Compared
 * with such a record, a lesson would seem to have changed since its backup, so all records are made anew.
 */
async function reloadAfresh(): Promise<void> {
  noteListChange();
  await reloadLessons();
}

/** All that goes with a lesson. */
const contentOf = (lesson: Lesson) => JSON.stringify([lesson, resultsOf(lesson)]);

/** Deletes the lessons that are still as they were `backedUp`. One with a new result or a new end stays. */
async function deleteLessons(lessons: Lesson[], backedUp: string[], show: Show) {
  const counts = { lessons: 0, results: 0, notDeleted: [] as string[] };
  show(95, 'Deleting expired lessons from database...');
  await delay(100);
  for (const [index, lesson] of teacherLife.each(lessons.entries())) {
    show(95, `Deleting lesson ${index + 1} of ${lessons.length}: ${titleOf(lesson)}`);
    try {
      await reloadAfresh();
      await reloadResultsOfLesson(String(lesson.id));
      const stored = storage.lessons.find(({ id }) => id === lesson.id);
      if (stored && contentOf(stored) !== backedUp[index]) throw new Error('It has changed since then');
      const reply = await apiClient.deleteLesson(lesson.id);
      removeRecords('lessons', ({ id }) => id === lesson.id);
      counts.lessons += 1;
      counts.results += reply.resultsDeleted ?? 0;
    } catch (error) {
      counts.notDeleted.push(titleOf(lesson));
      console.warn('⚠️ A lesson could not be deleted after its backup', messageOf(error));
    }
    await delay(100);
  }
  return counts;
}

const NOTHING_LEFT = `There is nothing left to back up, so no file was saved.

These lessons have been deleted or given a later end meanwhile, perhaps on another device. If they were backed up there, the file is on that device.`;

/** No browser tells whether a file was saved: the teacher may have cancelled the download, or the disk be full. */
const hasFile = (name: string): boolean =>
  confirm(`Is "${name}" among your downloads now?

OK: the lessons in it are deleted from Ovrana, with all their results.
Cancel: they stay, and you can download the file again.`);

export const offerBackup = (lessons: Lesson[]): void => showDialog(drawRetentionDialog(lessons));

/** Answers what to tell the teacher at the end, or nothing when there is no outcome to report. */
export async function backUpAndDelete(listed: Lesson[]): Promise<string | undefined> {
  const { signal } = teacherLife;
  const show: Show = (percent, text) => drawRetentionDialog(listed, { percent, text });

  let lessons: Lesson[];
  let backedUp: string[];
  let fileName: string;
  try {
    show(0, 'Preparing download...');
    // The dialog may have been open for long, and another device have deleted a lesson or given it a new end.
    await reloadAfresh();
    await reloadResults();
    lessons = storage.lessons.filter(
      lesson => isDueForDeletion(lesson, confirmedTime()) && listed.some(({ id }) => id === lesson.id),
    );
    if (!lessons.length) {
      page.loadLessonsGrid();
      page.updateDashboardStats();
      return NOTHING_LEFT;
    }
    backedUp = lessons.map(contentOf);
    fileName = await writeBackup(lessons, show);
  } catch (error) {
    drawRetentionDialog(listed);
    const { message } = error as Error;
    alert(
      `❌ An error occurred during backup: ${message}\n\nYour lessons were NOT deleted. Please try again.`,
    );
    return;
  }
  if (!hasFile(fileName)) {
    drawRetentionDialog(listed);
    return;
  }

  const deleted = await deleteLessons(lessons, backedUp, show);
  if (signal.aborted) {
    hideDialog(drawRetentionDialog([]));
    return;
  }
  show(100, `Done! ${deleted.lessons} lesson(s) backed up & deleted.`);
  removeKey('localStorage', TEACHER_KEYS.retentionDismissed);
  page.loadLessonsGrid();
  page.updateDashboardStats();
  await delay(1500);
  const notDeleted = deleted.notDeleted.length
    ? `\n\nNot deleted: ${deleted.notDeleted.join(', ')}. Since the file was made, there are new results or changes, or the connection has failed. You will be offered a new backup.`
    : '';
  return `✅ Backup complete!

Downloaded: ${fileName}
Lessons backed up: ${lessons.length}
Lessons deleted: ${deleted.lessons}
Results deleted: ${deleted.results}${notDeleted}

Your backup file contains:
• Full lesson content (questions, videos, materials)
• All student results with detailed answers
• Item analysis (difficulty index, discrimination index)

Keep this file safe — you can import it later if needed.`;
}
