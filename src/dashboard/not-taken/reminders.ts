/*
 * Copies reminders about untaken assessments and exports the pending students as a workbook. The
 * copies for a section, a grade or a lesson work from the stored students and results through
 * withoutAttempt, and copyReminder then decides between copying and a notice. The copy for all
 * lessons and the export take the view from getNotTakenData instead, so their numbers can differ
 * from the others while a search is active. The reminder for a single student uses its arguments
 * alone.
 */
import { shownUsername } from '../../core/class-data/shown-username';
import { fileDate } from '../../core/files/download';
import {
  listSheet,
  type SheetColumn,
  SpreadsheetsMissing,
  saveWorkbook,
} from '../../core/files/spreadsheets';
import { storage } from '../../core/store';
import { messageOf } from '../../domain/basics/errors';
import { byAlphabet } from '../../domain/basics/order';
import type { Lesson } from '../../domain/lessons/lesson';
import { gradeOf, type Student, sectionOf } from '../../domain/people/student';
import type { PendingStudent } from '../../domain/reports/not-taken';
import { lessonIdOf } from '../../domain/results/result-row';
import { showToastNotification } from '../../ui/messages';
import { copyTextWithFeedback } from './copy-button';
import { getNotTakenData } from './not-taken';
import { allLessonsText, gradeText, oneLessonText, type Subject, sectionText } from './reminder-texts';

type Button = HTMLElement | null;

/**
 * Ids are compared as strings, so 7 and "7" match. The lesson is copied before its title is filled
 * in, which leaves the stored one untouched. If none is found, the subject has a title and nothing
 * else.
 */
function subjectOf(lessonId: string): Subject {
  const lesson = storage.lessons.find(({ id }) => String(id) === String(lessonId));
  return lesson ? { ...lesson, title: lesson.title || 'Untitled Lesson' } : { title: 'Lesson Assessment' };
}

/** Those without any attempt at the lesson, whatever a search on the screen hides. */
function withoutAttempt(lessonId: string, candidates: Student[]): Student[] {
  // No status is checked here: an attempt that was merely started takes its student off the list
  // as well, as the wording "completed or started" in the notices says.
  const withAttempt = new Set(
    storage.results
      .filter(result => lessonIdOf(result) === String(lessonId))
      .map(result => result.studentLrn.toLowerCase()),
  );
  // The student's side is trimmed and lowercased to meet the keys of the set, so " AB1 " finds
  // "ab1". The sort works in place, but on the new array from filter; the candidates, which may be
  // storage.students itself, keep their order.
  return candidates
    .filter(({ lrn }) => !withAttempt.has(String(lrn).trim().toLowerCase()))
    .sort((a, b) => byAlphabet(a.name || '', b.name || ''));
}

/**
 * The text and the message are prepared even if nobody is pending; copyReminder then uses `done`
 * alone.
 */
interface Reminder {
  pending: Student[];
  text: string;
  message: string;
  /** who has nobody pending, and in what */
  done: string;
}

/**
 * With nobody pending no copy is started, so the clipboard keeps what it had.
 */
function copyReminder({ pending, text, message, done }: Reminder, button: Button): void {
  if (pending.length) void copyTextWithFeedback(text, button, message);
  else showToastNotification(`ℹ️ All students ${done}!`, 'info');
}

export function copyNotTakenBySection(
  lessonId: string,
  grade: string,
  section: string,
  button: Button,
): void {
  // Grade and section must be spelled exactly as gradeOf and sectionOf give them. All members are
  // kept, not just the pending ones, because their number is the total in "3 of 40".
  const members = storage.students.filter(
    student => gradeOf(student) === grade && sectionOf(student) === section,
  );
  const pending = withoutAttempt(lessonId, members);
  const reminder = {
    pending,
    text: sectionText(subjectOf(lessonId), grade, section, pending, members.length),
    message: `Copied ${pending.length} unassessed students from Section ${section}!`,
    done: `in ${grade} - ${section} have completed or started this lesson`,
  };
  copyReminder(reminder, button);
}

