/*
 * Checks a lesson from the editor before it is saved and gives back the first reason against it as
 * text, or an empty string when there is none. The order runs from missing title or code, through
 * what publishing needs and a code in use, to an end date long past and a missing teacher. On the
 * way the checks also move the focus or open a page, so the caller has just the text left to show.
 */
import { confirmedTime } from '../../../core/platform-time';
import { storage } from '../../../core/store';
import { isDueForDeletion, RETENTION_DAYS } from '../../../domain/basics/dates';
import type { Lesson } from '../../../domain/lessons/lesson';
import { field } from '../../../ui/elements';
import { editedLesson, hasResults } from '../../listed-lessons';
import { editor } from '../editor-state';
import { pageAt } from '../questions/builder-pages';
import { isBackwards, showNextMissing, showPage } from './missing-fields';

type Written = Pick<Lesson, 'title' | 'code' | 'startDate' | 'endDate' | 'questionPages'>;

/** Leads to the field that the reason is about. */
function refuse(reason: string, fieldId: string): string {
  field(fieldId).focus();
  return reason;
}

/** What keeps students from using the lesson. A draft may lack all of it. */
function whyNotPublished({ questionPages }: Written): string {
  if (isBackwards()) return refuse('End date must be after start date', 'lesson-end-date');
  if (!questionPages) {
    showNextMissing();
    return '❌ No assessment questions found!\n\nPlease add questions to at least one page.';
  }
  // The editor hands over null instead of an empty list, so there is at least one page here. The
  // first one without questions is reported.
  const unread = questionPages.find(({ questions }) => !questions.length);
  if (!unread) return '';
  showPage(pageAt(unread.pageNumber)!);
  return `❌ No valid questions found on Page ${unread.pageNumber} (${unread.type})!\n\nPlease follow the format or remove the empty page.`;
}

function whyNotWithCode(code: string): string {
  const owner = storage.lessons.find(lesson => lesson.code === code);
  // Compared as objects, so that the lesson being edited may keep its own code.
  if (!owner || owner === editedLesson()) return '';
  field('lesson-code-input').focus();
  if (editor.editingLessonId === null) {
    return `❌ Lesson Code Already Exists\n\nA lesson with the code "${code}" already exists.\nPlease use a different lesson code.`;
  }
  return `❌ Lesson Code Conflict\n\nAnother lesson ("${owner.title}") already uses the code "${code}".\nPlease choose a different lesson code.`;
}

/** Without a teacher, a lesson would belong to nobody. */
export const whyNobodyCanSave = (): string =>
  storage.currentTeacher?.id ? '' : 'No valid teacher session - please login again';

export function whyNotSaved(written: Written, status: Lesson['status']): string {
  if (!written.title || !written.code) {
    const emptyField = written.title ? 'lesson-code-input' : 'lesson-title-input';
    return refuse('Title and Lesson Code are required', emptyField);
  }
  // A draft makes the left side false and a publishable lesson makes it empty. Both go on to the
  // code check, which therefore applies to drafts too.
  const reason = (status === 'published' && whyNotPublished(written)) || whyNotWithCode(written.code);
  if (reason) return reason;
  const edited = editedLesson();
  // An edited lesson that has results passes here, however old its end date is.
  if (isDueForDeletion(written, confirmedTime()) && !(edited && hasResults(edited))) {
    const why = `The end date is more than ${RETENTION_DAYS} days ago, so this lesson would be deleted at once.\n\nPlease choose a later end date.`;
    return refuse(why, 'lesson-end-date');
  }
  return whyNobodyCanSave();
}
