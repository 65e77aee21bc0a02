/*
 * Adds a single student and deletes one student or a whole class. A change goes to the platform
 * first, and `storage.students` follows only when that has worked, so after a refusal the list in
 * memory still holds what it held. Deleting reads the roster anew and compares it in
 * `removeStudent` with what the teacher had selected. `showChange` comes last: it synchronises if
 * it can, then draws the table and the numbers.
 */
import { html } from 'lit-html';
import { apiClient } from '../../core/api/client';
import { unlessGone } from '../../core/api/unless-gone';
import { shownUsername } from '../../core/class-data/shown-username';
import { page } from '../../core/page';
import { serverNow } from '../../core/platform-time';
import { noteListChange, removeRecords, storage, teacherLife } from '../../core/store';
import { messageOf } from '../../domain/basics/errors';
import { inKnownClasses } from '../../domain/people/known-classes';
import { classLabel, type Student } from '../../domain/people/student';
import { tidyUsername, usernamesAt } from '../../domain/people/username';
import { closeModal, openModal } from '../../ui/dialogs/dialog';
import { showToastNotification } from '../../ui/messages';
import { hideLoading, showLoading } from '../../ui/waiting/busy';
import { busyButton } from '../../ui/waiting/submit-button';
import { whileBusy } from '../../ui/waiting/while-busy';
import { isAddedAlready, readRoster } from './student-on-platform';

const NOT_SIGNED_IN = '❌ Teacher authentication required. Please log in again.';
const NO_TEACHER_ID =
  '❌ Authentication error: Please log out and log in again to resolve teacher ID issues.';

const RESULTS_STAY =
  'Their results stay as they are. To correct a name or a class in this list, add the same username again afterwards.';

/**
 * `what` is the verb after "Failed to". The platform's errors are told apart by their wording,
 * here and in the functions below, so these checks depend on its messages.
 */
const failure = (what: string, message: string) =>
  message.includes('Teacher ID is required')
    ? NO_TEACHER_ID
    : `❌ Failed to ${what} student: ${message}\n\nPlease try again or contact support if this persists.`;

/** Proposes the username that the sign-in finds by the student's LRN, and puts it into the form. */
function explainTaken(username: string): void {
  // The second entry may be missing. The suggestion then falls back to plain suffixes: for `ana`
  // it reads "ana-A, ana-2".
  const [, withEnding] = usernamesAt(storage.currentTeacher?.id, username);
  alert(`❌ USERNAME ALREADY EXISTS!

The username "${username}" is already taken.

This username may be:
• Already in your class
• Used by another teacher's account
• Previously registered in the system

⚠️ ACTION REQUIRED:
Please change the username to a different one and try again.

💡 Suggestion:
• Add a suffix like: ${withEnding ?? `${username}-A`}, ${username}-2, etc.
• Use a different unique identifier${withEnding ? `\n\n${withEnding} is in the form now. With it, the student simply signs in with the LRN.` : ''}`);
  // The form is changed only if it still holds the refused username. The teacher may have typed
  // another one while the request was under way.
  if (withEnding && typedStudent().lrn === username) field('student-username-input').value = withEnding;
}

/** Whoever is in another class by now stays. The `roster` was read once the teacher had answered. */
async function removeStudent(selected: Student, roster: Student[]): Promise<void> {
  const student = roster.find(({ lrn }) => lrn === selected.lrn);
  // Whoever is gone from the roster already counts as deleted: the caller goes on and drops the
  // student from memory.
  if (!student) return;
  const label = classLabel(student);
  // The message reaches the teacher, through `failure` for one student or in the list of those not
  // deleted for a class.
  if (label !== classLabel(selected)) throw new Error(`now in ${label}`);
  await apiClient.deleteStudent(student.lrn).catch(unlessGone);
}

export function showAddStudentModal(): void {
  openModal('add-student-modal');
}

/**
 * Without an id nothing can be saved. A temporary id only needs the teacher's consent; `doing` is
 * put into that question.
 */
function maySave(doing: 'adding' | 'deleting'): boolean {
  const teacher = storage.currentTeacher;
  if (!teacher?.id) {
    alert(NOT_SIGNED_IN);
    return false;
  }
  return (
    !teacher.isTemporary ||
    confirm(
      `⚠️ Warning: Using temporary teacher ID. Data isolation may not work properly.\n\nContinue ${doing} student anyway?`,
    )
  );
}

/**
 * The order matters: synchronising before drawing lets the table and the numbers show what came
 * with it. Without an active synchronisation, they show the list as it was changed in memory.
 */
async function showChange(change: 'student_add' | 'student_delete'): Promise<void> {
  noteListChange();
  if (page.dashboardSync.isActive) await page.dashboardSync.syncAfterDataChange(change);
  page.loadStudentsTable();
  page.updateDashboardStats();
}

/**
 * The cast hides that the element may be missing, so the id must be one that is in the page.
 */
const field = (id: string) => document.getElementById(id) as HTMLInputElement;
const typedIn = (id: string): string => field(id).value.trim();

/**
 * Reads the form anew at each call. Username and email are tidied here, so comparisons with an
 * earlier reading ignore differences that tidying removes.
 */
const typedStudent = (): Student => ({
  lrn: tidyUsername(typedIn('student-username-input')),
  name: typedIn('student-name-input'),
  gradeLevel: typedIn('student-grade-input'),
  section: typedIn('student-section-input'),
  email: typedIn('student-email-input').toLowerCase(),
});

