/*
 * Builds a lesson from the editor's fields, puts it on the list and sends it to the cloud.
 * createLesson reads and checks the fields, tells a new lesson from an edited one and leaves the
 * rest to sendLesson, whose answer is an empty string on success and otherwise the reason for the
 * failure. In both cases the draft is cleared and the editor emptied afterwards; a lesson that
 * couldn't be sent is handed to keepLesson. The form is inert while the request runs.
 */
import { page } from '../../core/page';
import { changed, storage } from '../../core/store';
import type { Lesson } from '../../domain/lessons/lesson';
import { busyButton } from '../../ui/submit-button';
import { editedLesson, newLessonId } from '../listed-lessons';
import {
  forgetLesson,
  isOnlyHere,
  keepLesson,
  saveLessonToCloud,
  updateLessonInCloud,
} from '../unsent-lessons';
import { flatQuestions, writtenPages } from './builder-pages';
import { readDate } from './date-fields';
import { getDocuments } from './documents';
import { clearLessonAutoSave, saveLessonAutoSave, startAutoSave } from './draft';
import { emptyEditor } from './editor-fill';
import { editorForm, field } from './editor-form';
import { editor } from './editor-state';
import { whyNotSaved } from './validation';
import { getVideos } from './videos';

const NO_SPACE = '\n\nThis device is full: keep this page open until the lesson has been sent.';

/** 0, for no limit, only where the lesson had none before. */
function readTimer(): number {
  // "45" gives 45. "0" gives 0 if the field's min is "0", and 30 otherwise. Empty text becomes
  // NaN, which fails both comparisons and gives 30 too.
  const { value, min } = field('quiz-timer-input');
  const minutes = Number.parseInt(value, 10);
  return minutes > 0 || (minutes === 0 && min === '0') ? minutes : 30;
}

function readLifelines(): number {
  // Unlike the timer, 0 is accepted as it stands. NaN and negative numbers fail the comparison and
  // become 5.
  const credits = Number.parseInt(field('lifeline-credits-input').value, 10);
  return credits >= 0 ? credits : 5;
}

function readEditor() {
  const pages = writtenPages();
  // Read once and stored under two names below, so the two can't differ.
  const lifelineCredits = readLifelines();
  return {
    title: field('lesson-title-input').value.trim(),
    subject: field('lesson-subject-input').value.trim(),
    code: field('lesson-code-input').value.trim(),
    startDate: readDate('lesson-start-date'),
    endDate: readDate('lesson-end-date'),
    videos: getVideos(),
    documents: getDocuments(),
    quizTimer: readTimer(),
    lifelineCredits,
    lifeline_credits: lifelineCredits,
    questions: flatQuestions(pages),
    questionPages: pages.length ? pages : null,
    aiAssessmentEnabled: false,
  };
}

/** The lesson was deleted meanwhile, perhaps on another device. What was typed stays, and can become a new one. */
function becomeNewLesson(): void {
  // With null here the next save takes the path for a new lesson; with the old id it would end up
  // in this function again.
  editor.editingLessonId = null;
  field('lesson-code-input').readOnly = false;
  startAutoSave();
  saveLessonAutoSave();
  alert(
    'This lesson is no longer in your list, so it could not be updated.\n\nSave again to create it anew.',
  );
}

function putOnList(lesson: Lesson): void {
  const isListed = storage.lessons.some(known => known.id === lesson.id);
  // A known lesson is replaced where it stands and keeps its place; a new one goes to the end.
  // Saving again therefore adds no second entry.
  storage.lessons = isListed
    ? storage.lessons.map(known => (known.id === lesson.id ? lesson : known))
    : [...storage.lessons, lesson];
  changed();
}

/** Sends a lesson that is on the list. What can't be sent waits on this device; the answer says why. */
export async function sendLesson(lesson: Lesson, isNew: boolean): Promise<string> {
  // Comes before the request, so the lesson is on the list even if sending fails.
  putOnList(lesson);
  try {
    if (isNew) {
      const { id } = await saveLessonToCloud(lesson);
      // Takes over the id that the cloud answered with. The entry is found by identity, not by id,
      // so it changes only while the list holds this very object.
      if (id) storage.lessons = storage.lessons.map(known => (known === lesson ? { ...lesson, id } : known));
    } else await updateLessonInCloud(lesson);
    forgetLesson(lesson.code);
    return '';
  } catch (error) {
    const { message } = error as Error;
    // If keepLesson answers false, the message also asks to keep the page open.
    return keepLesson(lesson, isNew, error) ? message : message + NO_SPACE;
  }
}

function finish(): void {
  clearLessonAutoSave();
  page.closeModal();
  emptyEditor();
  page.loadLessonsGrid();
  page.updateDashboardStats();
}

/** Keeps the dialog as it is while the lesson travels. */
function holdEditor(status: Lesson['status']): () => void {
  // The button that shows "Saving..." is chosen by status. The returned function undoes both
  // changes and has to be called, or the form stays inert.
  const id = status === 'draft' ? 'draft-lesson-button' : 'publish-lesson-button';
  const ready = busyButton(field(id) as unknown as HTMLButtonElement, 'Saving...');
  editorForm().inert = true;
  return () => {
    editorForm().inert = false;
    ready();
  };
}

export async function createLesson(status: Lesson['status']): Promise<void> {
  const written = readEditor();
  const reason = whyNotSaved(written, status);
  if (reason) {
    alert(reason);
    return;
  }
  const edited = editedLesson();
  // An id is set but its lesson is not found. Nothing has been sent or put on the list yet.
  if (editor.editingLessonId !== null && !edited) {
    becomeNewLesson();
    return;
  }

  const now = new Date().toISOString();
  const extras = editor.importedLessonExtras;
  // Later spreads win: what stands in the editor replaces imported extras, and these replace the
  // stored lesson. Fields that neither of them has survive an edit.
  const lesson: Lesson = edited
    ? { ...edited, ...extras, ...written, status, updatedAt: now }
    : { id: newLessonId(), ...extras, ...written, status, createdAt: now };
  // An edited lesson for which isOnlyHere holds is sent by saveLessonToCloud like a new one, not
  // as an update.
  const isNew = !edited || isOnlyHere(edited);

  const release = holdEditor(status);
  // A failed request comes back as text instead of being thrown, so release and finish run in that
  // case too.
  const failure = await sendLesson(lesson, isNew);
  // sendLesson deals with the new code only, so after a change of code the old one has to be
  // forgotten separately.
  if (edited && edited.code !== lesson.code) forgetLesson(edited.code);
  release();
  alert(failure ? notSent(failure, Boolean(edited)) : saved(status, Boolean(edited)));
  finish();
  if (page.dashboardSync?.isActive) {
    await page.dashboardSync.syncAfterDataChange(edited ? 'lesson_update' : 'lesson_create');
  }
}

function notSent(failure: string, isEdit: boolean): string {
  const outcome = isEdit
    ? 'updated locally but failed to update in'
    : 'saved locally but failed to upload to';
  return `⚠️ Lesson ${outcome} cloud.\n\nError: ${failure}\n\nThe lesson is saved locally and will sync when connection is restored.`;
}

function saved(status: Lesson['status'], isEdit: boolean): string {
  if (isEdit) return '✅ Lesson updated and saved to cloud successfully!';
  return status === 'draft'
    ? '✅ Lesson saved as draft and uploaded to cloud! You can finish it later.'
    : '✅ Lesson published successfully and uploaded to cloud! Students can now access it.';
}

export const addLesson = (): Promise<void> => createLesson('published');
export const saveLessonAsDraft = (): Promise<void> => createLesson('draft');
