import { type Lesson, pagesOf } from '../../domain/lessons/lesson';
import { showDialog } from '../../ui/dialogs/dialog';
import { field } from '../../ui/elements';
import { lessonById } from '../listed-lessons';
import { isUnknownToPlatform } from '../unsent-lessons';
import { isDraftUnkept, setDraftAside, startAutoSave, stopAutoSave, takeUpDraft } from './draft';
import { offerDrafts } from './draft-offers';
import { labelEditor, listenToEditor } from './editor';
import { emptyEditor, fillEditor } from './editor-fill';
import { editorDialog, editorForm, remember } from './editor-form';
import { editor } from './editor-state';
import { dropDraft, type KeptDraft } from './kept-drafts';

function loadIntoEditor(lesson: Lesson): void {
  stopAutoSave();
  setDraftAside();
  editor.editingLessonId = lesson.id;
  editor.currentEditingLesson = structuredClone(lesson);

  emptyEditor();
  listenToEditor();
  fillEditor({
    ...editor.currentEditingLesson,
    pages: pagesOf(editor.currentEditingLesson),
  });
  field('lesson-code-input').readOnly = !isUnknownToPlatform(lesson);
  // "Update" on a draft would publish a half-written test by mistake.
  const publish = lesson.status === 'draft' ? 'Publish Lesson' : 'Update Lesson';
  labelEditor(`Edit Lesson: ${lesson.title}`, publish, 'Save as Draft');
  remember(editorForm(), lesson);
}

function showEditor(): void {
  startAutoSave();
  offerDrafts();
  showDialog(editorDialog());
}

/** Opens a stored lesson in the dialog. Students know it by its code, so that stays. */
export function editLesson(id: number): void {
  const lesson = lessonById(id);
  if (!lesson) {
    alert('Lesson not found!');
    return;
  }
  loadIntoEditor(lesson);
  showEditor();
}

/** Goes on with a draft. Changes to a stored lesson open as such. */
export function continueLessonDraft({ id, ...draft }: KeptDraft): void {
  if (draft.edited) loadIntoEditor(draft.edited);
  else {
    setDraftAside();
    emptyEditor();
  }
  takeUpDraft(draft);
  if (!isDraftUnkept) dropDraft(id);
  if (draft.edited) showEditor();
  else offerDrafts();
}
