import saveIcon from 'icon:floppy-disk';
import { html } from 'lit-html';
import { readJson } from '../../core/device/browser-storage';
import { lessonDraftKey } from '../../core/device/storage-keys';
import { serverNow } from '../../core/platform-time';
import { storage } from '../../core/store';
import type { QuestionPage } from '../../domain/question-format/question';
import { field, updateElementText } from '../../ui/elements';
import { debounce } from '../../ui/helpers';
import { showBanner } from '../../ui/messages';
import { readDate } from './date-fields';
import { fillEditor, refreshEditor, typedFields } from './editor-fill';
import { countAsTyped, editorForm, isUntouched } from './editor-form';
import { editor } from './editor-state';
import { dropDraft, keepDraft, type LessonDraft, newDraftId } from './kept-drafts';
import { documentList } from './materials/documents';
import { videoList } from './materials/videos';
import { draftPages } from './questions/builder-pages';

const SAVE_EVERY_MS = 10_000;
const AFTER_TYPING_MS = 2000;

export function collectLessonFormData(): LessonDraft | null {
  if (!editorForm()) return null;
  return {
    ...typedFields(),
    startDate: readDate('lesson-start-date') ?? '',
    endDate: readDate('lesson-end-date') ?? '',
    ...(field('quiz-timer-input').min === '0' && { allowsNoLimit: true }),
    videos: videoList.all(),
    documents: documentList.all(),
    questionPages: draftPages() as QuestionPage[],
    ...(editor.editingLessonId !== null && { edited: editor.currentEditingLesson! }),
  };
}

const holdsWork = ({ title, videos, documents, questionPages }: LessonDraft): boolean =>
  Boolean(title) ||
  videos.some(({ title, url }) => title || url) ||
  documents.some(({ name, url }) => name || url) ||
  questionPages.some(({ questionsText, questions }) => questionsText || questions?.length);

/** The draft of this editor. Other tabs have their own. */
export let draftId = newDraftId();
let lastKept = '';
/** Who is writing. After a logout in another tab nobody is signed in here, and the last draft is still to be written. */
let writer: string | undefined;
/** Whether the device had no room for what was typed last. */
export let isDraftUnkept = false;
let lessonAutoSaveInterval: ReturnType<typeof setInterval> | undefined;
let listening = new AbortController();

export function saveLessonAutoSave(): void {
  const data = collectLessonFormData();
  if (!data || !(data.edited ? !isUntouched(editorForm()) : holdsWork(data))) return;
  const text = JSON.stringify({ ...data, teacher: writer });
  if (text === lastKept) return;
  const timestamp = new Date(serverNow());
  const isKept = keepDraft(draftId, { ...data, teacher: writer, timestamp: timestamp.toISOString() });
  lastKept = isKept ? text : '';
  isDraftUnkept = !isKept;
  const time = timestamp.toLocaleTimeString([], { hour: 'numeric', minute: '2-digit' });
  const state = isKept ? `Draft kept ${time}` : 'This device could not store the draft';
  updateElementText('lesson-draft-state', state);
}

/** Another tab may take up or discard this draft. While it is being written here, it is stored again. */
function keepAgain({ key, newValue }: StorageEvent): void {
  if (key !== lessonDraftKey(draftId) || newValue !== null) return;
  lastKept = '';
  saveLessonAutoSave();
}

export function restoreLessonFormData(data: LessonDraft): void {
  const { questionPages: pages, ...content } = data;
  fillEditor({ ...content, pages, keepPages: true });
  document.querySelectorAll('.video-field, .document-field').forEach(countAsTyped);
  refreshEditor();
  // A draft may hold a 0 that was typed. Only a lesson that had no time limit may keep it.
  field('quiz-timer-input').min = data.allowsNoLimit ? '0' : '1';
}

export const draftTime = ({ timestamp = '' }: LessonDraft): string => new Date(timestamp).toLocaleString();

/** Shows a draft in the dialog. From then on it is this editor's own. */
export function takeUpDraft(draft: LessonDraft): void {
  restoreLessonFormData(draft);
  saveLessonAutoSave();
  const notice = showBanner(
    html`<button class="notification-close" type="button" aria-label="Close" @click=${() => notice.remove()}>×</button>${saveIcon} <strong>Auto-saved data restored!</strong>
<small>Saved: ${draftTime(draft)}</small>`,
    'success',
    5000,
  );
}

/** Brings back what this editor kept last. */
export function loadLessonAutoSave(): void {
  const draft = readJson<LessonDraft>('localStorage', lessonDraftKey(draftId));
  if (draft) takeUpDraft(draft);
}

/** Keeps what stands in the dialog as a draft of its own, and begins another one. */
export function setDraftAside(): void {
  if (lessonAutoSaveInterval !== undefined) saveLessonAutoSave();
  draftId = newDraftId();
  lastKept = '';
  isDraftUnkept = false;
  writer = storage.currentTeacher?.email;
}

const lessonAutoSaveInputHandler = debounce(() => {
  // The dialog may have closed meanwhile.
  if (lessonAutoSaveInterval !== undefined) saveLessonAutoSave();
}, AFTER_TYPING_MS);

export function stopAutoSave(): void {
  if (lessonAutoSaveInterval !== undefined) saveLessonAutoSave();
  clearInterval(lessonAutoSaveInterval);
  lessonAutoSaveInterval = undefined;
  listening.abort();
}

export function startAutoSave(): void {
  lessonAutoSaveInterval = setInterval(saveLessonAutoSave, SAVE_EVERY_MS);
  listening = new AbortController();
  const { signal } = listening;
  editorForm().addEventListener('input', lessonAutoSaveInputHandler, { signal });
  editorForm().addEventListener('change', saveLessonAutoSave, { signal });
  // Whoever closes the tab or turns to another app has often typed just before.
  addEventListener('pagehide', saveLessonAutoSave, { signal });
  addEventListener('storage', keepAgain, { signal });
  document.addEventListener('visibilitychange', saveLessonAutoSave, { signal });
}

export function initializeLessonAutoSave(): void {
  stopAutoSave();
  loadLessonAutoSave();
  startAutoSave();
}

/** The lesson is saved, or its changes are given up. */
export function clearLessonAutoSave(): void {
  stopAutoSave();
  dropDraft(draftId);
  lastKept = '';
  isDraftUnkept = false;
}
