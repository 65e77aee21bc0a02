import { page } from '../../../core/page';
import { serverNow } from '../../../core/platform-time';
import { messageOf } from '../../../domain/basics/errors';
import type { Lesson } from '../../../domain/lessons/lesson';
import { readFields, USUAL_FIELDS } from '../../../domain/lessons/lesson-fields';
import { field } from '../../../ui/elements';
import { refuseBadInput } from '../../../ui/refuse-bad-input';
import { hideLoading, showLoading } from '../../../ui/waiting/busy';
import { busyButton } from '../../../ui/waiting/submit-button';
import { whileBusy } from '../../../ui/waiting/while-busy';
import { mergeWithTeacher } from '../../choose-version';
import { editedLesson, newLessonId } from '../../listed-lessons';
import {
  forgetWaiting,
  isConflict,
  isOnlyHere,
  keepLesson,
  type Merge,
  putOnList,
  toUnsent,
  uploadLesson,
  waitingLessons,
  waitingOf,
} from '../../unsent-lessons';
import { readDate } from '../date-fields';
import { clearLessonAutoSave, saveLessonAutoSave } from '../draft';
import { emptyEditor, typedFields } from '../editor-fill';
import { editorDialog, editorForm } from '../editor-form';
import { editor } from '../editor-state';
import { documentList } from '../materials/documents';
import { videoList } from '../materials/videos';
import { flatQuestions, writtenPages } from '../questions/builder-pages';
import { mayUseCode, readCode } from './classroom-code';
import { mayLeaveOutLines } from './missing-fields';
import { mayChangeQuestions } from './running-attempts';
import { savedMessage } from './saved-message';
import { whyNotSaved } from './validation';

const WILL_SYNC = 'The lesson is saved locally and will sync when connection is restored.';
const REFUSED =
  'The platform did not accept it, so students do not get it. It is kept on this device: press Edit on its card, put it right and save again.';
const NO_SPACE = '\n\nThis device could not store it: keep this page open until the lesson has been sent.';

const AS_DRAFT = `⚠️ This lesson is published. As a draft, no student can sign in to it until you publish it again.

Save it as a draft?`;

function readEditor() {
  const pages = writtenPages();
  const fields = readFields(typedFields(text => text.trim()));
  return {
    ...fields,
    code: readCode(),
    // 0 means no limit, and counts only for a lesson that had none before.
    quizTimer: fields.quizTimer || (field('quiz-timer-input').min === '0' ? 0 : USUAL_FIELDS.quizTimer),
    startDate: readDate('lesson-start-date'),
    endDate: readDate('lesson-end-date'),
    videos: videoList.complete(),
    documents: documentList.complete(),
    questions: flatQuestions(pages),
    questionPages: pages.length ? pages : null,
    aiAssessmentEnabled: false,
  };
}

/** The lesson was deleted meanwhile, perhaps on another device. What was typed stays, and can become a new one. */
function becomeNewLesson(): void {
  editor.editingLessonId = null;
  field('lesson-code-input').readOnly = false;
  saveLessonAutoSave();
  alert(
    'This lesson is no longer in your list, so it could not be updated.\n\nSave again to create it anew.',
  );
}

export interface SendFailure {
  message: string;
  /** what becomes of the lesson now */
  outlook: string;
  /** whether the device had room for it */
  isKept: boolean;
}

interface Sent {
  lesson: Lesson;
  /** the parts that were changed elsewhere meanwhile, and stay so */
  fromThere: string[];
  failure?: SendFailure;
}

/**
 * Sends a lesson and puts it on the list. What can't be sent waits on this device; the answer says why. There is no
 * answer when the teacher wants to look at the lesson again first.
 */
export async function sendLesson(
  lesson: Lesson,
  isNew: boolean,
  loaded?: Lesson,
  merge?: Merge,
): Promise<Sent | undefined> {
  const waiting = waitingOf(lesson, loaded?.title);
  // An earlier version may wait to be sent, and another tab have changed it.
  const mergedHere =
    waiting && loaded && merge
      ? await merge(loaded, lesson, waiting.record.lesson)
      : { lesson, fromThere: [] };
  if (!mergedHere) return undefined;
  const record = toUnsent(mergedHere.lesson, isNew, loaded);
  try {
    const sent = await uploadLesson(record, merge);
    if (!sent) return undefined;
    putOnList(sent.lesson);
    forgetWaiting(waiting);
    return { lesson: sent.lesson, fromThere: [...new Set([...mergedHere.fromThere, ...sent.fromThere])] };
  } catch (error) {
    const isKept = keepLesson(record, error, waiting);
    putOnList(record.lesson);
    const outlook = waitingOf(record.lesson)?.refused ? REFUSED : WILL_SYNC;
    const failure = { message: messageOf(error), outlook: isKept ? outlook : outlook + NO_SPACE, isKept };
    return { lesson: record.lesson, fromThere: [], failure };
  }
}

