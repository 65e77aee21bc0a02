import { page } from '../../core/page';
import { storage } from '../../core/store';
import { askBeforeLeaving } from '../../ui/ask-before-leaving';
import { field, updateElementText } from '../../ui/elements';
import { debounce } from '../../ui/helpers';
import { importLesson } from '../files/import-into-editor';
import {
  clearLessonAutoSave,
  initializeLessonAutoSave,
  isDraftUnkept,
  setDraftAside,
  stopAutoSave,
} from './draft';
import { offerDrafts } from './draft-offers';
import { emptyEditor, fillEditor, refreshEditor } from './editor-fill';
import { editorDialog, editorForm, isUntouched } from './editor-form';
import { editor, forgetImport } from './editor-state';
import { noteDragSource, pasteInsertedText, pasteQuestions, readDrop } from './questions/paste';
import { generateUniqueClassroomCode } from './saving/classroom-code';

export function labelEditor(title: string, publish?: string, draft?: string): void {
  updateElementText('lesson-editor-title', title);
  if (publish) updateElementText('publish-lesson-button', publish);
  if (draft) updateElementText('draft-lesson-button', draft);
}

const refreshAfterTyping = debounce(refreshEditor, 250);

/** Enter in a field must not hand a half-read lesson to the students. */
function ignoreEnter(event: KeyboardEvent): void {
  if (event.key === 'Enter' && event.target instanceof HTMLInputElement) event.preventDefault();
}

/**
 * Text fields have refreshed on `input`. A redraw on leaving one would move the control that is being pressed.
 */
function refreshAfterChoice({ target }: Event): void {
  if (!(target as Element).matches('input, textarea')) refreshEditor();
}

export function listenToEditor(): void {
  const form = editorForm();
  form.oninput = refreshAfterTyping;
  form.onchange = refreshAfterChoice;
  form.onkeydown = ignoreEnter;
  form.onpaste = pasteQuestions;
  form.ondragstart = noteDragSource;
  form.ondragend = noteDragSource;
  form.ondrop = readDrop;
  form.onbeforeinput = pasteInsertedText;
  field('import-lesson-input').onchange = importLesson;
}

const hasUnsavedEdit = (): boolean =>
  editorDialog().classList.contains('active') &&
  (editor.editingLessonId === null ? isDraftUnkept : !isUntouched(editorForm()));

// Changes to a stored lesson are kept as a draft, but students don't get them. After a logout in another tab, nobody is asked.
askBeforeLeaving(() => storage.currentTeacher !== null && hasUnsavedEdit());

/** A new lesson is kept as a draft where there is room; changes to a stored one are given up. */
function mayLeave(): boolean {
  if (!hasUnsavedEdit()) return true;
  if (!confirm('Close without saving your changes to this lesson?')) return false;
  if (editor.editingLessonId !== null) clearLessonAutoSave();
  return true;
}

/** Answers whether the editor opens. */
export function showAddLessonModal(): boolean {
  if (!mayLeave()) return false;
  setDraftAside();
  editor.editingLessonId = null;
  emptyEditor();
  labelEditor('Create New Lesson');
  listenToEditor();
  page.addNewPage();
  fillEditor({ code: generateUniqueClassroomCode() });
  offerDrafts();
  const isOpening = page.openModal('add-lesson-modal');
  initializeLessonAutoSave();
  return isOpening;
}

export function leaveLessonEditor(): void {
  // Back and Escape also come while the lesson is being saved.
  if (!editorDialog().inert && mayLeave()) page.closeModal();
}

/** Every closing dialog leaves the editor ready for the next lesson. */
export function resetLessonEditor(): void {
  stopAutoSave();
  editor.editingLessonId = null;
  forgetImport();
  labelEditor('Create New Lesson', 'Create Lesson', 'Save Draft');
}
