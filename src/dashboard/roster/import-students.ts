import { html } from 'lit-html';
import { apiClient } from '../../core/api/client';
import { reasonOf } from '../../core/api/http';
import { isStorageBlocked } from '../../core/device/browser-storage';
import { withChosenFile } from '../../core/files/choose-file';
import { type ReadSheet, readSpreadsheet } from '../../core/files/spreadsheets';
import { page } from '../../core/page';
import { serverNow } from '../../core/platform-time';
import { noteListChange, storage, teacherLife } from '../../core/store';
import { messageOf } from '../../domain/basics/errors';
import { groupBy } from '../../domain/basics/group-by';
import { type ClassList, readClassList } from '../../domain/people/class-list/class-list';
import type { ListedStudent } from '../../domain/people/class-list/list-types';
import { inRosterOf, numberBehind, withoutEnding } from '../../domain/people/in-roster';
import { inKnownClasses } from '../../domain/people/known-classes';
import { isSameLearner } from '../../domain/people/learner-names';
import { classLabel, type Student } from '../../domain/people/student';
import { teachersUsername } from '../../domain/people/username';
import { hideLoading, showLoading } from '../../ui/waiting/busy';
import { whileBusy } from '../../ui/waiting/while-busy';
import { askAboutLearners } from './ask-about-learners';
import { explain, leftOut, type Outcome, remarksOn, showErrors, summary } from './import-report';
import { readRoster } from './student-on-platform';

const TRIES = 10;

/** The template's first row. Many leave it above their own class. */
export const SAMPLE: Student = {
  lrn: '123456789',
  name: 'JUAN DELA CRUZ',
  gradeLevel: 'Grade 10',
  section: 'SAPPHIRE',
  email: 'juan.delacruz@example.com',
};

/**
 * The usernames to try for a student, the best first. Whoever has results under a made-up one keeps it. Else it is the
 * one in the list, without the ending that a colleague's import has put behind an LRN. If somebody else has that, its
 * number gets this teacher's ending.
 */
function usernamesFor({ lrn, name }: ListedStudent): string[] {
  const number = numberBehind(lrn);
  const withResults = storage.results.find(result => {
    const username = result.studentLrn;
    return (
      username !== number && numberBehind(username) === number && isSameLearner(result.studentName, name)
    );
  });
  const madeUp = Array.from({ length: TRIES }, (_, tries) =>
    teachersUsername(number, storage.currentTeacher?.id, tries),
  );
  return [...(withResults ? [withResults.studentLrn] : []), withoutEnding(lrn), ...madeUp];
}

/** Tabs that import one list at once take turns, or each would add a learner whom the other is just adding. */
const inTurn = <T>(work: () => Promise<T>): Promise<T> =>
  navigator.locks && !isStorageBlocked() ? navigator.locks.request('ovrana-import', work) : work();

/**
 * Adds the student under the first username that is free; `sentUsernames` are those of the rows above. Who is refused may
 * be in the roster by now: another tab or device imports the same list, or the reply was lost and the browser has repeated
 * the request.
 */
async function send(student: ListedStudent, sentUsernames: Set<string>) {
  const { name, email, gradeLevel, section } = student;
  let refusal: unknown;
  for (const username of usernamesFor(student)) {
    try {
      const reply = await apiClient.addStudent(username, name, email, gradeLevel, section);
      return { username, id: reply?.id };
    } catch (error) {
      if (!messageOf(error).includes('already exists')) throw error;
      refusal = error;
      const others = (await readRoster()).filter(({ lrn }) => !sentUsernames.has(lrn));
      const addedAlready = inRosterOf(others)(student);
      if (addedAlready && isSameLearner(addedAlready.name, name)) return { username: addedAlready.lrn };
    }
  }
  throw refusal;
}

/** The poll may have brought the student already. */
function keep({ name, gradeLevel, section, email }: ListedStudent, lrn: string, id?: number): void {
  if (storage.students.some(student => student.lrn === lrn)) return;
  const student = {
    id: id || Date.now() + Math.random(),
    lrn,
    name,
    gradeLevel,
    section,
    email: email || undefined,
    teacher_id: storage.currentTeacher?.id,
    addedAt: new Date(serverNow()).toISOString(),
  };
  storage.students = [...storage.students, student];
  noteListChange();
}