function finish(): void {
  page.closeModal();
  emptyEditor();
  page.loadLessonsGrid();
  page.updateDashboardStats();
}

/** Locks the dialog while the save request runs. */
function holdEditor(status: Lesson['status']): () => void {
  const id = status === 'draft' ? 'draft-lesson-button' : 'publish-lesson-button';
  const ready = busyButton(field(id) as unknown as HTMLButtonElement, 'Saving...');
  editorDialog().inert = true;
  return () => {
    editorDialog().inert = false;
    ready();
  };
}

/** Saves what the editor holds, as a new lesson or in place of the one that is edited. */
export async function createLesson(status: Lesson['status']): Promise<void> {
  if (refuseBadInput(editorForm())) return;
  const edited = editedLesson();
  if (editor.editingLessonId !== null && !edited) {
    becomeNewLesson();
    return;
  }
  const written = readEditor();
  const reason = whyNotSaved(written, status);
  if (reason) {
    alert(reason);
    return;
  }
  if (!mayUseCode(written.code) || !mayLeaveOutLines(status)) return;

  const now = new Date(serverNow()).toISOString();
  const extras = editor.importedLessonExtras;
  const lesson: Lesson = edited
    ? { ...edited, ...extras, ...written, status, updatedAt: now }
    : { id: newLessonId(), ...extras, ...written, status, createdAt: now };
  const isNew = !edited || isOnlyHere(edited);
  const loaded = edited && editor.currentEditingLesson!;

  if (!isNew && loaded?.status === 'published' && status === 'draft' && !confirm(AS_DRAFT)) return;
  const release = holdEditor(status);
  const sent =
    isNew || !loaded || (await mayChangeQuestions(loaded, lesson))
      ? await sendLesson(lesson, isNew, loaded, mergeWithTeacher)
      : undefined;
  release();
  if (!sent) return;
  if (edited && edited.code !== lesson.code) forgetWaiting(waitingOf(edited));
  const outcome = sent.failure
    ? notSentMessage(sent.failure, Boolean(edited))
    : savedMessage(sent, Boolean(edited), loaded);
  alert(outcome);
  // An unsent lesson for which the device had no room is lost when this page closes, so its draft stays.
  if (sent.failure?.isKept !== false) clearLessonAutoSave();
  finish();
  if (page.dashboardSync?.isActive) {
    await page.dashboardSync.syncAfterDataChange(edited ? 'lesson_update' : 'lesson_create');
  }
}

function notSentMessage({ message, outlook }: SendFailure, isEdit: boolean): string {
  const outcome = isEdit
    ? 'updated locally but failed to update in'
    : 'saved locally but failed to upload to';
  return `⚠️ Lesson ${outcome} cloud.\n\nError: ${message}\n\n${outlook}`;
}

/** Runs when the teacher presses "Choose what to keep" on the card of a lesson that was also changed elsewhere. */
export async function chooseLessonVersion(code: string): Promise<void> {
  const waiting = waitingLessons().find(each => each.record.lesson.code === code && isConflict(each));
  if (!waiting) return;
  const { lesson, isNew, loaded } = waiting.record;
  const merge: Merge = async (...versions) => {
    hideLoading();
    const merged = await mergeWithTeacher(...versions);
    if (merged) showLoading('Saving...');
    return merged;
  };
  const sent = await whileBusy('Reading the lesson...', sendLesson(lesson, isNew, loaded, merge));
  page.loadLessonsGrid();
  if (sent) alert(sent.failure ? notSentMessage(sent.failure, true) : savedMessage(sent, true, loaded));
}

export const addLesson = (): Promise<void> => createLesson('published');

/** A draft may lack fields. But a link without a name would be left out, so the browser asks for the name. */
export async function saveLessonAsDraft(): Promise<void> {
  const emptyName = editorForm().querySelector<HTMLInputElement>(
    '.video-title:invalid, .document-name:invalid',
  );
  if (emptyName) emptyName.reportValidity();
  else await createLesson('draft');
}
