/*
 * Reads the lesson editor, checks what was written and saves it, first on this device's list and
 * then on the platform. One reading of the form goes through the whole save: createLesson has it
 * checked, builds the lesson from it and passes that to sendLesson. Reasons and failures travel as
 * text, where an empty string means that nothing stands in the way. Whether a save creates or
 * edits hangs on editor.editingLessonId, which is null for a new lesson.
 */
import { DAYS_KEPT_AFTER_END, isDueToGo, parseLessonEndDate, parseLessonStartDate } from '../core/dates';
import { page } from '../core/page';
import { changed, storage } from '../core/store';
import type { Lesson } from '../domain/lesson';
import { busyButton } from '../ui/submit-button';
import { flatQuestions, writtenPages } from './builder-pages';
import { readDate } from './date-fields';
import { getDocuments } from './documents';
import { clearLessonAutoSave } from './draft';
import { emptyEditor } from './editor-fill';
import { editorForm, field } from './editor-form';
import { editor } from './editor-state';
import {
  forgetLesson,
  isOnlyHere,
  keepLesson,
  saveLessonToCloud,
  updateLessonInCloud,
} from './unsent-lessons';
import { getVideos } from './videos';

const NO_SPACE = '\n\nThis device is full: keep this page open until the lesson has been sent.';

/**
 * Ids are compared as text, so 17 and "17" find the same lesson.
 */
export const lessonById = (id: unknown): Lesson | undefined =>
  storage.lessons.find(lesson => String(lesson.id) === String(id));

/** The lesson open for editing. It may have got its real id since. */
const editedLesson = (): Lesson | undefined =>
  editor.editingLessonId === null
    ? undefined
    : (lessonById(editor.editingLessonId) ??
      storage.lessons.find(lesson => lesson.code === editor.currentEditingLesson?.code));

/** A local id, until the platform gives one. */
export function newLessonId(): number {
  let id = Date.now();
  // Two lessons made in the same millisecond would share an id, so this counts on to a free one:
  // with 1000 and 1001 taken, it gives 1002.
  while (lessonById(id)) id += 1;
  return id;
}

export const hasResults = ({ id }: Lesson): boolean =>
  storage.results.some(({ lessonId }) => String(lessonId) === String(id));

/** 0, for no limit, only where the lesson had none before. */
function readTimer(): number {
  const { value, min } = field('quiz-timer-input');
  const minutes = Number.parseInt(value, 10);
  // An empty field parses to NaN, which fails both comparisons and gives 30, as does -5. A 0 stays
  // 0 only if the field's min is "0".
  return minutes > 0 || (minutes === 0 && min === '0') ? minutes : 30;
}

function readLifelines(): number {
  const credits = Number.parseInt(field('lifeline-credits-input').value, 10);
  // Unlike the timer, 0 is always accepted here; an empty or negative entry gives 5.
  return credits >= 0 ? credits : 5;
}