/** Adds the student of the dialog, which stays open with all that was typed until the platform has them. */
export async function addStudent(event?: Event): Promise<void> {
  // Keeps the browser from submitting the form itself, which would load a page and lose the
  // dialog.
  event?.preventDefault();
  const form = document.getElementById('add-student-form') as HTMLFormElement;
  // Kept as it was typed, to be compared with the form once the platform has answered. `student`
  // may differ from it, as its class has gone through `inKnownClasses`.
  const typed = typedStudent();
  const [student] = inKnownClasses([typed], storage.students);
  const { lrn, name, gradeLevel, section, email } = student;
  // The browser's check of required fields accepts blanks.
  const blank = [...form.querySelectorAll<HTMLInputElement>('input[required]')].find(
    ({ value }) => !value.trim(),
  );
  if (blank) {
    // Emptied, the field fails the browser's own check, so that `reportValidity` points at it.
    blank.value = '';
    blank.reportValidity();
    return;
  }
  if (!maySave('adding')) return;
  // Spares a request for a username that is in memory. The platform can still refuse one that it
  // knows from elsewhere.
  if (storage.students.some(student => student.lrn === lrn)) {
    alert('A student with this username already exists');
    return;
  }

  const ready = busyButton(form.querySelector('[type="submit"]'), 'Adding…');
  try {
    await apiClient.addStudent(lrn, name, email, gradeLevel, section);
  } catch (error) {
    const { message } = error as Error;
    const isTaken = message.includes('already exists');
    // "Already exists" is a success if this very student is in the roster under that username. If
    // the roster can't be read, the username counts as taken.
    if (!isTaken || !(await isAddedAlready(lrn, name).catch(() => false))) {
      ready();
      if (isTaken) explainTaken(lrn);
      else alert(failure('add', message));
      return;
    }
  }
  const addedAt = new Date(serverNow()).toISOString();
  // The list may have been read anew during the request and hold the student already. Dropping
  // first keeps them from being in it twice.
  drop(lrn);
  storage.students = [...storage.students, { ...student, teacher_id: storage.currentTeacher?.id, addedAt }];
  await showChange('student_add');
  ready();
  // On a slow line, the teacher may be typing the next student by now, or be somewhere else.
  if (JSON.stringify(typedStudent()) === JSON.stringify(typed)) {
    // The teacher may have closed this dialog and opened another. `closeModal` isn't told which
    // one is meant, so it is called only while the form's own dialog is open.
    if (form.closest('.modal.active')) closeModal();
    form.reset();
  }
  showToastNotification(`${name} was added to ${classLabel(student)}.`, 'success');
}

const drop = (lrn: string): void => removeRecords('students', student => student.lrn === lrn);

export async function deleteStudent(username: string): Promise<void> {
  if (!maySave('deleting')) return;
  const student = storage.students.find(({ lrn }) => lrn === username) ?? { lrn: username, name: username };
  const { name } = student;
  const question = 'Are you sure you want to delete this student? This action cannot be undone.';
  if (!confirm(`${name} (${shownUsername(username)})\n\n${question}\n\n${RESULTS_STAY}`)) return;
  try {
    // The roster is read after the confirmation, so that a move to another class made elsewhere is
    // noticed before anything is deleted.
    await whileBusy(
      `Deleting ${name}…`,
      readRoster().then(roster => removeStudent(student, roster)),
    );
  } catch (error) {
    const { message } = error as Error;
    if (/not found|not authorized/.test(message)) {
      alert(
        '❌ Student not found or you are not authorized to delete this student.\n\nThis may indicate a data isolation issue.',
      );
    } else alert(failure('delete', message));
    // Leaves before `drop`, so the student stays in the list.
    return;
  }
  drop(username);
  await showChange('student_delete');
  showToastNotification(`${name} was deleted from your class list.`, 'success');
}

/** Deletes a whole class, one student after another. */
export async function deleteStudentSection(label: string): Promise<void> {
  if (!storage.currentTeacher) {
    alert(NOT_SIGNED_IN);
    return;
  }
  const question = `Are you sure you want to delete ALL students in section "${label}"?\n\n${RESULTS_STAY}\n\nThis action cannot be undone.`;
  if (!confirm(question)) return;
  // Selects by the same label that the table uses as title of the group, so the two must be built
  // alike.
  const selected = storage.students.filter(student => classLabel(student) === label);
  if (!selected.length) {
    alert('No students found in this section.');
    return;
  }

  // One reading serves the whole class, as each turn awaits the same promise. If it fails, every
  // student who gets a turn is reported with that error.
  const reading = readRoster();
  let deleted = 0;
  /** who was not deleted, and why */
  const notDeleted: string[] = [];
  for (const [index, student] of teacherLife.each(selected.entries())) {
    showLoading(html`Deleting student ${index + 1} of ${selected.length}…`);
    // Caught for each student, so that one refusal doesn't stop the rest of the class.
    try {
      await removeStudent(student, await reading);
      drop(student.lrn);
      deleted += 1;
    } catch (error) {
      notDeleted.push(`\n${student.name}: ${messageOf(error)}`);
    }
  }
  hideLoading();
  // The students are deleted by now. A failure to synchronise is only logged, or it would keep the
  // teacher from seeing the outcome.
  await showChange('student_delete').catch(error =>
    console.warn('⚠️ The class list could not be read again', error),
  );
  const outcome = `Successfully deleted ${deleted} of ${selected.length} student(s) from section "${label}".`;
  alert(outcome + notDeleted.join(''));
}
