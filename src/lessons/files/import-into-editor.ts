import { html, nothing, render } from 'lit-html';
import { withChosenFile } from '../../core/files/choose-file';
import { plainText } from '../../core/files/file-text';
import { formatDay, parseLessonStartDate } from '../../domain/basics/dates';
import type { Row } from '../../domain/basics/wire';
import { pagesOf } from '../../domain/lessons/lesson';
import {
  isLessonRecord,
  leftOutNote,
  lessonsInFile,
  readFileLesson,
  singleVideo,
} from '../../domain/lessons/lesson-file';
import { field } from '../../ui/elements';
import { setDraftAside } from '../editor/draft';
import { offerDrafts } from '../editor/draft-offers';
import { fillEditor } from '../editor/editor-fill';
import { formChanged } from '../editor/editor-form';
import { editor } from '../editor/editor-state';
import { generateUniqueClassroomCode } from '../editor/saving/classroom-code';

const INVALID = `⚠️ Invalid lesson file format. Please select a valid Ovrana Online lesson export file.

Must contain: title, and questions or questionPages.`;

const nothingIfEmpty = <T>(list: T[]): T[] | null => (list.length ? list : null);

/** Puts a file's lesson into the dialog for review. Whatever the file lacks stays as it was typed. */
function importRecord(data: Row): void {
  const read = readFileLesson(data, 'materials');
  const { title, subject, quizTimer, questions, questionPages } = read;
  const videos = read.videos.length ? read.videos : singleVideo(data);
  editor.importedVideos = nothingIfEmpty(videos);
  editor.importedQuestionPages = nothingIfEmpty(questionPages);
  editor.importedQuestions = questionPages.length ? null : nothingIfEmpty(questions);
  editor.importedMaterials = nothingIfEmpty(read.documents);
  editor.importedLessonExtras = {};

  // What was typed before the import is not lost.
  setDraftAside();
  offerDrafts();
  fillEditor({
    title,
    subject,
    quizTimer,
    // Students of a stored lesson know its code.
    code: editor.editingLessonId === null ? generateUniqueClassroomCode() : undefined,
    videos: editor.importedVideos ?? undefined,
    documents: editor.importedMaterials ?? undefined,
    pages: nothingIfEmpty(pagesOf(read)) ?? undefined,
    keepPages: true,
  });
  formChanged();
  alert(`✅ LESSON DATA IMPORTED!

Title: ${title}
Questions: ${questions.length}
Pages: ${questionPages.length}
Videos: ${videos.length}
Materials: ${read.documents.length}${leftOutNote(read.leftOut)}

📝 Review the form below, then click "${field('publish-lesson-button').textContent.trim()}" to save.`);
}

/** Many a teacher gives each week's quiz the same title. */
function nameOf({ title, code, startDate }: Row): string {
  const start = parseLessonStartDate(startDate);
  return [title, code, start && formatDay(start)].filter(Boolean).join(' · ');
}

/** A backup holds several lessons, the dialog one. */
function offerChoice(records: Row[]): void {
  const box = document.getElementById('lesson-choices')!;
  const choose = (data?: Row) => {
    render(nothing, box);
    if (data) importRecord(data);
  };
  render(
    html`<div class="notice info stack">
      <p>This file holds ${records.length} lessons. Which one do you want to open?</p>
      ${records.map(data => html`<button class="btn" type="button" @click=${() => choose(data)}>${nameOf(data)}</button>`)}
      <button class="btn btn-quiet" type="button" @click=${() => choose()}>None of them</button>
    </div>`,
    box,
  );
  box.scrollIntoView({ block: 'start' });
}

async function importFile(file: File): Promise<void> {
  try {
    const records = lessonsInFile(plainText(await file.arrayBuffer()));
    if (!records.every(data => isLessonRecord(data, ['questionPages', 'question_pages']))) alert(INVALID);
    else if (records.length > 1) offerChoice(records);
    else importRecord(records[0]);
  } catch (error) {
    const { message } = error as Error;
    alert(`❌ Error importing lesson file. Please check the file format and try again.\n\nError: ${message}`);
  }
}

/** Runs when a file is chosen in the dialog's header. */
export async function importLesson(event: Event): Promise<void> {
  await withChosenFile(event, importFile);
}
