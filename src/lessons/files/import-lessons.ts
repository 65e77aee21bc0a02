/*
 * Turns lessons from a file or from memory into new lessons and saves them without opening the
 * editor. Both entry points end in saveAll, which builds and sends the lessons one after another
 * and reports on them in a single message. A lesson that can't be sent doesn't stop the others.
 */
import { chooseFile } from '../../core/files/choose-file';
import { plainText } from '../../core/files/file-text';
import { page } from '../../core/page';
import { confirmedTime, serverNow } from '../../core/platform-time';
import { isDueForDeletion } from '../../domain/basics/dates';
import { messageOf } from '../../domain/basics/errors';
import type { Lesson } from '../../domain/lessons/lesson';
import { USUAL_FIELDS } from '../../domain/lessons/lesson-fields';
import {
  type FileLesson,
  leftOutNote,
  lessonsInFile,
  readFileLesson,
} from '../../domain/lessons/lesson-file';
import { generateUniqueClassroomCode } from '../editor/saving/classroom-code';
import { type SendFailure, sendLesson } from '../editor/saving/save-lesson';
import { whyNobodyCanSave } from '../editor/saving/validation';
import { newLessonId } from '../listed-lessons';
import { contentCounts } from './export-lesson';

const INVALID = `Invalid lesson JSON file.

Must contain at least:
• title (string)
• questions (array) or questionPages (array)`;

/** A lesson that ended long ago would be deleted again at once. It comes back without dates. */
function withoutExpiredDates<T extends Pick<Lesson, 'startDate' | 'endDate'>>(lesson: T): T {
  // The copy leaves the lesson that was passed in as it was. One that isn't due comes back as the
  // same object.
  return isDueForDeletion(lesson, confirmedTime()) ? { ...lesson, startDate: null, endDate: null } : lesson;
}

function newLesson(content: Omit<FileLesson, 'leftOut'>): Lesson {
  const lesson = withoutExpiredDates(content);
  // The order matters: what follows the spread wins over the file, so its code and lifelines are
  // replaced, and an empty list of pages becomes null.
  return {
    id: newLessonId(),
    ...lesson,
    code: generateUniqueClassroomCode(),
    questionPages: lesson.questionPages.length ? lesson.questionPages : null,
    lifelineCredits: USUAL_FIELDS.lifelineCredits,
    createdAt: new Date(serverNow()).toISOString(),
  };
}

const summary = (lesson: Lesson) => `Title: ${lesson.title}
Code: ${lesson.code}
${contentCounts(lesson)}`;

/** Saves each as a new lesson under a fresh code, and says how it went. */
async function saveAll(fromFile: FileLesson[], whenSaved: string): Promise<void> {
  // Asked before the loop, so that without a teacher no lesson is built or sent.
  const reason = whyNobodyCanSave();
  if (reason) {
    alert(reason);
    return;
  }
  const summaries: string[] = [];
  let failure: SendFailure | undefined;
  // leftOut is taken off here, so it goes into the message and not into the stored lesson.
  for (const { leftOut, ...content } of fromFile) {
    const lesson = newLesson(content);
    const note = leftOut.length ? `${leftOutNote(leftOut)}\nThe lesson is a draft until you publish it.` : '';
    summaries.push(summary(lesson) + note);
    // A later success doesn't wipe out an earlier failure: if the second of three lessons fails,
    // the third yields undefined and the second's failure stays. If several fail, the last one is
    // reported.
    failure = (await sendLesson(lesson, true))?.failure ?? failure;
  }
  page.loadLessonsGrid();
  page.updateDashboardStats();
  const all = summaries.join('\n\n');
  alert(
    failure
      ? `✅ LESSON IMPORTED LOCALLY!\n\n${all}\n\n⚠️ Cloud sync failed: ${failure.message}\n${failure.outlook}`
      : `✅ LESSON IMPORTED AND SAVED SUCCESSFULLY!\n\n${all}\n\n${whenSaved}`,
  );
}

/** Lets the teacher choose a lesson file and saves what it holds at once. */
export async function importLessonJSON(): Promise<void> {
  const file = await chooseFile('application/json,.json');
  if (!file) return;
  // Declared outside the try, so that the catch covers reading the file and an error while saving
  // isn't reported as bad JSON.
  let lessons: FileLesson[] | undefined;
  try {
    lessons = lessonsInFile(plainText(await file.arrayBuffer()));
  } catch (error) {
    const { message } = error as Error;
    alert(`Failed to parse JSON file. Please ensure it is a valid JSON file.\n\nError: ${message}`);
    return;
  }
  // Content that can be read but holds no lesson comes back as undefined instead of throwing, and
  // gets its own message.
  if (lessons) await saveAll(lessons, '📋 All details from the JSON file are now saved in the cloud.');
  else alert(INVALID);
}

export const showImportLessonModal = importLessonJSON;

/** The same for a lesson that page scripts hold in memory. */
export async function importLessonFromJSONData(data: { title?: string }): Promise<void> {
  if (!data?.title) {
    alert('⚠️ Invalid lesson data. Must contain at least a title.');
    return;
  }
  // Reading the data and saving it share one try, so an error from either ends in the same alert.
  try {
    await saveAll([readFileLesson(data)], '📋 All details are now saved in the cloud.');
  } catch (error) {
    alert(`Failed to import lesson. Please try again.\n\nError: ${messageOf(error)}`);
  }
}