async function addAll(students: ListedStudent[]): Promise<Outcome> {
  const outcome: Outcome = { added: 0, failures: [], replacements: [], unsent: students.length };
  const { signal } = teacherLife;
  const sentUsernames = new Set<string>();
  for (const [index, student] of teacherLife.each(students.entries())) {
    outcome.unsent -= 1;
    showLoading(html`Adding student ${index + 1} of ${students.length}…`);
    try {
      const { username, id } = await inTurn(() => send(student, sentUsernames));
      sentUsernames.add(username);
      if (!signal.aborted) keep(student, username, id);
      outcome.added += 1;
      const { lrn, name } = student;
      if (username !== lrn && username !== numberBehind(lrn))
        outcome.replacements.push({ from: lrn, to: username, name });
    } catch (error) {
      outcome.failures.push({ row: student.row, reason: reasonOf(error as Error) });
    }
  }
  hideLoading();
  return outcome;
}

const ROSTER_UNREAD =
  '❌ Your class list could not be read, so nobody was imported.\n\nCheck your connection, then choose the file again.';

function classListIn({ name, rows, others }: ReadSheet, roster: Student[]): ClassList {
  const nothing = { students: [], errors: [], notes: [] };
  if (!rows.length) return nothing;
  // Workbooks with a sheet for each section often name the class nowhere else.
  const title = /^sheet/i.test(name) ? [] : [{ number: 0, cells: [name] }];
  try {
    const list = readClassList([...title, ...rows], inRosterOf(roster));
    const isSample = ({ lrn, name }: ListedStudent) => lrn === SAMPLE.lrn && name === SAMPLE.name;
    // The others may all be in the class list already.
    const isAlone = list.students.length + list.errors.length === 1;
    const samples = isAlone ? [] : list.students.filter(isSample);
    const students = list.students.filter(student => !samples.includes(student));
    const notes = rows.filter(({ number }) => samples.some(({ row }) => row === number));
    return { ...list, notes: [...notes, ...list.notes], students };
  } catch (error) {
    // The class list may stand behind a cover sheet.
    throw new Error([messageOf(error), ...leftOut(nothing, others)].join('\n\n'));
  }
}

async function importFile(file: File): Promise<void> {
  const sheet = await whileBusy(`Reading ${file.name}…`, readSpreadsheet(file));
  // A student who is missing from an old or unread list would get a second account.
  const reading = readRoster().catch(() => null);
  const roster = await whileBusy('Reading your class list…', reading);
  if (!roster) {
    alert(ROSTER_UNREAD);
    return;
  }
  const listInFile = classListIn(sheet, roster);
  if (!listInFile.students.length && !listInFile.errors.length) {
    alert(
      ['⚠️ The Excel file is empty. Please add student data.', ...leftOut(listInFile, sheet.others)].join(
        '\n\n',
      ),
    );
    return;
  }
  const answers = askAboutLearners(listInFile.students);
  const list = { ...listInFile, students: inKnownClasses(answers.students, roster) };
  const { students, errors } = list;
  const remarks = [...answers.remarks, ...remarksOn(list, sheet.others, roster)];
  if (errors.length) showErrors(list, remarks);
  if (!students.length) {
    if (answers.remarks.length) alert(['Nobody was imported.', ...answers.remarks].join('\n\n'));
    return;
  }
  const classes = [...groupBy(students, student => classLabel(student))].map(
    ([label, members]) => `${label}: ${members.length}`,
  );
  const skipped = errors.length ? [`⚠️ ${errors.length} row(s) will be skipped due to errors.`] : [];
  const question = [
    `📊 Ready to import ${students.length} student(s).`,
    classes.join('\n'),
    ...skipped,
    ...remarks,
    'Do you want to continue?',
  ];
  if (!confirm(question.join('\n\n'))) return;

  const outcome = await addAll(students);
  page.loadStudentsTable();
  alert(summary(list, remarks, outcome));
}

/** Adds the students of a class list that the teacher has chosen. */
export async function importStudentsFromExcel(event: Event): Promise<void> {
  await withChosenFile(event, file =>
    importFile(file).catch((error: Error) => alert(`❌ Error importing Excel file.\n\n${explain(error)}`)),
  );
}
