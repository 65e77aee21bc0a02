import saveIcon from 'icon:floppy-disk';
import { html, nothing, render } from 'lit-html';
import { readJson, removeKey, writeKey } from '../../core/device/browser-storage';
import { KEYS } from '../../core/device/storage-keys';
import { storage } from '../../core/store';
import type { LessonDocument, LessonVideo } from '../../domain/lessons/lesson';
import type { QuestionPage } from '../../domain/question-format/question';
import { field } from '../../ui/elements';
import { debounce } from '../../ui/helpers';
import { showBanner } from '../../ui/messages';
import { emptyEditor, fillEditor } from './editor-fill';
import { editorForm } from './editor-form';
import { editor } from './editor-state';
import { typedDocuments } from './materials/documents';
import { typedVideos } from './materials/videos';
import { typedPages } from './questions/builder-pages';

/** A new lesson as it stands in the dialog, half-filled parts included. */
export interface LessonDraft {
  title: string;
  code: string;
  subject: string;
  startDate: string;
  endDate: string;
  quizTimer: string;
  /** it came from a file without a time limit, and may stay so */
  allowsNoLimit?: boolean;
  lifelineCredits: string;
  videos: LessonVideo[];
  documents: LessonDocument[];
  questionPages: QuestionPage[];
  timestamp?: string;
  /** the e-mail of the teacher who wrote it */
  teacher?: string;
}

const KEPT_MS = 24 * 60 * 60 * 1000;
const SAVE_EVERY_MS = 10_000;
const AFTER_TYPING_MS = 2000;

export function collectLessonFormData(): LessonDraft | null {
  if (!editorForm()) return null;
  return {
    title: field('lesson-title-input').value,
    code: field('lesson-code-input').value,
    subject: field('lesson-subject-input').value,
    startDate: field('lesson-start-date').value,
    endDate: field('lesson-end-date').value,
    quizTimer: field('quiz-timer-input').value || '30',
    ...(field('quiz-timer-input').min === '0' && { allowsNoLimit: true }),
    lifelineCredits: field('lifeline-credits-input').value || '5',
    videos: typedVideos(),
    documents: typedDocuments(),
    questionPages: typedPages() as QuestionPage[],
  };
}

const holdsWork = ({ title, videos, documents, questionPages }: LessonDraft): boolean =>
  Boolean(title) ||
  videos.some(({ title, url }) => title || url) ||
  documents.some(({ name, url }) => name || url) ||
  questionPages.some(({ questionsText, questions }) => questionsText || questions?.length);

const timeOf = (draft: LessonDraft) => new Date(draft.timestamp ?? '');
const isFresh = (draft: LessonDraft | null): draft is LessonDraft =>
  Boolean(draft && Date.now() - timeOf(draft).getTime() < KEPT_MS);

let lastKept = '';
/** Whoever logs out in another tab has left this page before its last draft is written. */
let writer: string | undefined;
/** Whether the device had no room for what was typed last. */
export let isDraftUnkept = false;
let lessonAutoSaveInterval: ReturnType<typeof setInterval> | undefined;

function showDraftState(text: string): void {
  document.getElementById('lesson-draft-state')!.textContent = text;
}

export function saveLessonAutoSave(): void {
  if (editor.editingLessonId !== null) return;
  const data = collectLessonFormData();
  if (!data || !holdsWork(data)) return;
  const text = JSON.stringify({ ...data, teacher: writer });
  if (text === lastKept) return;
  const timestamp = new Date();
  const draft = { ...data, teacher: writer, timestamp: timestamp.toISOString() };
  const isKept = writeKey('localStorage', KEYS.lessonDraft, JSON.stringify(draft));
  lastKept = isKept ? text : '';
  isDraftUnkept = !isKept;
  const time = timestamp.toLocaleTimeString([], { hour: 'numeric', minute: '2-digit' });
  showDraftState(isKept ? `Draft kept ${time}` : 'This device is full: no draft is kept');
}

export function restoreLessonFormData(data: LessonDraft): void {
  const { questionPages: pages, ...content } = data;
  fillEditor({ ...content, pages, keepPages: true });
  // A 0 that was merely typed must still be refused.
  field('quiz-timer-input').min = data.allowsNoLimit ? '0' : '1';
}

function tellRestored(draft: LessonDraft): void {
  const notice = showBanner(
    html`<button class="notification-close" type="button" aria-label="Close" @click=${() => notice.remove()}>×</button>${saveIcon} <strong>Auto-saved data restored!</strong>
<small>Saved: ${timeOf(draft).toLocaleString()}</small>`,
    'success',
    5000,
  );
}

