import { page } from '../../../core/page';
import { changed, storage } from '../../../core/store';
import { messageOf } from '../../../domain/basics/errors';
import type { Lesson } from '../../../domain/lessons/lesson';
import { field } from '../../../ui/elements';
import { refuseBadInput } from '../../../ui/refuse-bad-input';
import { busyButton } from '../../../ui/waiting/submit-button';
import { editedLesson, newLessonId } from '../../listed-lessons';
import { forgetLesson, isOnlyHere, keepLesson, uploadLesson, waitingLessons } from '../../unsent-lessons';
import { readDate } from '../date-fields';
import { clearLessonAutoSave, saveLessonAutoSave, startAutoSave } from '../draft';
import { emptyEditor } from '../editor-fill';
import { editorForm } from '../editor-form';
import { editor } from '../editor-state';
import { getDocuments } from '../materials/documents';
import { getVideos } from '../materials/videos';
import { flatQuestions, writtenPages } from '../questions/builder-pages';
import { mayLeaveOutPages } from './missing-fields';
import { mayChangeQuestions } from './running-attempts';
import { whyNotSaved } from './validation';

const WILL_SYNC = 'The lesson is saved locally and will sync when connection is restored.';
const REFUSED =
  'The platform did not accept it, so students do not get it. It is kept on this device: press Edit on its card, put it right and save again.';
const NO_SPACE = '\n\nThis device is full: keep this page open until the lesson has been sent.';

/** 0, for no limit, only where the lesson had none before. */
function readTimer(): number {
  const { value, min } = field('quiz-timer-input');
  const minutes = Number.parseInt(value, 10);
  return minutes > 0 || (minutes === 0 && min === '0') ? minutes : 30;
}

function readLifelines(): number {
  const credits = Number.parseInt(field('lifeline-credits-input').value, 10);
  return credits >= 0 ? credits : 5;
}

function readEditor() {
  const pages = writtenPages();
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
  storage.lessons = isListed
    ? storage.lessons.map(known => (known.id === lesson.id ? lesson : known))
    : [...storage.lessons, lesson];
  changed();
}

export interface SendFailure {
  message: string;
  /** what becomes of the lesson now */
  outlook: string;
}

/** Sends a lesson and puts it on the list. What can't be sent waits on this device; the answer says why. */
export async function sendLesson(lesson: Lesson, isNew: boolean): Promise<SendFailure | undefined> {
  putOnList(lesson);
  try {
    const id = await uploadLesson(lesson, isNew);
    if (id) storage.lessons = storage.lessons.map(known => (known === lesson ? { ...lesson, id } : known));
    forgetLesson(lesson.code);
  } catch (error) {
    const isKept = keepLesson(lesson, isNew, error);
    const outlook = waitingLessons().get(lesson.code)?.refused ? REFUSED : WILL_SYNC;
    return { message: messageOf(error), outlook: isKept ? outlook : outlook + NO_SPACE };
  }
}

function finish(): void {
  clearLessonAutoSave();
  page.closeModal();
  emptyEditor();
  page.loadLessonsGrid();
  page.updateDashboardStats();
}

/** Locks the dialog while the save request runs. */
function holdEditor(status: Lesson['status']): () => void {
  const id = status === 'draft' ? 'draft-lesson-button' : 'publish-lesson-button';
  const ready = busyButton(field(id) as unknown as HTMLButtonElement, 'Saving...');
  editorForm().inert = true;
  return () => {
    editorForm().inert = false;
    ready();
  };
}

export async function createLesson(status: Lesson['status']): Promise<void> {
  if (refuseBadInput(editorForm())) return;
  const written = readEditor();
  const reason = whyNotSaved(written, status);
  if (reason) {
    alert(reason);
    return;
  }
  if (!mayLeaveOutPages()) return;
  const edited = editedLesson();
  if (editor.editingLessonId !== null && !edited) {
    becomeNewLesson();
    return;
  }

  const now = new Date().toISOString();
  const extras = editor.importedLessonExtras;
  const lesson: Lesson = edited
    ? { ...edited, ...extras, ...written, status, updatedAt: now }
    : { id: newLessonId(), ...extras, ...written, status, createdAt: now };
  const isNew = !edited || isOnlyHere(edited);

  const release = holdEditor(status);
  if (edited && !isNew && !(await mayChangeQuestions(edited, lesson))) {
    release();
    return;
  }
  const failure = await sendLesson(lesson, isNew);
  if (edited && edited.code !== lesson.code) forgetLesson(edited.code);
  release();
  alert(failure ? notSent(failure, Boolean(edited)) : saved(status, Boolean(edited)));
  finish();
  if (page.dashboardSync?.isActive) {
    await page.dashboardSync.syncAfterDataChange(edited ? 'lesson_update' : 'lesson_create');
  }
}

function notSent({ message, outlook }: SendFailure, isEdit: boolean): string {
  const outcome = isEdit
    ? 'updated locally but failed to update in'
    : 'saved locally but failed to upload to';
  return `⚠️ Lesson ${outcome} cloud.\n\nError: ${message}\n\n${outlook}`;
}

function saved(status: Lesson['status'], isEdit: boolean): string {
  if (isEdit) return '✅ Lesson updated and saved to cloud successfully!';
  return status === 'draft'
    ? '✅ Lesson saved as draft and uploaded to cloud! You can finish it later.'
    : '✅ Lesson published successfully and uploaded to cloud! Students can now access it.';
}

export const addLesson = (): Promise<void> => createLesson('published');
export const saveLessonAsDraft = (): Promise<void> => createLesson('draft');