function readEditor() {
  // Read once, so that the flat questions and the pages below come from the same text. Without
  // pages, questionPages is null, which whyNotPublished relies on.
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

type Written = ReturnType<typeof readEditor>;

/** What keeps students from using the lesson. A draft may lack all of it. */
function whyNotPublished({ startDate, endDate, questionPages }: Written): string {
  const start = parseLessonStartDate(startDate);
  const end = parseLessonEndDate(endDate);
  // Dates are compared only when both are there; equal ones are refused too.
  if (start && end && start >= end) return 'End date must be after start date';
  if (!questionPages) {
    return '❌ No assessment questions found!\n\nPlease add questions to at least one page.';
  }
  const unread = questionPages.find(({ questions }) => !questions.length);
  if (!unread) return '';
  // Opens the faulty page before createLesson shows the message, so the teacher finds it in front
  // of them.
  page.switchPage(unread.pageNumber);
  return `❌ No valid questions found on Page ${unread.pageNumber} (${unread.type})!\n\nPlease follow the format or remove the empty page.`;
}

function whyNotWithCode(code: string): string {
  const owner = storage.lessons.find(lesson => lesson.code === code);
  // Comparing the objects themselves works because both were looked up in the same list.
  if (!owner || owner === editedLesson()) return '';
  if (editor.editingLessonId === null) {
    return `❌ Lesson Code Already Exists\n\nA lesson with the code "${code}" already exists.\nPlease use a different lesson code.`;
  }
  return `❌ Lesson Code Conflict\n\nAnother lesson ("${owner.title}") already uses the code "${code}".\nPlease choose a different lesson code.`;
}

/** Without a teacher, a lesson would belong to nobody. */
export const whyNobodyCanSave = (): string =>
  storage.currentTeacher?.id ? '' : 'No valid teacher session - please login again';

function whyNotSaved(written: Written, status: Lesson['status']): string {
  if (!written.title || !written.code) return 'Title and Lesson Code are required';
  // For a draft the left side is false, so only the code is checked. When publishing, a missing
  // question page is reported before a code conflict.
  const reason = (status === 'published' && whyNotPublished(written)) || whyNotWithCode(written.code);
  if (reason) return reason;
  const edited = editedLesson();
  // A lesson that already has results may keep an end date this old.
  if (isDueToGo(written) && !(edited && hasResults(edited))) {
    return `The end date is more than ${DAYS_KEPT_AFTER_END} days ago, so this lesson would be deleted at once.\n\nPlease choose a later end date.`;
  }
  return whyNobodyCanSave();
}

/** The lesson was deleted meanwhile, perhaps on another device. What was typed stays, and can become a new one. */
function becomeNewLesson(): void {
  // With the id gone, the next save takes the path of a new lesson, and the code can be typed
  // again.
  editor.editingLessonId = null;
  field('lesson-code-input').readOnly = false;
  alert(
    'This lesson is no longer in your list, so it could not be updated.\n\nSave again to create it anew.',
  );
}

function putOnList(lesson: Lesson): void {
  // A known id is replaced in its place, which keeps the order of the list; an unknown one goes to
  // the end.
  const isListed = storage.lessons.some(known => known.id === lesson.id);
  storage.lessons = isListed
    ? storage.lessons.map(known => (known.id === lesson.id ? lesson : known))
    : [...storage.lessons, lesson];
  changed();
}

/** Sends a lesson that is on the list. What can't be sent waits on this device; the answer says why. */
export async function sendLesson(lesson: Lesson, isNew: boolean): Promise<string> {
  putOnList(lesson);
  try {
    if (isNew) {
      const { id } = await saveLessonToCloud(lesson);
      // The lesson is recognised as the very object that putOnList put there. A reply without an
      // id leaves the local one.
      if (id) storage.lessons = storage.lessons.map(known => (known === lesson ? { ...lesson, id } : known));
    } else await updateLessonInCloud(lesson);
    forgetLesson(lesson.code);
    return '';
  } catch (error) {
    const { message } = error as Error;
    // A false answer from keepLesson adds the warning to keep the page open.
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
  const id = status === 'draft' ? 'draft-lesson-button' : 'publish-lesson-button';
  const ready = busyButton(field(id) as unknown as HTMLButtonElement, 'Saving...');
  // Nothing can be typed or pressed during the request; finish empties the editor afterwards, and
  // later typing would be lost.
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
  // An id is set but no lesson answers to it any more, so there is nothing to update.
  if (editor.editingLessonId !== null && !edited) {
    becomeNewLesson();
    return;
  }

  const now = new Date().toISOString();
  const extras = editor.importedLessonExtras;
  // Later spreads win: what is in the form replaces imported extras, and these replace the old
  // lesson's values. An edit keeps its id and createdAt.
  const lesson: Lesson = edited
    ? { ...edited, ...extras, ...written, status, updatedAt: now }
    : { id: newLessonId(), ...extras, ...written, status, createdAt: now };
  // An edited lesson that the platform doesn't have yet must still be created there, not updated.
  const isNew = !edited || isOnlyHere(edited);

  const release = holdEditor(status);
  const failure = await sendLesson(lesson, isNew);
  // sendLesson knows only the new code, so what was kept under the old one is dropped here.
  if (edited && edited.code !== lesson.code) forgetLesson(edited.code);
  release();
  alert(failure ? notSent(failure, Boolean(edited)) : saved(status, Boolean(edited)));
  // Also runs after a failed send, as the lesson is on the list by then.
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
