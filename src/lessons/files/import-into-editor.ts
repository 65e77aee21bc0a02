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
import { type EditorContent, fillEditor } from '../editor/editor-fill';
import { countAsTyped, editorForm, formChanged, isUntouched } from '../editor/editor-form';
import { editor } from '../editor/editor-state';
import { documentList } from '../editor/materials/documents';
import { videoList } from '../editor/materials/videos';
import { typedPages } from '../editor/questions/builder-pages';
import { generateUniqueClassroomCode } from '../editor/saving/classroom-code';
import { contentCounts } from './export-lesson';

const INVALID = `⚠️ Invalid lesson file format. Please select a valid Ovrana Online lesson export file.

Must contain: title, and questions or questionPages.`;

const choiceBox = () => document.getElementById('lesson-choices')!;
const nothingIfEmpty = <T>(list: T[]): T[] | null => (list.length ? list : null);

/** What stood in the dialog before the last file. */
let before: EditorContent = {};

/**
 * In place of a list that the last file brought comes back what stood there before, as from a draft: that was the wrong
 * file. What has been changed since stays. `entry` finds what stands in the dialog now.
 */
function bringBack(list: 'videos' | 'documents' | 'pages', last: unknown[] | null, entry: string): void {
  const entries = () => [...editorForm().querySelectorAll(entry)];
  if (!last || !entries().every(isUntouched)) return;
  fillEditor({ [list]: before[list], keepPages: true });
  if (list !== 'pages') entries().forEach(countAsTyped);
}

/** Puts a file's lesson into the dialog for review. Lists that it lacks, dates and lifelines stay as they were typed. */
function importIntoDialog({ leftOut, ...lesson }: FileLesson): void {
  const { title, videos, documents, questions, questionPages } = lesson;
  render(nothing, choiceBox());
  // What was typed before the import is not lost.
  setDraftAside();
  offerDrafts();
  bringBack('videos', editor.importedVideos, '.video-field');
  bringBack('documents', editor.importedMaterials, '.document-field');
  bringBack('pages', editor.importedQuestionPages ?? editor.importedQuestions, '.assessment-page');
  before = { videos: videoList.all(), documents: documentList.all(), pages: typedPages() as QuestionPage[] };
  editor.importedVideos = nothingIfEmpty(videos);
  editor.importedQuestionPages = nothingIfEmpty(questionPages);
  editor.importedQuestions = questionPages.length ? null : nothingIfEmpty(questions);
  editor.importedMaterials = nothingIfEmpty(documents);
  editor.importedLessonExtras = {};

  fillEditor({
    ...lesson,
    startDate: undefined,
    endDate: undefined,
    lifelineCredits: undefined,
    // Students of a stored lesson know its code.
    code: editor.editingLessonId === null ? generateUniqueClassroomCode() : undefined,
    videos: editor.importedVideos ?? undefined,
    documents: editor.importedMaterials ?? undefined,
    pages: nothingIfEmpty(pagesOf(lesson)) ?? undefined,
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
