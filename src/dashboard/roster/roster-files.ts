/*
 * Writes Excel workbooks for the class list: a template to fill in, and an export of the students
 * in memory. Both start with `COLUMNS`, so an exported file has the columns that the import reads,
 * with those of the system behind them. Success is reported only after `saveWorkbook` has
 * finished.
 */
import { shownUsername } from '../../core/class-data/shown-username';
import { fileDate } from '../../core/files/download';
import { dateCell, listSheet, type SheetColumn, saveWorkbook } from '../../core/files/spreadsheets';
import { storage } from '../../core/store';
import { messageOf } from '../../domain/basics/errors';
import type { Student } from '../../domain/people/student';
import { SAMPLE } from './import-students';

/** What the import reads. */
const COLUMNS: SheetColumn<Student>[] = [
  ['Username', 20, ({ lrn }) => shownUsername(lrn)],
  ['Full Name', 30, ({ name }) => name],
  ['Grade Level', 15, ({ gradeLevel }) => gradeLevel],
  ['Section', 20, ({ section }) => section],
  ['Email (Optional)', 30, ({ email }) => email],
];

/**
 * Students without a `teacher_id` of their own get that of the teacher who is signed in. Without
 * `addedAt` no date cell is made.
 */
const SYSTEM_COLUMNS: typeof COLUMNS = [
  ['ID (System)', 15, ({ id }) => id],
  ['Teacher ID (System)', 15, ({ teacher_id }) => teacher_id || storage.currentTeacher?.id],
  ['Added Date (System)', 20, ({ addedAt }) => addedAt && dateCell(addedAt, true)],
];

/** Room for several classes whose usernames are text from the first key on. */
const TEMPLATE_ROWS = 300;

export async function downloadStudentTemplate(): Promise<void> {
  const sheet = listSheet('Students', COLUMNS, [SAMPLE]);
  // A cell without a value but with Excel's text format `@`. Otherwise Excel would take a typed
  // username for a number and drop its leading zeros.
  const emptyText = { t: 'z', z: '@' } as const;
  // Stops at 301 rows, counting those that `listSheet` has made. Each added row has just the first
  // cell, the username.
  while (sheet.rows.length <= TEMPLATE_ROWS) sheet.rows.push([emptyText]);
  try {
    await saveWorkbook('Ovrana_Student_Template.xlsx', [sheet]);
  } catch (error) {
    alert(`❌ The template could not be written.\n\n${messageOf(error)}`);
    return;
  }
  alert('✅ Template downloaded!\n\nPlease fill in the student details and import the file.');
}

export async function exportStudentsToExcel(): Promise<void> {
  const { students } = storage;
  if (!students.length) {
    alert('⚠️ No students to export.');
    return;
  }
  const name = `Ovrana_Students_Complete_${fileDate()}.xlsx`;
  try {
    await saveWorkbook(name, [listSheet('Students', [...COLUMNS, ...SYSTEM_COLUMNS], students)]);
  } catch (error) {
    alert(`❌ The students could not be exported.\n\n${messageOf(error)}`);
    return;
  }
  alert(`✅ Exported ${students.length} student(s) successfully!

File includes:
• All student information
• System metadata (ID, Teacher ID, Date)
• Complete backup for re-import

File: ${name}`);
}
