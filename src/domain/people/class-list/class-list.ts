import { isSameLearner, nameKey } from '../learner-names';
import type { Student } from '../student';
import { isLrn, tidyUsername } from '../username';
import type { ListedStudent, ListRow } from './list-types';
import { readRows } from './rows';
import { gradeName } from './school-class';
import { listsApart } from './side-by-side';
import { findTables, refuseMissingColumns } from './tables';

export interface ClassList {
  students: ListedStudent[];
  /** rows that can't be taken, and why */
  errors: { row: number; reason: string; inRosterAlready?: ListedStudent }[];
  /** rows that seem to hold titles, remarks or signatures */
  notes: ListRow[];
}

function problemWith({ lrn, name, gradeLevel, section, title }: ListedStudent): string | undefined {
  if (!lrn || !name || !(title || (gradeLevel && section))) {
    return 'Missing required fields (Username, Full Name, Grade Level, or Section)';
  }
  if (gradeLevel && !gradeName(gradeLevel)) {
    return `"${gradeLevel}" is no grade level. It is a number from 1 to 12, Kinder, Nursery, SNED or ALS`;
  }
  if (/^\d(\.\d+)?E\+\d+$/i.test(lrn)) {
    return `The username was cut short to ${lrn}. Format the column as text and enter it again`;
  }
}

/**
 * Tells a learner from others: by username and name, or by name and class where a row has no username. Of one LRN's two
 * names, one may be shorter: "Cruz, Juan S."
 */
const learnerKeys = ({ lrn, name, gradeLevel, section }: ListedStudent) => ({
  byUsername: isLrn(lrn) ? lrn : `${lrn.toLowerCase()}|${nameKey(name)}`,
  byClass: `${nameKey(name)}|${gradeLevel}|${section}`.toLowerCase(),
});

/**
 * Finds the students in a spreadsheet as schools keep them: one class or several, below each other or side by side.
 * Every row with a name or a username is in one of the three lists, but for signatures below a School Form 1 and the earlier
 * row of who has changed sections.
 */
export function readClassList(
  rows: ListRow[],
  inRoster: (learner: ListedStudent) => Student | undefined,
): ClassList {
  const list: ClassList = { students: [], errors: [], notes: [] };
  /** Finds who is listed twice: by username, and by name and class where a row lacks one. */
  const listed = new Map<string, ListedStudent>();

  const judgedRows = new Set<number>();

  function judge(student: ListedStudent): void {
    const { row, lrn, name } = student;
    judgedRows.add(row);
    const { byUsername, byClass } = learnerKeys(student);
    const withKey = listed.get(lrn ? byUsername : byClass);
    const studentAbove = withKey && isSameLearner(withKey.name, name) ? withKey : undefined;
    // Who has left one section for another stands in both.
    if (studentAbove?.hasLeft) list.students = list.students.filter(each => each !== studentAbove);
    const isTwice = studentAbove && !studentAbove.hasLeft;
    const problem = isTwice ? `${name} is already there, in row ${studentAbove.row}` : problemWith(student);
    if (problem) {
      list.errors.push({ row, reason: problem });
      return;
    }
    listed.set(byClass, student).set(byUsername, student);
    const owner = inRoster(student);
    if (owner) {
      const isKnown = isSameLearner(owner.name, name);
      const reason = `Student with Username "${lrn}" already exists${isKnown ? '' : `: ${owner.name}`}`;
      list.errors.push({ row, reason, inRosterAlready: isKnown ? student : undefined });
    } else {
      list.students.push(student);
    }
  }

  const noteRows = new Set<number>();
  for (const rowsOfList of listsApart(rows)) {
    const { blocks, remarks } = findTables(rowsOfList);
    refuseMissingColumns(blocks, rowsOfList);
    for (const { number } of remarks) noteRows.add(number);
    for (const { isRemark, student } of readRows(blocks)) {
      if (isRemark) noteRows.add(student.row);
      else judge(student);
    }
  }
  // An LRN belongs to a learner. Where its row was taken for something else, the teacher is told.
  const isNote = ({ number, cells }: ListRow) =>
    noteRows.has(number) || (!judgedRows.has(number) && cells.some(cell => isLrn(tidyUsername(cell))));
  return { ...list, notes: rows.filter(isNote) };
}
