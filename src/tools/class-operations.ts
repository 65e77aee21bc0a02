/*
 * Exports or changes the students and results in `storage` for the whole class, and talks to the
 * user through browser dialogs. The functions for students and results first look for records and
 * stop with a message when there are none. The changes are made to the local records, as the
 * closing messages say.
 */
import { downloadCsv, fileDate } from '../core/files/download';
import { page } from '../core/page';
import { removeRecords, storage } from '../core/store';
import { csvField } from '../domain/basics/csv';
import { isCompleted } from '../domain/results/result-row';

/** For the whole class at once, from the browser's console: no screen offers these. */

export const exportAllResultsToExcel = (): Promise<void> => page.exportResultsToExcelMultiTab();

export function exportStudentsToCSV(): void {
  if (!storage.students.length) {
    alert('⚠️ No students to export');
    return;
  }
  const rows = storage.students.map(student => {
    const { lrn, name, fullName } = student as typeof student & { fullName?: string };
    // With `||` an empty `fullName` falls back to `name` as well.
    return `${csvField(lrn)},${csvField(fullName || name)}`;
  });
  // The last line ends in a line break too, so the lines are joined with nothing between them.
  const lines = ['Username,Full Name', ...rows].map(line => `${line}\n`);
  downloadCsv(lines.join(''), `students_${fileDate()}.csv`);
}

export function bulkResetStudentPasswords(): void {
  if (!storage.students.length) {
    alert('⚠️ No students to reset');
    return;
  }
  const password = prompt('Enter a new temporary password for all students:');
  // Cancel gives null and an empty entry gives an empty string; both leave the passwords as they
  // are.
  if (!password) return;
  for (const student of storage.students) {
    Object.assign(student, { password }, 'rawPassword' in student && { rawPassword: password });
  }
  alert('✅ Student passwords have been updated locally. Make sure to sync with the cloud if applicable.');
}

export function bulkDeleteCompletedResults(): void {
  // Counted with the same test that later removes, so the question names the number that goes: one
  // completed and one in progress ask about 1.
  const completed = storage.results.filter(isCompleted).length;
  if (!completed) {
    alert(storage.results.length ? '⚠️ No completed results to delete' : '⚠️ No results to delete');
    return;
  }
  if (!confirm(`Delete ${completed} completed result(s)? This cannot be undone.`)) return;
  removeRecords('results', isCompleted);
  alert('✅ Completed results deleted locally. Refresh the page to sync with the cloud.');
}

export const generateRandomLessonCode = (): void =>
  alert(`Generated Lesson Code: ${page.generateUniqueClassroomCode()}`);

export function showToolsHelp(): void {
  alert(`Tools Help:

• Export Results: download all assessment results as an Excel file.
• Export Students: download the student list as CSV.
• Import Lesson: import a lesson from a JSON file.
• Refresh Lessons: reload lesson data from storage.
• Reset Passwords: set a temporary password for every student.
• Clear Old Results: remove all completed results locally.
• Random Code: create a new unique lesson code.`);
}
