import { html, nothing, render } from 'lit-html';
import { withChosenFile } from '../../core/files/choose-file';
import { plainText } from '../../core/files/file-text';
import { formatDay, parseLessonStartDate } from '../../domain/basics/dates';
import { pagesOf } from '../../domain/lessons/lesson';
import { type FileLesson, leftOutNote, lessonsInFile } from '../../domain/lessons/lesson-file';
import type { QuestionPage } from '../../domain/question-format/question';
import { field } from '../../ui/elements';
import { setDraftAside } from '../editor/draft';
import { offerDrafts } from '../editor/draft-offers';
import { fillEditor } from '../editor/editor-fill';
import { editorForm, formChanged, isUntouched } from '../editor/editor-form';
import { editor } from '../editor/editor-state';
import { generateUniqueClassroomCode } from '../editor/saving/classroom-code';
import { contentCounts } from './export-lesson';

const INVALID = `⚠️ Invalid lesson file format. Please select a valid Ovrana Online lesson export file.

Must contain: title, and questions or questionPages.`;

const BLANK_PAGE: QuestionPage = { pageNumber: 1, type: 'multiple-choice', questions: [] };

const choiceBox = () => document.getElementById('lesson-choices')!;
const nothingIfEmpty = <T>(list: T[]): T[] | null => (list.length ? list : null);

/**
 * A list that the file lacks stays as it was typed. One that the last file brought goes: that was the wrong file. `entry`
 * finds what stands in the dialog now.
 */
function inPlaceOf<T>(last: unknown[] | null, entry: string, list: T[], none: T[] = []): T[] | undefined {
  const isFromFile = last && [...editorForm().querySelectorAll(entry)].every(isUntouched);
  return nothingIfEmpty(list) ?? (isFromFile ? none : undefined);
}

/** Puts a file's lesson into the dialog for review. Dates and lifelines stay as they were typed. */
function importIntoDialog({ leftOut, ...lesson }: FileLesson): void {
  const { title, videos, documents, questions, questionPages } = lesson;
  const lastPages = editor.importedQuestionPages ?? editor.importedQuestions;
  const lists = {
    videos: inPlaceOf(editor.importedVideos, '.video-field', videos),
    documents: inPlaceOf(editor.importedMaterials, '.document-field', documents),
    pages: inPlaceOf(lastPages, '.assessment-page', pagesOf(lesson), [BLANK_PAGE]),
  };
  editor.importedVideos = nothingIfEmpty(videos);
  editor.importedQuestionPages = nothingIfEmpty(questionPages);
  editor.importedQuestions = questionPages.length ? null : nothingIfEmpty(questions);
  editor.importedMaterials = nothingIfEmpty(documents);
  editor.importedLessonExtras = {};

  render(nothing, choiceBox());
  // What was typed before the import is not lost.
  setDraftAside();
  offerDrafts();
  fillEditor({
    ...lesson,
    startDate: undefined,
    endDate: undefined,
    lifelineCredits: undefined,
    // Students of a stored lesson know its code.
    code: editor.editingLessonId === null ? generateUniqueClassroomCode() : undefined,
    ...lists,
    keepPages: true,
  });
  formChanged();
  alert(`✅ LESSON DATA IMPORTED!

Title: ${title}
${contentCounts(lesson)}${leftOutNote(leftOut)}

📝 Review the form below, then click "${field('publish-lesson-button').textContent.trim()}" to save.`);
}

/** Many a teacher gives each week's quiz the same title. */
function titleCodeAndStart({ title, code, startDate }: FileLesson): string {
  const start = parseLessonStartDate(startDate);
  return [title, code, start && formatDay(start)].filter(Boolean).join(' · ');
}

/** A backup holds several lessons, the dialog one. */
function offerChoice(lessons: FileLesson[]): void {
  render(
    html`<div class="notice info stack">
      <p>This file holds ${lessons.length} lessons. Which one do you want to open?</p>
      ${lessons.map(lesson => html`<button class="btn" type="button" @click=${() => importIntoDialog(lesson)}>${titleCodeAndStart(lesson)}</button>`)}
      <button class="btn btn-quiet" type="button" @click=${() => render(nothing, choiceBox())}>None of them</button>
    </div>`,
    choiceBox(),
  );
  choiceBox().scrollIntoView({ block: 'start' });
}

async function importFile(file: File): Promise<void> {
  try {
    const lessons = lessonsInFile(plainText(await file.arrayBuffer()), true);
    if (!lessons) alert(INVALID);
    else if (lessons.length > 1) offerChoice(lessons);
    else importIntoDialog(lessons[0]);
  } catch (error) {
    const { message } = error as Error;
    alert(`❌ Error importing lesson file. Please check the file format and try again.\n\nError: ${message}`);
  }
}

/** Runs when a file is chosen in the dialog's header. */
export async function importLesson(event: Event): Promise<void> {
  await withChosenFile(event, importFile);
}
