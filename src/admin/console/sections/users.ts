/*
 * Lists, searches and deletes teachers and students. The loaders keep each list in a module
 * variable, and the render functions filter that copy, so a search needs no request. Reading the
 * teachers also rebuilds the teacher filter of the students table and redraws that table.
 * Deletions share one path that asks, sends, reports and then calls the registered reload
 * listener.
 */
import check from 'icon:circle-check';
import cross from 'icon:circle-xmark';
import { html } from 'lit-html';
import type { RestError } from '../../../core/api/http';
import { unlessGone } from '../../../core/api/unless-gone';
import { formatStoredDay } from '../../../domain/basics/format-date-time';
import { isFound, searchText } from '../../../domain/basics/text';
import { type Row, rowsIn } from '../../../domain/basics/wire';
import { byId, fieldValue } from '../../../ui/elements';
import { failureText, onLogout, post } from '../api';
import { showLoading, toast } from '../feedback';
import { deleteButton, fillLongTable, loadTable } from '../table';
import { spared } from './settings';

/** Somebody as the platform lists them. Any field may be missing. */
type User<Field extends string> = Partial<Record<'id' | 'full_name' | Field, unknown>>;
type TeacherUser = User<'email' | 'email_verified' | 'school_name' | 'created_at'>;
type StudentUser = User<'lrn' | 'grade_level' | 'section' | 'teacher_id' | 'teacher_name'>;

/** Null until the list has been read: a search must not turn an unread list into an empty one. */
let teachers: TeacherUser[] | null = null;
/**
 * The searchable forms are prepared once per load, so a search does not have to normalise every
 * student again.
 */
let students: { student: StudentUser; name: string; text: string }[] | null = null;

onLogout(() => {
  teachers = students = null;
});

const verified = html`<span .style=${'color: var(--ok)'} role="img" title="Verified" aria-label="Verified">${check}</span>`;
const unverified = html`<span .style=${'color: var(--danger)'} role="img" title="Unverified" aria-label="Unverified">${cross}</span>`;

const teacherRow = ({ id, full_name, email, email_verified, school_name, created_at }: TeacherUser) => html`
  <tr>
    <td>${id}</td>
    <td class="words"><strong>${full_name || '-'}</strong></td>
    <td class="words email soft small">${email || '-'}</td>
    <td>${email_verified ? verified : unverified}</td>
    <td class="words">${school_name || '-'}</td>
    <td>${formatStoredDay(created_at, '-')}</td>
    <td>${deleteButton('Delete Teacher', full_name || email, () => deleteTeacher({ id, full_name, email }))}</td>
  </tr>
`;

export function renderTeachers(): void {
  if (!teachers) return;
  const query = searchText(fieldValue('teacher-search').trim());
  // One matching field is enough for a teacher to be listed.
  const found = teachers.filter(({ full_name, email, school_name }) =>
    [full_name, email, school_name].some(value => isFound(searchText(value), query)),
  );
  fillLongTable('teachers-table', found, teacherRow, 'No teachers found');
}

export async function loadTeachers(): Promise<void> {
  // If the read fails, the assignment is never reached and the earlier list stays, or null if
  // there was none.
  teachers = rowsIn((await loadTable('teachers-table', '/teachers')).teachers);
  renderTeachers();
  // The choice is read before the options are replaced, since replacing them would lose it. The
  // option with the same id is then created as selected; if that teacher is gone, the filter falls
  // back to 'All teachers'.
  const chosen = fieldValue('student-teacher-filter');
  const options = teachers.map(
    ({ id, full_name, email }) => new Option(`${full_name || email}`, `${id}`, false, `${id}` === chosen),
  );
  byId('student-teacher-filter').replaceChildren(new Option('All teachers', ''), ...options);
  // The filter may just have changed, so the students are drawn again. This does nothing while
  // they are unread.
  renderStudents();
}

const studentRow = ({ id, lrn, full_name, grade_level, section, teacher_name }: StudentUser) => html`
  <tr>
    <td>${lrn || id}</td>
    <td class="words">${full_name || '-'}</td>
    <td class="words">${grade_level || '-'} / ${section || '-'}</td>
    <td class="words">${teacher_name || '-'}</td>
    <td>${deleteButton('Delete Student', full_name || lrn, () => deleteStudent({ id, lrn, full_name, teacher_name }))}</td>
  </tr>
`;

/** People write "Grade 7 - Narra" or "Grade 7-Narra", and the table has "Grade 7 / Narra". */
const studentText = (text: unknown) => searchText(text).replace(/[-/ ]+/g, ' ');

/**
 * An empty query matches everybody, because every text includes the empty string, and an empty
 * filter value stands for all teachers. The ids are compared as text, since an option's value is a
 * string.
 */
export function renderStudents(): void {
  if (!students) return;
  const query = studentText(fieldValue('student-search').trim());
  const teacherId = fieldValue('student-teacher-filter');
  const found = students.filter(
    ({ student, name, text }) =>
      (text.includes(query) || isFound(name, query)) &&
      (!teacherId || teacherId === String(student.teacher_id)),
  );
  fillLongTable('students-table', found, ({ student }) => studentRow(student));
}

