import { showDialog } from '../../ui/dialogs/dialog';
import { field } from '../../ui/elements';
import { lessonById } from '../listed-lessons';
import { isRefused } from '../unsent-lessons';
import { offerDrafts, setDraftAside, stopAutoSave } from './draft';
import { labelEditor, listenToEditor } from './editor';
import { emptyEditor, fillEditor } from './editor-fill';
import { editorDialog, editorForm, remember } from './editor-form';
import { editor, forgetImport } from './editor-state';

/** Opens a stored lesson in the dialog. Students know it by its code, so that stays. */
export function editLesson(id: number): void {
  const lesson = lessonById(id);
  if (!lesson) {
    alert('Lesson not found!');
    return;
  }
  forgetImport();
  stopAutoSave();
  setDraftAside();
  editor.editingLessonId = lesson.id;
  editor.currentEditingLesson = structuredClone(lesson);

  const { title, questions, questionPages } = editor.currentEditingLesson;
  const flat = questions?.length ? [{ pageNumber: 1, type: questions[0].type, questions }] : [];
  emptyEditor();
  listenToEditor();
  fillEditor({
    ...editor.currentEditingLesson,
    documents: lesson.documents ?? lesson.materials ?? [],
    pages: questionPages?.length ? questionPages : flat,
  });
  field('lesson-code-input').readOnly = !isRefused(lesson);
  labelEditor({ title: `Edit Lesson: ${title}`, publish: 'Update Lesson', draft: 'Save as Draft' });
  field('lesson-draft-state').textContent = 'Kept when you save';
  remember(editorForm(), lesson);
  offerDrafts();
  showDialog(editorDialog());
}
