/*
 * Downloads a stored lesson as a JSON file and tells the teacher what went into it. Both exports
 * look the lesson up by its id and stop with an alert when there is none. The flat form is built
 * from the lesson alone, while the wrapped one also records who exported it and when.
 */
import { downloadJson, fileDate } from '../../core/files/download';
import { storage } from '../../core/store';
import type { Lesson } from '../../domain/lessons/lesson';
import {
  flatLessonFile,
  flatLessonFileName,
  wrappedLessonFile,
  wrappedLessonFileName,
} from '../../domain/lessons/lesson-file';
import { lessonById } from '../listed-lessons';

/**
 * Narrow on purpose of use: a lesson just read from a file can be counted as well as a stored one.
 * Its pages may be null, which counts as 0.
 */
type Content = Pick<Lesson, 'questions' | 'questionPages' | 'videos' | 'documents'>;

/** How much a lesson holds, as the messages about its file say it. */
export const contentCounts = ({ questions, questionPages, videos, documents }: Content): string =>
  `Questions: ${questions.length}
Pages: ${questionPages?.length ?? 0}
Videos: ${videos.length}
Materials: ${documents.length}`;

/** The whole lesson, to be moved to another device or teacher. */
export function exportLessonJSON(id: number): void {
  const lesson = lessonById(id);
  if (!lesson) {
    alert('Lesson not found!');
    return;
  }
  // Kept in a variable because the message repeats the name under which the file was downloaded.
  const name = flatLessonFileName(lesson);
  downloadJson(flatLessonFile(lesson), name);
  alert(`✅ Lesson exported as JSON successfully!

File: ${name}
Title: ${lesson.title}
${contentCounts(lesson)}

You can use this file to import on another device or share with other teachers.`);
}

/** The content alone, without code, dates and status. */
export function exportLessonToJSON(id: number): void {
  const lesson = lessonById(id);
  if (!lesson) {
    alert('⚠️ Lesson not found.');
    return;
  }
  // A missing and an empty email both become "Unknown", so the file has an exporter in either
  // case.
  const exportedBy = storage.currentTeacher?.email || 'Unknown';
  const file = wrappedLessonFile(lesson, exportedBy, new Date().toISOString());
  downloadJson(file, wrappedLessonFileName(lesson, fileDate()));
  alert(`✅ LESSON EXPORTED SUCCESSFULLY!

Title: ${lesson.title}
Videos: ${lesson.videos.length}
Materials/Links: ${lesson.documents.length}
Questions: ${lesson.questions.length}
Assessment Pages: ${lesson.questionPages?.length ?? 0}

📁 All content (videos, links, pages, text, questions) has been exported.

📤 You can share this file with other teachers.`);
}