export async function loadStudents(): Promise<void> {
  students = rowsIn((await loadTable('students-table', '/students')).students).map(student => {
    const { full_name, lrn, grade_level, section } = student;
    // join turns missing fields into empty strings, and studentText then closes the gap: a name,
    // no lrn, 'Grade 7' and 'Narra' end up with single spaces between them. As the fields are
    // joined, a query may run from grade into section.
    const text = studentText([full_name, lrn, grade_level, section].join(' '));
    return { student, name: studentText(full_name), text };
  });
  renderStudents();
}

/**
 * Until a listener is registered, a finished deletion simply reloads nothing.
 */
let reload = (_outcome: string): void => {};

/** The frame imports this section's loaders, so a deletion reaches the frame through here. */
export function onDeletionEnded(listener: typeof reload): void {
  reload = listener;
}

/** The removal of hundreds of accounts can outlast the request, and its answer can be lost. */
function deletionFailure(error: RestError): string {
  // An error without a status had no answer from the server, so the outcome is unknown and the
  // hint is added. An empty text is passed on as it is, which tells confirmAndDelete to stay
  // silent.
  const text = failureText(error);
  return text && !error.status ? `${text}. It may still be under way: press Refresh in a while.` : text;
}

async function confirmAndDelete(
  question: string,
  send: () => Promise<Row>,
  outcome: (reply: Row) => string,
): Promise<void> {
  if (!confirm(question)) return;
  showLoading();
  // Success and failure both become a message with its type, so the steps below serve either.
  const [message, type] = await send().then(
    reply => [outcome(reply), 'success'] as const,
    error => [deletionFailure(error), 'error'] as const,
  );
  // An empty message ends here, with neither a toast nor a reload.
  if (!message) return;
  toast(message, type);
  // After a failure too: the deletion may have happened and only its reply been lost.
  reload(message);
}

/**
 * Completes a sentence that the callers begin with "The teacher's" or "Every other teacher's", so
 * its wording must fit both.
 */
const goneForGood = (students: string) =>
  `account, ${students}, lessons, results and laboratory records will be gone for good.`;

function deleteTeacher({ id, full_name, email }: TeacherUser): Promise<void> {
  const who = [full_name, email].filter(Boolean).join(', ');
  // The count is undefined while the students are unread, and the question then says 'all
  // students' rather than a false 0. A list without a match does give '0 students', and one match
  // gives '1 student'. Both ids are turned into text, so 7 and '7' agree.
  const count = students?.filter(({ student }) => `${student.teacher_id}` === `${id}`).length;
  const listed = count === 1 ? '1 student' : `${count ?? 'all'} students`;
  const question = `Delete this teacher?\n\n${who}\nThe teacher's ${goneForGood(listed)}`;
  // unlessGone gets the failure first: if it returns instead of throwing, confirmAndDelete treats
  // the deletion as successful.
  const send = () => post('/delete-teacher', { id }).catch(unlessGone);
  return confirmAndDelete(question, send, () => 'Teacher deleted');
}

/** Who has several teachers stands in the list of each, with a username of its own. */
function deleteStudent({ id, lrn, full_name, teacher_name }: StudentUser): Promise<void> {
  const who = [full_name, lrn].filter(Boolean).join(', ');
  const question = `Delete this student?\n\n${who}\nThe student can no longer open the lessons of ${teacher_name || 'the teacher'}. Their results stay with the teacher.`;
  const send = () => post('/delete-student', { id: id || undefined, lrn: lrn ?? '' }).catch(unlessGone);
  return confirmAndDelete(question, send, () => 'Student deleted');
}

export async function deleteAllTeachers(): Promise<void> {
  const keepEmail = spared.kept;
  // The request names the one account to spare, so without it nothing is asked or sent.
  if (!keepEmail) {
    toast('Nothing was deleted: the account to keep is not known. Set VITE_KEPT_EMAIL.', 'warning');
    return;
  }
  const question = `Delete all teacher accounts except ${keepEmail}?\n\nEvery other teacher's ${goneForGood('students')}`;
  await confirmAndDelete(
    question,
    () => post('/delete-all-teachers', { keepEmail }),
    // 0 also where the reply was lost and the browser repeated the request by itself.
    ({ message, deleted }) =>
      message || (deleted === 0 ? 'No other teacher is left.' : `Deleted ${deleted} teachers`),
  );
}

/**
 * No account to keep is sent here, unlike in deleteAllTeachers: the exceptions named in the
 * question are left to the server.
 */
export const purgeUsers = (): Promise<void> =>
  confirmAndDelete(
    'Are you sure? This will PERMANENTLY DELETE all users (D1 and Supabase) except the admin and demo teacher. This action cannot be undone.',
    () => post('/purge-users'),
    ({ deletedCount }) =>
      deletedCount === 0
        ? 'Purge complete: no other users are left.'
        : `Purge complete: ${deletedCount} users removed.`,
  );
