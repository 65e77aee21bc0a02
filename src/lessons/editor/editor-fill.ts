import { nothing, render } from 'lit-html';
import { LESSON_FIELDS, type LessonFields } from '../../domain/lessons/lesson-fields';
import type { QuestionPage } from '../../domain/question-format/question';
import { field } from '../../ui/elements';
import { fillDates } from './date-fields';
import { editorForm } from './editor-form';
import { forgetImport } from './editor-state';
import type { LessonDraft } from './kept-drafts';
import { documentList } from './materials/documents';
import { videoList } from './materials/videos';
import { clearPages, populatePages } from './questions/page-builder';
import { checkQuestions } from './questions/question-check';
import { showMissing } from './saving/missing-fields';

/** What a draft, a stored lesson or a file puts into the dialog. What is absent stays as it is. */
export interface EditorContent extends Partial<Omit<LessonDraft, 'questionPages'>> {
  pages?: QuestionPage[];
  /** saves untouched pages as they came although they have text */
  keepPages?: boolean;
}

/** What stands in the fields. An empty one holds the usual value. */
export const typedFields = (clean = (text: string) => text) =>
  Object.fromEntries(
    LESSON_FIELDS.map(([name, { control, read }]) => [name, clean(field(control).value) || String(read(''))]),
  ) as Record<keyof LessonFields, string>;

/** Brings every line that the editor writes about itself up to date. */
export function refreshEditor(): void {
  videoList.draw();
  documentList.draw();
  checkQuestions();
  showMissing();
}

export function emptyEditor(): void {
  forgetImport();
  render(nothing, document.getElementById('lesson-choices')!);
  editorForm().reset();
  field('lesson-code-input').readOnly = false;
  field('quiz-timer-input').min = '1';
  field('lesson-draft-state').textContent = 'Kept as you type';
  fillDates(null, null);
  videoList.show([]);
  documentList.show([]);
  clearPages();
}

export function fillEditor(content: EditorContent): void {
  for (const [name, { control }] of LESSON_FIELDS) {
    if (content[name] !== undefined) field(control).value = String(content[name]);
  }
  // 0 means no time limit. Only a lesson that has none may keep the 0.
  if (Number(content.quizTimer ?? 1) === 0) field('quiz-timer-input').min = '0';
  const { startDate, endDate, videos, documents, pages, keepPages = false } = content;
  if (startDate !== undefined || endDate !== undefined) fillDates(startDate ?? null, endDate ?? null);
  if (videos) videoList.show(videos);
  if (documents) documentList.show(documents);
  if (pages) populatePages(pages, keepPages);
  refreshEditor();
}