export function copyNotTakenByGrade(lessonId: string, grade: string, button: Button): void {
  const members = storage.students.filter(student => gradeOf(student) === grade);
  const pending = withoutAttempt(lessonId, members);
  const reminder = {
    pending,
    text: gradeText(subjectOf(lessonId), grade, pending),
    message: `Copied ${pending.length} unassessed students from ${grade}!`,
    done: `in ${grade} have completed or started this lesson`,
  };
  copyReminder(reminder, button);
}

export function copyNotTakenByLesson(lessonId: string, button: Button): void {
  const lesson = subjectOf(lessonId);
  // Every stored student is a candidate, whatever the grade, and the same list gives the enrolled
  // total in the text.
  const pending = withoutAttempt(lessonId, storage.students);
  const reminder = {
    pending,
    text: oneLessonText(lesson, pending, storage.students.length),
    message: `Copied ${pending.length} unassessed students for ${lesson.title}!`,
    done: `have completed or started ${lesson.title}`,
  };
  copyReminder(reminder, button);
}

/**
 * The default button is looked up at each call, and only if the argument is left out; an explicit
 * null stays null.
 */
export function copyNotTakenAllLessons(
  button: Button = document.getElementById('copy-all-filtered-btn'),
): void {
  const view = getNotTakenData();
  if (!view.overallStats.notTaken) {
    showToastNotification('ℹ️ No unassessed students found to copy.', 'info');
    return;
  }
  void copyTextWithFeedback(allLessonsText(view), button, 'Copied all unassessed students to clipboard!');
}

export function copySingleStudentNotTaken(
  username: string,
  name: string,
  lessonTitle: string,
  grade: string,
  section: string,
  button: Button,
): void {
  // The username may stand here because the text is about one student, unlike the numbered lists
  // meant for a class chat.
  const text = [
    `📋 Reminder: ${name} (Username: ${shownUsername(username)})`,
    `Grade & Section: ${grade} - ${section}`,
    `Please take your assessment for: "${lessonTitle}" on Ovrana Online.`,
  ].join('\n');
  void copyTextWithFeedback(text, button, `Copied reminder for ${name}!`);
}

/**
 * Each getter reads a pending student with the lesson attached, a pair that the export joins
 * below.
 */
const COLUMNS: SheetColumn<PendingStudent & { lesson: Lesson }>[] = [
  ['Lesson Title', 30, ({ lesson }) => lesson.title || 'Untitled'],
  ['Lesson Code', 15, ({ lesson }) => lesson.code],
  ['Subject', 18, ({ lesson }) => lesson.subject],
  ['Grade Level', 15, ({ gradeLevel }) => gradeLevel],
  ['Section', 18, ({ section }) => section],
  ['Student Username', 18, ({ username }) => shownUsername(username)],
  ['Student Full Name', 28, ({ name }) => name],
  ['Status', 16, ({ statusLabel }) => statusLabel],
  ['Email Address', 25, ({ email }) => email],
];

/** One row for each student and lesson that the search on the screen leaves. */
export async function exportNotTakenToExcel(): Promise<void> {
  const { overallStats, lessonsData } = getNotTakenData();
  if (!overallStats.notTaken) {
    alert('ℹ️ No unassessed students to export.');
    return;
  }
  // Flattens lesson, grade, section and student into rows. Somebody pending in two lessons gets
  // two rows, each with its own lesson; that is added last, so it would win over a student field
  // of the same name.
  const pending = lessonsData.flatMap(({ lesson, gradeGroups }) =>
    [...gradeGroups.values()]
      .flatMap(({ sections }) => [...sections.values()].flatMap(({ students }) => students))
      .map(student => ({ ...student, lesson })),
  );
  try {
    // The await keeps a failed save inside this try. Without it the success message would appear
    // at once and the catch would miss the rejection.
    await saveWorkbook(`Ovrana_Not_Yet_Taken_Students_${fileDate()}.xlsx`, [
      listSheet('Not Yet Taken', COLUMNS, pending),
    ]);
    showToastNotification('📊 Exported unassessed students to Excel successfully!', 'success');
  } catch (error) {
    // A missing library gets its own advice, since waiting may help there; other errors are shown
    // with their message.
    alert(
      error instanceof SpreadsheetsMissing
        ? '⚠️ Excel export library is still loading. Please try again in a few seconds.'
        : `❌ The students could not be exported.\n\n${messageOf(error)}`,
    );
  }
}