/** Takes up the stored draft, if it isn't too old. */
export function loadLessonAutoSave(): void {
  if (editor.editingLessonId !== null) return;
  const draft = readJson<LessonDraft>('localStorage', KEYS.lessonDraft);
  if (!isFresh(draft)) {
    removeKey('localStorage', KEYS.lessonDraft);
    return;
  }
  restoreLessonFormData(draft);
  tellRestored(draft);
}

function earlierDrafts(): LessonDraft[] {
  const stored = readJson<LessonDraft[]>('localStorage', KEYS.previousLessonDraft);
  return Array.isArray(stored) ? stored.filter(isFresh) : [];
}

/** Answers whether the device had room. */
function keepEarlier(drafts: LessonDraft[]): boolean {
  if (drafts.length) return writeKey('localStorage', KEYS.previousLessonDraft, JSON.stringify(drafts));
  removeKey('localStorage', KEYS.previousLessonDraft);
  return true;
}

/** What stands in the dialog gives way, and waits beside it until it is taken up, discarded or a day old. */
export function setDraftAside(): void {
  if (lessonAutoSaveInterval !== undefined) saveLessonAutoSave();
  const draft = readJson<LessonDraft>('localStorage', KEYS.lessonDraft);
  const isKept = keepEarlier([draft, ...earlierDrafts()].filter(isFresh));
  if (isKept) removeKey('localStorage', KEYS.lessonDraft);
  lastKept = '';
  isDraftUnkept = false;
  writer = storage.currentTeacher?.email;
}

const titleOf = ({ title }: LessonDraft) => title.trim() || 'a lesson without a title';

function dropOffer(draft: LessonDraft): void {
  keepEarlier(earlierDrafts().filter(({ timestamp }) => timestamp !== draft.timestamp));
  offerDrafts();
  // Another offer may have moved to where the button was.
  field('lesson-title-input').focus({ preventScroll: true });
}

function discard(draft: LessonDraft): void {
  if (confirm(`Discard the draft of ${titleOf(draft)}? It can't be brought back.`)) dropOffer(draft);
}

function takeUp(draft: LessonDraft): void {
  setDraftAside();
  writeKey('localStorage', KEYS.lessonDraft, JSON.stringify(draft));
  dropOffer(draft);
  emptyEditor();
  loadLessonAutoSave();
}

export function offerDrafts(): void {
  const isNew = editor.editingLessonId === null;
  const mine = earlierDrafts().filter(({ teacher }) => isNew && teacher === storage.currentTeacher?.email);
  const [newest, ...older] = mine.map(
    draft => html`<div class="notice info row apart">
      <span>You began <strong>${titleOf(draft)}</strong> (${timeOf(draft).toLocaleString()})</span>
      <span class="row">
        <button class="btn" type="button" @click=${() => takeUp(draft)}>Continue it</button>
        <button class="btn btn-quiet" type="button" @click=${() => discard(draft)}>Discard</button>
      </span>
    </div>`,
  );
  const more = html`<details><summary>Older drafts: ${older.length}</summary><div class="stack">${older}</div></details>`;
  const offers = newest && [newest, older.length ? more : nothing];
  render(offers ?? nothing, document.getElementById('lesson-drafts')!);
}

const lessonAutoSaveInputHandler = debounce(saveLessonAutoSave, AFTER_TYPING_MS);

export function stopAutoSave(): void {
  if (lessonAutoSaveInterval !== undefined) saveLessonAutoSave();
  clearInterval(lessonAutoSaveInterval);
  lessonAutoSaveInterval = undefined;
  editorForm()?.removeEventListener('input', lessonAutoSaveInputHandler);
  editorForm()?.removeEventListener('change', saveLessonAutoSave);
  removeEventListener('pagehide', saveLessonAutoSave);
  document.removeEventListener('visibilitychange', saveLessonAutoSave);
}

export function startAutoSave(): void {
  lessonAutoSaveInterval = setInterval(saveLessonAutoSave, SAVE_EVERY_MS);
  editorForm().addEventListener('input', lessonAutoSaveInputHandler);
  editorForm().addEventListener('change', saveLessonAutoSave);
  // Whoever closes the tab or turns to another app has often typed just before.
  addEventListener('pagehide', saveLessonAutoSave);
  document.addEventListener('visibilitychange', saveLessonAutoSave);
}

export function initializeLessonAutoSave(): void {
  stopAutoSave();
  loadLessonAutoSave();
  startAutoSave();
}

export function clearLessonAutoSave(): void {
  stopAutoSave();
  removeKey('localStorage', KEYS.lessonDraft);
  lastKept = '';
  isDraftUnkept = false;
}
